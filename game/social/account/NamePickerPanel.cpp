/*
 * Lets the player type a name or roll a random one, while a mascot carries the name on a tag and a
 * line below the field judges it. Typing, rolling and SetName all end in Refresh, which cleans and
 * validates the text and updates the tag, the verdict and the confirm button. Update advances the
 * roll and then the layout in every frame. A negative rollTime or shakeTime means that this
 * animation isn't running. The other code starts most movements by pushing the velocity of a
 * spring, and Layout lets it swing back to a scale of 1.
 */
#include "game/social/account/NamePickerPanel.h"

#include "engine/app/Device.h"
#include "engine/base/Unicode.h"
#include "engine/ui/InputField.h"
#include "game/player/PlayerNames.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiInput.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float FieldHeight = 86, Gap = 16; // layout units
constexpr float RollDuration = 0.62f;       // seconds that the dice roll
// ShakeWay is the furthest that the field moves to either side, in layout units. It shrinks to 0
// over the duration.
constexpr float ShakeDuration = 0.45f, ShakeWay = 16;
constexpr float MascotHeight = 0.683f; // visible height as a fraction of the mascot's size
constexpr Color Fine{0.62f, 1, 0.58f}, Wrong{1, 0.72f, 0.74f};

// Also allows combining accents, which some names need.
EditedText::Filter NameLetters() {
    return [](const std::string&, int, char32_t added) -> char32_t {
        // A letter typed as a base and a separate accent, such as e followed by U+0301, arrives as
        // two characters. The second is no letter, so it needs the second test.
        const bool fits = PlayerNames::IsAllowedChar(added) || (added <= 0xFFFF && Unicode::IsNonSpacingMark(added));
        // A 0 stands for a rejected character.
        return fits ? added : 0;
    };
}

// These two issues are normal while the player is still typing, so ShowVerdict can show them as a
// hint instead of an error.
bool IsAboutLength(NameIssue issue) { return issue == NameIssue::Empty || issue == NameIssue::TooShort; }
} // namespace

NamePickerPanel& NamePickerPanel::Create(RectTransform& parent, Vec2 size, std::string_view initialName,
                                         const Options& options) {
    // The size is set at creation, because Build derives the whole layout from it.
    NamePickerPanel& panel = Ui::CreateRect("NamePicker", parent, {.Size = size}).Object().Add<NamePickerPanel>();
    panel.Build(options);
    // Comes after Build, since it writes into the field and refreshes the widgets made there.
    panel.SetName(initialName, options.IsGenerated);
    return panel;
}

void NamePickerPanel::Build(const Options& options) {
    RectTransform& root = *Object().Get<RectTransform>();
    const Vec2 half = root.Size() / 2.0f;
    // The mascot gets about a third of the width, up to a limit: a panel 900 wide gives 306, while
    // one 1000 wide gives 320 instead of 340.
    const float column = std::min(0.34f * root.Size().x, 320.0f);
    BuildAvatar(column);

    // Positions are counted from the centre of the panel. With a width of 1000 and a column of
    // 320, left is 320 + 34 - 500 = -146 and width is 500 + 146 = 646.
    const float left = column + 34 - half.x, width = half.x - left;
    Ui::CreateLocLabel("Heading", root, "name.label", {UiTheme::HeadingOnCard(), 32, Ui::LeftOnCapitals, 0.6f},
                       Ui::At(Ui::TopLeft, {left + half.x + 6, 0}, {width - 6, 44}));
    const float line = half.y - 97;
    // The field leaves room for the square dice button and a gap. In the example above it is 646 -
    // 86 - 16 = 544 wide and reaches from -146 to 398, and the dice fill 414 to 500.
    BuildField({left + (width - FieldHeight - Gap) / 2, line}, width - FieldHeight - Gap);
    dice = Ui::CreateIconButton("Dice", root, UiIcon::Dice, UiArt::Gold, FieldHeight / UiTheme::Compact,
                                {.Position = {half.x - FieldHeight / 2, line}});
    dice->Clicked = [this] { Roll(); };
    diceIcon = dice->Icon->Rect();

    const float below = line - 73;
    verdictIcon = Ui::CreateIcon("StatusIcon", root, UiIcon::Info, {.Position = {left + 20, below}, .Size = Vec2(24)});
    Label& status = Ui::CreateLabel("Status", root, {}, {UiTheme::BodyOnDark(), 22, Ui::LeftOnCapitals, 0.7f},
                                    {.Pivot = Ui::Left, .Position = {left + 44, below}, .Size = {width - 44, 40}});
    verdict = LocalizedText::Of(status);
    BuildNote(options.NoteKey, {left + width / 2, below - 66}, width);
    if (options.WithConfirm) {
        confirm = Ui::CreateButton("Confirm", root, {"name.start", UiArt::Green, UiIcon::Play},
                                   Ui::At(Ui::BottomRight, {-(width - 360) / 2, 6}, {360, 92}));
        confirm->Clicked = [this] { TrySubmit(); };
    }
    Loc::LanguageChanged.Add(this, [this] {
        // A name that the player typed is kept, and only the texts are updated. During a roll
        // nothing is replaced either, because FinishRoll will write the name that was already
        // chosen.
        if (isGenerated && rollTime < 0)
            SetName(PlayerNames::Random(), true); // a random name in the new language
        else
            Refresh(true);
    });
}

void NamePickerPanel::BuildAvatar(float column) {
    constexpr float TagHeight = 50, TagLift = 44;
    RectTransform& root = *Object().Get<RectTransform>();
    const Vec2 size = root.Size();
    // The second limit keeps the visible mascot 120 lower than the panel. Of that, 30 lie below
    // its feet, and the rest leaves room for the tag, whose upper edge is 44 + 25 = 69 above the
    // head.
    const float tall = std::min(1.08f * column, (size.y - 120) / MascotHeight);
    // The middle of the left column, 30 above the lower edge, counted from the centre of the
    // panel.
    const Vec2 ground{(column - size.x) / 2, 30 - size.y / 2};
    avatar = BootMascot::Create("Avatar", root, MascotKind::Blue, tall, ground);
    avatar->IdleHops = true;
    avatar->IdleHopStrength = 380;

    widestTag = column;
    // Uses the visible height, since the mascot's image is taller than what is seen of it.
    tagHome = ground + Vec2(0, MascotHeight * tall + TagLift);
    tag = Ui::CreatePill("NameTag", root, UiArt::Glass, {.Position = tagHome, .Size = {200, TagHeight}}).Root;
    tagLabel = Ui::CreateFillLabel("Label", *tag, {}, {UiTheme::PillLook(), 28, Ui::OnCapitals, 0.5f});
    tagLabel->Rect().SetOffsets({18, 0}, {-18, 0});
    Image& pointer =
        Ui::CreateIcon("Pointer", *tag, UiIcon::Play, {.Anchor = Ui::Bottom, .Position = {0, -7}, .Size = Vec2(18)},
                       {0.09f, 0.05f, 0.21f, 0.95f});
    // Turns the play triangle so that it points down from the tag to the mascot.
    pointer.Rect().SetRotation(-90);
}

void NamePickerPanel::BuildField(Vec2 middle, float width) {
    RectTransform& root = *Object().Get<RectTransform>();
    text = UiInput::Create("NameField", root, {}, {.Position = middle, .Size = {width, FieldHeight}},
                           {.CharacterLimit = PlayerNames::MaxLength, .FontSize = 40, .Filter = NameLetters()});
    text->CaretBlinks = 0.9f;
    field = text->Object().Get<RectTransform>();
    fieldHome = middle;
    // The 62 on the right keep the text away from the pencil, which is 30 wide and centred 34 from
    // the edge, so it begins 49 from the edge.
    text->Object().Find("TextArea")->Get<RectTransform>()->SetOffsets({26, 6}, {-62, -4});
    LocalizedText::Bind(*text->Object().Find("TextArea/Placeholder")->Get<Label>(), "name.placeholder");
    pencil =
        Ui::CreateIcon("EditIcon", *field, UiIcon::Edit, {.Anchor = Ui::Right, .Position = {-34, 0}, .Size = Vec2(30)},
                       UiTheme::Purple.WithAlpha(0.55f));
    // Also reached by changes that come from Write; OnTyped tells them apart by isWriting.
    text->Changed.Add([this](const std::string&) { OnTyped(); });
    text->Submitted.Add([this](const std::string&) { OnEnter(); });
    text->Selected.Add([this] { fieldScale.Velocity += 2.5f; });
}

void NamePickerPanel::BuildNote(std::string_view key, Vec2 middle, float width) {
    constexpr float Height = 72, TextStart = 62;
    RectTransform& well = Ui::CreateInset("NoteWell", *Object().Get<RectTransform>(), true, 22,
                                          {.Position = middle, .Size = {width, Height}})
                              .Rect();
    Ui::CreateIcon("Icon", well, UiIcon::User, {.Anchor = Ui::Left, .Position = {34, 0}, .Size = Vec2(28)},
                   Color::White.WithAlpha(0.85f));
    Label& note = Ui::CreateLocLabel(
        "Note", well, key,
        {.Look = UiTheme::BodyOnDark(), .Size = 19, .Lies = Ui::LeftOfCenter, .Least = 0.7f, .Wraps = true},
        Ui::At(Ui::Left, {TextStart, 0}, {width - TextStart - 18, Height - 8}));
    note.SetTint(Color::White.WithAlpha(0.9f));
}

// The tag, the verdict and the submitted name all use this cleaned text, not the raw content of
// the field.
std::string NamePickerPanel::CurrentName() const { return PlayerNames::Clean(text->Text()); }
void NamePickerPanel::Focus() { text->Focus(); }

// Changes the field from code. The flag makes OnTyped ignore the change, which would otherwise
// count as typing and mark a random name as the player's own.
void NamePickerPanel::Write(std::string_view name) {
    isWriting = true;
    text->SetText(name);
    isWriting = false;
}

void NamePickerPanel::SetName(std::string_view name, bool generated) {
    Write(name);
    isGenerated = generated;
    Refresh(true);
}

void NamePickerPanel::OnTyped() {
    if (isWriting) return;
    // While the dice roll, the typed text will be replaced anyway, so it doesn't make the name the
    // player's own.
    if (rollTime < 0) {
        isGenerated = false;
        avatar->Jiggle(1.4f);
    }
    Refresh(false);
}

// On phones, the keyboard's done key only closes the keyboard.
void NamePickerPanel::OnEnter() {
    // With a confirm button on a device that isn't mobile, Enter submits. After a refusal the
    // field gets the focus back, so the player can go on typing.
    if (confirm && !Device::Facts().IsMobile) {
        if (!TrySubmit()) TypeOn();
        return;
    }
    // The player has finished typing, so a name that is too short is now shown as an error and not
    // as a hint.
    showsShortness = true;
    Refresh(false);
}

// Puts the cursor at the end instead of selecting the text, because an invalid name may only need another letter.
void NamePickerPanel::TypeOn() {
    // Switched off only for this one call, so that a later focus selects the whole name again.
    text->SelectsAll = false;
    text->Focus();
    text->SelectsAll = true;
}

bool NamePickerPanel::TrySubmit() {
    // Ends the roll first, so that the chosen name is submitted and not one of the names that
    // flicker past.
    if (rollTime >= 0) FinishRoll();
    const std::string name = CurrentName();
    const bool isFine = PlayerNames::Validate(name) == NameIssue::None;
    showsShortness = true;
    Refresh(false);
    if (!isFine) {
        shakeTime = 0;
        avatar->Surprised(0.7f);
        Sfx::Play(SfxId::Locked);
        Haptics::Impact(false);
        return false;
    }
    if (text->IsFocused()) text->Unfocus();
    avatar->Happy(1.2f);
    avatar->Hop(640);
    // Called last and with the cleaned name, after the field has lost the focus; nothing in the
    // panel is used after it.
    Confirmed(name);
    return true;
}

// With atOnce, the texts change without a bounce, as for a name set from code or a new language.
void NamePickerPanel::Refresh(bool atOnce) {
    const std::string name = CurrentName();
    const NameIssue issue = PlayerNames::Validate(name);
    ShowTag(name.empty() ? "???" : name, atOnce);
    ShowVerdict(issue);
    // Bounces only when the kind of issue changes, not at each letter. It must therefore compare
    // before shownIssue is updated.
    if (shownIssue != issue && !atOnce) verdictScale.Velocity += 2.5f;
    shownIssue = issue;
    if (confirm)
        confirm->SetStyle(issue == NameIssue::None ? UiArt::Green : UiArt::Darker(UiArt::Green, 0.18f),
                          confirm->Root().Size().y / 2);
}

void NamePickerPanel::ShowTag(const std::string& name, bool atOnce) {
    if (tagLabel->Text() == name) return;
    tagLabel->SetText(name);
    // The text gets 44 of extra width within the limits. With a widestTag of 320, a text of 50
    // gives 120, one of 200 gives 244, and one of 400 gives 320.
    const float width = Clamp(tagLabel->PreferredSize().x + 44, 120, widestTag);
    tag->SetSizeDelta({width, tag->Size().y});
    if (!atOnce) tagScale.Velocity += 2.2f;
}

void NamePickerPanel::ShowVerdict(NameIssue issue) {
    const bool isFine = issue == NameIssue::None;
    // The same short name appears as a hint at first and as an error once showsShortness is set,
    // which happens on submitting or on Enter. Other issues are errors from the start.
    const bool isHint = IsAboutLength(issue) && !showsShortness; // the player has only begun to type
    const Color color = isFine ? Fine : isHint ? Color::White.WithAlpha(0.85f) : Wrong;
    verdict->Set(isHint ? "name.hint" : PlayerNames::IssueKey(issue), {PlayerNames::MinLength, PlayerNames::MaxLength});
    verdict->Text()->SetTint(color);
    Ui::ShowIcon(*verdictIcon, isFine ? UiIcon::Check : isHint ? UiIcon::Info : UiIcon::Alert, 24);
    verdictIcon->SetTint(color);
}

void NamePickerPanel::Roll() {
    if (rollTime >= 0) return;
    // A nextFlicker of 0 makes the first frame of the roll show a random name at once.
    rollTime = nextFlicker = 0;
    // The result is chosen before the roll begins, and it differs from the current name, so that
    // the player sees a change.
    rolled = PlayerNames::RandomOtherThan(CurrentName());
    showsShortness = false;
    avatar->Hop(560);
    if (text->IsFocused()) text->Unfocus();
}

void NamePickerPanel::FinishRoll() {
    // Ends the roll before the rest, so that rollTime already reads as idle during the refresh
    // below.
    rollTime = -1;
    Write(rolled);
    isGenerated = true;
    Refresh(false);
    fieldScale.Velocity += 4;
    avatar->Happy(1);
    diceIcon->SetRotation(0);
}

// Shows random names while the dice roll, changing ever more slowly.
void NamePickerPanel::UpdateRoll(float dt) {
    rollTime += dt;
    const float share = rollTime / RollDuration;
    if (share >= 1) return FinishRoll();
    // Two full turns that slow down towards the end. They finish at the angle where they began, so
    // the reset to 0 in FinishRoll causes no jump.
    diceIcon->SetRotation(-720 * UiAnim::EaseOutCubic(share));
    if (rollTime < nextFlicker) return;
    Write(PlayerNames::Random());
    Refresh(false);
    fieldScale.Velocity += 1.2f;
    // The wait grows with the square of the progress: 0.045 seconds at the start, about 0.066
    // halfway and nearly 0.13 at the end.
    nextFlicker = rollTime + 0.045f + 0.085f * share * share;
}

void NamePickerPanel::Update() {
    const float dt = UiFx::FrameTime();
    // Runs before Layout, so that a push from a new name already shows in this frame.
    if (rollTime >= 0) UpdateRoll(dt);
    Layout(dt);
    const bool isBusy = text->IsFocused() || rollTime >= 0;
    avatar->LookAt(isBusy ? Vec2(0.9f, 0.35f) : Vec2(0.0f));
    // At a rate of 5 per second, the pencil fades from 0.55 to 0 in 0.11 seconds. It makes way
    // while the player types.
    const float alpha = MoveToward(pencil->Tint().A, text->IsFocused() ? 0 : 0.55f, 5 * dt);
    pencil->SetTint(UiTheme::Purple.WithAlpha(alpha));
}

void NamePickerPanel::Layout(float dt) {
    float aside = 0;
    if (shakeTime >= 0) {
        shakeTime += dt;
        // The part of the shake that is left. After 0.225 of 0.45 seconds it is 0.5, so the field
        // moves at most 8 units to either side.
        const float left = Clamp01(1 - shakeTime / ShakeDuration);
        aside = std::sin(55 * shakeTime) * ShakeWay * left;
        // At 0 the offset is 0 as well, so the field stops exactly at its home position.
        if (left == 0) shakeTime = -1;
    }
    field->SetPosition(fieldHome + Vec2(aside, 0));
    field->SetScale(fieldScale.Step(1, 380, 14, dt));
    tag->SetPosition(tagHome + Vec2(0, avatar->Lift())); // the name tag moves with the creature's head
    tag->SetScale(tagScale.Step(1, 300, 12, dt));
    // Step advances the spring, so it is called once per frame and its result is shared. The text
    // and its icon then grow together.
    const float scale = verdictScale.Step(1, 320, 14, dt);
    verdict->Text()->Rect().SetScale(scale);
    verdictIcon->Rect().SetScale(scale);
}
