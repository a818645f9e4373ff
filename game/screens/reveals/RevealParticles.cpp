// Particles of the reveals: confetti, sparkles, shards and rings.

#include "engine/base/Random.h"
#include "engine/ui/Image.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/screens/reveals/RevealArt.h"
#include "game/ui/Ui.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/effects/UiAnim.h"

#include <cmath>

namespace {
constexpr Color ConfettiColors[] = {{1, 0.32f, 0.45f}, {1, 0.82f, 0.2f},  {0.35f, 0.85f, 0.4f}, {0.3f, 0.6f, 1},
                                    {0.75f, 0.45f, 1}, {1, 0.55f, 0.15f}, Color::White};
constexpr float Drag = 1.2f, FadesAt = 0.7f; // slowdown per second; fraction of the lifetime after which particles fade

// Unit vector for an angle: 0 points right and 90 up. Confetti and Shards keep between 10 and 170
// degrees, so their pieces fly upward first.
Vec2 Toward(float degrees) { return {std::cos(Radians(degrees)), std::sin(Radians(degrees))}; }
} // namespace

// Particles live on the fx layer, which Fit doesn't scale along with the stage. Only the start
// point is converted; speeds and sizes stay in the layer's own units.
Vec2 NorbleReveal::ToFx(Vec2 stagePoint) const { return stage->Convert(stagePoint, *fxLayer); }

// The returned reference points into the vector, so use it before the next Spawn or MoveParticles,
// which can move the elements.
NorbleReveal::Particle& NorbleReveal::Spawn(Sprite* sprite, Color color, Vec2 position, Vec2 velocity, Vec2 size,
                                            float life, float gravity, float spin) {
    ::Image& image = Ui::CreateImage("P", *fxLayer, sprite, color, {.Position = position, .Size = size});
    if (!sprite) image.SetPlain();
    image.Rect().SetRotation(Random::Range(0.0f, 360.0f));
    return particles.emplace_back(Particle{
        .Rt = image.Rect(), .Image = image, .Velocity = velocity, .Spin = spin, .Life = life, .Gravity = gravity});
}

void NorbleReveal::MoveParticles(float dt) {
    std::erase_if(particles, [dt](Particle& particle) {
        particle.Age += dt;
        const float t = particle.Age / particle.Life;
        if (t >= 1) {
            particle.Image->Object().Destroy();
            return true;
        }
        const Color color = particle.Image->Tint();
        // A size above 0 marks a ring. It grows from 20 to 100 percent of that size while it
        // fades, and skips drag, gravity and spin.
        if (particle.Size > 0) {
            particle.Rt->SetSizeDelta(Vec2(particle.Size * (0.2f + 0.8f * UiAnim::EaseOutCubic(t))));
            particle.Image->SetTint(color.WithAlpha(1 - t));
            return false;
        }
        // Dividing keeps the factor between 0 and 1 however long the frame is, so drag can't
        // reverse a particle: half a second gives 1 / 1.6 = 0.625.
        const float kept = 1 / (1 + Drag * dt);
        particle.Velocity = kept * (particle.Velocity - Vec2(0, particle.Gravity * dt));
        particle.Rt->SetPosition(particle.Rt->Position() + particle.Velocity * dt);
        particle.Rt->SetRotation(particle.Rt->Rotation() + particle.Spin * dt);
        // Opaque for the first 70 percent of the lifetime, then fading to 0: at t = 0.85 the alpha
        // is 0.5.
        particle.Image->SetTint(color.WithAlpha(t <= FadesAt ? 1 : (1 - t) / (1 - FadesAt)));
        return false;
    });
}

void NorbleReveal::Confetti(Vec2 from, int count, float speed) {
    const Vec2 start = ToFx(from);
    for (int piece = 0; piece < count; ++piece) {
        const Color color = ConfettiColors[Random::Range(0, static_cast<int>(std::size(ConfettiColors)))];
        Spawn(nullptr, color, start, Toward(Random::Range(20.0f, 160.0f)) * speed * Random::Range(0.5f, 1.0f),
              Vec2(14, 24) * Random::Range(0.8f, 1.3f), Random::Range(1.6f, 2.6f), 1500,
              Random::Range(-720.0f, 720.0f));
    }
}

// Sparkles fly in all directions and sink slowly: their gravity is 300, against 1500 for confetti
// and 2200 for shards.
void NorbleReveal::Sparkles(Vec2 from, int count, float speed, Color color, float size) {
    const Vec2 start = ToFx(from);
    for (int piece = 0; piece < count; ++piece)
        Spawn(BootArt::Sparkle(), color, start, Toward(Random::Range(0.0f, 360.0f)) * speed * Random::Range(0.3f, 1.0f),
              Vec2(size * Random::Range(0.6f, 1.3f)), Random::Range(0.5f, 0.9f), 300, Random::Range(-180.0f, 180.0f));
}

void NorbleReveal::Shards(Vec2 from, int count, Color color) {
    const Vec2 start = ToFx(from);
    for (int piece = 0; piece < count; ++piece)
        Spawn(UiArt::SolidPill({20, 14}, 4), color, start + 30.0f * Random::InCircle(),
              Toward(Random::Range(10.0f, 170.0f)) * Random::Range(350.0f, 750.0f),
              {Random::Range(12.0f, 24.0f), Random::Range(9.0f, 16.0f)}, Random::Range(0.6f, 1.0f), 2200,
              Random::Range(-900.0f, 900.0f));
}

void NorbleReveal::RingBurst(Vec2 from, Color color, float size) {
    // Starts at 20 percent of the full size, the same as MoveParticles computes for t = 0, so the
    // ring doesn't jump in its first frame. A size of 1000 grows from 200 in 0.55 seconds.
    Particle& ring = Spawn(RevealArt::Ring(), color, ToFx(from), Vec2(0.0f), Vec2(0.2f * size), 0.55f, 0, 0);
    ring.Size = size;
    ring.Image->SetLook(RevealArt::Light());
}
