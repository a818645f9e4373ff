#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/menu/EventSpotlight.h"

#include <optional>
#include <string>

class CanvasGroup;
class Image;
class Label;
class UiBadge;
class UiButton;
class UiEventChip;
class UiFloatIcon;
class UiJellyBody;
struct UiPlace;

// A button for an event, in the event's colours. Invisible while there is no event.
class UiEventButton final : public Component {
public:
    enum class Layout {
        Tile, // a ball with the event's picture; its name and a countdown are below
        Wide  // a wide button that invites the player to join
    };
    static UiEventButton& Create(std::string name, RectTransform& parent, Layout layout, const UiPlace& place);

    EventSpotlight::Source Source; // returns the event to show; if empty, the button shows EventSpotlight::Next()
    std::string CtaKey = "event.join";
    UiButton& Button() const { return *button; }

    void Refresh(bool instant); // updates the button; instant: without celebrating the start of an event
    void Update() override;

private:
    void BuildTile(Vec2 size);
    void BuildWide(Vec2 size);
    void SetStyle(const UiArt::PillStyle& style);
    void Celebrate();

    Layout layout = Layout::Tile;
    Ref<UiButton> button;
    Ref<CanvasGroup> group;
    Ref<UiJellyBody> body;
    Ref<Image> glow, icon;
    Ref<UiFloatIcon> floater;
    Ref<Label> title;
    Ref<UiEventChip> chip;
    Ref<UiBadge> alert;
    std::optional<EventSpot> shown;
    std::string shownTitle;
    float refresh = 0, clock = 0; // seconds until the next Refresh, and since the button was created
};
