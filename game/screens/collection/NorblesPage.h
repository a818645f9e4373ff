#pragma once

#include "game/menu/MenuPage.h"
#include "game/ui/effects/UiAnim.h"

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class BootMascot;
class Image;
class Label;
class UiProgressBar;
class UiTabs;
struct NorbleClassDef;

// Collection page: the player's creatures, and the colours of their starter creature. The hero on the lobby island
// previews the selection. The panel is on the right, so that the hero stays visible.
class NorblesPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "NorblesPage";

    // Loads the page's art in the background while the menu is shown, so that the page opens without a delay.
    static Task<> Prepare(const MainMenu& menu);

    std::string_view TitleKey() const override { return "norbles.title"; }
    Vec2 DesignSize() const override { return {1480, 730}; }
    LobbyShot Shot() const override { return LobbyShot::Wardrobe; }
    float DimAlpha() const override { return 0; }
    bool AlignRight() const override { return true; }

    void ShowClass(std::string_view id);
    void ShowColors();
    void Update() override;

    // Returns the fraction as a text, such as "6%". Percentages below 10 get one decimal if they need it: "2.5%".
    static std::string FormatPercent(float fraction);

private:
    struct Tile {
        const NorbleClassDef* Def = nullptr; // class of the creature; null in tiles for colours
        std::string ColorId;                 // id of the colour; empty in tiles for creatures
        Ref<RectTransform> Root;
        Ref<UiButton> Button;
        Ref<Image> Frame; // golden frame, visible while the tile is selected
        Ref<BootMascot> Mascot;
        Ref<::Label> Name, LockText, Copies;
        std::vector<Ref<Image>> Stars;
        Ref<RectTransform> Unknown, NewBadge, MergeBadge, Equipped, Lock;
        UiSpring Pop{1};
    };
    struct StatRow {
        Ref<UiProgressBar> Bar;
        Ref<::Label> Value;
    };
    struct Medal {
        Ref<RectTransform> Root;
        Ref<Image> Star, Icon;
        Ref<::Label> Caption;
    };

    void Build(RectTransform& frame, Vec2 size) override;
    void OnClosing() override;

    void Select(const NorbleClassDef* def, bool user);
    void PreviewSelected();
    void PickColor(Tile& tile);
    void RefreshAll();
    void FrameHero();
    void Animate(std::vector<Tile>& list, float dt);

    // Defined in NorbleTiles.cpp: the tiles for creatures and colours
    void AddClassTile(RectTransform& page, const NorbleClassDef& def);
    void AddColorTile(RectTransform& page, const struct ColorDef& color);
    static void RefreshClassTile(Tile& tile, const NorbleClassDef* selected);
    static void RefreshColorTile(Tile& tile);

    // Defined in NorbleCard.cpp: details of the selected creature
    void BuildCard(RectTransform& page);
    void AddHead();
    void AddMedals();
    void AddStats();
    void AddAbility();
    void AddFoot();
    void RefreshCard();
    void RefreshMedals(bool owned, int raw);
    void RefreshStats(int level);
    void RefreshFoot(bool owned);
    void SetStat(std::size_t row, float rating, std::function<std::string()> value);
    void OnEquip();
    void OnMerge();
    void ToggleVariant();
    void OpenEggs();

    const NorbleClassDef* selected = nullptr;
    std::vector<Tile> tiles, colorTiles;
    Ref<RectTransform> panel, hint;
    Ref<UiTabs> tabs;
    float clock = 0; // seconds since the page was opened

    UiSpring cardPop{1};
    Ref<RectTransform> card, rarityChip, roleChip, equippedChip;
    Ref<Label> nameLabel, rarityText, roleText, bonusText;
    Ref<Image> roleIcon, abilityIcon, abilityDisc;
    Ref<Label> abilityName, abilityCooldown, abilityDesc, strongText, weakText, copiesCaption, chanceText;
    std::array<Medal, 5> medals;
    std::array<StatRow, 4> stats;
    Ref<UiProgressBar> copiesBar;
    Ref<UiButton> variantButton, mergeButton, equipButton, eggsButton;
};
