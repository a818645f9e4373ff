#pragma once

// A whole number on display that runs after the real one, so that one sees what was gained.
class CountUp {
public:
    explicit CountUp(int value = 0) : shown(value), target(value) {}

    int Shown() const { return shown; }
    // Stays at the value until it is let go.
    void Hold(int value);
    void Release() { holding = false; }
    void Run(int from, int to, float seconds);
    // Nothing was gained: it is another player's number. False while it is held.
    bool Jump(int value);
    // True when another number is to be shown. While it runs, a change of the real one waits.
    bool Step(int live, float dt);

private:
    int shown, target;
    float speed = 0; // a second; 0 while it stands
    bool holding = false;
};
