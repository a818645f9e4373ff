// Shows how a reward that was already credited flies to the counters.

#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/home/HomeScreen.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/SeasonPass.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/progress/NewCosmeticPopup.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/screens/rewards/RewardFlight.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/UiPopup.h"

#include <algorithm>
#include <memory>

namespace {
constexpr float CountSeconds = 0.9f;

// Counts the running animations, and calls `done` when the last one has ended.
class OpenParts {
public:
    explicit OpenParts(std::function<void()> whenOver) : done(std::move(whenOver)) {}
    void Begin() { ++open; }
    void End() {
        // `done` runs inside the End call that brings the count to zero, so each Begin needs
        // exactly one End.
        if (--open == 0 && done) done();
    }

private:
    int open = 0;
    std::function<void()> done;
};

// What the flights of one celebration have in common. The callbacks made by Ending share ownership
// of Parts, so the count survives after Celebrate has returned and its local variables are gone.
struct Celebration {
    RectTransform& Layer;
    Vec2 From;
    std::shared_ptr<OpenParts> Parts;

    // Registers a part at the moment of this call, not when the returned callback runs, so that
    // callback has to be called once. `last` runs before the part ends, so a counter is released
    // before `done` can be called.
    std::function<void()> Ending(std::function<void()> last = {}) const {
        Parts->Begin();
        return [parts = Parts, last = std::move(last)] {
            if (last) last();
            parts->End();
        };
    }

    void FlyMoney(CurrencyPill& pill, int amount, int pieces, const RewardFlight::Flock& look) const {
        // The wallet already contains the reward, so the old amount is the balance minus it. With
        // 500 in the wallet and a reward of 120, the pill holds 380, Celebrate asks for clamp(120
        // / 40, 4, 10) = 4 icons, and each adds a share of 30.
        pill.Hold(PlayerWallet::Get(pill.Currency) - amount);
        const float share = static_cast<float>(amount) / static_cast<float>(pieces);
        RewardFlight::Launch(
            Layer, {look.Art, pieces, look.Size}, From, *pill.IconTarget,
            [to = Ref(pill), share] {
                if (to) to->AddHeld(share);
            },
            Ending([to = Ref(pill)] {
                // Release hands the pill back to the real balance, which also absorbs rounding in
                // the float shares. The check covers a pill that was destroyed while icons were
                // flying.
                if (to) to->Release();
            }));
    }

    // Lets points fly to a counter. It starts when the first icon lands, and counts up by the whole reward.
    template <class Counter>
    void FlyPoints(Counter& counter, int before, RectTransform& target, const RewardFlight::Flock& flock) const {
        counter.Hold(before);
        RewardFlight::Launch(
            Layer, flock, From, target,
            [to = Ref(counter), before, isFirst = true]() mutable {
                // The first landing clears the flag, so later icons don't restart the count. For a
                // ProfileChip, AnimateFrom also ends the hold, so no Release has to follow.
                if (std::exchange(isFirst, false) && to) to->AnimateFrom(before, CountSeconds);
            },
            Ending());
    }
};
} // namespace

Vec2 ProgressionUi::FlightPoint(const MainMenu& menu, const RectTransform& rect) {
    return rect.Convert(Vec2(0.0f), menu.FlightLayer());
}

void ProgressionUi::Celebrate(MainMenu* menu, const RewardDef::Granted& granted, Vec2 from,
                              std::function<void()> done) {
    if (!menu) {
        if (done) done();
        return;
    }
    const auto parts = std::make_shared<OpenParts>(std::move(done));
    const Celebration show{menu->FlightLayer(), from, parts};
    parts->Begin(); // keeps `done` from being called before all animations have started
    const HomeScreen& home = menu->Home();
    if (granted.Damla > 0)
        show.FlyMoney(home.PillOf(Currency::Damla), granted.Damla, std::clamp(granted.Damla / 40, 4, 10),
                      {.Art = FlightSprite(RewardKind::Damla), .Size = 56});
    if (granted.Kristal > 0)
        show.FlyMoney(home.PillOf(Currency::Kristal), granted.Kristal, std::clamp(granted.Kristal / 4, 3, 8),
                      {.Art = FlightSprite(RewardKind::Kristal), .Size = 52});
    if (granted.Xp > 0)
        show.FlyPoints(home.Profile(), PlayerLevel::TotalXp() - granted.Xp, home.Profile().XpTarget(),
                       {FlightSprite(RewardKind::Xp), 5, 48});
    if (granted.Points > 0)
        show.FlyPoints(home.Season(), SeasonPass::Points() - granted.Points, *home.Season().IconTarget,
                       {FlightSprite(RewardKind::SeasonPoints), std::clamp(granted.Points / 15, 3, 7), 50});
    if (granted.Cosmetic) {
        // The popup counts as a part until it is closed, so `done` waits for that as well as for
        // the icons.
        NewCosmeticPopup::Open(*granted.Cosmetic).Closed = show.Ending();
        if (LobbyStage* lobby = menu->Lobby()) lobby->Confetti();
    }
    if (granted.Hatch && granted.Hatch->Class)
        HatchSequence::Play(*granted.Hatch, {}, [end = show.Ending()](const HatchResult&) { end(); });
    Haptics::Impact(false);
    if (LobbyStage* lobby = menu->Lobby()) lobby->Celebrate(1);
    // Balances the Begin above. If the reward started nothing, the count reaches zero here and
    // `done` is called before Celebrate returns.
    parts->End();
}
