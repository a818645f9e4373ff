#pragma once

#include "engine/base/Event.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>
#include <string_view>
#include <vector>

struct PlayerProfile;

// The cosmetic items that the local player owns and wears, and the shop that sells them.
namespace PlayerCosmetics {
inline constexpr int ShowcaseSize = 4;
inline constexpr int ShowcaseDiscount = 20; // discount of the items in the shop's showcase, in percent

bool Owns(const CosmeticDef* item);
bool Owns(std::string_view id);
int OwnedCount(CosmeticSlot slot);
int OwnedTotal();
bool IsNew(const CosmeticDef& item);
int NewCount(CosmeticSlot slot);
int NewTotal();
void MarkSeen(const CosmeticDef& item);
bool Grant(const CosmeticDef* item, bool markNew);

std::string Equipped(CosmeticSlot slot);
bool IsEquipped(const CosmeticDef& item);
CosmeticLook Look();
bool Equip(const CosmeticDef* item);
void Unequip(CosmeticSlot slot);
void EquipLook(const CosmeticLook& look);

Price PriceOf(const CosmeticDef& item);
bool InShowcase(const CosmeticDef& item);
bool CanBuy(const CosmeticDef& item);
bool Buy(const CosmeticDef& item);
std::vector<const CosmeticDef*> Showcase();

std::vector<const CosmeticDef*> UnlocksAt(int level);
const CosmeticDef* NextLevelReward(int currentLevel);
void GrantLevelRewards(int level);
void Repair(PlayerProfile& profile);
extern Event<> Changed;
void ResetStatics();
} // namespace PlayerCosmetics
