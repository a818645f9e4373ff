#pragma once

#include "game/menu/MenuPage.h"
#include "game/ui/UiAnim.h"

#include <vector>

class Image;

// What comes back again and again: a gift for every day of the week, the weekend of double experience, and what the
// game has yet to bring.
class EventsPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "EventsPage";

    void Refresh();
    void Update() override;

private:
    struct Day {
        Ref<RectTransform> Root, Ribbon, Claimed;
        Ref<Image> Frame; // around the one that waits
        UiSpring Pop{1};
    };

    std::string_view TitleKey() const override { return "events.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void BuildCalendar(RectTransform& frame);
    void BuildDay(RectTransform& card, int slot);
    static void BuildWeekend(RectTransform& frame);
    void BuildTeaser(RectTransform& frame);
    void Claim();

    std::vector<Day> days;
    Ref<UiButton> claim;
    Ref<RectTransform> nextChip;
    float clock = 0; // seconds
    int today = 0;   // that the calendar shows
};
