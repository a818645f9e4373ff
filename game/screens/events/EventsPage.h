#pragma once

#include "game/menu/MenuPage.h"
#include "game/ui/effects/UiAnim.h"

#include <vector>

class Image;
class TournamentCard;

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
    RectTransform& BuildTeaser(RectTransform& frame);
    void ShowTournament(); // the real one when there is a timetable
    void OpenTournament();
    void Claim();

    std::vector<Day> days;
    Ref<UiButton> claim;
    Ref<RectTransform> nextChip, teaser;
    Ref<TournamentCard> tournament;
    bool hasTournament = false;
    float clock = 0; // seconds
    int today = 0;   // that the calendar shows
};
