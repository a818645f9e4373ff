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

// People who can be asked into the room, one below the other, each with his button.
class InviteList final : public Component {
public:
    struct Person {
        std::string PlayerId, Name;
        std::string Style, Color; // the creature's; without a style he always gets the same one
        CosmeticLook Outfit;
        ::Presence Presence = ::Presence::Offline;
        bool InMatch = false, IsFriend = false;
        bool IsInvited = false; // or in the room

        bool operator==(const Person&) const = default;
    };

    static InviteList& Create(std::string name, RectTransform& parent, const UiPlace& place);

    std::function<void(const Person&)> Chosen;
    // Rows that stay the same are left alone, with the finger that may lie on them.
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
