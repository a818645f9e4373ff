#pragma once

// Starts frames at even intervals, with sleep in between. Times are in seconds.
class FramePacer {
public:
    // How long to sleep now, so that the next frame begins one interval after this one did.
    double Rest(double now, double interval) {
        due += interval;
        const double early = due - now;
        if (early > interval * DisplayTolerance) return early;
        due = now; // the frame is late, or the display already sets the pace: plan the next frame from now
        return 0;
    }

private:
    // Displays run at 59.94 or 60.05 Hz instead of 60. Sleeping for so small a difference would miss a refresh now and
    // then.
    static constexpr double DisplayTolerance = 0.02;

    double due = 0;
};
