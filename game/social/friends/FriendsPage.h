#pragma once

#include "engine/base/Task.h"
#include "game/menu/MenuPage.h"
#include "game/online/FriendRow.h"
#include "game/player/PlayerProfile.h"
#include "game/social/RowList.h"

#include <set>
#include <string>

class UiBadge;
class UiTabs;

// Page with the player's friends, friend requests, and the players of their last matches.
class FriendsPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "FriendsPage";
    static Task<> Prepare(const MainMenu& menu); // loads the page's art in the background

    static void CopyCode(); // copies the player's own friend code

    void Update() override;

private:
    struct RecentRow {
        RecentPlayer Player;
        bool Added = false;
        bool operator==(const RecentRow& other) const;
    };

    std::string_view TitleKey() const override { return "friends.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void BuildLists(RectTransform& frame);
    void Refresh();
    void RefreshButton();
    RectTransform& AddRow(RectTransform& content, const FriendRow& row);
    RectTransform& AddRecentRow(RectTransform& content, const RecentRow& one);

    void ConfirmRemoval(const FriendRow& row);
    Task<> Ask(FriendRow row, bool accepts);
    Task<> AddAgain(RecentPlayer player, Ref<UiButton> button);
    void ShowAsking(const std::string& playerId);

    Ref<UiTabs> tabs;
    Ref<UiBadge> requests;
    Ref<UiButton> refresh;
    Ref<RectTransform> emptyFriends, emptyRecent, loading;
    RowList<FriendRow> friends;
    RowList<RecentRow> recent;
    std::set<std::string> asking; // ids of players for whom a request is running
};
