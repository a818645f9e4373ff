#include "game/director/launch/BootNameCard.h"

#include "engine/app/Device.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InputField.h"
#include "game/player/PlayerNames.h"
#include "game/scene/Sfx.h"
#include "game/ui/BootMascot.h"
#include "game/ui/LocalizedText.h"
#include "game/ui/Ui.h"
#include "game/ui/UiAnim.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiInput.h"

#include <algorithm>

namespace {
constexpr Vec2 CardSize{860, 430};
constexpr float FocusAfter = 0.75f; // seconds: by then the card has settled

std::string LanguageName() {
    const LanguageInfo* language = Loc::Current();
    return language ? language->NativeName : "Language";
}

void NextLanguage() {
    const std::vector<LanguageInfo>& all = Loc::Languages();
    if (all.size() < 2) return;
    const auto now = std::ranges::find(all, Loc::CurrentCode(), &LanguageInfo::Code);
    const auto next = now == all.end() || now + 1 == all.end() ? all.begin() : now + 1;
    Loc::SetLanguage(std::string(next->Code), true);
}
} // namespace

void BootNameCard::Build(RectTransform& content, RectTransform& safeArea, std::string_view suggestedName) {
    const auto [root, art] =
        Ui::CreatePanel("NameCard", content, UiArt::CardStyle, {.Position = {0, -40}, .Size = CardSize});
    art.SetCatchesPointers(true);
    card = root;
    group = root.Object().Add<CanvasGroup>();
    group->SetAlpha(0);
    RectTransform& face = Ui::Face(root, 10);

    guest = BootMascot::Create("Guest", face, MascotKind::Blue, 270, {-262, -118});
    guest->IdleHops = true;
    guest->LookAt({0.8f, 0.1f});

    constexpr float Column = 118, Width = 500; // to the right of the creature
    field = UiInput::Create("Name", face, {}, {.Position = {Column, 62}, .Size = {Width, 84}},
                            {.CharacterLimit = PlayerNames::MaxLength,
                             .FontSize = 38,
                             .Filter = UiInput::NameFilter(),
                             .Icon = UiIcon::Edit});
    LocalizedText::Bind(*field->Object().Find("TextArea/Placeholder")->Get<Label>(), "name.placeholder");
    field->SetText(suggestedName);
    Label& hint = Ui::CreateLabel("Verdict", face, {}, {UiTheme::BodyOnDark(), 26, Ui::OnCapitals, 0.7f},
                                  {.Position = {Column, -6}, .Size = {Width, 34}});
    verdict = LocalizedText::Of(hint);
    start = Ui::CreateButton("Start", face, {"name.start", UiArt::Green, UiIcon::Play},
                             {.Position = {Column, -88}, .Size = {330, 92}});
    start->Clicked = [this] { Submit(); };
    field->Changed.Add([this](const std::string&) { Judge(); });
    field->Submitted.Add([this](const std::string&) { Submit(); });
    Judge();

    Ui::CreateRibbon("Ribbon", root, "name.title", UiArt::Gold,
                     {.Anchor = Ui::Top, .Position = {0, 4}, .Size = {560, 110}}, 54);
    AddLanguageButton(safeArea);
}

void BootNameCard::AddLanguageButton(RectTransform& safeArea) {
    languageSlot = Ui::CreateRect("LanguageSlot", safeArea, Ui::At(Ui::TopRight, {-24, -24}, {260, 64}));
    languageSlot->SetScale(0);
    UiButton& button =
        Ui::CreateButton("Language", *languageSlot, {{}, UiArt::White, UiIcon::Globe, 24}, {.Size = {250, 56}});
    LocalizedText::Bind(*button.Label, LanguageName);
    button.Clicked = [&button] {
        NextLanguage();
        button.Pop(4);
    };
}

// While one types: what is wrong with it, or that it is fine.
void BootNameCard::Judge() {
    const NameIssue issue = PlayerNames::Validate(PlayerNames::Clean(field->Text()));
    const bool isFine = issue == NameIssue::None;
    verdict->Set(isFine ? "name.ok" : PlayerNames::IssueKey(issue), {PlayerNames::MinLength, PlayerNames::MaxLength});
    verdict->Text()->SetTint(isFine ? Color(0.72f, 1, 0.74f) : Color(1, 0.86f, 0.45f));
    start->SetStyle(isFine ? UiArt::Green : UiArt::Orange, start->Root().Size().y / 2);
}

void BootNameCard::Submit() {
    const std::string name = PlayerNames::Clean(field->Text());
    if (PlayerNames::Validate(name) == NameIssue::None) {
        guest->Happy(2);
        guest->Hop(700);
        if (Confirmed) Confirmed(name);
        return;
    }
    guest->Surprised(1.2f);
    Sfx::Play(SfxId::Locked);
    start->Pop(-3);
}

void BootNameCard::EndEditing() {
    if (field && field->IsFocused()) field->Unfocus();
}

void BootNameCard::Update(const BootMoment& moment) {
    if (!card) return;
    const float time = moment.StageTime;
    if (moment.Stage == BootStage::NamePick) {
        const float shown = Clamp01((time - 0.18f) / 0.45f);
        card->SetScale(0.6f + 0.4f * UiAnim::EaseOutBack(shown, 2));
        group->SetAlpha(Clamp01((time - 0.18f) / 0.15f));
        group->SetInteractable(shown > 0.5f);
        languageSlot->SetScale(UiAnim::EaseOutBack((time - 0.5f) / 0.35f, 2.4f));
        // On phones the keyboard would cover half of the screen before one has read the question.
        if (time > FocusAfter && !std::exchange(wasFocused, true) && !Device::Facts().IsMobile) field->Focus();
    } else if (moment.Stage == BootStage::Revealing) {
        const float gone = Clamp01(time / 0.24f);
        card->SetScale(1 + 0.08f * UiAnim::EaseOutCubic(gone));
        group->SetAlpha(1 - gone);
        group->SetInteractable(false);
        languageSlot->SetScale(1 - gone);
    }
}
