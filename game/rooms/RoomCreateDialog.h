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

// Who may come into a room: everybody or those with its code, and from which level to which.
class RoomCreateDialog final : public Component {
public:
    struct Choice {
        bool IsPublic = false;
        int LevelMin = 0, LevelMax = 0; // 0: no bound
    };
    // Before a room is opened, or for one that stands already. Whoever closes it otherwise has chosen nothing.
    static UiPopup& Open(bool settings, const Choice& choice, std::function<void(const Choice&)> done = {});

    static constexpr int MinSteps[] = {0, 5, 10, 20, 30}, MaxSteps[] = {0, 10, 20, 30, 40};
    static int Snap(int value, std::span<const int> steps); // the largest step up to the value

private:
    void Build(RectTransform& body);
    UiButton& AddVisibility(RectTransform& body, bool isPublic);
    void AddSteps(RectTransform& body, bool isMax);
    void Refresh();

    Choice choice;
    Ref<UiButton> closed, open; // for those with the code, for everybody
    std::vector<Ref<UiButton>> least, most;
    Ref<Label> note;
};
