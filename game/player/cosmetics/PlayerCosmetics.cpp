/*
 * Manages the items that the current account owns, has not looked at yet and wears, all kept as id
 * strings in its profile. New items go through Grant and outfit changes through Write; their
 * callers save first and raise Changed afterwards. Buy joins payment, Grant and Equip in one
 * batch. The daily showcase is not stored but worked out again from the day number whenever a
 * price or the list is needed. Without a profile, changes do nothing and queries fall back to
 * starters and default items. Repair differs from the rest: it edits the profile it is given,
 * without saving or raising events.
 */
#include "game/player/cosmetics/PlayerCosmetics.h"

#include "engine/base/Math.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"

#include <algorithm>
#include <functional>

Event<> PlayerCosmetics::Changed;

namespace {
// Can be null, so check it before using the profile.
PlayerProfile* Profile() { return GuestAccount::Current(); }

// Returns a reference into the profile, so the same lookup serves for reading and for writing.
std::string& Worn(PlayerProfile& profile, CosmeticSlot slot) {
    switch (slot) {
    case CosmeticSlot::Hat:
        return profile.Hat;
    case CosmeticSlot::Accessory:
        return profile.Accessory;
    case CosmeticSlot::Eyes:
        return profile.Eyes;
    case CosmeticSlot::Mouth:
        return profile.Mouth;
    default:
        return profile.Skin;
    }
}

// Equips the item. Returns whether the creature looks different now.
bool Write(PlayerProfile& profile, CosmeticSlot slot, std::string id) {
    // Compares what Equipped reports and not the stored strings, so going from an empty string to
    // the default id is no change. Equipped reads the current profile, so the profile passed in
    // must be that one.
    const std::string before = PlayerCosmetics::Equipped(slot);
    Worn(profile, slot) = std::move(id);
    return PlayerCosmetics::Equipped(slot) != before;
}

// Needs a current profile; Equip and Unequip check for it first.
void WearAndCount(CosmeticSlot slot, std::string id) {
    const GuestAccount::Batch batch; // saves the new outfit and its statistics together
    // Putting on what is already worn stops here, so it causes no save and no event and does not
    // raise the outfit count.
    if (!Write(*Profile(), slot, std::move(id))) return;
    GuestAccount::Persist();
    PlayerCosmetics::Changed();
    PlayerLook::NotifyChanged();
    Progression::Count(Stat::Outfits);
}

Price Discounted(Price price) {
    // Kristal prices round to whole units and others to tens, with minimums of 1 and 10 so that
    // nothing becomes free. At 20 percent off, 55 Kristal become 44. 420 Damla become 336, then
    // 33.6 tens, rounded to 34, so 340.
    const float reduced = static_cast<float>(price.Amount * (100 - PlayerCosmetics::ShowcaseDiscount)) / 100;
    price.Amount = price.Currency == Currency::Kristal ? std::max(RoundToInt(reduced), 1)
                                                       : std::max(RoundToInt(reduced / 10) * 10, 10);
    return price;
}

const Statics::Entry reset{&PlayerCosmetics::ResetStatics};
} // namespace

bool PlayerCosmetics::Owns(const CosmeticDef* item) {
    if (!item) return false;
    // Starters are owned even without a profile and are never written into it.
    return item->Source == CosmeticSource::Starter || (Profile() && Holds(Profile()->Cosmetics, item->Id));
}

bool PlayerCosmetics::Owns(std::string_view id) { return Owns(CosmeticCatalog::Find(id)); }

int PlayerCosmetics::OwnedCount(CosmeticSlot slot) {
    // Counts catalogue items and not stored ids, so starters are included and unknown ids in the
    // profile are not.
    const std::vector<CosmeticDef>& all = CosmeticCatalog::All();
    return static_cast<int>(std::count_if(all.begin(), all.end(),
                                          [&](const CosmeticDef& item) { return item.Slot == slot && Owns(&item); }));
}

int PlayerCosmetics::OwnedTotal() {
    const std::vector<CosmeticDef>& all = CosmeticCatalog::All();
    return static_cast<int>(std::count_if(all.begin(), all.end(), [](const CosmeticDef& item) { return Owns(&item); }));
}

bool PlayerCosmetics::IsNew(const CosmeticDef& item) { return Profile() && Holds(Profile()->NewCosmetics, item.Id); }

int PlayerCosmetics::NewCount(CosmeticSlot slot) {
    if (!Profile()) return 0;
    const std::vector<std::string>& ids = Profile()->NewCosmetics;
    return static_cast<int>(std::count_if(ids.begin(), ids.end(), [&](const std::string& id) {
        // An id that is no longer in the catalogue has no slot and is skipped.
        const CosmeticDef* item = CosmeticCatalog::Find(id);
        return item && item->Slot == slot;
    }));
}

// Counts the stored ids without looking them up; Repair is what removes unknown ones.
int PlayerCosmetics::NewTotal() { return Profile() ? static_cast<int>(Profile()->NewCosmetics.size()) : 0; }

void PlayerCosmetics::MarkSeen(const CosmeticDef& item) {
    // Nothing is saved or raised if the item was not marked as new, so repeated calls do no harm.
    if (!Profile() || std::erase(Profile()->NewCosmetics, item.Id) == 0) return;
    GuestAccount::Persist();
    Changed();
}

bool PlayerCosmetics::Grant(const CosmeticDef* item, bool markNew) {
    // Refusing owned items keeps the list free of duplicates and also turns starters away. True
    // therefore means that the item was really added.
    if (!item || !Profile() || Owns(item)) return false;
    PlayerProfile& profile = *Profile();
    profile.Cosmetics.push_back(item->Id);
    if (markNew && !IsNew(*item)) profile.NewCosmetics.push_back(item->Id);
    GuestAccount::Persist();
    Changed();
    Progression::Count(Stat::CosmeticsOwned);
    return true;
}

std::string PlayerCosmetics::Equipped(CosmeticSlot slot) {
    // An empty entry stands for the slot's default. The result can still be empty, for slots that
    // may be left bare.
    if (!Profile() || Worn(*Profile(), slot).empty()) return CosmeticCatalog::DefaultId(slot);
    return Worn(*Profile(), slot);
}

bool PlayerCosmetics::IsEquipped(const CosmeticDef& item) { return Equipped(item.Slot) == item.Id; }

CosmeticLook PlayerCosmetics::Look() {
    return {Equipped(CosmeticSlot::Hat), Equipped(CosmeticSlot::Accessory), Equipped(CosmeticSlot::Eyes),
            Equipped(CosmeticSlot::Mouth), Equipped(CosmeticSlot::Skin)};
}

bool PlayerCosmetics::Equip(const CosmeticDef* item) {
    // Also succeeds if the item is already worn; only unowned or null items and a missing profile
    // fail.
    if (!Profile() || !Owns(item)) return false;
    WearAndCount(item->Slot, item->Id);
    return true;
}

void PlayerCosmetics::Unequip(CosmeticSlot slot) {
    if (Profile()) WearAndCount(slot, CosmeticCatalog::DefaultId(slot));
}

void PlayerCosmetics::EquipLook(const CosmeticLook& look) {
    if (!Profile()) return;
    for (const CosmeticSlot slot : CosmeticCatalog::Slots) {
        // An empty id resets the slot to its default. An item that the player does not own leaves
        // the slot as it was, so a look can be taken over in part.
        const std::string& id = look.Get(slot);
        if (id.empty())
            Write(*Profile(), slot, CosmeticCatalog::DefaultId(slot));
        else if (Owns(id))
            Write(*Profile(), slot, id);
    }
    // Saves and notifies once after all slots, whether or not anything changed. Unlike Equip, this
    // does not count as an outfit.
    GuestAccount::Persist();
    Changed();
    PlayerLook::NotifyChanged();
}

Price PlayerCosmetics::PriceOf(const CosmeticDef& item) {
    return InShowcase(item) ? Discounted(item.Price) : item.Price;
}

bool PlayerCosmetics::InShowcase(const CosmeticDef& item) {
    if (item.Source != CosmeticSource::Shop) return false;
    // The showcase holds pointers into the catalogue. Looking the item up by id finds the matching
    // pointer even if the caller passed a copy.
    return Holds(Showcase(), CosmeticCatalog::Find(item.Id));
}

// Does not look at the balance; TrySpend settles that in Buy.
bool PlayerCosmetics::CanBuy(const CosmeticDef& item) { return item.Source == CosmeticSource::Shop && !Owns(&item); }

bool PlayerCosmetics::Buy(const CosmeticDef& item) {
    const GuestAccount::Batch batch;
    // TrySpend must come last, since it takes the money and the earlier checks can still refuse.
    if (!Profile() || !CanBuy(item) || !PlayerWallet::TrySpend(PriceOf(item))) return false;
    // Grant has to come before Equip, which accepts owned items only. The item is not marked as
    // new because the player puts it on at once.
    Grant(&item, false);
    Equip(&item);
    Progression::Count(Stat::CosmeticsBought);
    return true;
}

// Today's discounted items. They are the same for all players, whether or not they own them.
std::vector<const CosmeticDef*> PlayerCosmetics::Showcase() {
    // The day number alone sets the seed: day 100 gives 791917. The picks also depend on the
    // catalogue's order and on the order of the calls below, so changing either changes the
    // showcase for a given day.
    SeededRandom random(DailyRewards::Today() * 7919 + 17);
    std::vector<const CosmeticDef*> showcase;
    const auto pick = [&](const std::function<bool(const CosmeticDef&)>& fits) {
        std::vector<const CosmeticDef*> candidates;
        for (const CosmeticDef& item : CosmeticCatalog::All())
            if (item.Source == CosmeticSource::Shop && fits(item) && !Holds(showcase, &item))
                candidates.push_back(&item);
        // Without candidates no random number is drawn.
        if (candidates.empty()) return false;
        showcase.push_back(candidates[static_cast<std::size_t>(random.Next(static_cast<int>(candidates.size())))]);
        return true;
    };
    const auto isOf = [](CosmeticSlot one, CosmeticSlot other) {
        // Captures by value because the returned lambda outlives the parameters.
        return [=](const CosmeticDef& item) { return item.Slot == one || item.Slot == other; };
    };
    // These four picks give a mix: a hat, an accessory or skin, eyes or a mouth, and something
    // epic or legendary.
    pick(isOf(CosmeticSlot::Hat, CosmeticSlot::Hat));
    pick(isOf(CosmeticSlot::Accessory, CosmeticSlot::Skin));
    pick(isOf(CosmeticSlot::Eyes, CosmeticSlot::Mouth));
    pick([](const CosmeticDef& item) { return item.Rarity == Rarity::Epic || item.Rarity == Rarity::Legendary; });
    // Fills the places of picks that found nothing. It ends when a pick fails, so a shop with
    // fewer than four items gives a shorter list and not an endless loop.
    while (showcase.size() < ShowcaseSize && pick([](const CosmeticDef&) { return true; })) {
    }
    return showcase;
}

std::vector<const CosmeticDef*> PlayerCosmetics::UnlocksAt(int level) {
    std::vector<const CosmeticDef*> items;
    // Matches this exact level; a jump over several levels needs one call for each.
    for (const CosmeticDef& item : CosmeticCatalog::All())
        if (item.Source == CosmeticSource::Level && item.UnlockLevel == level) items.push_back(&item);
    return items;
}

const CosmeticDef* PlayerCosmetics::NextLevelReward(int currentLevel) {
    const CosmeticDef* next = nullptr;
    // Keeps the lowest level above the current one, and the first item in catalogue order on a
    // tie. With the default items, level 8 leads to the flower crown at 10, and from level 30 on
    // the result is null.
    for (const CosmeticDef& item : CosmeticCatalog::All())
        if (item.Source == CosmeticSource::Level && item.UnlockLevel > currentLevel
            && (!next || item.UnlockLevel < next->UnlockLevel))
            next = &item;
    return next;
}

void PlayerCosmetics::GrantLevelRewards(int level) {
    // Covers all levels up to this one, so skipped rewards are caught up. Grant ignores owned
    // items, so calling this again is harmless.
    for (const CosmeticDef& item : CosmeticCatalog::All())
        if (item.Source == CosmeticSource::Level && item.UnlockLevel <= level) Grant(&item, true);
}

void PlayerCosmetics::Repair(PlayerProfile& profile) {
    // Works on the lists directly because Owns and Grant would use the current profile, which need
    // not be this one.
    std::vector<std::string>& owned = profile.Cosmetics;
    std::vector<std::string>& unseen = profile.NewCosmetics;
    // Owned items are cleaned first, since the next step drops new marks for items that are not in
    // that list.
    std::erase_if(owned, [](const std::string& id) { return !CosmeticCatalog::Find(id); });
    std::erase_if(unseen, [&](const std::string& id) { return !CosmeticCatalog::Find(id) || !Holds(owned, id); });
    const int level = PlayerLevel::LevelOf(profile.Xp);
    for (const CosmeticDef& item : CosmeticCatalog::All()) {
        if (item.Source != CosmeticSource::Level || item.UnlockLevel > level || Holds(owned, item.Id)) continue;
        owned.push_back(item.Id);
        if (!Holds(unseen, item.Id)) unseen.push_back(item.Id);
    }
    // Runs after the level rewards are added, so a worn item that was only just restored stays on.
    for (const CosmeticSlot slot : CosmeticCatalog::Slots) {
        std::string& worn = Worn(profile, slot);
        const CosmeticDef* item = CosmeticCatalog::Find(worn);
        const bool isOwned = item && (item->Source == CosmeticSource::Starter || Holds(owned, item->Id));
        // An unknown or empty id gives a null item, which isOwned catches before the slot is read.
        // A hat id stored as eyes is replaced by the default eyes.
        if (!isOwned || item->Slot != slot) worn = CosmeticCatalog::DefaultId(slot);
    }
}

void PlayerCosmetics::ResetStatics() { Changed.Clear(); }
