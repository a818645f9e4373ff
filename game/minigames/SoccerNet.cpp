// What clients are told of a soccer match. Where the ball is they hear with the other props.

#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/minigames/Pushable.h"
#include "game/minigames/SoccerGame.h"
#include "game/minigames/SoccerPitch.h"
#include "game/net/NetCodec.h"

#include <algorithm>

void SoccerGame::NetWrite(NetWriter& state) const {
    for (const int count : goals) state.WriteByte(std::min(count, 255));
    state.WriteFloat(pauseTimer);
    state.WriteFloat(kickoffTimer);
    state.WriteBool(overtime);
    state.WriteFloat(overtimeLeft);
    state.WriteBool(goalInOvertime);
    state.WriteSByte(IndexOf(lastTouch));
    state.WriteByte(static_cast<int>(players.size()));
    for (const Player& player : players) {
        state.WriteByte(std::min(player.Goals, 255));
        state.WriteByte(std::min(player.Touches, 255));
    }
}

void SoccerGame::NetRead(NetReader& state) {
    const int blue = state.ReadByte(), red = state.ReadByte();
    const float pause = state.ReadFloat(0, GoalPause, pauseTimer);
    const float freeze = state.ReadFloat(0, KickoffFreeze, kickoffTimer);
    const bool inOvertime = state.ReadBool();
    const float left = state.ReadFloat(0, OvertimeLength, overtimeLeft);
    const bool golden = state.ReadBool();
    NorbleBody* toucher = BodyAt(state.ReadSByte());
    std::vector<Player> told(static_cast<std::size_t>(state.ReadByte()));
    for (Player& player : told) {
        player.Goals = state.ReadByte();
        player.Touches = state.ReadByte();
    }

    goals = {blue, red};
    pauseTimer = pause;
    kickoffTimer = freeze;
    overtime = inOvertime;
    overtimeLeft = left;
    goalInOvertime = golden;
    lastTouch = toucher;
    std::copy_n(told.begin(), std::min(told.size(), players.size()), players.begin());
}

void SoccerGame::NetEvent(NetReader& event) {
    const int kind = event.ReadByte();
    if (!Round()) return;
    if (kind == static_cast<int>(SoccerEvent::Kickoff)) ShowKickoff(Round()->Norbles());
    if (kind != static_cast<int>(SoccerEvent::Goal)) return;

    const int team = event.ReadByte();
    const NorbleBody* scorer = BodyAt(event.ReadSByte());
    const bool ownGoal = event.ReadBool();
    const Vec2 place = event.ReadQVector2();
    if (team >= TeamCount()) return;
    if (scorer) ShowScorer(*scorer, ownGoal);
    const Vec2 farthest = SoccerPitch::Half + Vec2(SoccerPitch::GoalDepth, 0);
    ball->Position = glm::clamp(place, -farthest, farthest);
    ShowGoal(team);
}
