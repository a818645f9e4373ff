#pragma once

#include "engine/base/Ref.h"
#include "game/player/PlayerProfile.h"

#include <memory>
#include <vector>

class HudView;
class Match;
class MatchHud;
struct BotProfile;
struct MatchReward;
struct ModeDef;

// Records the end of a round for the player: counters, progress, reward, leaderboards and the list of recent opponents.
class MatchReport {
public:
    static constexpr float ForfeitResultSeconds = 20; // leaderboards ignore forfeits before this time

    void Forget();
    void Meet(const BotProfile& opponent);
    // Returns the reward, or null.
    std::shared_ptr<MatchReward> OnRoundFinished(const Match& match, const ModeDef& mode, float seconds, int placement,
                                                 int total, bool won);

    // Shows the reward on the results card, with an offer to double it by watching an advertisement.
    void ShowRewards(HudView& hud, std::shared_ptr<MatchReward> paid);
    void WatchForDouble(Ref<MatchHud> hud);

private:
    std::vector<RecentPlayer> opponents;
    std::shared_ptr<MatchReward> reward; // the one on the results card
};
