#include "game/hud/tournament/GameRoulette.h"

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/hud/tournament/Tournament.h"
#include "game/menu/MenuUi.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float SpinSeconds = 2.7f;
constexpr int Flips = 16;
constexpr Vec2 WindowSize{560, 330}, PictureSize{524, 294};
constexpr Color Light{1, 0.9f, 0.45f};

float Appear(float time, float delay) { return Clamp01((time - delay) / 0.3f); }
void Fade(Graphic& shown, float alpha) { shown.SetTint(shown.Tint().WithAlpha(alpha)); }
} // namespace

GameRoulette::GameRoulette(RectTransform& parent)
    : root(&Ui::CreateRect("Roulette", parent, {.Position = {0, -40}, .Size = {900, 560}})) {
    const Vec2 middle{0, 60};
    // A violet layer below the golden light: directly over the dimmed island, gold would look olive.
    Image& bloom = Ui::CreateImage("Bloom", *root, UiArt::SoftDot(), {0.5f, 0.22f, 0.95f, 0.8f},
                                   {.Position = middle, .Size = {1500, 1150}});
    rays = &Ui::CreateImage("Rays", *root, UiArt::Rays(), Light, {.Position = middle, .Size = {1050, 1050}});
    glow = &Ui::CreateImage("Glow", *root, BootArt::SoftDisc(), Light, {.Position = middle, .Size = {720, 720}});
    for (const Image* light : {&bloom, rays, glow}) light->Object().Add<UiOverhang>();

    window = &MenuUi::Panel("Window", *root, MenuUi::CardOf(UiArt::Purple), {.Position = middle, .Size = WindowSize});
    const float radius = UiKit::PlateRadius(WindowSize) - 18;
    RectTransform& frame =
        MenuUi::PictureWindow("Picture", *window, radius, radius + 6, {0.16f, 0.07f, 0.4f}, {.Size = PictureSize});
    picture.emplace(frame, PictureSize.x / PictureSize.y);
    Ui::CreateFillImage("Shade", frame, MenuUi::VerticalFade(0.55f, 0), {0.1f, 0.02f, 0.3f});
    name = &Ui::CreateLabel("Name", *window, {}, {.Look = UiTheme::TitleLook(), .Size = 56, .Least = 0.5f},
                            {.Anchor = Ui::Bottom, .Position = {0, 52}, .Size = {470, 70}});
    description = &Ui::CreateLabel(
        "Desc", *root, {},
        {.Look = UiTheme::BodyOnDark(), .Size = 27, .Lies = Ui::Centered, .Least = 0.7f, .Wraps = true},
        {.Position = {0, -160}, .Size = {760, 80}});
    ready = &Ui::CreateLocLabel("Ready", *root, "tournament.get_ready",
                                {.Look = UiTheme::CandyLook(UiArt::Green.Border), .Size = 54, .Least = 0.6f},
                                {.Position = {0, -240}, .Size = {700, 70}});
}

void GameRoulette::Spin(const Tournament& tournament, GameModeKind game) {
    others = tournament.Stage().Pool;
    std::erase(others, game);
    for (int place = static_cast<int>(others.size()) - 1; place > 0; --place)
        std::swap(others[static_cast<std::size_t>(place)],
                  others[static_cast<std::size_t>(Random::Range(0, place + 1))]);
    chosen = game;
    shown = -1;
    time = 0;
    landedFor = -1;
    for (Graphic* later : {static_cast<Graphic*>(glow), static_cast<Graphic*>(rays), static_cast<Graphic*>(description),
                           static_cast<Graphic*>(ready)})
        Fade(*later, 0);
    window->SetRotation(0);
    Flip(others.empty() ? chosen : others.front());
}

void GameRoulette::Flip(GameModeKind kind) {
    const ModeDef& mode = ModeCatalog::Of(kind);
    picture->Show(mode);
    LocalizedText::Bind(*name, mode.NameKey);
    LocalizedText::Bind(*description, mode.DescKey);
    window->SetScale(0.94f);
}

void GameRoulette::Tick(float dt, TournamentPieces::StarBursts& bursts) {
    time += dt;
    root->SetScale(TournamentPieces::Entrance(time, 0, 0.4f, 1.4f));
    if (landedFor >= 0) return Celebrate(dt);
    window->SetScale(UiAnim::Damp(window->Scale().x, 1, 14, dt));
    const float left = 1 - Clamp01(time / SpinSeconds);
    const int flip = left > 0 ? static_cast<int>((1 - std::pow(left, 2.6f)) * Flips) : Flips;
    if (flip == shown) return;
    shown = flip;
    const bool isLast = flip == Flips;
    Flip(isLast || others.empty() ? chosen : others[static_cast<std::size_t>(flip) % others.size()]);
    Haptics::Selection();
    Sfx::Play(SfxId::RouletteTick, 1, 1 + 0.01f * static_cast<float>(flip));
    if (isLast) Land(bursts);
}

void GameRoulette::Land(TournamentPieces::StarBursts& bursts) {
    landedFor = 0;
    Haptics::Impact(true);
    Sfx::Play(SfxId::RouletteLand);
    bursts.Fire({0, 20}, Light, 14);
}

void GameRoulette::Celebrate(float dt) {
    landedFor += dt;
    window->SetScale(1 + 0.12f * UiAnim::Bump(Clamp01(1 - landedFor / 0.6f)));
    window->SetRotation(3 * std::sin(14 * landedFor) * std::exp(-4 * landedFor));
    Fade(*glow, std::min(0.3f + 0.1f * std::sin(4 * landedFor), 1.5f * landedFor));
    Fade(*rays, 0.55f * Appear(landedFor, 0));
    rays->Rect().SetRotation(12 * landedFor);
    Fade(*description, Appear(landedFor, 0.2f));
    Fade(*ready, Appear(landedFor, 0.5f));
    ready->Rect().SetScale(1 + 0.06f * std::sin(6 * landedFor));
}
