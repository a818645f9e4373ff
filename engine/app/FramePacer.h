#pragma once

// Spaces frames evenly, with rest in between. Times are in seconds.
class FramePacer {
public:
    // How long to rest now, so that the next frame begins an interval after this one did.
    double Rest(double now, double interval) {
        due += interval;
        const double early = due - now;
        if (early > interval * DisplayTolerance) return early;
        due = now; // late, or in step with a display that waits by itself: its rhythm counts
        return 0;
    }

private:
    // Displays run at 59.94 or 60.05 pictures a second; resting for the difference would miss one now and then.
    static constexpr double DisplayTolerance = 0.02;

    double due = 0;
};
