/*
 * Runs the launch screen as a series of stages: Update advances the clocks in `moment`, changes
 * the stage when its time is up, and then passes `moment` to the parts, so that they all move on
 * the same clock. At first there is only the backdrop; the other parts wait in a queue, and the
 * clocks stand still until it is empty. Calls that need the parts empty the queue themselves.
 * Reveal starts the last stage, at whose end the screen destroys itself and calls back.
 */
#include "game/director/launch/BootScreen.h"

#include "engine/render/Material.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <cmath>

namespace {
// Normal length of the splash, and shortest one if the player skips it, in seconds.
constexpr float SplashLength = 2.75f, ShortestSplash = 0.6f;
constexpr float MinLoadingTime = 1.25f;
constexpr float RevealLength = 1.05f, RevealDelay = 0.22f;
constexpr float ShakeLength = 0.22f;
constexpr float SmallestHole = 0.002f;

const PropertyId Aspect("_Aspect"), Phase("_Phase"), HoleRadius("_HoleRadius");

// Tapped must be set before the first press, since calling an empty std::function throws.
class TapCatcher final : public Component, public PressHandler {
public:
    std::function<void()> Tapped;
    void PointerPressed(const PointerEvent&) override { Tapped(); }
};
} // namespace

BootScreen::BootScreen() : look(BootArt::CreateBackdropMaterial()) {}
// Defined here because the header only declares Material, and unique_ptr needs the complete type
// to delete it.
BootScreen::~BootScreen() = default;

BootScreen& BootScreen::Create(SceneObject& parent, std::string_view playerName) {
    BootScreen& screen = UiRoot::CreateCanvas("BootCanvas", &parent, UiRoot::BootOrder).Object().Add<BootScreen>();
    screen.Build(playerName);
    return screen;
}

void BootScreen::Build(std::string_view playerName) {
    root = Object().Get<RectTransform>();
    backdrop = UiCoverScreen::Backdrop("Backdrop", *root, look ? nullptr : BootArt::GradientFallback(), Color::White);
    backdrop->SetCatchesPointers(true);
    if (look) backdrop->SetLook(*look);
    backdrop->Object().Add<TapCatcher>().Tapped = [this] { wantsToSkip = true; };

    // Gives the backdrop its values for the first frame; Update gets that far only once all parts
    // are built.
    UpdateBackdrop();

    // The first frame shows only the sea, so that it appears at once. Building one more part per frame keeps every
    // frame short.
    unbuilt = {
        [this] {
            // This step must stay first, because the later ones build into `content`. Layers are
            // stacked in the order they are added: drops before the mascots, stars after the
            // loading bar.
            decor.Build(*root);
            content = Ui::CreateRect("Content", *root, {});
            Ui::Stretch(*content);
            particles.AddDropLayer(*content);
        },
        [this] {
            cast.Build(*content);
            cast.Landed = [this](BootMascot& who, Vec2 place, bool isHero) { OnMascotLanded(who, place, isHero); };
        },
        [this] {
            logo.Build(*content);
            logo.Completed = [this](Vec2 place) {
                particles.Sparkle(place, 12, 160);
                cast.Cheer(1.1f);
            };
            Loc::LanguageChanged.Add(this, [this] { logo.WriteTagline(moment.Time); });
        },
        [this, name = std::string(playerName)] {
            // The name was copied for this step because the string_view may no longer be valid
            // some frames later.
            loading.Build(*content);
            particles.AddStarLayer(*content);
            safeArea = UiRoot::SafeArea(*root);
            decor.BuildCorners(*safeArea, name);
        },
    };
}

void BootScreen::FinishBuilding() {
    // Empties the list before the steps run, so that a second call builds nothing twice.
    for (const auto& build : std::exchange(unbuilt, {})) build();
}

void BootScreen::SetProgress(float value, std::string_view statusKey, std::vector<LocArg> args) {
    FinishBuilding();
    loading.SetProgress(value);
    if (!statusKey.empty()) loading.SetStatus(statusKey, std::move(args));
}

bool BootScreen::LoadingFinished() const {
    // The time counts from the start of the Loading stage, not from a full bar: a bar that is full
    // after 0.3 s still waits until 1.25 s.
    return moment.Stage == BootStage::Loading && loading.IsFull() && moment.StageTime >= MinLoadingTime;
}

void BootScreen::ShowNamePicker(std::string_view suggestedName, std::function<void(const std::string&)> confirmed) {
    FinishBuilding();
    Enter(BootStage::NamePick);
    moment.HasCard = true;
    card.Build(*content, *safeArea, suggestedName);
    card.Confirmed = std::move(confirmed);
    card.Update(moment);
}

void BootScreen::Reveal(std::function<void()> done) {
    FinishBuilding();
    revealed = std::move(done);
    Enter(BootStage::Revealing);
    Sfx::Play(SfxId::Reveal);
    cast.Leap();
    card.EndEditing();
}

float BootScreen::RevealProgress() const {
    const bool reveals = moment.Stage == BootStage::Revealing || moment.Stage == BootStage::Done;
    // The hole opens in the 0.83 s after the delay: 0.635 s into the stage, progress is 0.415 /
    // 0.83 = 0.5.
    return reveals ? Clamp01((moment.StageTime - RevealDelay) / (RevealLength - RevealDelay)) : 0;
}

void BootScreen::Enter(BootStage stage) {
    moment.Stage = stage;
    moment.StageTime = 0;
}

void BootScreen::Update() {
    if (!unbuilt.empty()) {
        // Takes the step out of the list before running it. The early return keeps building time
        // from shortening the splash.
        const std::function<void()> build = std::move(unbuilt.front());
        unbuilt.erase(unbuilt.begin());
        return build();
    }
    moment.Step = UiFx::FrameTime();
    moment.Time += moment.Step;
    moment.StageTime += moment.Step;
    // A tap is remembered, even one from the building frames: a tap at 0.2 s ends the splash just
    // after 0.6 s.
    if (moment.Stage == BootStage::Splash
        && (moment.Time >= SplashLength || (wantsToSkip && moment.Time > ShortestSplash))) {
        Enter(BootStage::Loading);
        cast.HopByThemselves(true);
    }
    FitContent();

    shake = std::max(shake - moment.Step, 0.0f);
    // The shaking fades evenly: with 0.11 s left, it reaches at most 4.5 units sideways and 3.5 up
    // or down.
    moment.Shake = shake / ShakeLength * Vec2(9 * std::sin(90 * moment.Time), 7 * std::cos(77 * moment.Time));
    decor.Update(moment);
    logo.Update(moment);
    cast.Update(moment);
    loading.Update(moment);
    card.Update(moment);
    particles.Update(moment.Step);
    UpdateBackdrop();
    // Stays last, because Finish destroys the object that owns these parts.
    if (moment.Stage == BootStage::Revealing && moment.StageTime >= RevealLength) Finish();
}

void BootScreen::Finish() {
    Enter(BootStage::Done);
    // Moved into a local variable so that the callback outlives this object; after Destroy, no
    // member is used.
    const std::function<void()> done = std::exchange(revealed, {});
    Object().Destroy();
    if (done) done();
}

void BootScreen::OnMascotLanded(BootMascot& mascot, Vec2 place, bool isHero) {
    particles.Splash(place + Vec2(0, 10), mascot.Tint, isHero ? 14 : 8, mascot.Size());
    Sfx::Play(isHero ? SfxId::Bump : SfxId::SplashSmall, isHero ? 0.9f : 0.5f, Sfx::Vary(80));
    Haptics::Selection();
    // Depends on the order of the values in BootStage: in stages after Loading, a landing hero
    // still splashes but shakes nothing.
    if (!isHero || moment.Stage > BootStage::Loading) return;
    shake = ShakeLength;
    logo.Punch(-2.5f);
    cast.HopAll(420);
}

// Shrinks the content to fit pictures smaller than 1440 x 900 units, for which the launch screen is designed.
void BootScreen::FitContent() {
    const Vec2 size = root->Size();
    // 1280 x 720 gives min(1, 0.8, 0.89) = 0.8. A size of zero leaves the scale as it was.
    const float fit = std::min({1.0f, size.y / 900, size.x / 1440});
    if (fit > 0) content->SetScale(fit);
}

void BootScreen::UpdateBackdrop() {
    const float progress = RevealProgress();
    if (!look) return backdrop->SetTint(Color::White.WithAlpha(1 - progress));
    const Vec2 size = root->Size();
    const float aspect = size.y > 0 ? size.x / size.y : 16 / 9.0f;
    // Distance from the picture's centre to its corners, in screen heights.
    const float halfDiagonal = std::sqrt(0.25f * aspect * aspect + 0.25f);
    // At 16:9, halfDiagonal is about 1.02, so the open hole has a radius of 1.24 and clears the
    // corners. At half progress, `open` is 0.39 and the radius 0.49.
    const float open = std::pow(progress * progress * (3 - 2 * progress), 1.35f);
    look->Set(Aspect, aspect);
    look->Set(Phase, moment.Time);
    look->Set(HoleRadius, progress > 0 ? std::max(1.22f * halfDiagonal * open, SmallestHole) : 0);
}
