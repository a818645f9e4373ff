#pragma once

#include "engine/ui/Label.h"
#include "game/hud/MatchHud.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/UiStage.h"

// Runs the HUD in a test, without a match.
struct HudStage : UiStage {
    using UiStage::UiStage;

    MatchHud& Hud = MatchHud::Create(UiRoot::Host());

    // Finds a part of the HUD by its name, at any depth.
    SceneObject& Find(std::string_view name) { return *Hud.Object().FindDeep(name); }
    RectTransform& PlaceOf(std::string_view name) { return *Find(name).Get<RectTransform>(); }
    // The text of this label, or of the first label inside this object.
    std::string TextOf(std::string_view path) {
        std::vector<Label*> labels;
        Find(path).Collect(labels, true);
        return labels.front()->Text();
    }
    bool Shows(std::string_view name) { return Find(name).IsActive(); }
};
