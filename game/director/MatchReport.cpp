#include "game/director/MatchReport.h"

#include "game/ads/AdService.h"
#include "game/core/BotRoster.h"
#include "game/core/Match.h"
#include "game/core/RoundManager.h"
#include "game/diagnostics/Analytics.h"
#include "game/director/GameBootstrap.h"
#include "game/director/NetFlow.h"
#include "game/hud/HudView.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/player/FriendList.h"
#include "game/player/MatchRewards.h"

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
    Analytics::MatchEnd(mode.Id, placement, total, won, seconds, GameBootstrap::Instance()->IsOnlineMatch());
    const RoundManager& round = *match.Round();
    std::shared_ptr<MatchReward> paid;
    if (mode.Rewards && match.Player()) {
        const NorbleList& lost = round.Eliminated();
        const bool survived = won || std::find(lost.begin(), lost.end(), match.Player()) == lost.end();
        const GameModeKind kind =
            mode.Kind == GameModeKind::Tournament ? MinigameFactory::KindOf(round.Game()) : mode.Kind;
        // A tournament pays in the end.
        const bool pays = mode.Kind != GameModeKind::Tournament && !GameBootstrap::IsDedicatedServer();
        paid = MatchRewards::Settle({kind, placement, total, won, survived, round.Game().Score(*match.Player())}, pays);
        if (pays && (!round.EndedByForfeit() || round.PlayTime() >= ForfeitResultSeconds))
            OnlineLeaderboards::ReportMatch(mode.Id, placement, total, seconds,
                                            GameBootstrap::Instance()->Net().IsServed());
    }
    FriendList::RecordMatch(opponents);
    return paid;
}

void MatchReport::ShowRewards(HudView& hud, std::shared_ptr<MatchReward> paid) {
    reward = std::move(paid);
    hud.ShowRewards(reward.get());
    hud.OfferDouble(reward && AdService::CanOffer(AdPlacement::DoubleRewards));
}

void MatchReport::WatchForDouble(HudView& hud) {
    if (!reward || reward->Doubled || AdService::Busy()) return;
    hud.AllowDouble(false);
    AdService::Show(AdPlacement::DoubleRewards, [paid = reward](AdOutcome outcome) {
        if (outcome == AdOutcome::Rewarded) AdService::GrantDouble(paid);
        const GameBootstrap* director = GameBootstrap::Instance();
        if (!director) return; // the game ended with the advertisement
        if (outcome == AdOutcome::Rewarded)
            director->Hud().CelebrateDouble(*paid);
        else
            director->Hud().AllowDouble(true);
    });
}
