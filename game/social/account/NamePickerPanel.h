#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/effects/UiAnim.h"

#include <optional>
#include <string>
#include <string_view>

class BootMascot;
class Image;
class InputField;
class Label;
class LocalizedText;
class UiButton;
enum class NameIssue;

// Lets the player choose a name. A text field checks the name while the player types, a dice button rolls random names,
// and a creature reacts to both.
class NamePickerPanel final : public Component {
public:
    struct Options {
        std::string_view NoteKey; // text key of the note that says what the name is used for
        bool IsGenerated = false; // true if the initial name is random; it then changes with the language
        bool WithConfirm = false; // whether to add a button that confirms the name
    };
    static NamePickerPanel& Create(RectTransform& parent, Vec2 size, std::string_view initialName,
                                   const Options& options);

    Event<const std::string&> Confirmed; // raised with a valid name when the player confirms it

    void SetName(std::string_view name, bool generated);
    void Roll();
    bool TrySubmit(); // confirms the name; if it is invalid, shows why and returns false
    void Focus();

    std::string CurrentName() const; // the name in the text field, without superfluous spaces
    bool IsGenerated() const { return isGenerated; }
    InputField& TextInput() const { return *text; }
    UiButton& DiceButton() const { return *dice; }
    UiButton* ConfirmButton() const { return confirm.Get(); }
    BootMascot& Avatar() const { return *avatar; }

    void Update() override;

private:
    void Build(const Options& options);
    void BuildAvatar(float column);
    void BuildField(Vec2 middle, float width);
    void BuildNote(std::string_view key, Vec2 middle, float width);

    void Write(std::string_view name); // changes the name without treating it as typed by the player
    void OnTyped();
    void OnEnter();
    void TypeOn();
    void Refresh(bool atOnce);
    void ShowTag(const std::string& name, bool atOnce);
    void ShowVerdict(NameIssue issue);
    void UpdateRoll(float dt);
    void FinishRoll();
    void Layout(float dt);

    Ref<RectTransform> field, tag, diceIcon;
    Ref<InputField> text;
    Ref<Image> pencil, verdictIcon;
    Ref<Label> tagLabel;
    Ref<LocalizedText> verdict;
    Ref<UiButton> dice, confirm;
    Ref<BootMascot> avatar;

    Vec2 fieldHome{0.0f}, tagHome{0.0f};
    float widestTag = 0;
    UiSpring fieldScale{1}, tagScale{1}, verdictScale{1};
    float shakeTime = -1; // seconds since an invalid name was refused; -1 while the field doesn't shake
    float rollTime = -1;  // seconds since the dice were rolled; -1 while they lie still
    float nextFlicker = 0;
    std::string rolled; // the name that the roll ends with
    bool showsShortness = false, isGenerated = false, isWriting = false;
    std::optional<NameIssue> shownIssue;
};
