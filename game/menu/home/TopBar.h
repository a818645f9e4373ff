#pragma once

#include "game/menu/home/SlideGroup.h"
#include "game/player/Price.h"

class CurrencyPill;
class HomeBadges;
class MainMenu;

// The bar in the upper right corner, also visible over pages: crowns won, currencies, and the settings button.
class TopBar {
public:
    TopBar(MainMenu& menu, RectTransform& layer, HomeBadges& badges);

    CurrencyPill& PillOf(Currency currency) const { return currency == Currency::Kristal ? *kristal : *damla; }
    SlideGroup& Slide() { return slide; }

private:
    static RectTransform& AddRoot(RectTransform& layer);
    void AddCrowns(MainMenu& menu, HomeBadges& badges);

    Ref<RectTransform> root;
    Ref<CurrencyPill> damla, kristal;
    SlideGroup slide;
};
