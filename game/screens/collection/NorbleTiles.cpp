// The tiles of the collection: one for each creature, and one for each colour.

#include "game/menu/MenuUi.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
constexpr Vec2 TileSize{196, 128}, ColorTileSize{170, 196};
constexpr float Rim = 16; // twice the width of the selected tile's frame, in layout units
constexpr Color NoStar{0.2f, 0.12f, 0.4f, 0.55f};

// Adds the golden frame of the selected tile.
Image& AddFrame(RectTransform& tile) {
    UiArt::PillStyle gold = UiArt::Gold;
    gold.Shadow = Color::Clear;
    // Adds 8 units on each side, so a tile of 196 by 128 gets a halo of 212 by 144. The image is
    // larger still by the sprite's padding, so that the painted edge lands on the halo.
    const Vec2 size = tile.Size() + Rim;
    RectTransform& halo = Ui::CreateRect("Halo", tile, {.Size = size});
    Image& frame =
        Ui::CreateImage("Frame", halo, UiArt::Pill(size, 34, gold), Color::White, {.Size = size + 2 * UiArt::Padding});
    frame.SetSliced(true, UiKit::Density);
    return frame;
}

UiButton& AddBody(RectTransform& tile, const UiArt::PillStyle& style) {
    UiButton& button = Ui::CreateButton("Card", tile, {{}, style}, {.Size = tile.Size()});
    button.Jelly->SetShape(KitShape::Bean);
    return button;
}

// Makes a round badge centred near a corner of the tile. A ball 38 wide placed 10 inside the
// corner sticks out by 9, hence the UiOverhang.
RectTransform& AddBall(std::string name, RectTransform& tile, const UiArt::PillStyle& style, float diameter,
                       UiIcon icon, float iconSize, Vec2 corner, Vec2 position) {
    RectTransform& ball =
        Ui::CreateDisc(std::move(name), tile, style, {.Anchor = corner, .Position = position, .Size = Vec2(diameter)})
            .Rect();
    ball.Object().Add<UiOverhang>();
    Ui::CreateIcon("Icon", ball, icon, {.Position = {0, 1}, .Size = Vec2(iconSize)});
    return ball;
}

void Show(const Ref<RectTransform>& part, bool on) { part->Object().SetActive(on); }
void Show(const Ref<Label>& part, bool on) { part->Object().SetActive(on); }

// Counts the copies that can still merge: all below the highest level.
int CopiesOf(std::string_view id) {
    int copies = 0;
    // Copies at the highest level are left out, so with five levels this adds up levels 1 to 4.
    for (int level = 1; level < NorbleClasses::MaxLevel(); ++level) copies += NorbleCollection::CountAt(id, level);
    return copies;
}
} // namespace

void NorblesPage::AddClassTile(RectTransform& page, const NorbleClassDef& def) {
    // The place follows from the number of tiles so far, two in a row. The third tile sees a size
    // of 2, so it gets column 0 and row 1, at x 112 and y -208.
    const auto column = static_cast<float>(tiles.size() % 2), row = static_cast<float>(tiles.size() / 2);
    const UiArt::PillStyle& rarity = SkinCatalog::RarityStyle(def.Rarity);
    Tile tile{.Def = &def};
    RectTransform& root = Ui::CreateRect(
        "Tile_" + def.Id, page,
        {.Anchor = Ui::TopLeft, .Position = {98 + 14 + 208 * column, -4 - 64 - 140 * row}, .Size = TileSize});
    tile.Root = root;
    // The frame is a filled shape, so it is added before the body, which covers all but its outer
    // edge.
    tile.Frame = AddFrame(root);
    UiButton& button = AddBody(root, MenuUi::TileOf(rarity));
    tile.Button = button;
    // Refers to the definition itself, as tile.Def does, so it must live as long as the page.
    button.Clicked = [this, &def] { Select(&def, true); };

    RectTransform& content = *button.Content;
    // Widgets placed from the bottom are raised by it, so that they stand on the face of the
    // button and not on its edge.
    const float lip = button.Jelly->LipUnits(); // height of the button's visible front edge
    Ui::CreateImage("Glow", content, BootArt::SoftDisc(), Color::White.WithAlpha(0.32f),
                    {.Anchor = Ui::Left, .Position = {58, 6}, .Size = {150, 110}});
    RectTransform& stand = Ui::CreateRect("Stand", content, {.Anchor = Ui::BottomLeft, .Position = {58, 24 + lip / 2}});
    // Starts without a portrait; RefreshClassTile sets the body, which depends on the player's
    // colour and variant.
    tile.Mascot = BootMascot::Create("Mascot", stand, nullptr, Color::White, 112, {0, 0});
    tile.Unknown = Ui::CreateLabel("Unknown", content, "?", {UiTheme::TitleLook(), 58},
                                   {.Anchor = Ui::Left, .Position = {58, 12}, .Size = Vec2(80)})
                       .Rect();
    tile.Name =
        Ui::CreateLocLabel("Name", content, def.NameKey(), {UiTheme::ButtonLook(rarity), 25, Ui::LeftOnCapitals, 0.49f},
                           {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {108, 26}, .Size = {75, 34}});
    // One star for each level. They are 19 wide but 16 apart, so neighbours overlap by 3.
    for (int level = 0; level < NorbleClasses::MaxLevel(); ++level)
        tile.Stars.emplace_back(Ui::CreateImage(
            "Star", content, UiArt::Star(), Color::White,
            {.Anchor = Ui::BottomLeft, .Position = {26 + 16 * static_cast<float>(level), 12 + lip}, .Size = Vec2(19)}));
    const MenuUi::ChipParts copies =
        MenuUi::Chip("CopiesChip", content, {UiIcon::Norble, {}, UiArt::Dark, 19},
                     {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {108, -10}, .Size = {70, 30}});
    // Keeps just the text; RefreshClassTile reaches the chip itself as the parent of this label.
    tile.Copies = copies.Text;
    const MenuUi::ChipParts lock =
        MenuUi::Chip("Lock", content, {UiIcon::None, {}, UiArt::Glass, 15},
                     {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {94, -12}, .Size = {88, 30}});
    tile.Lock = lock.Root;
    tile.LockText = lock.Text;

    tile.Equipped = AddBall("Equipped", root, UiArt::Green, 38, UiIcon::Check, 20, Ui::TopRight, {-10, -10});
    tile.NewBadge = MenuUi::Chip("New", root, {UiIcon::None, "norbles.new", UiArt::Red, 18},
                                 {.Anchor = Ui::TopLeft, .Position = {26, -4}, .Size = {76, 30}})
                        .Root;
    tile.NewBadge->SetRotation(8);
    tile.NewBadge->Object().Add<UiOverhang>();
    tile.MergeBadge = AddBall("Merge", root, UiArt::Gold, 40, UiIcon::ArrowUp, 22, Ui::BottomRight, {-12, 12});
    // Comes last, because the count of tiles decides the next place and `tile` is empty after the
    // move.
    tiles.push_back(std::move(tile));
}

void NorblesPage::AddColorTile(RectTransform& page, const ColorDef& color) {
    const std::size_t index = colorTiles.size();
    // Four in a row, centred on the page: x is -282, -94, 94 or 282. Index 5 gives column 1 and
    // row 1, at y -378.
    const auto column = static_cast<float>(index % 4), row = static_cast<float>(index / 4);
    Tile tile{.ColorId = color.Id};
    RectTransform& root =
        Ui::CreateRect("Color_" + color.Id, page,
                       {.Anchor = Ui::Top, .Position = {-282 + 188 * column, -158 - 220 * row}, .Size = ColorTileSize});
    tile.Root = root;
    tile.Frame = AddFrame(root);
    UiButton& button = AddBody(root, UiArt::Purple);
    tile.Button = button;
    // Looks the tile up by index at the click. A reference to it could dangle, since adding more
    // tiles may move the earlier ones in memory.
    button.Clicked = [this, index] { PickColor(colorTiles[index]); };

    RectTransform& content = *button.Content;
    Ui::CreateImage("Glow", content, BootArt::SoftDisc(), Color::White.WithAlpha(0.35f),
                    {.Position = {0, 18}, .Size = {170, 140}});
    // The portrait depends on the colour alone, so it is set here once and RefreshColorTile leaves
    // it.
    tile.Mascot = BootMascot::Create("Mascot", content, SkinCatalog::ColorPortrait(color), color.Tint, 150, {0, -27});
    const float foot = button.Jelly->LipUnits();
    tile.Name = Ui::CreateLocLabel(
        "Name", content, color.NameKey(), {UiTheme::ButtonLook(UiArt::Purple), 23, Ui::OnCapitals, 0.6f},
        {.Anchor = Ui::Bottom, .Position = {0, 20 + foot}, .Size = {ColorTileSize.x - 24, 32}});
    RectTransform& lock = Ui::CreateRect("Lock", content, {});
    Ui::Stretch(lock, -6);
    lock.SetOffsets({6, 6 + foot}, {-6, -6});
    // Must match the offsets above: 6 off each side, plus the button's front edge at the bottom.
    // With an edge of 10 the shade is 158 by 174.
    const Vec2 shade = ColorTileSize - Vec2(12, 12 + foot);
    Ui::CreateImage("Shade", lock, UiArt::SolidPill(Vec2(50), 24), {0.06f, 0.02f, 0.18f, 0.42f}, {.Size = shade})
        .SetSliced(true, UiKit::Density);
    const MenuUi::ChipParts level =
        MenuUi::Chip("Level", lock, {UiIcon::Lock, {}, UiArt::Glass, 21},
                     {.Anchor = Ui::Bottom, .Position = {0, 15}, .Size = {ColorTileSize.x - 26, 36}});
    // The level needed is fixed for a colour, so the text is bound here and a refresh just shows
    // or hides it.
    LocalizedText::Bind(level.Text, "wardrobe.level_short", {color.UnlockLevel});
    tile.Lock = lock;
    tile.LockText = level.Text;
    tile.Equipped = AddBall("Equipped", root, UiArt::Green, 38, UiIcon::Check, 20, Ui::TopRight, {-10, -10});
    colorTiles.push_back(std::move(tile));
}

// Takes tiles made by AddClassTile; those for colours have no Def.
void NorblesPage::RefreshClassTile(Tile& tile, const NorbleClassDef* selected) {
    const NorbleClassDef& def = *tile.Def;
    const int level = NorbleCollection::LevelOf(def.Id);
    const bool owned = level > 0, variant = NorbleCollection::WearsVariant(def.Id);
    // The portrait uses the colour the player wears now, so a change of colour affects these tiles
    // too.
    const std::string color = PlayerLook::ColorId();
    tile.Mascot->SetBody(NorbleClasses::Portrait(def.Id, color, variant),
                         NorbleClasses::Accent(def.Id, color, variant));
    tile.Mascot->SetSilhouette(!owned);
    tile.Mascot->StarEyes = NorbleClasses::HasStarEyes(level);
    Show(tile.Unknown, !owned);
    Show(tile.Lock, !owned);
    if (!owned) {
        // Prefers a shorter rarity name for the narrow chip if the current texts have one, and
        // otherwise uses the full name.
        const std::string rarity = SkinCatalog::RarityKey(def.Rarity), shorter = rarity + ".short";
        LocalizedText::Bind(*tile.LockText, Loc::Has(shorter) ? shorter : rarity);
    }
    for (int star = 0; star < std::ssize(tile.Stars); ++star) {
        Image& image = *tile.Stars[static_cast<std::size_t>(star)];
        image.Object().SetActive(owned);
        // At level 3 the stars with index 0 to 2 are bright and the others dim.
        image.SetTint(star < level ? Color::White : NoStar);
    }
    const int copies = CopiesOf(def.Id);
    // Hides the whole chip, not just its text. A single copy needs no count.
    tile.Copies->Object().Parent()->SetActive(owned && copies > 1);
    tile.Copies->SetText(fmt::format("×{}", copies));
    Show(tile.Equipped, owned && PlayerLook::StyleId() == def.Id);
    // The badge gives way on the selected tile, even while the creature still counts as new.
    Show(tile.NewBadge, NorbleCollection::IsNew(def.Id) && &def != selected);
    Show(tile.MergeBadge, NorbleCollection::CanMerge(def.Id));
    // Compares addresses, so `selected` must point to the same definition as the tile and not to a
    // copy.
    tile.Frame->SetEnabled(&def == selected);
}

void NorblesPage::RefreshColorTile(Tile& tile) {
    const ColorDef* color = SkinCatalog::FindColor(tile.ColorId);
    // A colour that is not in the catalogue counts as unlocked.
    const bool locked = color && PlayerLevel::Level() < color->UnlockLevel;
    Show(tile.Lock, locked);
    // The name and the level chip take up the same strip at the bottom, so one replaces the other.
    Show(tile.Name, !locked);
    const bool worn = PlayerLook::ColorId() == tile.ColorId;
    Show(tile.Equipped, worn);
    // Here the frame marks the colour that is worn, whereas on creature tiles it marks the
    // selection.
    tile.Frame->SetEnabled(worn);
}
