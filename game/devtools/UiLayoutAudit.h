#pragma once

#include <string>
#include <vector>

class Canvas;

// Finds what looks wrong on the screens that show right now, in any language: texts that don't fit, things that lie on
// the lip or the rim of their card, pictures whose corners don't follow their frame, backdrops that stop short, and
// large areas in the loud green of buttons. It changes nothing.
namespace UiLayoutAudit {
struct Finding {
    std::string Kind; // LIP, EDGE, TEXT, MASK, GREEN, COVER; "face" for notes
    std::string Path, Detail;
    std::string ToString() const;
    bool operator==(const Finding&) const = default;
};

struct Report {
    std::vector<Finding> Findings;
    std::vector<Finding> Notes; // beside the flat face of a card, but not on its hard edge
    int Graphics = 0, Cards = 0;
    int AllowedOverhangs = 0; // that stick out on purpose
};

Report ScanAll();
void Scan(Canvas& canvas, Report& report);
} // namespace UiLayoutAudit
