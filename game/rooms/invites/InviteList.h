#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/backend/IFriendsService.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <functional>
#include <string>
#include <vector>

class UiButton;
struct UiPlace;

// A scrolling list of players with an invite button each.
class InviteList final : public Component {
public:
    struct Person {
        std::string PlayerId, Name;
        // The player's creature class and colour; if empty, a look derived from the player id is shown.
        std::string Style, Color;
        CosmeticLook Outfit;
        ::Presence Presence = ::Presence::Offline;
        bool InMatch = false, IsFriend = false;
        bool IsInvited = false; // true if the player is already invited, or in the room

        bool operator==(const Person&) const = default;
    };

    static InviteList& Create(std::string name, RectTransform& parent, const UiPlace& place);

    std::function<void(const Person&)> Chosen;
    // Updates the list. Unchanged rows are kept, so that a refresh doesn't interrupt a button press.
    void Show(std::vector<Person> wanted);

private:
    struct Row {
        Person Shown;
        Ref<RectTransform> Root;
        Ref<UiButton> Invite;
    };
    Row Build(std::size_t index, const Person& person);

    Ref<RectTransform> content;
    std::vector<Row> rows;
};
