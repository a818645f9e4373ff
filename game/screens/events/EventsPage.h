#pragma once

#include "game/menu/MenuPage.h"
#include "game/ui/effects/UiAnim.h"

#include <vector>

class Image;
class TournamentCard;

// Page for events: the daily gifts of the week, the weekend with double experience, and the tournament.
class EventsPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "EventsPage";

    void Refresh();
    void Update() override;

private:
    struct Day {
        Ref<RectTransform> Root, Ribbon, Claimed;
        Ref<Image> Frame; // highlights the gift that can be claimed now
        UiSpring Pop{1};
    };

    std::string_view TitleKey() const override { return "events.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void BuildCalendar(RectTransform& frame);
    void BuildDay(RectTransform& card, int slot);
    static void BuildWeekend(RectTransform& frame);
    RectTransform& BuildTeaser(RectTransform& frame);
    // Shows the tournament's card, or its teaser while none is scheduled.
    void ShowTournament();
    void OpenTournament();
    void Claim();

    std::vector<Day> days;
    Ref<UiButton> claim;
    Ref<RectTransform> nextChip, teaser;
    Ref<TournamentCard> tournament;
    bool hasTournament = false;
    float clock = 0; // seconds since the page was opened
    int today = 0;   // number of the day that the calendar shows
};
