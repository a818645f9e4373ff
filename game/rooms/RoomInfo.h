#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class CustomRoomPage;
class Image;
class Label;
class RectTransform;
class UiButton;
struct ModeDef;

// The card next to the seats, with the room's code, who may join, and the mode to play. The host can change the
// settings here.
class RoomInfo final : public Component {
public:
    static RoomInfo& Create(CustomRoomPage& page, RectTransform& room);

    void Update() override;

private:
    void BuildCode(RectTransform& card);
    void BuildModes(RectTransform& card);
    void BuildChoice(RectTransform& card);
    void BuildConnection(RectTransform& card);
    void AddMode(const ModeDef& mode, Vec2 corner);

    void Refresh();
    void ShowRole(bool isHost);
    void RefreshChips();
    void RefreshModes(const ModeDef* chosen);
    void ShowConnection();
    void FitModeNames();

    struct Mode {
        const ModeDef* Def;
        Ref<UiButton> Button;
        Ref<Label> Name, Split;
        Ref<RectTransform> SplitChip;
    };
    std::vector<Mode> modes;
    Ref<RectTransform> picker, choice, choiceWindow; // the mode picker for the host, and the chosen mode for all others
    const ModeDef* shownChoice = nullptr;
    Ref<Label> code, choiceName, connection;
    Ref<Image> connectionIcon;
    Ref<UiButton> visibility, levels;
    bool serverAnswers = false; // what the connection note was last based on
    bool namesChanged = false;  // true if the mode names have changed and must be fitted to their labels again
};
