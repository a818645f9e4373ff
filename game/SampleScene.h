#pragma once

#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Component.h"
#include "tests/support/IslandScene.h"

// An island with creatures on it and a button that makes them hop: what there is to see until there is a match.
class SampleScene final : public Component {
public:
    void Start() override;
    void Update() override;

private:
    void AddButton();
    Task<> Hop();

    IslandScene island;
    std::unique_ptr<Sprite> plate;
    std::unique_ptr<Material> headline;
};
