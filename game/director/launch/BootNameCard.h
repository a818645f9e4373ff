#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"

#include <functional>
#include <string>
#include <string_view>

class BootMascot;
class CanvasGroup;
class InputField;
class LocalizedText;
class UiButton;
enum class NameIssue;

// Where a new player says who he is, and in which language he likes to read.
class BootNameCard {
public:
    std::function<void(const std::string& name)> Confirmed;

    void Build(RectTransform& content, RectTransform& safeArea, std::string_view suggestedName);
    bool IsThere() const { return static_cast<bool>(card); }
    InputField& Field() const { return *field; }
    void Submit(); // a name that nobody may have stays, and the card says why
    void EndEditing();
    void Update(const BootMoment& moment);

private:
    void AddLanguageButton(RectTransform& safeArea);
    void Judge();

    Ref<RectTransform> card, languageSlot;
    Ref<CanvasGroup> group;
    Ref<BootMascot> guest;
    Ref<InputField> field;
    Ref<LocalizedText> verdict;
    Ref<UiButton> start;
    bool wasFocused = false;
};
