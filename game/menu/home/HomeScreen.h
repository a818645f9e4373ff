#pragma once

#include "engine/ui/RectTransform.h"

class MainMenu;

// The controls around the hero.
class HomeScreen final : public Referable {
public:
    HomeScreen(MainMenu& menu, RectTransform& layer, RectTransform& barLayer);

    void Enter(bool instant = false);
    void Tick(float dt);
    void FrameHero() {}

private:
    MainMenu& menu;
    Ref<RectTransform> layer;
};
