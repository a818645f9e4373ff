#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/art/PillStyle.h"

#include <functional>
#include <string>

class Label;
class LocalizedText;
struct UiPlace;

// A progress bar: a tube that fills smoothly with jelly.
class UiProgressBar final : public Component {
public:
    static UiProgressBar& Create(std::string name, RectTransform& parent, const UiArt::PillStyle& fillStyle,
                                 bool darkTrack, const UiPlace& place);

    float Value() const { return target; }
    float Shown() const { return shown; }
    void SetValue(float value, bool instant = false); // 0 to 1
    // Writes the label from the value currently on screen.
    void SetFormat(std::function<std::string(float shown)> formatter);
    ::Label* Label() const { return label.Get(); }

    void Update() override;

private:
    void Layout();

    Ref<RectTransform> fillArea, fill;
    Ref<::Label> label;
    Ref<LocalizedText> text; // keeps the label's text up to date, once it has a format
    float target = 0, shown = 0;
};
