#pragma once

#include "engine/base/Math.h"

// Sound effects, by what they stand for. Stored by name and number: the order stays.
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

namespace Sfx {
inline constexpr float MinInterval = 0.045f; // seconds between two of a kind; what comes sooner is dropped
inline constexpr int MaxPerFrame = 6;

void Play(SfxId id, float volume = 1, float pitch = 1);
// Panned by where the place shows on the screen; quieter when it lies beside it.
void PlayAt(SfxId id, Vec3 place, float volume = 1, float pitch = 1);
// A random pitch factor within so many hundredths of a semitone, up or down.
float Vary(float cents);
bool Enabled(); // in the settings, and there is something to play

// For tests: hears every call in place of the loudspeaker.
struct Output {
    virtual ~Output() = default;
    virtual void Play(SfxId id, float volume, float pitch) = 0;
    virtual void PlayAt(SfxId id, Vec3 place, float volume, float pitch) = 0;
};
void Attach(Output* output);
void ResetStatics();
} // namespace Sfx
