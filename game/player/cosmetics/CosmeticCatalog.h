#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "game/player/Price.h"
#include "game/player/Rarity.h"

#include <string>
#include <string_view>
#include <vector>

class Mesh;
class RecordFields;
class Sprite;
enum class UiIcon;

enum class CosmeticSlot { Hat, Accessory, Eyes, Mouth, Skin };
enum class CosmeticSource { Starter, Shop, Level };
enum class PartMotion { None, Spin, Sway };
enum class EyeDesign {
    Classic,
    Dot,
    Sparkle,
    Cat,
    Sleepy,
    Lashes,
    Angry,
    Heart,
    Googly,
    Monster,
    Robot,
    Button,
    Hypno
};
enum class MouthDesign { Smile, Big, Cat, Grin, Fangs, Tongue, Buck, Shark, Kiss };
enum class SkinPattern {
    None,
    Dots,
    Hearts,
    Stars,
    Sprinkles,
    Stripes,
    Cow,
    Tiger,
    Watermelon,
    Rainbow,
    Camo,
    Checker,
    Flowers,
    Disco
};

// An item that a creature can wear. Shared and read-only.
struct CosmeticDef {
    std::string Id; // such as "hat.party" for a party hat
    CosmeticSlot Slot = CosmeticSlot::Hat;
    ::Rarity Rarity = ::Rarity::Common;
    int Order = 0; // position within its slot's list
    CosmeticSource Source = CosmeticSource::Shop;
    ::Price Price;
    int UnlockLevel = 0;
    std::string Model, Part; // mesh names, for hats and accessories only
    PartMotion Motion = PartMotion::None;
    Vec3 PartPivot{0.0f};
    float MotionSpeed = 1, Scale = 1, Latitude = 4.3f;
    bool Hover = false;
    float Jiggle = 1;
    EyeDesign Eyes = EyeDesign::Classic;
    MouthDesign Mouth = MouthDesign::Smile;
    SkinPattern Pattern = SkinPattern::None;
    Color ColorA, ColorB, ColorC;
    float PatternScale = 1, PatternStrength = 0.9f, PatternGlow = 0;
    Vec2 PatternScroll{0.0f};
    std::string Icon, Worn; // resource paths of pictures: the item alone, and worn by a creature

    std::string NameKey() const { return "cos." + Id; }
    bool IsModel() const { return Slot == CosmeticSlot::Hat || Slot == CosmeticSlot::Accessory; }
    void Describe(RecordFields& field);
};

// The items one creature wears. An empty id means none, or the default eyes or mouth.
struct CosmeticLook {
    std::string Hat, Accessory, Eyes, Mouth, Skin;

    static CosmeticLook None() { return {}; }
    const std::string& Get(CosmeticSlot slot) const;
    CosmeticLook With(CosmeticSlot slot, std::string id) const;
    const CosmeticDef* Def(CosmeticSlot slot) const;
    ::EyeDesign EyeDesign() const;
    ::MouthDesign MouthDesign() const;
    bool SameAs(const CosmeticLook& other) const { return *this == other; }
    bool operator==(const CosmeticLook&) const = default;
};

namespace CosmeticCatalog {
inline constexpr std::string_view Folder = "Quorbel/Cosmetics/Items";
inline constexpr int SlotCount = 5;
inline constexpr std::string_view ClassicEyes = "eyes.classic";
inline constexpr std::string_view ClassicMouth = "mouth.smile";
inline constexpr CosmeticSlot Slots[] = {CosmeticSlot::Hat, CosmeticSlot::Accessory, CosmeticSlot::Eyes,
                                         CosmeticSlot::Mouth, CosmeticSlot::Skin};

const std::vector<CosmeticDef>& All(); // all items, sorted by slot, then by Order
const CosmeticDef* Find(std::string_view id);
std::vector<const CosmeticDef*> OfSlot(CosmeticSlot slot);
bool CanBeEmpty(CosmeticSlot slot);
std::string DefaultId(CosmeticSlot slot); // item worn by default; empty if the slot can be empty
std::string SlotKey(CosmeticSlot slot);
std::string SlotNameKey(CosmeticSlot slot);
UiIcon SlotIcon(CosmeticSlot slot);
std::string SourceText(const CosmeticDef& item);
Mesh* MeshOf(std::string_view name);
Sprite* Icon(const CosmeticDef* item);
Sprite* Worn(const CosmeticDef* item);
void ResetStatics();
} // namespace CosmeticCatalog

namespace CosmeticDefaults {
std::vector<CosmeticDef> Create();
}
