#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <array>

class Image;

// A splash of jelly behind a rectangle's content. It removes itself.
class UiSplatFx final : public Component {
public:
    static UiSplatFx& Play(RectTransform& parent, Color tint, float size);
    void Update() override;
    void Enabled() override;

private:
    static constexpr float Life = 0.42f; // duration of a splash, in seconds

    struct Drop {
        Ref<Image> Shown;
        Vec2 Velocity{0.0f}, Position{0.0f};
    };
    Ref<Image> shape;
    std::array<Drop, 5> drops;
    float time = 0;
    Color color;
};
