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

// The player's creatures, and the colours of his own one. The hero on the island wears what is chosen here, and the
// panel leaves him the left of the screen.
class NorblesPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "NorblesPage";

    // Reads its pictures while the menu stands, so that it opens without a hitch.
    static Task<> Prepare(const MainMenu& menu);

    std::string_view TitleKey() const override { return "norbles.title"; }
    Vec2 DesignSize() const override { return {1480, 730}; }
    LobbyShot Shot() const override { return LobbyShot::Wardrobe; }
    float DimAlpha() const override { return 0; }
    bool AlignRight() const override { return true; }

    void ShowClass(std::string_view id);
    void ShowColors();
    void Update() override;

    // "6%"; tenths only where small shares have some.
    static std::string FormatPercent(float fraction);

private:
    struct Tile {
        const NorbleClassDef* Def = nullptr; // of a creature's tile
        std::string ColorId;                 // of a colour's
        Ref<RectTransform> Root;
        Ref<UiButton> Button;
        Ref<Image> Frame; // around the chosen one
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

    // NorbleTiles.cpp
    void AddClassTile(RectTransform& page, const NorbleClassDef& def);
    void AddColorTile(RectTransform& page, const struct ColorDef& color);
    static void RefreshClassTile(Tile& tile, const NorbleClassDef* selected);
    static void RefreshColorTile(Tile& tile);

    // NorbleCard.cpp: all about the chosen one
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
    float clock = 0; // seconds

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
