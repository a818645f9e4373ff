#pragma once

#include "engine/base/Event.h"
#include "game/look/NorbleStyle.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/norbles/NorbleClasses.h"

#include <string>
#include <string_view>

struct ColorDef;

// The look of the local player's creature: class, colour, level and outfit.
namespace PlayerLook {
std::string StyleId();
std::string ColorId();
const NorbleClassDef& Class();
int Level(); // the creature's level, at least 1
bool Variant();
NorbleStyle Current();
CosmeticLook Outfit();
Sprite* Portrait();
Color Accent();
bool OwnsStyle(std::string_view id);
bool IsColorUnlocked(const ColorDef* color);
bool SetColor(std::string_view colorId);
void NotifyChanged();
extern Event<> Changed;
void ResetStatics();
} // namespace PlayerLook
