#pragma once

#include "engine/scene/Component.h"
#include "game/backend/IFriendsService.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

class InputField;
class Label;
class RectTransform;
class UiButton;
class UiPopup;
struct UiPlace;

// Where the room's host asks others in: whoever he finds by name, and his friends.
class InvitePanel final : public Component {
public:
    static InvitePanel& Open(int seat = -1); // what the first one is asked to; -1 for any that is open

    void SearchNow(std::string_view query); // as if it was typed and sent
    void InviteFirstHit();

    void Update() override;

private:
    struct Person;

    void BuildSearch(RectTransform& body);
    void BuildFriends(RectTransform& body);
    void Search(std::string query);
    Task<> Ask(std::string query);
    void ShowResults();
    void ShowFriends();
    void AddRow(RectTransform& list, int index, const Person& person);
    Task<> Invite(std::string playerId, std::string name);

    Ref<UiPopup> popup;
    int seat = -1;
    Ref<InputField> field;
    Ref<RectTransform> results, friends;
    Ref<Label> searchStatus, friendsStatus, friendsCount;
    std::string lastQuery, pendingQuery;
    float debounce = -1; // seconds until the pending query is due; below 0 for none
    bool searching = false;
    std::set<std::string> invitedHere;
    std::vector<PlayerSearchResult> found;
};
