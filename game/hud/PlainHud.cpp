#include "game/hud/PlainHud.h"

#include "engine/base/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "game/core/NorbleAbility.h"
#include "game/look/ProceduralTextures.h"
#include "game/ui/Loc.h"
#include "game/ui/PlainText.h"
#include "game/ui/UiAnim.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiIcons.h"
#include "game/ui/UiRoot.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <limits>

namespace {
constexpr float Forever = std::numeric_limits<float>::infinity();
constexpr float BounceSeconds = 0.18f, FadeSeconds = 0.25f;
constexpr float FeedSeconds = 3.5f, FeedSpacing = 48; // canvas units
constexpr float TitlePlace = -56, ObjectivePlace = -124, RiseSharpness = 9;

constexpr Color AbilityTint(0.5f, 0.3f, 0.95f), CooldownTint(0.05f, 0.05f, 0.2f, 0.65f), AgainTint(0.25f, 0.72f, 0.2f);
constexpr Color PlateTint(0.05f, 0.07f, 0.28f, 0.55f), StickTint(1, 1, 1, 0.45f), KnobTint(1, 1, 1, 0.7f),
    ThinKnobTint(0.75f, 0.95f, 1, 0.9f);

struct Button final : Component, PressHandler, ReleaseHandler, ClickHandler {
    std::function<void()> Clicked;

    void Sink(float scale) { Object().Get<RectTransform>()->SetScale(scale); }
    void PointerPressed(const PointerEvent&) override { Sink(0.92f); }
    void PointerReleased(const PointerEvent&) override { Sink(1); }
    void PointerClicked(const PointerEvent&) override {
        UiFeedback::Tap();
        Clicked();
    }
};

Image& AddRound(RectTransform& parent, std::string name, Vec2 size, Color tint) {
    RectTransform& rect = RectTransform::Create(std::move(name), parent);
    rect.SetSizeDelta(size);
    Image& image = rect.Object().Add<Image>();
    image.SetSprite(ProceduralTextures::Circle());
    image.SetTint(tint);
    return image;
}

Image& AddButton(RectTransform& parent, std::string name, Vec2 size, Color tint, std::function<void()> clicked) {
    Image& plate = AddRound(parent, std::move(name), size, tint);
    plate.SetCatchesPointers(true);
    plate.Object().Add<Button>().Clicked = std::move(clicked);
    return plate;
}
} // namespace

void PlainHud::Note::Show(std::string_view text, float seconds) {
    Text->SetText(text);
    Age = 0;
    Left = seconds;
    Tick(0);
}

void PlainHud::Note::Tick(float dt) {
    Age += dt;
    Left -= dt;
    Text->Object().SetActive(Left > 0);
    const float rest = 1 - Clamp01(Age / BounceSeconds);
    Text->Rect().SetScale(1 + 0.5f * rest * rest);
    Text->SetTint(Text->Tint().WithAlpha(Clamp01(Left / FadeSeconds)));
}

PlainHud& PlainHud::Create(SceneObject& parent) {
    return UiRoot::CreateCanvas("HUD", &parent, UiRoot::HudOrder).Object().Add<PlainHud>();
}

PlainHud::PlainHud() : canvas(Object().Get<RectTransform>()) {
    stickBase = &AddRound(*canvas, "JoystickBase", Vec2(0.0f), StickTint);
    stickBase->SetSprite(ProceduralTextures::Ring());
    stickKnob = &AddRound(*canvas, "JoystickKnob", Vec2(0.0f), KnobTint);
    for (const Image* image : {stickBase, stickKnob}) image->Rect().SetAnchor({0, 0});
    ShowIdle();
    BuildAbility();

    const auto note = [this](const char* name, float size, Vec2 anchor, Vec2 position) {
        Label& label = PlainText::Add(*canvas, name, size);
        Place(label, anchor, position);
        label.Object().SetActive(false);
        return Note{&label};
    };
    title = note("Title", 60, {0.5f, 1}, {0, TitlePlace});
    objectivePlate = &AddRound(*canvas, "ObjectivePlate", Vec2(0.0f), PlateTint);
    objectivePlate->SetSliced(true);
    objectivePlate->Rect().SetAnchor({0.5f, 1});
    objective = note("Objective", 36, {0.5f, 1}, {0, ObjectivePlace});
    message = note("Message", 124, {0.5f, 0.5f}, {0, 40}); // where nobody stands when it counts down
    for (Note& line : feed) {
        line.Text = &PlainText::Add(*canvas, "Feed", 28, TextAlign::Left);
        line.Text->Object().SetActive(false);
    }
    ClearFeed();
    timer = &PlainText::Add(*canvas, "Timer", 56, TextAlign::Right);
    Place(*timer, {1, 1}, {-40, -60}).SetPivot({1, 0.5f});
    timer->Object().SetActive(false);
    BuildResults();
}

RectTransform& PlainHud::Place(Label& label, Vec2 anchor, Vec2 position) {
    label.Rect().SetAnchor(anchor);
    label.Rect().SetPosition(position);
    return label.Rect();
}

void PlainHud::BuildResults() {
    RectTransform& card = RectTransform::Create("Results", *canvas);
    results = &card.Object();
    resultTitle = &PlainText::Add(card, "Title", 96);
    resultTitle->Rect().SetPosition({0, 290});
    resultSubtitle = &PlainText::Add(card, "Subtitle", 44);
    resultSubtitle->Rect().SetPosition({0, 200});
    Image& again = AddButton(card, "RestartButton", {420, 120}, AgainTint, [this] { PlayAgain(); });
    again.SetSliced(true);
    again.Rect().SetPosition({0, -270});
    PlainText::Add(again.Rect(), "Label", 50).SetText(Loc::Get("hud.play_again"));
    results->SetActive(false);
}

void PlainHud::BuildAbility() {
    constexpr float Size = 150;
    Image& button = AddButton(*canvas, "AbilityButton", Vec2(Size), AbilityTint, [this] { UseAbility(); });
    ability = &button.Object();
    button.Rect().SetAnchor({1, 0});
    button.Rect().SetPosition({-130, 130});
    abilityIcon = &AddRound(button.Rect(), "Icon", Vec2(0.62f * Size), Color::White);
    abilityCooldown = &AddRound(button.Rect(), "Cooldown", Vec2(Size), CooldownTint);
    abilityCooldown->SetSweep(Side::Top, false);
    ability->SetActive(false);
}

void PlainHud::Update() {
    if (Clock::Scale() <= 0) return; // a pause stops them, slow motion does not
    const float dt = std::min(Clock::UnscaledDelta(), 0.1f);
    for (Note* note : {&title, &objective, &message}) note->Tick(dt);
    for (Note& line : feed) line.Tick(dt);
    // Without the title it rises off the flowers, onto the open sea.
    const float place = title.Left > 0 ? ObjectivePlace : TitlePlace, now = objective.Text->Rect().Position().y;
    objective.Text->Rect().SetPosition({0, now + (place - now) * UiAnim::Share(RiseSharpness, dt)});
    objectivePlate->Rect().SetPosition(objective.Text->Rect().Position());
    objectivePlate->SetTint(PlateTint.WithAlpha(PlateTint.A * Clamp01(objective.Left / FadeSeconds)));
}

void PlainHud::SetTitleKey(std::string_view key) { title.Show(Loc::Get(key), Forever); }
void PlainHud::HideTitle(float delay) { title.Left = delay; }
void PlainHud::ShowObjective(std::string_view key, UiIcon) {
    objective.Show(key.empty() ? std::string() : Loc::Get(key), Forever);
    objectivePlate->Rect().SetSizeDelta(key.empty() ? Vec2(0.0f) : Vec2(objective.Text->PreferredSize().x + 64, 58));
}
void PlainHud::HideObjective(float delay) { objective.Left = delay; }

void PlainHud::SetTimerVisible(bool visible) { timer->Object().SetActive(visible); }
void PlainHud::SetTimer(float seconds, bool danger) {
    timer->SetTint(danger ? DangerColor : Color::White);
    const int whole = static_cast<int>(std::ceil(seconds));
    if (whole == std::exchange(shownSeconds, whole)) return;
    timer->SetText(fmt::format("{}:{:02}", whole / 60, whole % 60));
}

void PlainHud::ShowMessageKey(std::string_view key, float duration, Color color) {
    ShowMessage(Loc::Get(key), duration, color);
}
void PlainHud::ShowMessage(std::string_view text, float duration, Color color) {
    message.Text->SetTint(color);
    message.Show(text, std::max(duration, 0.2f));
}

void PlainHud::AddFeed(std::string_view line) {
    std::rotate(feed.begin(), feed.end() - 1, feed.end());
    feed.front().Show(line, FeedSeconds);
    float down = 60;
    for (const Note& shown : feed) {
        Place(*shown.Text, {0, 1}, {40, -down}).SetPivot({0, 0.5f});
        down += FeedSpacing;
    }
}
void PlainHud::ClearFeed() {
    for (Note& line : feed) line.Left = 0;
}

void PlainHud::ShowResults(TextSource heading, TextSource subtitle, bool playerWon) {
    resultTitle->SetText(heading());
    resultTitle->SetTint(playerWon ? AccentColor : Color::White);
    resultSubtitle->SetText(subtitle());
    results->SetActive(true);
}
void PlainHud::HideResults() { results->SetActive(false); }

void PlainHud::SetAbility(const NorbleClassDef* owner) {
    ability->SetActive(owner != nullptr);
    if (owner) abilityIcon->SetSprite(UiIcons::Get(UiIcons::Of(owner->Ability)));
}
void PlainHud::SetAbilityState(const NorbleAbility* state) {
    abilityCooldown->SetFillAmount(state ? state->CooldownFraction() : 0);
}

void PlainHud::ShowIdle() {
    for (const Image* image : {stickBase, stickKnob}) image->Object().SetActive(false);
}
void PlainHud::ShowActive(Vec2 base, Vec2 knob, float radius, bool thin) {
    const float scale = canvas->Root()->PixelsPerUnit();
    const Vec2 way = knob - base;
    const float length = glm::length(way);
    stickBase->Rect().SetPosition(base / scale);
    stickBase->Rect().SetSizeDelta(Vec2(2.16f * radius / scale));
    stickKnob->Rect().SetPosition((length > radius ? base + way * (radius / length) : knob) / scale);
    stickKnob->Rect().SetSizeDelta(Vec2((thin ? 0.75f : 0.92f) * radius / scale));
    stickKnob->SetTint(thin ? ThinKnobTint : KnobTint);
    for (const Image* image : {stickBase, stickKnob}) image->Object().SetActive(true);
}
