#pragma once

#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/backend/ILobbyService.h"
#include "game/ui/effects/UiAnim.h"

#include <vector>

class CanvasGroup;
class Image;
class Label;
class MainMenu;
class UiButton;

// The banner that drops in over the menu when somebody asks the player into his room. One at a time, the newest first.
class InviteToast final : public Component {
public:
    static void Ensure(MainMenu& menu); // there is one
    static const RoomInvite* Showing(); // none when there is no invitation, or it waits
    void Hide();                        // for good

    void Update() override;
    static void ResetStatics();

private:
    void Build();
    void Show(RoomInvite invite);
    bool CanShow() const;
    void ForgetWithdrawn();
    void Move(bool visible);
    std::string Detail() const;
    Task<> Join();
    void Decline();

    Ref<MainMenu> menu;
    Ref<RectTransform> card;
    Ref<CanvasGroup> group;
    Ref<Image> picture;
    Ref<Label> title;
    Ref<UiButton> join;
    RoomInvite shown; // stays on the card while that slides away
    bool hasInvite = false;
    std::vector<RoomInvite> queue; // the oldest first
    UiSpring slide;                // 0: above the screen
    float shownFor = 0;            // seconds
};
