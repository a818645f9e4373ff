#pragma once

#include "game/minigames/drops/DropField.h"
#include "game/scene/ArenaLook.h"

// Draws the drops: teardrops of water and gold that fall, wobble, glow, and fly to whoever picks them up.
class DropFieldLook final : public ArenaLook {
public:
    explicit DropFieldLook(const DropField& field);

    void LateUpdate() override;

private:
    // Current position and size of a drop, and the sizes of its shadow and halo.
    struct Pose {
        Vec3 Place{0.0f}, Scale{0.0f};
        float Shadow = 0, Halo = 0; // 0 hides them
    };
    struct Shown {
        Ref<MeshRenderer> Drop, Shell, Shadow, Halo;
    };

    Pose PoseOf(const DropField::Drop& drop, float turn) const;
    Shown& ShownAt(std::size_t index);

    const DropField& field;
    Mesh& teardrop;
    Ref<Material> water, gold, waterHalo, goldHalo, shell;
    std::vector<Shown> shown; // in the order of the field's drops
    float clock = 0;          // seconds
};
