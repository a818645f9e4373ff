#pragma once

#include "engine/base/Math.h"

// Sound effects, named after their use. The sound bank refers to them by name and number, so their order must not
// change. resources/sounds/README.md tells how to add one.
enum class SfxId {
    None,
    UiTap,
    UiBack,
    TabSwitch,
    ToggleOn,
    ToggleOff,
    PopupOpen,
    PopupClose,
    PageOpen,
    PageClose,
    Wipe,
    ToastInfo,
    ToastSuccess,
    ToastWarning,
    ToastError,
    ToastReward,
    Coin,
    Gem,
    Xp,
    Purchase,
    LevelUp,
    Locked,
    Join,
    MatchFound,
    Disconnect,
    LogoLand,
    BootReady,
    Reveal,
    Count,
    Go,
    Dash,
    Bump,
    BumpHard,
    Burst,
    WallBump,
    Shield,
    Splash,
    SplashSmall,
    Fall,
    Respawn,
    Eliminated,
    Pop,
    Win,
    Lose,
    RoundOver,
    TimeUp,
    SuddenDeath,
    Overtime,
    Pickup,
    PickupBig,
    Downpour,
    Crack,
    Crumble,
    TileFall,
    BombLit,
    BombPass,
    FuseTick,
    Explosion,
    Break,
    ZoneMove,
    ZoneYours,
    ZoneContested,
    GateOpen,
    Finish,
    Hurry,
    Goal,
    Whistle,
    Shrink,
    RingDrop,
    AbilityBounce,
    AbilityBlackHole,
    AbilityIron,
    AbilityPearl,
    AbilityMeteor,
    AbilityGold,
    AbilityWater,
    AbilityGeneric,
    RouletteTick,
    RouletteLand,
    Stamp,
    Podium,
    Crown,
    EggKivvy,
    EggCrack,
    HatchBurst,
    RevealSting,
    Merge,
    ChestOpen,
    HeroTap,
    Celebrate,
    Jump,
    Land
};
inline constexpr int SfxCount = static_cast<int>(SfxId::Land) + 1; // SfxId::None included

namespace Sfx {
inline constexpr float MinInterval = 0.045f; // seconds between two plays of the same sound; earlier ones are dropped
inline constexpr int MaxPerFrame = 6;

void Play(SfxId id, float volume = 1, float pitch = 1);
// Pans the sound by its place on the screen. Sounds from outside the picture are quieter.
void PlayAt(SfxId id, Vec3 place, float volume = 1, float pitch = 1);
// A random pitch factor of up to this many hundredths of a semitone, up or down.
float Vary(float cents);
bool Enabled(); // whether effects are switched on in the settings and the sound bank is loaded

// A stand-in for tests that receives every call in place of the audio driver.
struct Output {
    virtual ~Output() = default;
    virtual void Play(SfxId id, float volume, float pitch) = 0;
    virtual void PlayAt(SfxId id, Vec3 place, float volume, float pitch) = 0;
};
void Attach(Output* output);
void ResetStatics();
} // namespace Sfx
