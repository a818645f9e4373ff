/*
 * Shows a name picker on a card together with a button that steps through the languages. Build
 * creates both hidden, and Update brings them in during the name stage and takes them out during
 * the reveal. When the picker confirms a name, the card records it and passes the name on through
 * Confirmed. From then on Update keeps the card from taking input.
 */
#include "game/director/launch/BootNameCard.h"

#include "engine/app/Device.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InputField.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>

namespace {
constexpr float FocusAfter = 0.75f; // seconds until the card has settled

std::string LanguageName() {
    const LanguageInfo* language = Loc::Current();
    return language ? language->NativeName : "Language";
}

void NextLanguage() {
    const std::vector<LanguageInfo>& all = Loc::Languages();
    // With fewer than two languages there is nothing to switch to.
    if (all.size() < 2) return;
    const auto now = std::ranges::find(all, Loc::CurrentCode(), &LanguageInfo::Code);
    // Wraps from the last language to the first, and also starts at the first if the current code
    // isn't in the list.
    const auto next = now == all.end() || now + 1 == all.end() ? all.begin() : now + 1;
    Loc::SetLanguage(std::string(next->Code), true);
}
} // namespace

void BootNameCard::Build(RectTransform& content, RectTransform& safeArea, std::string_view suggestedName) {
    constexpr Vec2 CardSize{1060, 560}, PickerSize{984, 442};
    const auto [root, art] =
        Ui::CreatePanel("NameCard", content, UiArt::CardStyle, {.Position = {0, -74}, .Size = CardSize});
    art.SetCatchesPointers(true);
    card = root;
    group = root.Object().Add<CanvasGroup>();
    group->SetAlpha(0);
    RectTransform& body = Ui::CreateRect("Body", root, {});
    Ui::Stretch(body);
    body.SetOffsets({38, 32}, {-38, -86});
    picker = NamePickerPanel::Create(body, PickerSize, suggestedName,
                                     {.NoteKey = "name.guest_note", .IsGenerated = true, .WithConfirm = true});
    // The flag is set before the name is passed on, and nothing resets it, so a name counts as
    // accepted for as long as this object lives.
    picker->Confirmed.Add([this](const std::string& name) {
        wasAccepted = true;
        if (Confirmed) Confirmed(name);
    });
    Ui::CreateRibbon("Ribbon", root, "name.title", UiArt::Gold,
                     {.Anchor = Ui::Top, .Position = {0, 4}, .Size = {560, 110}}, 54);
    AddLanguageButton(safeArea);
}

void BootNameCard::AddLanguageButton(RectTransform& safeArea) {
    // Update scales this slot while a click pops the button inside it, so the two animations don't
    // work on the same transform.
    languageSlot = Ui::CreateRect("LanguageSlot", safeArea, Ui::At(Ui::TopRight, {-24, -24}, {260, 64}));
    languageSlot->SetScale(0);
    UiButton& button =
        Ui::CreateButton("Language", *languageSlot, {{}, UiArt::White, UiIcon::Globe, 24}, {.Size = {250, 56}});
    LocalizedText::Bind(*button.Label, LanguageName);
    // The handler refers to the button that stores it, so the captured reference remains usable
    // after this method returns.
    button.Clicked = [&button] {
        NextLanguage();
        button.Pop(4);
    };
}

void BootNameCard::EndEditing() {
    // The picker is null until Build has run, so this can be called earlier.
    if (picker && picker->TextInput().IsFocused()) picker->TextInput().Unfocus();
}

void BootNameCard::Update(const BootMoment& moment) {
    // Without Build there is no card, and nothing below may be touched.
    if (!card) return;
    const float time = moment.StageTime;
    if (moment.Stage == BootStage::NamePick) {
        // The card grows from 0.18 s to 0.63 s, before FocusAfter. It takes input from the halfway
        // point, about 0.41 s. The focus step below counts as done even on mobile, where the
        // keyboard isn't opened.
        const float shown = Clamp01((time - 0.18f) / 0.45f);
        card->SetScale(0.6f + 0.4f * UiAnim::EaseOutBack(shown, 2));
        group->SetAlpha(Clamp01((time - 0.18f) / 0.15f));
        group->SetInteractable(shown > 0.5f && !wasAccepted); // the dice button must not change an accepted name
        languageSlot->SetScale(UiAnim::EaseOutBack((time - 0.5f) / 0.35f, 2.4f));
        // On phones the keyboard would cover half of the screen before the player has read the question.
        if (time > FocusAfter && !std::exchange(wasFocused, true) && !Device::Facts().IsMobile) picker->Focus();
    } else if (moment.Stage == BootStage::Revealing) {
        // Fades the card and shrinks the language button away together within 0.24 s.
        const float gone = Clamp01(time / 0.24f);
        card->SetScale(1 + 0.08f * UiAnim::EaseOutCubic(gone));
        group->SetAlpha(1 - gone);
        group->SetInteractable(false);
        languageSlot->SetScale(1 - gone);
    }
}
