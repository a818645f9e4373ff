#pragma once

#include "engine/base/Task.h"
#include "game/menu/MenuPage.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/social/RowList.h"

#include <array>
#include <cstdint>

class LeaderboardPodium;
class ScrollView;

// Page with one leaderboard at a time: weekly or all-time, for all players, friends, or the ranks around the player.
class LeaderboardPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "LeaderboardPage";
    static Task<> Prepare(const MainMenu& menu); // loads the page's art in the background

    void Load(bool force); // shows the selected board; `force` asks the server instead of the cache
    bool Loaded() const { return loaded; }
    static std::int64_t WeekLeft(std::int64_t resetsUtc); // seconds until the weekly board starts again from zero

    void Update() override;

private:
    std::string_view TitleKey() const override { return "ranks.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void BuildPodium(RectTransform& frame);
    void BuildList(RectTransform& frame);
    void BuildChoices(RectTransform& card);
    void BuildLoading(RectTransform& card);
    void BuildError(RectTransform& card);

    Task<> LoadAsync(bool force);
    void Clear();
    void Show(const LeaderboardPageData& page);
    void ShowError(const std::exception_ptr& error);
    void RefreshStatus();
    void RefreshBoard();
    void ShowPinned(const LeaderboardEntry& own);

    bool weekly = true, solo = false;
    LeaderboardScope scope{}; // all players
    std::int64_t resetsUtc = 0;
    int lastLoad = 0; // number of the latest request; answers to older ones are ignored
    bool loaded = false;

    Ref<LeaderboardPodium> podium;
    RowList<LeaderboardEntry> rows;
    Ref<ScrollView> scroll;
    Ref<RectTransform> pinned, loading, error;
    Ref<RectTransform> prize, emptyPodium; // shown while the podium is empty
    std::array<Ref<RectTransform>, 3> dots;
    Ref<Label> ribbon, errorText, statusText;
    Ref<Image> statusIcon;
    Ref<UiButton> refresh, board;
};
