/*
 * Builds a mascot from PlayerLook's portrait, accent and outfit, read once at the time of the
 * call, with idle hops enabled.
 */
#include "game/menu/PlayerMascot.h"

#include "game/player/PlayerLook.h"
#include "game/ui/art/BootMascot.h"

BootMascot& PlayerMascot::Create(RectTransform& parent, float size, Vec2 ground) {
    BootMascot& mascot =
        BootMascot::Create("Mascot", parent, PlayerLook::Portrait(), PlayerLook::Accent(), size, ground);
    mascot.SetOutfit(PlayerLook::Outfit());
    mascot.IdleHops = true;
    return mascot;
}
