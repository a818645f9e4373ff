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

// The banner that slides in at the top of the menu when another player invites the local one to a room. If there are
// several invitations, the newest is shown first.
class InviteToast final : public Component {
public:
    static void Ensure(MainMenu& menu); // creates the banner if it doesn't exist yet
    static const RoomInvite* Showing(); // the invitation on the banner; null if none is visible
    void Hide();                        // dismisses the current invitation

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
    RoomInvite shown; // kept after hiding, because the banner is still visible while it slides out
    bool hasInvite = false;
    std::vector<RoomInvite> queue; // invitations waiting to be shown, oldest first
    UiSpring slide;                // position of the banner: 0 is above the screen, 1 is fully visible
    float shownFor = 0;            // seconds since the invitation appeared
};
