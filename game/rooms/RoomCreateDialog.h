#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <span>
#include <string_view>
#include <vector>

class Label;
class RectTransform;
class UiButton;
class UiPopup;
enum class UiIcon;

// Dialog that sets who may join a room: everybody or only players with the code, and from which level to which.
class RoomCreateDialog final : public Component {
public:
    struct Choice {
        bool IsPublic = false;
        int LevelMin = 0, LevelMax = 0; // allowed player levels; 0 means no limit
    };
    // Opens the dialog for a new room, or for the current room if `settings` is set. `done` is called only if the
    // player confirms.
    static UiPopup& Open(bool settings, const Choice& choice, std::function<void(const Choice&)> done = {});

    static constexpr int MinSteps[] = {0, 5, 10, 20, 30}, MaxSteps[] = {0, 10, 20, 30, 40};
    static int Snap(int value, std::span<const int> steps); // rounds a level down to the nearest step

private:
    void Build(RectTransform& body);
    UiButton& AddVisibility(RectTransform& body, bool isPublic);
    void AddSteps(RectTransform& body, bool isMax);
    void Refresh();

    Choice choice;
    Ref<UiButton> closed, open; // buttons for a private and a public room
    std::vector<Ref<UiButton>> least, most;
    Ref<Label> note;
};
