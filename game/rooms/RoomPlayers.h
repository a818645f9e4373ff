#pragma once

#include "engine/scene/Component.h"
#include "game/rooms/KeptSlots.h"

#include <string_view>

class Label;
class UiButton;
struct RoomMember;

// The card with the room's seats, and one button for the player's next step: ready, wait or start.
class RoomPlayers final : public Component {
public:
    static RoomPlayers& Create(RectTransform& room);

    // Number of players the room can hold. Seats that are locked or taken by bots don't count.
    static int Capacity();
    static void ShowCount(Label& label, int present, int capacity); // shows the number of players, such as "3/8"

private:
    void BuildHead(RectTransform& card);
    void BuildFoot(RectTransform& card);
    void Refresh();
    void ShowSeats(const std::vector<RoomMember>& members);
    void ShowAction();
    void ShowHint(const std::vector<RoomMember>& members);

    KeptSlots seats;
    Ref<RectTransform> grid, bots;
    Ref<Label> count, botCount, hint;
    Ref<UiButton> invite;
    // Buttons for the player's next step, all in the same place; at most one is visible.
    Ref<UiButton> ready, waiting, start, starting;
};
