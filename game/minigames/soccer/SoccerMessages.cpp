/*
 * Copies the match between the game's fields and the records that the host sends to its clients.
 * NetWrite fills one SoccerState with goals, timers, overtime and the last touch, and NetRead
 * overwrites the same fields from it. NetEvent takes the one-off messages and hands them to the
 * Show methods; it doesn't change the score, which arrives through NetRead.
 */
#include "game/minigames/soccer/SoccerMessages.h"

#include "game/core/NorbleBody.h"
#include "game/core/Pushable.h"
#include "game/core/RoundManager.h"
#include "game/minigames/soccer/SoccerGame.h"
#include "game/minigames/soccer/SoccerPitch.h"

#include <algorithm>

void SoccerGame::NetWrite(NetWriter& state) const {
    SoccerState told{.Blue = goals[0],
                     .Red = goals[1],
                     .PauseTimer = pauseTimer,
                     .KickoffTimer = kickoffTimer,
                     .Overtime = overtime,
                     .OvertimeLeft = overtimeLeft,
                     .GoalInOvertime = goalInOvertime,
                     .LastTouch = IndexOf(lastTouch)};
    for (const Player& player : players) told.Players.push_back({player.Goals, player.Touches});
    NetRecord::Write(state, told);
}

void SoccerGame::NetRead(NetReader& state) {
    const auto told = NetRecord::Read<SoccerState>(state);
    goals = {told.Blue, told.Red};
    pauseTimer = told.PauseTimer;
    kickoffTimer = told.KickoffTimer;
    overtime = told.Overtime;
    overtimeLeft = told.OvertimeLeft;
    goalInOvertime = told.GoalInOvertime;
    lastTouch = BodyAt(told.LastTouch);
    // The shorter list sets the bound: surplus players in the message are dropped, and players it
    // doesn't mention keep their numbers. LastContact isn't sent.
    for (std::size_t index = 0; index < std::min(told.Players.size(), players.size()); ++index) {
        players[index].Goals = told.Players[index].Goals;
        players[index].Touches = told.Players[index].Touches;
    }
}

void SoccerGame::NetEvent(NetReader& event) {
    const int kind = event.ReadByte();
    if (!Round()) return;
    if (kind == static_cast<int>(SoccerEvent::Kickoff)) ShowKickoff(Round()->Norbles());
    if (kind != static_cast<int>(SoccerEvent::Goal)) return;

    const auto told = NetRecord::Read<GoalScored>(event);
    if (told.Team < 0) return;
    if (const NorbleBody* scorer = BodyAt(told.Scorer)) ShowScorer(*scorer, told.OwnGoal);
    // The back of the goals, (11.7, 6). A ball reported at x = 12 is put at 11.7.
    const Vec2 farthest = SoccerPitch::Half + Vec2(SoccerPitch::GoalDepth, 0);
    ball->Position = glm::clamp(told.Ball, -farthest, farthest);
    ShowGoal(told.Team);
}
