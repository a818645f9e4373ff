/*
 * Answers what the local player's creature looks like by combining the profile's class and colour
 * with data from the collection and the catalogues. StyleId() and ColorId() supply the defaults,
 * and the other look queries build on them, so they also work without a profile. Nothing is cached
 * here: each call reads the profile again.
 */
#include "game/player/PlayerLook.h"

#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/PlayerLevel.h"

#include <algorithm>

Event<> PlayerLook::Changed;

namespace {
const Statics::Entry reset{&PlayerLook::ResetStatics};
}

std::string PlayerLook::StyleId() {
    const PlayerProfile* profile = GuestAccount::Current();
    // A missing profile and an empty style both lead to the starter class.
    return profile && !profile->Style.empty() ? profile->Style : NorbleClasses::Config().StarterClass;
}

std::string PlayerLook::ColorId() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile && !profile->Color.empty() ? profile->Color : std::string(SkinCatalog::DefaultColor);
}

const NorbleClassDef& PlayerLook::Class() { return NorbleClasses::OrDefault(StyleId()); }
int PlayerLook::Level() { return std::max(NorbleCollection::LevelOf(StyleId()), 1); }
bool PlayerLook::Variant() { return NorbleCollection::WearsVariant(StyleId()); }
NorbleStyle PlayerLook::Current() { return NorbleClasses::BuildStyle(StyleId(), ColorId(), Level(), Variant()); }
CosmeticLook PlayerLook::Outfit() { return PlayerCosmetics::Look(); }
Sprite* PlayerLook::Portrait() { return NorbleClasses::Portrait(StyleId(), ColorId(), Variant()); }
Color PlayerLook::Accent() { return NorbleClasses::Accent(StyleId(), ColorId(), Variant()); }
bool PlayerLook::OwnsStyle(std::string_view id) { return NorbleCollection::Owns(id); }
// A null colour counts as locked, which lets SetColor() pass on the result of FindColor()
// unchecked.
bool PlayerLook::IsColorUnlocked(const ColorDef* color) { return color && PlayerLevel::Level() >= color->UnlockLevel; }

bool PlayerLook::SetColor(std::string_view colorId) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile || !IsColorUnlocked(SkinCatalog::FindColor(colorId))) return false;
    // Wearing the same colour again is a success without a save or an event.
    if (profile->Color == colorId) return true;
    profile->Color = colorId;
    GuestAccount::Persist();
    Changed();
    return true;
}

// Announces a change made elsewhere; unlike SetColor(), it saves nothing.
void PlayerLook::NotifyChanged() { Changed(); }
void PlayerLook::ResetStatics() { Changed.Clear(); }
