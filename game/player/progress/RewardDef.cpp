/*
 * Describes a reward as a kind with an amount or an id, and hands it to the player. The kind
 * decides which of the two matters: currencies, experience and season points use Amount, eggs and
 * cosmetic items look up Id in their catalog. Grant passes the reward to the system responsible
 * for its kind and reports in Granted what the player received, which can differ from the
 * definition when a cosmetic item is replaced by Damla.
 */
#include "game/player/progress/RewardDef.h"

#include "engine/store/Record.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/SeasonPass.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/text/Loc.h"

void RewardDef::Describe(RecordFields& field) {
    field("Kind", Kind, RewardKind::SeasonPoints);
    field("Amount", Amount);
    field("Id", Id);
}

// Eggs and cosmetic items count as a reward whatever their Amount is, even with an unknown Id,
// because Grant has a substitute for both.
bool RewardDef::IsEmpty() const {
    if (Kind == RewardKind::Egg || Kind == RewardKind::Cosmetic) return false;
    return Kind == RewardKind::None || Amount <= 0;
}

const ::CosmeticDef* RewardDef::CosmeticDef() const {
    return Kind == RewardKind::Cosmetic ? CosmeticCatalog::Find(Id) : nullptr;
}

const ::EggDef* RewardDef::EggDef() const { return Kind == RewardKind::Egg ? NorbleClasses::FindEgg(Id) : nullptr; }
bool RewardDef::CosmeticOwned() const { return PlayerCosmetics::Owns(CosmeticDef()); }

int RewardDef::CosmeticFallbackDamla() const {
    const ::CosmeticDef* item = CosmeticDef();
    // An id that the catalog doesn't know still pays, at a rate between Common and Rare.
    if (!item) return 200;
    switch (item->Rarity) {
    case Rarity::Common:
        return 150;
    case Rarity::Rare:
        return 300;
    case Rarity::Epic:
        return 500;
    case Rarity::Legendary:
        return 900;
    }
    return 150;
}

UiIcon RewardDef::Icon() const {
    switch (Kind) {
    case RewardKind::None:
        return UiIcon::None;
    case RewardKind::Damla:
        return UiIcon::Drop;
    case RewardKind::Kristal:
        return UiIcon::Gem;
    case RewardKind::Egg:
        return UiIcon::Egg;
    case RewardKind::Cosmetic:
        return UiIcon::Hanger;
    case RewardKind::Xp:
        return UiIcon::Star;
    case RewardKind::SeasonPoints:
        return UiIcon::Ticket;
    }
    return UiIcon::None;
}

std::string RewardDef::ShortText() const {
    switch (Kind) {
    case RewardKind::None:
        return {};
    case RewardKind::Damla:
    case RewardKind::Kristal:
    case RewardKind::SeasonPoints:
        return PlayerWallet::FormatGain(Amount);
    case RewardKind::Egg:
        // An unknown egg is shown under the common egg's name. An unknown cosmetic item below
        // shows its raw id.
        return Loc::Get(EggDef() ? EggDef()->NameKey : "egg.common");
    case RewardKind::Cosmetic:
        return CosmeticDef() ? Loc::Get(CosmeticDef()->NameKey()) : Id;
    case RewardKind::Xp:
        return Loc::Format("reward.xp_amount", {Amount});
    }
    return {};
}

RewardDef::Granted RewardDef::Grant() const {
    const GuestAccount::Batch batch;
    Granted granted;
    granted.Reward = *this;
    switch (Kind) {
    case RewardKind::None:
        break;
    case RewardKind::Damla:
        PlayerWallet::Add(Currency::Damla, Amount);
        granted.Damla = Amount;
        break;
    case RewardKind::Kristal:
        PlayerWallet::Add(Currency::Kristal, Amount);
        granted.Kristal = Amount;
        break;
    case RewardKind::Egg: {
        const ::EggDef* egg = EggDef();
        // An unknown id hatches the first egg of the catalog instead. If the catalog is empty, egg
        // stays null and is passed on like that.
        if (!egg && !NorbleClasses::Eggs().empty()) egg = &NorbleClasses::Eggs().front();
        // One egg is hatched, whatever Amount says.
        granted.Hatch = NorbleCollection::HatchFree(egg);
        break;
    }
    case RewardKind::Cosmetic: {
        const ::CosmeticDef* item = CosmeticDef();
        // Covers both an item already owned and an id without an item. An owned Epic item pays 500
        // Damla; Cosmetic then stays null and Converted tells the caller why.
        if (!item || PlayerCosmetics::Owns(item)) {
            granted.Damla = CosmeticFallbackDamla();
            granted.Converted = true;
            PlayerWallet::Add(Currency::Damla, granted.Damla);
        } else {
            PlayerCosmetics::Grant(item, true);
            granted.Cosmetic = item;
        }
        break;
    }
    case RewardKind::Xp:
        // AddXp has already paid for any levels gained, so its result can be dropped. Those
        // payments don't appear in granted, and Xp holds the requested amount even if the total
        // reached its cap.
        PlayerLevel::AddXp(Amount);
        granted.Xp = Amount;
        break;
    case RewardKind::SeasonPoints:
        SeasonPass::AddPoints(Amount);
        granted.Points = Amount;
        break;
    }
    return granted;
}
