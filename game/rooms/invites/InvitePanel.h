#pragma once

#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "game/rooms/invites/InviteList.h"

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class InputField;
class Label;
class RectTransform;

// The panel where the host invites players to the room: found by name on one side, friends on the other.
class InvitePanel final : public Component {
public:
    // Opens the panel; `seat` is for the first invited player, -1 for any open seat.
    static InvitePanel& Open(int seat = -1);

    void SearchNow(std::string_view query); // searches at once, as if the player had typed the text
    void InviteFirstHit();

    void Update() override;

private:
    void BuildSearch(RectTransform& body);
    void BuildFriends(RectTransform& body);
    void Ask(std::string_view query, float delay);
    void Search(std::string query);
    Task<> Find(std::string query);
    void ShowResults();
    void ShowFriends();
    Task<> Invite(std::string playerId, std::string name);

    int seat = -1;
    Ref<InputField> field;
    Ref<Label> searchStatus, friendsStatus, friendsCount;
    Ref<InviteList> results, friends;

    std::optional<std::string> lastQuery = ""; // text of the last search; none if it failed, so that it can be repeated
    std::string pendingQuery;
    float due = -1; // seconds until the pending search starts; negative if there is none
    bool searching = false;
    std::vector<InviteList::Person> found;
    std::set<std::string> invitedHere;
};
