/*
 * Builds the collection page and keeps it current: one tab holds the creature tiles and a detail
 * card, the other the colour tiles, while the lobby previews the choice. A choice arrives through
 * Select or PickColor, and RefreshAll then redraws the tiles and the card from NorbleCollection
 * and PlayerLook, whose Changed events lead there too. Update handles motion: it steps the
 * springs, moves the badges and fits the hero and the hint beside the panel. It uses the panel,
 * the card and the hint without a check, so Build has to run first.
 */
#include "game/screens/collection/NorblesPage.h"

#include "engine/ui/Canvas.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <cmath>

namespace {
// The tab pages start 100 below the top of the panel, so a height of 596 leaves 712 - 100 - 596 =
// 16 free at the bottom.
constexpr Vec2 PanelSize{940, 712}, TabSize{900, 596};
constexpr Color Shade{0.08f, 0.03f, 0.24f, 0.55f};
} // namespace

Task<> NorblesPage::Prepare(const MainMenu&) {
    for (const char* color : {"Red", "Ink"}) co_await UiKit::Prepare(KitShape::Pill, color);
    for (const char* color : {"Red", "Purple"}) co_await UiKit::Prepare(KitShape::Fill, color);
    co_await SkinCatalog::PreparePortraits();
    co_await UiIcons::Prepare({UiIcon::Palette, UiIcon::Sparkle, UiIcon::Aura, UiIcon::Eye, UiIcon::RoleControl,
                               UiIcon::AbilityWave, UiIcon::ArrowUp, UiIcon::ArrowDown, UiIcon::Merge, UiIcon::Egg});
}

void NorblesPage::Build(RectTransform& frame, Vec2) {
    // The shade is a child of the root, not of the frame: it hangs on the right edge, 1250 wide
    // and as tall as the root. It moves to the back so that it doesn't cover the page's own
    // content.
    Image& shade = Ui::CreateImage("Shade", Root(), MenuUi::HorizontalFade(0, 1), Shade, {});
    shade.Rect().SetAnchors({1, 0}, {1, 1});
    shade.Rect().SetOffsets({-1250, 0}, {0, 0});
    shade.Object().MoveToBack();
    UiCoverScreen::Add(shade.Rect(), CoverEdges::Right | CoverEdges::Bottom | CoverEdges::Top);

    panel = MenuUi::Panel("Panel", frame, UiArt::CardStyle, Ui::At(Ui::Right, {0, 0}, PanelSize));
    tabs = UiTabs::Create("Tabs", *panel,
                          {{"norbles.tab.norbles", UiIcon::Norble}, {"norbles.tab.colors", UiIcon::Palette}},
                          Ui::At(Ui::Top, {0, -26}, {540, 62}));
    const UiPlace below = Ui::At(Ui::Top, {0, -100}, TabSize);
    RectTransform& classes = Ui::CreateRect("Classes", *panel, below);
    RectTransform& colors = Ui::CreateRect("Colors", *panel, below);
    // These indices follow the order of the tabs passed to Create above. ShowClass and ShowColors
    // rely on them too: 0 is creatures, 1 is colours.
    tabs->SetPage(0, classes);
    tabs->SetPage(1, colors);
    for (const NorbleClassDef& def : NorbleClasses::All()) AddClassTile(classes, def);
    BuildCard(classes);
    Ui::CreateLocLabel("Note", colors, "norbles.colors_note", {UiTheme::BodyOnDark(), 21, Ui::Centered, 0.7f},
                       {.Anchor = Ui::Top, .Position = {0, -18}, .Size = {860, 34}});
    for (const ColorDef& color : SkinCatalog::Colors()) AddColorTile(colors, color);

    hint = MenuUi::Chip("Hint", Root(), {UiIcon::Forward, "wardrobe.drag_hint", UiArt::Dark, 22},
                        {.Anchor = Ui::BottomLeft, .Pivot = Ui::Bottom, .Position = {300, 24}, .Size = {320, 44}})
               .Root;

    // Both handlers run RefreshAll, which touches the tiles and the card, so they are added after
    // those exist. The Select below draws the first state; with user = false, no tile hops for it.
    NorbleCollection::Changed.Add(this, [this] { RefreshAll(); });
    PlayerLook::Changed.Add(this, [this] { RefreshAll(); });
    Select(&NorbleClasses::OrDefault(PlayerLook::StyleId()), false);
}

void NorblesPage::OnClosing() {
    if (LobbyStage* lobby = Menu().Lobby()) lobby->EndPreview();
}

// If Find returns null for the id, the creature tab still opens, but Select returns early and the
// selection stays as it was.
void NorblesPage::ShowClass(std::string_view id) {
    if (tabs) tabs->Select(0, true);
    Select(NorbleClasses::Find(id), true);
}

void NorblesPage::ShowColors() {
    if (tabs) tabs->Select(1);
}

void NorblesPage::Select(const NorbleClassDef* def, bool user) {
    if (!def) return;
    // exchange stores the new selection and returns the old one. A second press on the same tile
    // therefore makes the tile pop again, but leaves the card still.
    const bool isAnother = std::exchange(selected, def) != def;
    if (user) {
        for (Tile& tile : tiles) {
            if (tile.Def != def) continue;
            // A push to the spring's velocity is enough here: Animate steps the spring back to 1
            // over the next frames. Tiles of creatures that the player doesn't own pop too, but
            // their mascot doesn't react.
            tile.Pop.Velocity += 4;
            if (!NorbleCollection::Owns(def->Id)) continue;
            tile.Mascot->Happy(1);
            tile.Mascot->Hop(480);
        }
        if (isAnother) cardPop.Velocity -= 2.2f;
    }
    // Has to come before RefreshAll, so that the tiles are redrawn with this creature already
    // marked as seen.
    NorbleCollection::MarkSeen(def->Id);
    PreviewSelected();
    RefreshAll();
}

void NorblesPage::PreviewSelected() {
    LobbyStage* lobby = Menu().Lobby();
    // While the page closes, no new preview may start, because OnClosing ends the preview and
    // nothing here would end another one.
    if (!lobby || !selected || IsClosing()) return;
    // The level is raised to at least 1, so a creature with level 0 is previewed as it looks at
    // level 1.
    lobby->Preview(selected->Id, PlayerLook::ColorId(), std::max(NorbleCollection::LevelOf(selected->Id), 1),
                   NorbleCollection::WearsVariant(selected->Id));
}

void NorblesPage::RefreshAll() {
    for (Tile& tile : tiles) RefreshClassTile(tile, selected);
    for (Tile& tile : colorTiles) RefreshColorTile(tile);
    RefreshCard();
}

void NorblesPage::PickColor(Tile& tile) {
    const ColorDef* color = SkinCatalog::FindColor(tile.ColorId);
    if (!color) return;
    tile.Pop.Velocity += 4;
    // A locked colour returns here, before SetColor and the preview: the player gets a toast with
    // the required level, and the look stays unchanged.
    if (!PlayerLook::IsColorUnlocked(color)) {
        tile.Mascot->Surprised(0.6f);
        return UiToasts::ShowKey("norbles.color_locked", ToastKind::Warning, {color->UnlockLevel});
    }
    tile.Mascot->Happy(1);
    tile.Mascot->Hop(480);
    PlayerLook::SetColor(color->Id);
    // The preview switches to the starter creature, whichever creature is selected, because the
    // colours belong to the starter. The selection itself doesn't change.
    const std::string& starter = NorbleClasses::Config().StarterClass;
    if (LobbyStage* lobby = Menu().Lobby())
        lobby->Preview(starter, color->Id, std::max(NorbleCollection::LevelOf(starter), 1), false);
    UiToasts::ShowKey("norbles.color_toast", ToastKind::Success, {LocKey{color->NameKey()}});
}

void NorblesPage::Update() {
    MenuPage::Update();
    if (IsClosing()) return;
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    FrameHero();
    Animate(tiles, dt);
    Animate(colorTiles, dt);
    card->SetScale(cardPop.Step(1, 320, 16, dt));
}

// Centres the hero and the hint in the space to the left of the panel.
void NorblesPage::FrameHero() {
    const Vec2 corner = panel->LocalRect().Min();
    const float wide = Root().Root() ? Root().Root()->Rect().ScreenRect().Width : 0;
    // The focus area ends at the panel's left edge, as a fraction of the screen's width. With the
    // edge at 900 of 2000 pixels that is 0.45; the limits 0.22 and 0.75 catch extreme layouts. The
    // test for wide avoids a division by zero.
    if (LobbyStage* lobby = Menu().Lobby(); lobby && wide > 0)
        lobby->SetFocusArea(0, Clamp(panel->ToScreen(corner).x / wide, 0.22f, 0.75f));
    // Convert measures from the middle of the root, so half its width is added. In a root 1600
    // wide with the edge at -140, 660 is free and the hint's middle goes to 330. The minimum of
    // 170 keeps the 320 wide hint 10 away from the left edge.
    const float free = panel->Convert(corner, Root()).x + Root().Size().x / 2;
    hint->SetPosition({std::max(170.0f, free / 2), hint->Position().y});
}

void NorblesPage::Animate(std::vector<Tile>& list, float dt) {
    float place = 0;
    for (Tile& tile : list) {
        // The tiles grow one after another: tile 10 starts at 0.1 + 0.35 = 0.45 s and is done at
        // 0.8 s. The first argument is negative before the start and exceeds 1 afterwards. The
        // spring is multiplied in, so a press can pop a tile while it still grows.
        const float grown = UiAnim::EaseOutBack((clock - 0.1f - 0.035f * place) / 0.35f, 2);
        tile.Root->SetScale(grown * tile.Pop.Step(1, 380, 12, dt));
        tile.Frame->SetTint(Color::White.WithAlpha(0.85f + 0.15f * std::sin(5 * clock)));
        // The absolute value of the sine turns the swing into a bounce between 12 and 18. Adding
        // place shifts the phase, so that neighbouring badges don't move in step.
        if (tile.MergeBadge) tile.MergeBadge->SetPosition({-12, 12 + 6 * std::abs(std::sin(4 * clock + place))});
        if (tile.NewBadge) tile.NewBadge->SetScale(1 + 0.08f * std::sin(6 * clock + place));
        ++place;
    }
}

std::string NorblesPage::FormatPercent(float fraction) {
    const float percent = fraction * 100;
    // The tolerance of 0.01 absorbs rounding errors of the multiplication, so 0.06 gives "6".
    // 0.025 gives "2.5", and 0.125 gets no decimal because 12.5 isn't below 10.
    const bool hasTenths = percent < 10 && std::abs(percent - std::nearbyint(percent)) > 0.01f;
    const std::string number = Loc::Culture().Show(percent, hasTenths ? "0.#" : "0");
    // Turkish puts the percent sign in front of the number: "%6".
    return Loc::CurrentCode() == "tr" ? "%" + number : number + "%";
}
