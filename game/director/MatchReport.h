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

// What the end of a round means for its player: counters, progress, reward, boards, and whom he met.
class MatchReport {
public:
    static constexpr float ForfeitResultSeconds = 20; // a forfeit earlier than this is no result for the boards

    void Forget();
    void Meet(const BotProfile& opponent);
    // What it pays, if anything.
    std::shared_ptr<MatchReward> OnRoundFinished(const Match& match, const ModeDef& mode, float seconds, int placement,
                                                 int total, bool won);

    // On the results card: what it paid, and twice as much for whoever watches an advertisement.
    void ShowRewards(HudView& hud, std::shared_ptr<MatchReward> paid);
    void WatchForDouble(Ref<MatchHud> hud);

private:
    std::vector<RecentPlayer> opponents;
    std::shared_ptr<MatchReward> reward; // on the card
};
