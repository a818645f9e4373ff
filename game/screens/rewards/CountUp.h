#pragma once

// The number that a counter displays. It counts to the real value instead of jumping, so that the player sees the gain.
class CountUp {
public:
    explicit CountUp(int value = 0) : shown(value), target(value) {}

    int Shown() const { return shown; }
    // Shows this value until Release or Run is called.
    void Hold(int value);
    void Release() { holding = false; }
    void Run(int from, int to, float seconds);
    // Shows a value without counting, for example that of another player. Returns false and does nothing while held.
    bool Jump(int value);
    // Counts on toward the real value `live`. Returns true if the displayed number changed. If `live` changes during a
    // count, the count finishes first.
    bool Step(int live, float dt);

private:
    int shown, target;
    float speed = 0; // units a second; 0 while not counting
    bool holding = false;
};
