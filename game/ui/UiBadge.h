#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/effects/UiAnim.h"

#include <optional>
#include <string>
#include <string_view>

class Image;
class Label;

// The small ball on a button that shows how many things wait behind it, or a "!" or a dot. Hidden while the count is 0.
class UiBadge final : public Component {
public:
    // Adds a badge near the target's upper right corner, or exactly this far inside the corner.
    static UiBadge& Attach(RectTransform& target, std::optional<Vec2> inset = {});
    static UiBadge& AttachCorner(RectTransform& target); // adds a badge on the rounded corner of a button
    static UiBadge& AttachNav(RectTransform& target, Vec2 corner);
    static UiBadge& AttachInline(RectTransform& target); // adds a badge centred on the target

    int Count() const { return count; }
    void SetCount(int value);
    void SetMark(std::string_view mark); // shows a text instead of the number
    void ShowDot(bool show);
    void SetColor(std::string_view name); // colour name from UiKit, such as "Green"
    float Width() const { return width; }

    void Update() override;
    void Enabled() override;

private:
    void Resize(float newWidth, float newHeight);
    void Splat();
    void ApplyLook();

    Ref<Label> label;
    Ref<Image> art;
    int count = -1; // the number shown; -1 until it is set
    UiSpring appear{1};
    bool pendingSplat = false;
    bool isDot = false;
    float width = 0;
    std::string color = "Red";
};
