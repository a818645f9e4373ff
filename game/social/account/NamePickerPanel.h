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

// Where a player says what others shall call him: a field that judges while he types, a dice for those who can't
// decide, and a creature that reacts to both.
class NamePickerPanel final : public Component {
public:
    struct Options {
        std::string_view NoteKey; // what the name is good for
        bool IsGenerated = false; // the first name was rolled, and follows the language
        bool WithConfirm = false; // a button of its own
    };
    static NamePickerPanel& Create(RectTransform& parent, Vec2 size, std::string_view initialName,
                                   const Options& options);

    Event<const std::string&> Confirmed; // with a name that one may have

    void SetName(std::string_view name, bool generated);
    void Roll();
    bool TrySubmit(); // a name that nobody may have stays, and the panel says why
    void Focus();

    std::string CurrentName() const; // without needless spaces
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

    void Write(std::string_view name); // not as somebody who types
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
    float shakeTime = -1; // seconds since a name was refused; below 0: it stands still
    float rollTime = -1;  // seconds since the dice were thrown; below 0: they lie
    float nextFlicker = 0;
    std::string rolled; // the name on which they will end
    bool showsShortness = false, isGenerated = false, isWriting = false;
    std::optional<NameIssue> shownIssue;
};
