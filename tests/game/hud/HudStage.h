#pragma once

#include "engine/ui/Label.h"
#include "game/hud/MatchHud.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/UiStage.h"

// The HUD in the hands of a test, without a match below it.
struct HudStage : UiStage {
    using UiStage::UiStage;

    MatchHud& Hud = MatchHud::Create(UiRoot::Host());

    // By name, at any depth.
    SceneObject& Find(std::string_view name) { return *Hud.Object().FindDeep(name); }
    RectTransform& PlaceOf(std::string_view name) { return *Find(name).Get<RectTransform>(); }
    // Of the label itself, or of the one in there.
    std::string TextOf(std::string_view path) {
        std::vector<Label*> labels;
        Find(path).Collect(labels, true);
        return labels.front()->Text();
    }
    bool Shows(std::string_view name) { return Find(name).IsActive(); }
};
