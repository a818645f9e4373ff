#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/TapGesture.h"
#include "game/ui/effects/UiAnim.h"

#include <functional>
#include <string>
#include <string_view>

class Image;
enum class UiIcon;
struct UiPlace;

// An on/off switch with a sliding knob.
class UiToggle final : public Component, public PressHandler, public ReleaseHandler, public ClickHandler {
public:
    static constexpr Vec2 Size{84, 44}; // layout units
    static UiToggle& Create(std::string name, RectTransform& parent, bool initial, const UiPlace& place);
    // A row of the settings with icon, name and switch: 78 layout units high and as wide as the place.
    static UiToggle& CreateRow(std::string name, RectTransform& parent, UiIcon icon, std::string_view labelKey,
                               bool initial, const UiPlace& place, std::function<void(bool)> changed = {});

    bool Value() const { return value; }
    void SetValue(bool on, bool instant = false); // does not raise Changed
    Event<bool> Changed;                          // raised when the player flips the switch

    void Update() override;
    void Disabled() override { fingers.Cancel(); }
    void PointerPressed(const PointerEvent&) override { fingers.Press(); }
    void PointerReleased(const PointerEvent&) override { fingers.Release(); }
    void PointerClicked(const PointerEvent& event) override;

private:
    void Layout();

    Ref<Image> onTrack, onMark, offMark;
    Ref<RectTransform> knob;
    bool value = false;
    TapGesture fingers;
    UiSpring position, squash{1}; // position: 0 is off, 1 is on
    float fade = 0;               // opacity of the look for "on"
};
