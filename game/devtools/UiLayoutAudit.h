#pragma once

#include <string>
#include <vector>

class Canvas;

// Finds layout faults on the screens that are visible right now, in any language: texts that don't fit, content on the
// lip or rim of its card, pictures whose corners don't follow their frame, backdrops that don't cover the screen, and
// large areas in the bright green of buttons. It only reads.
namespace UiLayoutAudit {
struct Finding {
    std::string Kind; // kind of the fault: LIP, EDGE, TEXT, MASK, GREEN or COVER; notes have "face"
    std::string Path, Detail;
    std::string ToString() const;
    bool operator==(const Finding&) const = default;
};

struct Report {
    std::vector<Finding> Findings;
    std::vector<Finding> Notes; // notes on content outside a card's flat face, but not yet on its rim or lip
    int Graphics = 0, Cards = 0;
    int AllowedOverhangs = 0; // number of parts that stick out of their card on purpose
};

Report ScanAll();
void Scan(Canvas& canvas, Report& report);
} // namespace UiLayoutAudit
