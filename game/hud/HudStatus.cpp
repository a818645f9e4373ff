/*
 * Shows the tournament round and the state of the connection in two pills. The round is pushed in
 * through SetTournamentRound(), whereas the network pill, once SetNetwork() has switched it on,
 * makes Tick() ask for new figures every half second. Both texts are bound as functions that hold
 * copies of their values, so they can be built again later without this object.
 */
#include "game/hud/HudStatus.h"

#include "engine/base/Clock.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>

namespace {
constexpr float RefreshSeconds = 0.5f;
constexpr float TextStart = 48;                // layout units from the pill's left edge
constexpr float GoodTrip = 90, FairTrip = 180; // milliseconds
constexpr Color Good{0.45f, 0.95f, 0.5f}, Fair{1, 0.85f, 0.4f}, Poor{1, 0.45f, 0.45f}, Unknown{0.75f, 0.75f, 0.85f};

// The limits belong to the worse colour: 89 ms is Good, 90 is Fair and 180 is Poor. Zero or less
// counts as not measured.
Color ColorOf(float roundTrip) {
    return roundTrip <= 0 ? Unknown : roundTrip < GoodTrip ? Good : roundTrip < FairTrip ? Fair : Poor;
}
} // namespace

HudStatus::HudStatus(RectTransform& root) {
    const HudPieces::Pill chip =
        HudPieces::AddPill("Tournament", root, UiArt::Gold, Ui::At(Ui::TopLeft, {106, -28}, {200, 50}));
    tournament = &chip.Root;
    Ui::CreateIcon("Icon", *tournament, UiIcon::Trophy,
                   {.Anchor = Ui::Left, .Position = {32, chip.Lift}, .Size = Vec2(28)});
    tournamentText =
        &Ui::CreateLabel("Text", *tournament, {}, {UiTheme::ButtonLook(UiArt::Gold), 28, Ui::LeftOnCapitals, 0.6f},
                         Ui::At(Ui::Left, {56, chip.Lift}, {130, 48}));
    tournament->Object().SetActive(false);

    const HudPieces::Pill pill =
        HudPieces::AddPill("Network", root, UiArt::Dark,
                           {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-30, -46}, .Size = {190, 44}});
    network = &pill.Root;
    networkIcon = &Ui::CreateIcon("Icon", *network, UiIcon::Globe,
                                  {.Anchor = Ui::Left, .Position = {28, pill.Lift}, .Size = Vec2(24)}, Good);
    networkText = &Ui::CreateLabel("Text", *network, {}, {UiTheme::PillLook(), 24, Ui::LeftOnCapitals, 0.6f},
                                   Ui::At(Ui::Left, {TextStart, pill.Lift}, {148, 42}));
    network->Object().SetActive(false);
}

void HudStatus::SetTournamentRound(int round, int rounds, bool final) {
    tournament->Object().SetActive(round > 0);
    // Repeating the current round does not restart the animation. Hiding keeps the remembered
    // values, so the same round comes back without a bump.
    if (round <= 0 || (round == shownRound && rounds == shownRounds && final == shownFinal)) return;
    shownRound = round;
    shownRounds = rounds;
    shownFinal = final;
    LocalizedText::Bind(*tournamentText, [=] {
        return final ? Loc::Get("tournament.final") : Loc::Format("tournament.round_short", {round, rounds});
    });
    tournamentBump = 1;
}

void HudStatus::SetNetwork(bool online, bool host) {
    network->Object().SetActive(online);
    isHost = host;
    // Forces the next Tick() to rebuild the pill even if the figures are equal, because the host
    // flag changes text and colour but is not part of them.
    isFresh = false;
    refreshIn = 0;
}

void HudStatus::Tick(float dt, float clock, const std::function<HudView::NetworkFigures()>& figures) {
    if (tournament->Object().IsSwitchedOn()) {
        // Takes 0.4 seconds to run from 1 to 0.
        tournamentBump = MoveToward(tournamentBump, 0, 2.5f * dt);
        tournament->SetScale(1 + 0.2f * UiAnim::Bump(tournamentBump));
        tournament->SetRotation(1.5f * std::sin(1.7f * clock));
    }
    // The countdown runs only while the pill is on, and in unscaled time, so slow motion does not
    // stretch the interval.
    if (!network->Object().IsSwitchedOn() || (refreshIn -= Clock::UnscaledDelta()) > 0) return;
    refreshIn = RefreshSeconds;
    // Without a function, the default figures give a round trip of 0, for which a guest sees the
    // plain online text.
    RefreshNetwork(figures ? figures() : HudView::NetworkFigures{});
}

void HudStatus::RefreshNetwork(const HudView::NetworkFigures& figures) {
    // The exchange marks the pill as fresh and yields the old state, so the first call after
    // SetNetwork() always passes.
    if (std::exchange(isFresh, true) && figures == shownFigures) return;
    shownFigures = figures;
    networkIcon->SetTint(isHost ? Fair : ColorOf(figures.RoundTrip));
    LocalizedText::Bind(*networkText, [host = isHost, figures] {
        if (host) return Loc::Format("net.pill_host", {figures.Players});
        return figures.RoundTrip > 0 ? Loc::Format("net.ping", {RoundToInt(figures.RoundTrip)})
                                     : Loc::Get("net.pill_online");
    });
    // Measures the text after it is bound. A text 60 wide gives 132; one of 20 would give 92 and
    // is raised to 110.
    network->SetSizeDelta({Clamp(networkText->PreferredSize().x + TextStart + 24, 110, 220), network->SizeDelta().y});
}
