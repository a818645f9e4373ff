/*
 * Shows one cosmetic on a disc in front of turning rays, with its name, slot and rarity below, on
 * a card in the colour of its rarity. The bound text and the wear button keep a reference to the
 * item and use it after Open has returned, so callers must pass a definition that outlives the
 * popup, not a temporary.
 */
#include "game/screens/progress/NewCosmeticPopup.h"

#include "game/menu/MenuUi.h"
#include "game/menu/UiTickers.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/screens/CosmeticArt.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

UiPopup& NewCosmeticPopup::Open(const CosmeticDef& item) {
    constexpr Vec2 Middle{0, -120};
    const UiArt::PillStyle& color = SkinCatalog::RarityStyle(item.Rarity);
    UiPopup& popup = UiPopup::Open("NewCosmetic", "progress.new_cosmetic", MenuUi::CardOf(color), {640, 560}, 96);
    RectTransform& body = popup.Body();
    const auto below = [](Vec2 position, Vec2 size) {
        return UiPlace{.Anchor = Ui::Top, .Position = position, .Size = size};
    };
    Ui::CreateImage("Rays", body, UiArt::Rays(), {1, 0.95f, 0.7f, 0.5f}, below(Middle, Vec2(480)))
        .Object()
        .Add<UiSpinner>()
        .Speed = -16;

    RectTransform& slot = Ui::CreateRect("Slot", body, below(Middle, Vec2(220)));
    // The style is copied before its shadow is changed, so that other widgets drawn with
    // UiArt::White keep theirs.
    UiArt::PillStyle disc = UiArt::White;
    disc.ShadowOffset = 6;
    Ui::CreateDisc("Disc", slot, disc, {.Size = Vec2(214)});
    const CosmeticArt::ThumbParts thumb = CosmeticArt::Thumb(slot, &item, 150);
    thumb.Root.SetPosition({0, 12}); // the item's picture is centred on the upper surface of the disc
    // The mascot hops instead of smiling, because a smile would hide new eyes or a new mouth.
    if (thumb.Mascot) thumb.Mascot->Hop(500);

    Ui::CreateLocLabel("Name", body, item.NameKey(),
                       {UiTheme::CandyLook(UiTheme::PurpleDark), 40, MenuUi::NameAlignment(), 0.6f},
                       below({0, -268}, {560, 52}));
    const MenuUi::ChipParts meta =
        MenuUi::Chip("Meta", body, {CosmeticCatalog::SlotIcon(item.Slot), {}, color, 24}, below({0, -324}, {360, 52}));
    // Both names are looked up inside the function, so the text can be made anew when the language
    // changes.
    LocalizedText::Bind(meta.Text, [&item] {
        return Loc::Get(CosmeticCatalog::SlotNameKey(item.Slot)) + "  •  "
               + Loc::Get(SkinCatalog::RarityKey(item.Rarity));
    });
    // The first button has no action of its own; the item is equipped only by the second one.
    popup.AddFooterButtons(
        {{"common.ok", UiArt::White, {}},
         {"progress.wear", UiArt::Green, [&item] { PlayerCosmetics::Equip(&item); }, true, UiIcon::Hanger}});
    return popup;
}
