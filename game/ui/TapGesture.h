#pragma once

#include <utility>

// Counts the fingers on a widget, so that several at once make a single tap.
class TapGesture {
public:
    void Press() {
        if (++fingers == 1) acted = false;
    }
    // Counts a lifted finger. True when it was the last one.
    bool Release() { return fingers > 0 && --fingers == 0; }
    // True for the first click of a tap. Clicks of further fingers, or without a counted press, are ignored.
    bool Click() { return !std::exchange(acted, true); }
    void Cancel() { fingers = 0, acted = true; }
    bool IsHeld() const { return fingers > 0; }

private:
    int fingers = 0;
    bool acted = true;
};
