#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class BotBrain;
class CameraRig;
class NetReader;
class NetWriter;
class NorbleBody;
class NorbleWorld;
class RoundManager;
enum class GameModeKind;
enum class UiIcon;

using NorbleList = std::vector<NorbleBody*>;

enum class MinigameScoring { LastStanding, Score, Race, Team };
enum class TimeUpAction { SuddenDeath, Overtime, Finish };

// Something that steers a creature, frame by frame, such as a bot.
struct INorbleDriver {
    virtual ~INorbleDriver() = default;
    virtual void Drive(float dt) = 0;
};

// The strategy of bots in one minigame. It decides what to do, while BotBrain handles reaction times, safety and smooth
// movement.
struct IBotPlanner {
    virtual ~IBotPlanner() = default;
    virtual void Think(BotBrain& bot) = 0;
    virtual void Steer(BotBrain& bot, float dt) = 0;
};

// A round arena as bots know it: its centre, size and safe area.
struct IArenaInfo {
    virtual ~IArenaInfo() = default;
    virtual Vec2 Center() const = 0;
    virtual float CurrentRadius() const = 0;
    // Radius of the safe ground; already smaller while the arena announces that it will shrink.
    virtual float SafeRadius() const = 0;
};

// Base of all minigames that are played in rounds. A minigame builds its level, runs its rules every frame, keeps
// scores, ranks the players, and writes its state for network clients. RoundManager drives it.
class Minigame : public Component {
public:
    bool Replica = false; // true on network clients, which only show what the host decides
    std::function<void(const NetWriter&)> NetEventSender; // sends an event to the clients; only set on hosts

    RoundManager* Round() const { return round; }
    NorbleWorld* World() const { return world; }
    void Attach(NorbleWorld& given) { world = &given; }

    virtual std::string TitleKey() const = 0;
    virtual float RoundDuration() const = 0; // length of a round in seconds; 0 for no timer
    virtual IArenaInfo* Arena() { return nullptr; }
    virtual MinigameScoring Scoring() const { return MinigameScoring::LastStanding; }
    virtual std::string ObjectiveKey() const { return {}; }
    virtual UiIcon ObjectiveIcon() const;
    virtual bool ThinSqueeze() const { return false; }
    virtual float TimerOverride() const { return -1; } // if not negative, the timer shows this value instead
    virtual bool IsFinished() const { return false; }
    virtual int TeamCount() const { return 0; }

    virtual void NetWrite(NetWriter&) const {}
    virtual void NetRead(NetReader&) {}
    virtual void NetEvent(NetReader&) {}

    virtual void Build() = 0; // builds the level; does nothing if it is already built
    virtual void Initialize(RoundManager& given) { round = &given; }
    virtual Vec2 GetSpawnPoint(int index, int count) const = 0;
    virtual Vec2 GetRespawnPoint(NorbleBody& norble) const;
    virtual void ResetLevel() = 0;
    virtual void OnRoundStarted() {}
    virtual TimeUpAction OnTimeUp();
    virtual std::string TimeUpMessageKey() const { return {}; }
    virtual void Tick(float dt, const NorbleList& norbles) = 0;
    virtual void FrameCamera(CameraRig&, bool /*instant*/) {}
    virtual bool EndShot(CameraRig&, const NorbleList& /*winners*/) { return false; }
    virtual void OnRoundEnded() {}

    virtual int Score(const NorbleBody&) const { return 0; }
    virtual double Lead(const NorbleBody&) const { return 0; } // breaks ties in the ranking: higher values rank first
    virtual std::string ScoreText(const NorbleBody& norble) const;
    virtual UiIcon ScoreIcon() const;
    virtual std::optional<std::string> ResultLine(const NorbleBody&) const { return std::nullopt; }
    virtual std::string TeamNameKey(int /*team*/) const { return {}; }
    virtual Color TeamColor(int /*team*/) const { return Color::White; }
    virtual int TeamScore(int /*team*/) const { return 0; }
    virtual void GetCounter(const NorbleList& norbles, int& value, int& total) const;
    virtual void BuildRanking(const NorbleList& norbles, const NorbleList& eliminated, NorbleList& ranking) const;
    virtual void GetWinners(const NorbleList& ranking, NorbleList& winners) const;

    virtual bool IsGround(Vec2) const { return true; }
    // Places of trees, which are tall enough to hide players from a low camera.
    virtual std::vector<Vec2> Trees() const { return {}; }
    virtual std::unique_ptr<IBotPlanner> CreateBotPlanner(NorbleBody&) { return nullptr; }

protected:
    bool SendsNetEvents() const { return NetEventSender && !Replica; }
    void SendNetEvent(const NetWriter& event) const;
    static bool Contains(const NorbleList& list, const NorbleBody* body);
    // Start positions, evenly spread on a circle around the centre. The first one is nearest to the camera.
    static Vec2 OnStartCircle(int index, int count, float radius);
    // The creature's name for the event feed; the local player appears as "You".
    static std::string NameOf(const NorbleBody& norble);
    // A body's index among the round's participants, by which network messages refer to it. -1 if it isn't one.
    int IndexOf(const NorbleBody* body) const;
    NorbleBody* BodyAt(int index) const;

private:
    RoundManager* round = nullptr;
    NorbleWorld* world = nullptr;
};

namespace MinigameFactory {
Minigame& Create(GameModeKind kind, SceneObject& root);
// The mode that this minigame belongs to, even when it is played as part of a tournament.
GameModeKind KindOf(const Minigame& game);
} // namespace MinigameFactory
