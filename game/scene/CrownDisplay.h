#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <memory>

class Material;
class Mesh;
class MeshBuilder3D;
class NorbleBody;
class NorbleRenderer;

// A golden crown that drops onto a winner's head, then bobs and turns there. The caller destroys its object.
class CrownDisplay final : public Component {
public:
    static CrownDisplay& Spawn(NorbleBody& target);

    CrownDisplay();
    ~CrownDisplay() override;

    void Init(NorbleBody& norble);
    void LateUpdate() override;

    // Gold in submesh 0, jewels in submesh 1. The crown stands on height 0.
    static std::unique_ptr<Mesh> BuildMesh();
    // A cone without a base, visible from both sides.
    static void AddCone(MeshBuilder3D& builder, Vec3 baseCenter, float radius, Vec3 tip, int segments);

private:
    void Place();

    std::unique_ptr<Material> gold, ruby;
    std::unique_ptr<Mesh> mesh;
    Ref<NorbleRenderer> owner;
    float time = 0, scale = 1;
};
