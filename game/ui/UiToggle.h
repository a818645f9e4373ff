#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/TapGesture.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/effects/UiAnim.h"

#include <functional>
#include <string>
#include <string_view>

class Image;
struct UiPlace;

// A switch with a knob that slides.
class UiToggle final : public Component, public PressHandler, public ReleaseHandler, public ClickHandler {
public:
    static constexpr Vec2 Size{84, 44}; // layout units
    static UiToggle& Create(std::string name, RectTransform& parent, bool initial, const UiPlace& place);
    // A line of the settings: an icon, a name and the switch, 78 high and as wide as the place.
    static UiToggle& CreateRow(std::string name, RectTransform& parent, UiIcon icon, std::string_view labelKey,
                               bool initial, const UiPlace& place, std::function<void(bool)> changed = {});

    bool Value() const { return value; }
    void SetValue(bool on, bool instant = false); // nobody is told
    Event<bool> Changed;                          // the player switched it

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
    UiSpring position, squash{1}; // 0 off, 1 on
    float fade = 0;               // of what it looks like when it is on
};
