/*
 * Sets up and runs the canvas of a reveal: a dark background that takes the taps, the stage with
 * its lights, the particle layer, and the flash on top. Update drives the fades, the lights and
 * the particles; after Close it fades out, destroys the object and runs the callback. Setup holds
 * back the toasts, and Close or Destroyed releases them. Both also bring back the parts of the
 * menu that Darken switched off.
 */
#include "game/screens/reveals/NorbleReveal.h"

#include "engine/base/Statics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "game/menu/MainMenu.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/screens/reveals/RevealArt.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr Vec2 StageSize = UiRoot::ReferenceSize;
constexpr Color Dusk{0.09f, 0.03f, 0.24f, 0.96f}, DimStar{0.25f, 0.15f, 0.45f, 0.6f};
constexpr float FadeIn = 0.2f, FadeOut = 0.25f; // durations in seconds
constexpr float RaysTurn = -18;                 // rotation of the light rays, in degrees a second

Ref<NorbleReveal> current;
const Statics::Entry reset{&NorbleReveal::ResetStatics};
} // namespace

NorbleReveal* NorbleReveal::Current() { return current.Get(); }

// The menu and the toasts come back through Destroyed. A callback still waiting from Close is
// dropped.
void NorbleReveal::CloseImmediate() {
    if (current) current->Object().Destroy();
    current = {};
}

void NorbleReveal::ResetStatics() { current = {}; }

RectTransform& NorbleReveal::CreateCanvas(std::string name) {
    const MainMenu* menu = MainMenu::Instance();
    return UiRoot::CreateCanvas(std::move(name), menu ? menu->Object().Parent() : nullptr, UiRoot::RevealOrder).Rect();
}

void NorbleReveal::Setup(RectTransform& canvas) {
    root = canvas;
    group = Object().Add<CanvasGroup>();
    group->SetAlpha(0);
    dim = UiCoverScreen::Backdrop("Dim", canvas, nullptr, Dusk);
    dim->SetPlain();
    dim->SetCatchesPointers(true);
    dim->Object().Add<UiTapCatcher>().Tapped = [this] {
        if (!closing) OnTap();
    };
    stage = Ui::CreateRect("Stage", canvas, {.Size = StageSize});
    rays = Ui::CreateImage("Rays", *stage, RevealArt::Rays(), Color::White.WithAlpha(0),
                           {.Position = {0, 60}, .Size = Vec2(1500)});
    glow = Ui::CreateImage("Glow", *stage, RevealArt::Glow(), Color::White.WithAlpha(0),
                           {.Position = {0, 40}, .Size = Vec2(860)});
    for (const Ref<Image>& light : {rays, glow}) light->SetLook(RevealArt::Light());
    fxLayer = Ui::CreateRect("Fx", canvas, {});
    Ui::Stretch(*fxLayer);
    flash = UiCoverScreen::Backdrop("Flash", canvas, nullptr, Color::White.WithAlpha(0));
    flash->SetPlain();
    flash->SetLook(RevealArt::Light()); // adds light instead of covering the picture in white
    // The flash lies over everything, so it would otherwise swallow the taps meant for the buttons
    // and the background.
    flash->SetCatchesPointers(false);
    dusk = mood = Dusk;
    Fit();
    current = *this;
    UiToasts::Hold(true); // toasts would cover the title
}

void NorbleReveal::Fit() {
    const Vec2 room = root->Size();
    // The stage shrinks but never grows: a room of 1200 x 900 units gives 0.75, a larger one than
    // the stage gives 1. A canvas without a width is skipped, as it would scale the stage to zero.
    if (room.x > 0) stage->SetScale(std::min({1.0f, room.x / StageSize.x, room.y / StageSize.y}));
}

void NorbleReveal::Close(std::function<void()> onClosed) {
    // Only the first call counts, so a later one can't replace the callback or restart the fade.
    if (std::exchange(closing, true)) return;
    UiToasts::Hold(false);
    closed = std::move(onClosed);
    closeTime = 0;
    group->SetInteractable(false); // further taps press no button, and don't reach the menu
    ShowMenu();
}

// Stops drawing the lobby island and the menu once the background hides them, because they cost more time than the
// reveal itself.
void NorbleReveal::Darken(float dt) {
    constexpr float MoodSharpness = 5;
    // Starts once the canvas has faded in: 0 at 0.2 seconds, 1 at 0.4.
    const float hidden = Clamp01((time - FadeIn) / FadeIn);
    // Moves toward the mood at the same pace at any frame rate, covering about 63 percent of the
    // gap in 0.2 seconds.
    dusk = Lerp(dusk, mood, 1 - std::exp(-MoodSharpness * dt));
    dim->SetTint(dusk.WithAlpha(Dusk.A + (1 - Dusk.A) * hidden));
    if (hidden < 1 || !resting.empty()) return;
    if (Camera* island = Camera::Main()) resting.emplace_back(*island);
    if (const MainMenu* menu = MainMenu::Instance()) resting.emplace_back(*menu->Object().Get<Canvas>());
    for (const Ref<Component>& part : resting) part->SetEnabled(false);
}

void NorbleReveal::ShowMenu() {
    // Emptying the list makes the second call, from Destroyed after Close, do nothing. A part may
    // have been destroyed in the meantime, so each is checked.
    for (const Ref<Component>& part : std::exchange(resting, {}))
        if (part) part->SetEnabled(true);
}

void NorbleReveal::Destroyed() {
    // Close has released the toasts already; this covers a reveal that is removed without it.
    if (!closing) UiToasts::Hold(false);
    ShowMenu();
    // Leaves `current` alone if a newer reveal has taken it over.
    if (current.Get() == this) current = {};
}

void NorbleReveal::Update() {
    const float dt = UiFx::FrameTime();
    time += dt;
    Fit();
    if (closing) {
        closeTime += dt;
        group->SetAlpha(1 - Clamp01(closeTime / FadeOut));
        if (closeTime >= FadeOut) {
            // Moves the callback out of the object first, because its members may not outlive
            // Destroy.
            const auto whenGone = std::exchange(closed, nullptr);
            Object().Destroy();
            if (whenGone) whenGone(); // may start the next reveal
            return;
        }
    } else {
        group->SetAlpha(Clamp01(time / FadeIn));
        Darken(dt);
    }
    rays->Rect().SetRotation(RaysTurn * time);
    // A full flash fades in about 0.31 seconds.
    flashAlpha = std::max(flashAlpha - 3.2f * dt, 0.0f);
    flash->SetTint(Color::White.WithAlpha(flashAlpha));
    MoveParticles(dt);
}

void NorbleReveal::SetMood(const Color& shade) { mood = shade; }

// A weaker flash never dims a stronger one that is still fading.
void NorbleReveal::Flash(float alpha) { flashAlpha = std::max(flashAlpha, alpha); }

Color NorbleReveal::RarityGlow(Rarity rarity) {
    return Lerp(SkinCatalog::RarityStyle(rarity).Top, Color::White, 0.25f);
}

std::vector<Ref<Image>> NorbleReveal::StarRow(RectTransform& parent, Vec2 anchor, Vec2 position, int level,
                                              float size) {
    const int count = NorbleClasses::MaxLevel();
    std::vector<Ref<Image>> stars;
    for (int index = 0; index < count; ++index) {
        // Centres the row around `position`: five stars of size 40 would sit at -76, -38, 0, 38
        // and 76.
        const float aside = (static_cast<float>(index) - static_cast<float>(count - 1) / 2) * size * 0.95f;
        stars.emplace_back(Ui::CreateImage(
            "Star" + std::to_string(index), parent, UiArt::Star(), index < level ? Color::White : DimStar,
            {.Anchor = anchor, .Position = position + Vec2(aside, 0), .Size = Vec2(size)}));
    }
    return stars;
}
