#pragma once

#include "engine/base/Task.h"
#include "game/menu/MenuPage.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/screens/CosmeticCard.h"

#include <string>
#include <vector>

class ScrollView;
class UiBadge;
class UiTabs;

// Page where the player dresses their creature. The hero on the lobby island previews the selected item, and keeps it
// only if the player wears or buys it.
class WardrobePage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "WardrobePage";

    // Loads the page's art in the background while the home screen is shown.
    static Task<> Prepare(const MainMenu& menu);

    void ShowItem(const CosmeticDef* item); // opens the item's tab and previews it on the hero
    void ShowSlot(CosmeticSlot slot);
    CosmeticLook PreviewLook() const; // the player's outfit with the selected item
    void Update() override;

private:
    struct SlotPage {
        CosmeticSlot Slot = CosmeticSlot::Hat;
        Ref<RectTransform> Content;
        Ref<ScrollView> Scroll;
        std::vector<Ref<CosmeticCard>> Cards; // empty until the tab is opened or the page has finished appearing
        Ref<Label> Counter;
        Ref<UiBadge> Badge;
        const CosmeticDef* Selected = nullptr; // null: nothing is worn in this slot
    };

    std::string_view TitleKey() const override { return "wardrobe.title"; }
    Vec2 DesignSize() const override { return {1480, 730}; }
    LobbyShot Shot() const override { return LobbyShot::Wardrobe; }
    float DimAlpha() const override { return 0; }
    bool AlignRight() const override { return true; }
    void Build(RectTransform& frame, Vec2 size) override;
    void OnClosing() override;

    void BuildSlot(CosmeticSlot slot, int index);
    void Fill(SlotPage& page);
    void FillNext();
    SlotPage& Current();
    const SlotPage& Current() const;

    void Select(SlotPage& page, const CosmeticDef* item);
    void SelectEquipped();
    static void ScrollTo(const SlotPage& page, const CosmeticDef* item);
    void RefreshAll();
    void PreviewCurrent(bool react);
    void OnTab();
    void RollOutfit();
    void Celebrate(bool confetti);
    void ShowCards();
    void FrameHero();

    // Defined in WardrobeInfo.cpp: details of the selected item
    void BuildInfo();
    void AddActions();
    void RefreshInfo();
    void ShowThumb(const CosmeticDef* item);
    void OnWear();
    void OnRemove();
    void OnBuy();

    std::vector<SlotPage> pages; // in the order of the tabs
    Ref<RectTransform> panel, hint;
    Ref<UiTabs> tabs;
    Ref<UiButton> diceButton;
    float clock = 0; // seconds since the page was opened
    int day = 0;     // the day that the shown prices belong to

    UiSpring infoPop{1};
    Ref<RectTransform> info, infoThumbSlot, infoThumb, infoRarityChip, wornChip, lockChip;
    const CosmeticDef* thumbOf = nullptr;
    Ref<Label> infoName, infoRarity, infoSlot, infoSource, lockText;
    Ref<Image> infoSlotIcon;
    Ref<UiButton> wearButton, buyButton, removeButton;
};
