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

// Where the player dresses his creature. The hero on the island tries on whatever is selected; he keeps it only when
// it is worn or bought.
class WardrobePage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "WardrobePage";

    // Reads its pictures while the home screen stands.
    static Task<> Prepare(const MainMenu& menu);

    void ShowItem(const CosmeticDef* item); // on its own tab, and on the hero
    void ShowSlot(CosmeticSlot slot);
    CosmeticLook PreviewLook() const; // what the hero wears now
    void Update() override;

private:
    struct SlotPage {
        CosmeticSlot Slot = CosmeticSlot::Hat;
        Ref<RectTransform> Content;
        Ref<ScrollView> Scroll;
        std::vector<Ref<CosmeticCard>> Cards; // none until someone may see them
        Ref<Label> Counter;
        Ref<UiBadge> Badge;
        const CosmeticDef* Selected = nullptr; // none is the slot's empty choice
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

    // WardrobeInfo.cpp: all about the selected one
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
    float clock = 0; // seconds
    int day = 0;     // that the prices are of

    UiSpring infoPop{1};
    Ref<RectTransform> info, infoThumbSlot, infoThumb, infoRarityChip, wornChip, lockChip;
    const CosmeticDef* thumbOf = nullptr;
    Ref<Label> infoName, infoRarity, infoSlot, infoSource, lockText;
    Ref<Image> infoSlotIcon;
    Ref<UiButton> wearButton, buyButton, removeButton;
};
