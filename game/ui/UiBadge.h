#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/effects/UiAnim.h"

#include <optional>
#include <string>
#include <string_view>

class Image;
class Label;

// The small ball that counts what waits behind a button, or marks it with a "!" or a dot. Hidden while it counts 0.
class UiBadge final : public Component {
public:
    // Near the upper right corner of the target, or so far inside of it.
    static UiBadge& Attach(RectTransform& target, std::optional<Vec2> inset = {});
    static UiBadge& AttachCorner(RectTransform& target); // on the rounded corner of a button
    static UiBadge& AttachNav(RectTransform& target, Vec2 corner);
    static UiBadge& AttachInline(RectTransform& target); // in the middle of a holder

    int Count() const { return count; }
    void SetCount(int value);
    void SetMark(std::string_view mark); // in place of the number
    void ShowDot(bool show);
    void SetColor(std::string_view name); // of the kit: "Green"
    float Width() const { return width; }

    void Update() override;
    void Enabled() override;

private:
    void Resize(float newWidth, float newHeight);
    void Splat();
    void ApplyLook();

    Ref<Label> label;
    Ref<Image> art;
    int count = -1; // nothing was ever set
    UiSpring appear{1};
    bool pendingSplat = false;
    bool isDot = false;
    float width = 0;
    std::string color = "Red";
};
