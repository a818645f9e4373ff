#include "game/director/MatchReport.h"

#include "game/ads/AdService.h"
#include "game/core/BotRoster.h"
#include "game/core/Match.h"
#include "game/core/RoundManager.h"
#include "game/diagnostics/Analytics.h"
#include "game/hud/MatchHud.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/player/FriendList.h"
#include "game/player/ModeCatalog.h"
#include "game/player/progress/MatchRewards.h"

#include <algorithm>

void MatchReport::Forget() {
    opponents.clear();
    reward.reset();
}

void MatchReport::Meet(const BotProfile& opponent) {
    opponents.push_back({opponent.NameKey, opponent.Style, opponent.Color});
}

std::shared_ptr<MatchReward> MatchReport::OnRoundFinished(const Match& match, const ModeDef& mode, float seconds,
                                                          int placement, int total, bool won) {
    Analytics::MatchEnd(mode.Id, placement, total, won, seconds, match.Online);
    const RoundManager& round = *match.Round();
    std::shared_ptr<MatchReward> paid;
    if (mode.Rewards && match.Player()) {
        const NorbleList& lost = round.Eliminated();
        const bool survived = won || std::find(lost.begin(), lost.end(), match.Player()) == lost.end();
        const GameModeKind kind =
            mode.Kind == GameModeKind::Tournament ? MinigameFactory::KindOf(round.Game()) : mode.Kind;
        // Tournaments pay the player once, at their end, and not for each round.
        const bool pays = mode.Kind != GameModeKind::Tournament;
        paid = MatchRewards::Settle({kind, placement, total, won, survived, round.Game().Score(*match.Player())}, pays);
        if (pays && (!round.EndedByForfeit() || round.PlayTime() >= ForfeitResultSeconds))
            OnlineLeaderboards::ReportMatch(mode.Id, placement, total, seconds, match.Served);
    }
    FriendList::RecordMatch(opponents);
    return paid;
}

void MatchReport::ShowRewards(HudView& hud, std::shared_ptr<MatchReward> paid) {
    reward = std::move(paid);
    hud.ShowRewards(reward.get());
    hud.OfferDouble(reward && AdService::CanOffer(AdPlacement::DoubleRewards));
}

void MatchReport::WatchForDouble(Ref<MatchHud> hud) {
    if (!reward || reward->Doubled || AdService::Busy()) return;
    hud->AllowDouble(false);
    AdService::Show(AdPlacement::DoubleRewards, [hud, paid = reward](AdOutcome outcome) {
        if (outcome == AdOutcome::Rewarded) AdService::GrantDouble(paid);
        if (!hud) return; // the HUD is gone if the game was closed during the advertisement
        if (outcome == AdOutcome::Rewarded)
            hud->CelebrateDouble(*paid);
        else
            hud->AllowDouble(true);
    });
}
