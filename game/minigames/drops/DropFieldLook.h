#pragma once

#include "game/minigames/drops/DropField.h"
#include "game/scene/ArenaLook.h"

// What one sees of the drops: teardrops of water and gold that fall, wobble, shine and fly to who picks them up.
class DropFieldLook final : public ArenaLook {
public:
    explicit DropFieldLook(const DropField& field);

    void LateUpdate() override;

private:
    // Of a drop as it is now, besides its place.
    struct Pose {
        Vec3 Place{0.0f}, Scale{0.0f};
        float Shadow = 0, Halo = 0; // sizes
    };
    struct Shown {
        Ref<MeshRenderer> Drop, Shell, Shadow, Halo;
    };

    Pose PoseOf(const DropField::Drop& drop, float turn) const;
    Shown& ShownAt(std::size_t index);

    const DropField& field;
    Mesh& teardrop;
    Ref<Material> water, gold, waterHalo, goldHalo, shell;
    std::vector<Shown> shown; // in the field's order
    float clock = 0;          // seconds
};
