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

// Where the room's host asks others in: whoever he finds by name, and his friends.
class InvitePanel final : public Component {
public:
    static InvitePanel& Open(int seat = -1); // what the first one is asked to; -1 for any that is open

    void SearchNow(std::string_view query); // as if it was typed and sent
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

    std::optional<std::string> lastQuery = ""; // none after one that failed
    std::string pendingQuery;
    float due = -1; // seconds until the pending query is sent; below 0 for none
    bool searching = false;
    std::vector<InviteList::Person> found;
    std::set<std::string> invitedHere;
};
