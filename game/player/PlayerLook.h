#pragma once

#include "engine/base/Event.h"
#include "game/look/NorbleStyle.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/norbles/NorbleClasses.h"

#include <string>
#include <string_view>

struct ColorDef;

// What the local player's creature looks like right now.
namespace PlayerLook {
std::string StyleId();
std::string ColorId();
const NorbleClassDef& Class();
int Level(); // at least 1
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
