#pragma once

#include "engine/render/Camera.h"
#include "engine/render/CanvasMesh.h"
#include "engine/render/Drawable.h"
#include "engine/render/Environment.h"
#include "engine/render/PostProcessing.h"

#include <memory>
#include <vector>

// A round stone island in the sea with creatures on it and a plate of a canvas over it: enough of a match to
// look at and to time. It owns what it shows; the objects go with Scene::Clear.
class IslandScene {
public:
    explicit IslandScene(int creatures = 8);
    ~IslandScene();

    // A round in play, or the horizon behind a single creature.
    void LookAtMatch();
    void LookAtHorizon();
    // Everyone moves on, as in play.
    void Move(float seconds);

    Camera* View = nullptr;
    DirectionalLight* Sun = nullptr;
    PostProcessing* Effects = nullptr;
    CanvasMesh Plate;

private:
    struct Creature {
        SceneObject* Object;
        Mesh* Body;
        std::vector<Vec3> Rest;
        float Phase;
    };
    Material& Make(const char* shader);
    Mesh& Keep(std::unique_ptr<Mesh> mesh);
    void BuildWorld();
    void BuildIsland();
    void BuildCreature(Vec2 place, Color color, float phase);

    std::vector<std::unique_ptr<Texture>> textures;
    std::vector<std::unique_ptr<Material>> materials;
    std::vector<std::unique_ptr<Mesh>> meshes;
    std::vector<Creature> creatures;
    Material *discs = nullptr, *faces = nullptr;
    Mesh* disc = nullptr;
    float time = 0;
};
