/*
 * Throws short-lived images across the launch screen: heavy drops that arc up and fall back, and
 * sparkles that fly outward and slow down. Splash and Sparkle create them through Spawn with
 * random sizes, speeds and lifetimes, and Update moves, fades and removes both kinds in one list.
 * A positive Gravity is what marks a drop. Each layer must be added before the burst that uses it.
 */
#include "game/director/launch/BootParticles.h"

#include "engine/base/Random.h"
#include "game/look/SdfCanvas.h"
#include "game/ui/art/BootArt.h"

#include <cmath>

namespace {
constexpr float DropGravity = 2600, AirDrag = 3; // units per second squared; rate per second
constexpr float LargestBody = 350;

// Paints a drop to be tinted later: dark at the bottom, with a bright rim.
std::unique_ptr<Sprite> PaintBead() {
    SdfCanvas canvas(64, 64);
    // Brightness rises with height, and the outer fifth of the radius adds up to 0.5 more. The
    // centre gets about 0.63, while the bottom edge gets 0.75 from its rim despite lying in the
    // dark part.
    const auto jelly = [](Vec2 point) {
        const float up = Clamp01((point.y - 4) / 56), out = glm::length(point - 32.0f) / 29;
        const float light = Clamp01(0.25f + 0.75f * up + 0.5f * Shapes::SmoothStep(0.8f, 1, out));
        return Lerp({0.66f, 0.62f, 0.86f}, Color::White, light);
    };
    canvas.Fill(Shapes::Circle{{32, 32}, 29}, jelly, 1.5f);
    return canvas.ToSprite("Bead");
}
} // namespace

// The drops receive a plain pointer to this sprite, which remains owned here.
BootParticles::BootParticles() : bead(PaintBead()) {}
BootParticles::~BootParticles() = default;

void BootParticles::AddDropLayer(RectTransform& content) { drops = Ui::CreateRect("Drops", content, {}); }
void BootParticles::AddStarLayer(RectTransform& content) { stars = Ui::CreateRect("Stars", content, {}); }

// Finish with the returned reference before the next Spawn, as adding a particle may move the
// others.
BootParticles::Particle& BootParticles::Spawn(RectTransform& layer, Sprite* art, Color tint, UiPlace place,
                                              Vec2 velocity, float seconds) {
    Image& image = Ui::CreateImage("Particle", layer, art, tint, place);
    return particles.emplace_back(Particle{.Shown = image, .Velocity = velocity, .Lasts = seconds});
}

void BootParticles::Splash(Vec2 at, Color tint, int count, float scale) {
    // A larger body makes faster and bigger drops, up to a scale of 350. A scale of 175 gives a
    // speed factor of 0.975.
    const float large = Clamp01(scale / LargestBody), speed = 0.8f + 0.35f * large;
    for (int drop = 0; drop < count; ++drop) {
        const float side = drop % 2 ? 1.0f : -1.0f;
        // The same value sets the starting offset and the sideways speed, so drops that start
        // farther out also fly farther out.
        const float out = Random::Range(0.3f, 1.0f), up = Random::Value();
        const float size = (0.8f + 0.4f * large) * Random::Range(18.0f, 42.0f);
        const Vec2 velocity = speed * Vec2(side * Lerp(180.0f, 620.0f, out), Lerp(520.0f, 1050.0f, up));
        Particle& ball = Spawn(*drops, bead.get(), Lerp(tint, Color::White, 0.15f),
                               {.Position = at + Vec2(side * 0.25f * scale * out, 0), .Size = Vec2(size)}, velocity,
                               Random::Range(0.55f, 0.85f));
        ball.Gravity = DropGravity;
        // Lies one drop size below the start, so a new drop isn't over at once. At speed factor 1
        // the slowest drop is back at its starting height after 0.4 s, before its time runs out.
        ball.Floor = at.y - size;
        ball.Glint = Ui::CreateImage("Glint", ball.Shown->Rect(), UiArt::SoftDot(), Color::White,
                                     {.Position = Vec2(-0.17f, 0.18f) * size, .Size = Vec2(0.42f, 0.34f) * size});
        ball.Glint->Rect().SetRotation(35);
    }
}

void BootParticles::Sparkle(Vec2 at, int count, float radius) {
    for (int star = 0; star < count; ++star) {
        // Spreads the stars evenly around the circle, then shifts each by up to 0.2 radians. A
        // count of zero skips the loop, so nothing is divided by it.
        const float angle = 2 * Pi * static_cast<float>(star) / static_cast<float>(count) + Random::Range(-0.2f, 0.2f);
        // Flattens the ring, and with it the flight paths, to 60 percent of its height.
        const Vec2 outward(std::cos(angle), 0.6f * std::sin(angle));
        const float size = Random::Range(34.0f, 62.0f), speed = Random::Range(260.0f, 520.0f);
        Particle& sparkle =
            Spawn(*stars, BootArt::Sparkle(), {1, 0.95f, 0.75f},
                  {.Position = at + radius * outward, .Size = Vec2(size)}, speed * outward, Random::Range(0.6f, 0.9f));
        sparkle.Spin = Random::Range(-180.0f, 180.0f);
        sparkle.Swells = true;
    }
}

// A drop vanishes when it falls back to where it rose from, as if into the sea.
bool BootParticles::IsOver(const Particle& particle) {
    const bool isBack = particle.Gravity > 0 && particle.Shown && particle.Shown->Rect().Position().y < particle.Floor;
    return particle.Life >= particle.Lasts || isBack;
}

void BootParticles::Update(float dt) {
    std::erase_if(particles, [dt](Particle& particle) {
        particle.Life += dt;
        // The image may have been destroyed elsewhere; then just the record is dropped.
        if (!particle.Shown) return true;
        // Checked before the motion below, so age stays under 1 there and the scale and alpha
        // curves remain in range.
        if (IsOver(particle)) {
            particle.Shown->Object().Destroy();
            return true;
        }
        if (particle.Gravity > 0)
            particle.Velocity.y -= particle.Gravity * dt;
        else
            particle.Velocity *= std::exp(-AirDrag * dt);
        RectTransform& rect = particle.Shown->Rect();
        rect.SetPosition(rect.Position() + particle.Velocity * dt);
        const float age = particle.Life / particle.Lasts;
        // Sparkles grow from nothing to full size at half their life and shrink again, while drops
        // shrink steadily towards half size.
        rect.SetScale(particle.Swells ? std::sin(Pi * age) : 1 - 0.5f * age);
        rect.SetRotation(rect.Rotation() + particle.Spin * dt);
        // Stays opaque for about the first 55 percent of the life, then fades: at an age of 0.8
        // the alpha is 0.44.
        const float alpha = Clamp01(2.2f * (1 - age));
        particle.Shown->SetTint(particle.Shown->Tint().WithAlpha(alpha));
        if (particle.Glint) particle.Glint->SetTint(Color::White.WithAlpha(alpha));
        return false;
    });
}
