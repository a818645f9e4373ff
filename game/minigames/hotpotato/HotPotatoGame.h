#pragma once

#include "game/core/Minigame.h"
#include "game/core/Obstacle.h"
#include "game/ui/art/UiIcon.h"

#include <array>

struct BombExploded;
struct BombPassed;
struct BombsLit;

// A game in which creatures pass lit bombs on by touch. Whoever holds one when its fuse runs out is eliminated.
class HotPotatoGame final : public Minigame {
public:
    static constexpr float IslandRadius = 7.8f, FenceRadius = 7, RockRadius = 0.85f;
    static constexpr std::array<Vec2, 3> RockSpots{{{-3.4f, 1.6f}, {3.3f, 2.1f}, {0.4f, -3.5f}}};
    static constexpr float SafeFuse = 99; // the fuse, in seconds, that counts for creatures without a bomb

    float FuseMin = 11, FuseMax = 16; // shortest and longest fuse of a new bomb, in seconds
    float PassCooldown = 0.35f;       // seconds before a new holder can pass the bomb on
    float NoPassBack = 0.8f;          // seconds in which the bomb can't return to its last holder
    float BreakTime = 2.2f;           // seconds between two waves of bombs
    float BlastRadius = 3.6f;
    float HolderSpeed = 1.12f; // speed factor for whoever holds a bomb

    struct Bomb {
        bool Lit = false; // false while the bomb waits for the next wave
        Ref<NorbleBody> Holder, LastGiver;
        float Fuse = 0, FuseTotal = 0; // seconds until the explosion, and length of the whole fuse
        float SinceReceived = 0;       // seconds since the holder received the bomb
        Vec3 Position{0.0f}, From{0.0f};
        float Flight = 1; // progress of the bomb's flight from From to the holder's head, 0 to 1
    };

    const std::vector<Bomb>& Bombs() const { return bombs; }
    bool Holds(const NorbleBody& norble) const { return FuseOf(norble) < SafeFuse; }
    float FuseOf(const NorbleBody& norble) const;
    float Pulse(const Bomb& bomb) const; // glow of the bomb, 0 to 1; it pulses faster as the fuse burns down
    float Scale(const Bomb& bomb) const; // size factor; the bomb swells with each pulse

    std::string TitleKey() const override { return "mode.hotpotato"; }
    float RoundDuration() const override { return 0; }
    std::string ObjectiveKey() const override { return "hotpotato.objective"; }
    UiIcon ObjectiveIcon() const override { return UiIcon::Alert; }
    float TimerOverride() const override;

    void NetWrite(NetWriter& state) const override;
    void NetRead(NetReader& state) override;
    void NetEvent(NetReader& event) override;

    void Build() override;
    Vec2 GetSpawnPoint(int index, int count) const override;
    void ResetLevel() override;
    void OnRoundStarted() override;
    void OnRoundEnded() override;
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;
    bool EndShot(CameraRig& rig, const NorbleList& winners) override;
    bool IsGround(Vec2 point) const override;
    std::vector<Vec2> Trees() const override; // the palms outside the fence
    std::unique_ptr<IBotPlanner> CreateBotPlanner(NorbleBody& bot) override;

private:
    static constexpr float DropHeight = 9; // height from which new bombs fall

    Bomb& UnlitBomb();
    int IndexOfBomb(const Bomb& bomb) const { return static_cast<int>(&bomb - bombs.data()); }
    // For clients: returns the bomb with this index and creates it if needed. Null when the index is not below the
    // number of participants.
    Bomb* BombAt(int index);
    void Light(Bomb& bomb, NorbleBody& holder, float fuse);
    void Hand(Bomb& bomb, NorbleBody& holder, NorbleBody* giver, Vec3 from);
    static void Disarm(Bomb& bomb);

    void LightBombs();
    void TickWave(float dt);
    void TickBreak(float dt);
    void BeginBreak();
    void Burn(Bomb& bomb, float dt);
    void TryPass(Bomb& bomb);
    bool CanReceive(const Bomb& bomb, const NorbleBody& norble) const;
    void Explode(Bomb& bomb);
    void Blast(Vec3 center, Vec2 ground, const NorbleBody* victim);
    void Carry(Bomb& bomb, float dt);
    void FeelReceived(NorbleBody& holder, const NorbleBody* giver);

    void Follow(Bomb& bomb, NorbleBody* holder, float fuse, float fuseTotal);
    void Follow(const BombsLit& told);
    void Follow(const BombPassed& told);
    void Follow(const BombExploded& told);

    std::vector<std::unique_ptr<Obstacle>> obstacles;
    bool isBuilt = false;
    std::vector<Bomb> bombs;
    float breakTimer = 0; // seconds until the next wave
    float clock = 0;      // seconds since the start, for the bombs' pulse
};
