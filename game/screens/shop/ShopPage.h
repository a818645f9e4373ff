#pragma once

#include "engine/base/Task.h"
#include "game/menu/MenuPage.h"
#include "game/player/Price.h"

#include <memory>
#include <vector>

class BootMascot;
class HatchSequence;
class HeldMoney;
class Image;
class UiProgressBar;
class UiTabs;
struct CosmeticDef;
struct EggDef;
struct HatchResult;
struct NorbleClassDef;
struct UiPlace;

// The shop: today's offers, cosmetics, eggs, and Damla for Kristal. Offers stay the same while the page is open, even
// past midnight, but prices and discount marks are updated.
class ShopPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "ShopPage";
    // Ids of the tabs, not their positions in the tab bar.
    enum Tab { FeaturedTab = 0, CosmeticsTab = 2, EggsTab = 3, CurrencyTab = 4 };

    static void Open(MainMenu& menu, Tab tab); // opens the shop on this tab; does nothing if no page can be opened now

    // Loads the shop's art in the background while the home screen is shown.
    static Task<> Prepare(const MainMenu& menu);

    void ShowTab(int tab); // switches to a tab; does nothing if it doesn't exist
    void Refresh();
    void Update() override;

    static void ShowOdds(const EggDef& egg);
    HatchSequence* Hatch(const EggDef& egg); // buys and opens an egg without asking; null if that fails

private:
    struct EggCard {
        const EggDef* Egg = nullptr;
        Ref<UiButton> Buy;
        Ref<RectTransform> Art, Deal, Badge; // Badge: marks the egg of the day; null in the list of all eggs
    };
    struct ShowcaseCard {
        const CosmeticDef* Def = nullptr;
        Ref<UiButton> Buy;
        Ref<RectTransform> Owned, OldPrice, Slot, Art;
    };
    struct Pack {
        std::string_view Art;
        Currency Gives = Currency::Damla;
        int Amount = 0;
        Price Cost;
        std::string_view TagKey;
    };
    struct PackCard {
        const Pack* Offer = nullptr;
        Ref<UiButton> Buy;
    };
    static const std::vector<Pack> DamlaPacks;

    std::string_view TitleKey() const override { return "shop.title"; }
    Vec2 DesignSize() const override { return {1480, 720}; }
    void Build(RectTransform& frame, Vec2 size) override;
    static RectTransform& Page(RectTransform& frame, std::string name, Vec2 size);
    static float CardX(std::size_t index, std::size_t count, float width, float gap);
    static RectTransform& AddCountdown(RectTransform& page); // adds a countdown to the next offers
    static void ShowPrice(UiButton& button, Price price);

    // Defined in ShopToday.cpp: the first tab, with today's offers
    RectTransform& BuildFeatured(RectTransform& frame, Vec2 size);
    void BuildChest(RectTransform& page, const UiPlace& place);
    void BuildCopy(RectTransform& page, const UiPlace& place);
    void RefreshCopy();
    void OpenChest();
    void BuyCopy();

    // Defined in ShopEggs.cpp: the eggs
    RectTransform& BuildEggs(RectTransform& frame, Vec2 size);
    void BuildEggCard(RectTransform& page, const EggDef& egg, const UiPlace& place, bool featured);
    void RefreshEggs();
    void BuyEgg(const EggDef& egg);

    // Defined in ShopShowcase.cpp: the discounted cosmetics
    RectTransform& BuildShowcase(RectTransform& frame, Vec2 size);
    void BuildShowcaseCard(RectTransform& page, const CosmeticDef& item, const UiPlace& place);
    void RefreshShowcase();
    void TryOn(const CosmeticDef& item);
    void BuyCosmetic(const CosmeticDef& item, const Ref<RectTransform>& art);

    // Defined in ShopCurrency.cpp: Damla for Kristal
    RectTransform& BuildCurrency(RectTransform& frame, Vec2 size);
    void BuildPack(RectTransform& section, const Pack& pack, std::size_t index);
    void RefreshPacks();
    void BuyPack(const Pack& pack, const Ref<RectTransform>& card);

    // Defined in ShopAds.cpp: free Kristal for watching an advertisement
    void BuildAdButton(RectTransform& page);
    void RefreshAdButton();
    void WatchForKristal();

    int day = 0, refreshed = 0; // the day that the offers belong to, and the day of the last Refresh
    Ref<UiTabs> tabs;
    std::vector<Ref<RectTransform>> countdowns;
    std::vector<EggCard> eggCards;
    std::vector<ShowcaseCard> showcaseCards;
    std::vector<PackCard> packCards;
    Ref<RectTransform> showcaseDeal;
    Ref<UiButton> adButton;

    Ref<UiButton> chestButton;
    Ref<RectTransform> chestWait, chestArt;

    const NorbleClassDef* copyClass = nullptr;
    Ref<UiButton> copyButton;
    Ref<BootMascot> copyMascot;
    Ref<UiProgressBar> copyBar;
    Ref<RectTransform> copyBadge;
    std::vector<Ref<Image>> copyStars;
};
