#pragma once

#include <utility>

// However many fingers lie on a widget at once, they are one tap.
class TapGesture {
public:
    void Press() {
        if (++fingers == 1) acted = false;
    }
    // True when the last finger lifted.
    bool Release() { return fingers > 0 && --fingers == 0; }
    // True for the first of its clicks. What was pressed while nobody counted clicks in vain.
    bool Click() { return !std::exchange(acted, true); }
    void Cancel() { fingers = 0, acted = true; }
    bool IsHeld() const { return fingers > 0; }

private:
    int fingers = 0;
    bool acted = true;
};
