#pragma once

#include "engine/base/Task.h"
#include "game/menu/MenuPage.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/social/RowList.h"

#include <array>
#include <cstdint>

class LeaderboardPodium;
class ScrollView;

// One board at a time: this week's or of all time, of everybody, of friends or of the player's neighbours.
class LeaderboardPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "LeaderboardPage";
    static Task<> Prepare(const MainMenu& menu); // reads its pictures before it opens

    void Load(bool force); // the board that is chosen
    bool Loaded() const { return loaded; }
    static std::int64_t WeekLeft(std::int64_t resetsUtc); // seconds until the week's board begins anew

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
    LeaderboardScope scope{}; // global
    std::int64_t resetsUtc = 0;
    int lastLoad = 0; // only its answer is shown
    bool loaded = false;

    Ref<LeaderboardPodium> podium;
    RowList<LeaderboardEntry> rows;
    Ref<ScrollView> scroll;
    Ref<RectTransform> pinned, loading, error;
    Ref<RectTransform> prize, emptyPodium; // while nobody stands there
    std::array<Ref<RectTransform>, 3> dots;
    Ref<Label> ribbon, errorText, statusText;
    Ref<Image> statusIcon;
    Ref<UiButton> refresh, board;
};
