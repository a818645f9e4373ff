#pragma once

#include "engine/scene/Component.h"
#include "game/rooms/KeptSlots.h"

#include <string_view>

class Label;
class UiButton;
struct RoomMember;

// The card with the room's seats, and the one button for what the player can do next.
class RoomPlayers final : public Component {
public:
    static RoomPlayers& Create(RectTransform& room);

    // Who counts: players and those who may still come. Bots and locked seats don't.
    static int Capacity();
    static void ShowCount(Label& label, int present, int capacity); // "3/8"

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
    Ref<UiButton> ready, waiting, start, starting; // in one place: at most one shows
};
