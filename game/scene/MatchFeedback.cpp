#include "game/scene/MatchFeedback.h"

#include "game/core/NorbleBody.h"
#include "game/scene/CameraRig.h"
#include "game/scene/Ground.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>

namespace {
void Shake(CameraRig* rig, float amount) {
    if (rig) rig->Shake(amount);
}

void PlayAt(SfxId sound, const Ref<NorbleBody>& norble, float height, float volume, float cents) {
    if (norble) Sfx::PlayAt(sound, Ground::ToWorld(norble->Position, height), volume, Sfx::Vary(cents));
}

struct Move {
    SfxId Sound;
    float Shake;
};
Move MoveOf(AbilityKind kind) {
    switch (kind) {
    case AbilityKind::BounceWave:
        return {SfxId::AbilityBounce, 0.28f};
    case AbilityKind::BlackHole:
        return {SfxId::AbilityBlackHole, 0.12f};
    case AbilityKind::IronBody:
        return {SfxId::AbilityIron, 0.16f};
    case AbilityKind::PearlShield:
        return {SfxId::AbilityPearl, 0.06f};
    case AbilityKind::Meteor:
        return {SfxId::AbilityMeteor, 0.2f};
    case AbilityKind::GoldRush:
        return {SfxId::AbilityGold, 0.14f};
    case AbilityKind::WaterJet:
        return {SfxId::AbilityWater, 0.08f};
    case AbilityKind::InkPool:
        break;
    }
    return {SfxId::AbilityGeneric, 0.06f};
}

void PlayImpact(const Ref<NorbleBody>& a, const Ref<NorbleBody>& b, float impact, bool burst, float share) {
    const Vec3 place = Ground::ToWorld((a->Position + b->Position) * 0.5f, 0.5f);
    const float volume = Clamp01(0.3f + 0.07f * impact) * share;
    if (burst)
        Sfx::PlayAt(SfxId::Burst, place, volume, Sfx::Vary(80));
    else if (impact > 7)
        Sfx::PlayAt(SfxId::BumpHard, place, volume, Sfx::Vary(70));
    else
        Sfx::PlayAt(SfxId::Bump, place, volume, (1.15f - 0.25f * Clamp01((impact - 3) / 4)) * Sfx::Vary(90));
}
} // namespace

void MatchFeedback::NorbleImpact(CameraRig* rig, const Ref<NorbleBody>& a, const Ref<NorbleBody>& b, float impact,
                                 bool burst, bool involvesPlayer) {
    if (impact > 4) Shake(rig, std::min(0.022f * impact, 0.35f) * (involvesPlayer ? 1 : 0.45f));
    if (impact > 2.5f && a && b) PlayImpact(a, b, impact, burst, involvesPlayer ? 1 : 0.7f);
    if (!involvesPlayer) return;
    if (impact > 8 || burst)
        Haptics::Impact(true);
    else if (impact > 4)
        Haptics::Play(Haptics::Kind::Light);
    if (burst) ScreenFx::Flash(Color::White, 0.35f, 0.16f);
    if (burst || impact > 8) ScreenFx::Punch(burst ? 0.8f : 0.4f);
}

void MatchFeedback::WallImpact(CameraRig* rig, const Ref<NorbleBody>& norble, float impact, bool isPlayer) {
    if (impact > 6 && isPlayer) {
        Shake(rig, 0.12f);
        Haptics::Play(Haptics::Kind::Light);
    }
    if (impact > 4) PlayAt(SfxId::WallBump, norble, 0.4f, Clamp01(0.3f + 0.06f * impact) * (isPlayer ? 1 : 0.6f), 90);
}

void MatchFeedback::ShieldBlocked(CameraRig* rig, const Ref<NorbleBody>& holder, const Ref<NorbleBody>& /*attacker*/,
                                  bool involvesPlayer) {
    Shake(rig, involvesPlayer ? 0.25f : 0.1f);
    PlayAt(SfxId::Shield, holder, 0.8f, involvesPlayer ? 1 : 0.7f, 50);
    if (!involvesPlayer) return;
    Haptics::Impact(true);
    ScreenFx::Punch(0.35f);
}

void MatchFeedback::Ability(CameraRig* rig, const Ref<NorbleBody>& body, AbilityKind kind, bool isPlayer) {
    const Move move = MoveOf(kind);
    Shake(rig, move.Shake * (isPlayer ? 1 : 0.35f));
    PlayAt(move.Sound, body, 0.8f, isPlayer ? 1 : 0.65f, 30);
    if (!isPlayer) return;
    Haptics::Play(Haptics::Kind::Medium);
    if (kind == AbilityKind::Meteor || kind == AbilityKind::GoldRush || kind == AbilityKind::WaterJet)
        ScreenFx::SpeedLines(0.8f, 0.5f);
    if (kind == AbilityKind::BounceWave) ScreenFx::Punch(0.6f);
}

void MatchFeedback::Eliminated(const Ref<NorbleBody>& norble, bool isPlayer) {
    if (!isPlayer) return PlayAt(SfxId::Pop, norble, 0.6f, 0.6f, 90);
    Sfx::Play(SfxId::Eliminated);
    ScreenFx::Pulse({1, 0.2f, 0.3f}, 0.7f, 0.9f);
    ScreenFx::Punch(0.7f);
}

void MatchFeedback::Fell(const Ref<NorbleBody>& norble, bool isPlayer) {
    if (!isPlayer) return PlayAt(SfxId::Fall, norble, 0.6f, 0.35f, 120);
    Sfx::Play(SfxId::Fall, 0.9f);
    ScreenFx::Pulse({0.3f, 0.6f, 1}, 0.45f, 0.7f);
}
