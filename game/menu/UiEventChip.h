#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/menu/EventSpotlight.h"

#include <string>

class CanvasGroup;
class Image;
class Label;
struct UiPlace;

// A pill with the state of an event: a countdown, or a text such as "live". Invisible while there is no event.
class UiEventChip final : public Component {
public:
    enum class Shows { All, Status, Time };
    // Creates a pill for the event that `source` returns. Without a source, it shows EventSpotlight::Next().
    static UiEventChip& Create(std::string name, RectTransform& parent, EventSpotlight::Source source,
                               const UiPlace& place, Shows shows = Shows::All);

    EventSpotlight::Source Source;
    void Refresh();
    void Update() override;

private:
    enum class Look { None, Clock, HotClock, Status, HotStatus };
    void Restyle(Look look);
    void Pulse(float dt);

    Shows shows = Shows::All;
    Ref<CanvasGroup> group;
    Ref<Image> art, clock;
    Ref<Label> label;
    Look look = Look::None;
    float refresh = 0, pulse = 0; // seconds until the next Refresh, and phase of the pulsing in radians
};
