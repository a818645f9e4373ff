/*
 * Loads the cosmetic items on first use, sorts them and answers questions about them until
 * ResetStatics() drops the list. One table row per slot ties a slot to its texts, icon, default
 * item and the CosmeticLook member with the worn id, so the look and the catalogue use the same
 * lookup. A CosmeticLook holds only ids; Def() turns them into items through Find(). Pictures come
 * from two sprite caches, one for icons and one for worn items.
 */
#include "game/player/cosmetics/CosmeticCatalog.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/render/Mesh.h"
#include "game/player/DataFiles.h"
#include "game/player/Lists.h"
#include "game/player/cosmetics/WornPictures.h"
#include "game/scene/ArtLibrary.h"
#include "game/ui/art/SpriteCache.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/text/Loc.h"

#include <tuple>

namespace {
struct SlotRow {
    const char *TabKey, *NameKey;
    UiIcon Icon;
    std::string_view Default;
    // A pointer to a member lets Get() and With() reach the right string by slot, without a
    // switch.
    std::string CosmeticLook::* Worn;
};
// Indexed by the slot's number, so the rows must stay in the order of CosmeticSlot. The slots with
// an empty default are those that CanBeEmpty() allows.
constexpr SlotRow Rows[CosmeticCatalog::SlotCount] = {
    {"wardrobe.tab.hats", "wardrobe.slot.hat", UiIcon::Hat, {}, &CosmeticLook::Hat},
    {"wardrobe.tab.accessories", "wardrobe.slot.accessory", UiIcon::Glasses, {}, &CosmeticLook::Accessory},
    {"wardrobe.tab.eyes", "wardrobe.slot.eyes", UiIcon::Eye, CosmeticCatalog::ClassicEyes, &CosmeticLook::Eyes},
    {"wardrobe.tab.mouths", "wardrobe.slot.mouth", UiIcon::Mouth, CosmeticCatalog::ClassicMouth, &CosmeticLook::Mouth},
    {"wardrobe.tab.skins", "wardrobe.slot.skin", UiIcon::Pattern, {}, &CosmeticLook::Skin},
};

// An unknown slot falls back to the last row, the skin.
const SlotRow& RowOf(CosmeticSlot slot) {
    // The unsigned conversion makes a negative number huge, so one comparison catches values
    // outside either end.
    const auto row = static_cast<std::size_t>(slot);
    return Rows[row < CosmeticCatalog::SlotCount ? row : CosmeticCatalog::SlotCount - 1];
}

// Empty means not loaded yet.
std::optional<std::vector<CosmeticDef>> loaded;
constexpr const char* Missing = "[Quorbel] Kozmetik görseli yok: Resources/";
SpriteCache icons(Missing, {0.5f, 0.5f}, SpriteCache::Use::Menu), worn(Missing);

std::vector<CosmeticDef> Load() {
    std::vector<CosmeticDef> items = DataFiles::Load<CosmeticDef>(CosmeticCatalog::Folder);
    if (items.empty()) {
        Log::Warning("[Quorbel] Kozmetik asset'leri yok (Resources/Quorbel/Cosmetics/Items); varsayılanlar "
                     "kullanılıyor.");
        // Without data files the built-in items step in, and they are sorted like loaded ones.
        items = CosmeticDefaults::Create();
    }
    std::sort(items.begin(), items.end(), [](const CosmeticDef& one, const CosmeticDef& other) {
        // Compares the slot first and the order within it second. Items equal in both have no
        // guaranteed order, because std::sort is not stable.
        return std::tie(one.Slot, one.Order) < std::tie(other.Slot, other.Order);
    });
    return items;
}

const Statics::Entry reset{&CosmeticCatalog::ResetStatics};
} // namespace

const std::string& CosmeticLook::Get(CosmeticSlot slot) const { return this->*RowOf(slot).Worn; }

// Changes a copy and returns it; the look it is called on stays as it was.
CosmeticLook CosmeticLook::With(CosmeticSlot slot, std::string id) const {
    CosmeticLook look = *this;
    look.*RowOf(slot).Worn = std::move(id);
    return look;
}

// Null if the slot is empty or the id is not in the catalogue, so callers need a fallback, as the
// two design getters below have.
const CosmeticDef* CosmeticLook::Def(CosmeticSlot slot) const { return CosmeticCatalog::Find(Get(slot)); }

::EyeDesign CosmeticLook::EyeDesign() const {
    const CosmeticDef* item = Def(CosmeticSlot::Eyes);
    return item ? item->Eyes : ::EyeDesign::Classic;
}

::MouthDesign CosmeticLook::MouthDesign() const {
    const CosmeticDef* item = Def(CosmeticSlot::Mouth);
    return item ? item->Mouth : ::MouthDesign::Smile;
}

// Destroys the item list, so pointers from Find(), OfSlot() and Def() must not be kept beyond this
// call. The next All() loads again.
void CosmeticCatalog::ResetStatics() {
    loaded.reset();
    icons.Clear();
    worn.Clear();
}

const std::vector<CosmeticDef>& CosmeticCatalog::All() {
    if (!loaded) loaded = Load();
    return *loaded;
}

// An empty id means that nothing is worn, and is answered without loading the catalogue.
const CosmeticDef* CosmeticCatalog::Find(std::string_view id) { return id.empty() ? nullptr : FindById(All(), id); }

// Keeps the catalogue's order and returns pointers into its list, not copies.
std::vector<const CosmeticDef*> CosmeticCatalog::OfSlot(CosmeticSlot slot) {
    std::vector<const CosmeticDef*> items;
    for (const CosmeticDef& item : All())
        if (item.Slot == slot) items.push_back(&item);
    return items;
}

bool CosmeticCatalog::CanBeEmpty(CosmeticSlot slot) {
    return slot == CosmeticSlot::Hat || slot == CosmeticSlot::Accessory || slot == CosmeticSlot::Skin;
}
std::string CosmeticCatalog::DefaultId(CosmeticSlot slot) { return std::string(RowOf(slot).Default); }
std::string CosmeticCatalog::SlotKey(CosmeticSlot slot) { return RowOf(slot).TabKey; }
std::string CosmeticCatalog::SlotNameKey(CosmeticSlot slot) { return RowOf(slot).NameKey; }
UiIcon CosmeticCatalog::SlotIcon(CosmeticSlot slot) { return RowOf(slot).Icon; }

std::string CosmeticCatalog::SourceText(const CosmeticDef& item) {
    switch (item.Source) {
    case CosmeticSource::Starter:
        return Loc::Get("wardrobe.source.starter");
    case CosmeticSource::Shop:
        return Loc::Get("wardrobe.source.shop");
    case CosmeticSource::Level:
        break;
    }
    // Level items arrive here through the break, and so would a source value that has no case.
    return Loc::Format("wardrobe.source.level", {item.UnlockLevel});
}

// Finds a mesh by its exact name. The result is null for an empty name, without an art library or
// if no usable mesh matches.
Mesh* CosmeticCatalog::MeshOf(std::string_view name) {
    const ArtLibrary* library = name.empty() ? nullptr : ArtLibrary::Instance();
    if (!library) return nullptr;
    for (const auto& mesh : library->Cosmetics)
        if (ArtLibrary::IsUsable(mesh.get()) && mesh->Name() == name) return mesh.get();
    return nullptr;
}

Sprite* CosmeticCatalog::Icon(const CosmeticDef* item) { return item ? icons.Load(item->Icon) : nullptr; }
Sprite* CosmeticCatalog::Worn(const CosmeticDef* item) { return item ? worn.Load(item->Worn) : nullptr; }
// Takes the look by value, so the coroutine has its own copy while it is suspended; a reference
// could outlive the caller's object.
Task<> CosmeticCatalog::PrepareWorn(CosmeticLook look) {
    // Prepares the hat first and then the accessory, each awaited before the next; an empty slot
    // is skipped.
    for (const CosmeticSlot slot : {CosmeticSlot::Hat, CosmeticSlot::Accessory})
        if (const CosmeticDef* item = look.Def(slot)) co_await worn.Prepare(item->Worn);
}

void CosmeticDef::Describe(RecordFields& field) {
    field("Id", Id);
    // Enum fields pass a third argument, which for Currency is its last value. Check it when
    // values are added to an enum.
    field("Slot", Slot, CosmeticSlot::Skin);
    field("Rarity", Rarity, ::Rarity::Legendary);
    field("Order", Order);
    field("Source", Source, CosmeticSource::Level);
    // The price is stored as two plain fields, a currency and an amount.
    field("PriceCurrency", Price.Currency, Currency::Kristal);
    field("PriceAmount", Price.Amount);
    field("UnlockLevel", UnlockLevel);
    field("Model", Model);
    field("Part", Part);
    field("Motion", Motion, PartMotion::Sway);
    DataFiles::Describe(field, "PartPivot", PartPivot);
    field("MotionSpeed", MotionSpeed);
    field("Scale", Scale);
    field("Latitude", Latitude);
    field("Hover", Hover);
    field("Jiggle", Jiggle);
    field("Eyes", Eyes, EyeDesign::Hypno);
    field("Mouth", Mouth, MouthDesign::Kiss);
    field("Pattern", Pattern, SkinPattern::Disco);
    DataFiles::Describe(field, "ColorA", ColorA);
    DataFiles::Describe(field, "ColorB", ColorB);
    DataFiles::Describe(field, "ColorC", ColorC);
    field("PatternScale", PatternScale);
    field("PatternStrength", PatternStrength);
    field("PatternGlow", PatternGlow);
    DataFiles::Describe(field, "PatternScroll", PatternScroll);
    field("Icon", Icon);
    field("Worn", Worn);
}
