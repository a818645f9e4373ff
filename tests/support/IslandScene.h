#pragma once

#include "engine/render/Camera.h"
#include "engine/render/CanvasMesh.h"
#include "engine/render/Drawable.h"
#include "engine/render/Environment.h"
#include "engine/render/PostProcessing.h"

#include <memory>
#include <vector>

// A round stone island in the sea with creatures on it and a canvas panel on top: close enough to a real match to check
// its picture and its frame time. It owns meshes, materials and textures; the destructor clears the scene.
class IslandScene {
public:
    explicit IslandScene(int creatures = 8);
    ~IslandScene();

    // Points the camera at the whole island, or at the horizon behind a single creature.
    void LookAtMatch();
    void LookAtHorizon();
    // Animates all creatures, as in a match.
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
