#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"

#include <functional>
#include <string>
#include <string_view>

class CanvasGroup;
class NamePickerPanel;

// The card that asks a new player for a name, and a button to change the language.
class BootNameCard {
public:
    std::function<void(const std::string& name)> Confirmed;

    void Build(RectTransform& content, RectTransform& safeArea, std::string_view suggestedName);
    NamePickerPanel* Picker() const { return picker.Get(); }
    void EndEditing();
    void Update(const BootMoment& moment);

private:
    void AddLanguageButton(RectTransform& safeArea);

    Ref<RectTransform> card, languageSlot;
    Ref<CanvasGroup> group;
    Ref<NamePickerPanel> picker;
    bool wasFocused = false, wasAccepted = false;
};
