/*
 * Builds the row of round chips over a thin line and colours it by the tournament's progress. The
 * constructor creates one chip per round without content, so Fill has to run before the row is
 * worth showing, and again whenever the round changes.
 */
#include "game/hud/tournament/TournamentTrack.h"

#include "game/hud/tournament/Tournament.h"
#include "game/ui/text/Loc.h"

#include <fmt/format.h>

TournamentTrack::TournamentTrack(RectTransform& parent, const UiPlace& place)
    : root(&Ui::CreateRect("Track", parent, place)) {
    constexpr Vec2 LineSize{600, 8}, ChipSize{214, 48};
    constexpr float Apart = 250;
    Ui::CreateImage("Line", *root, UiArt::SolidPill(LineSize, LineSize.y / 2), {1, 1, 1, 0.25f}, {.Size = LineSize});
    // The offset centres a row of three: -250, 0 and 250. Another number of rounds needs another
    // offset.
    for (int round = 0; round < Tournament::RoundCount(); ++round)
        chips.emplace_back(fmt::format("Stage{}", round), *root, 24.0f,
                           UiPlace{.Position = {Apart * static_cast<float>(round - 1), 0}, .Size = ChipSize});
}

std::function<std::string()> TournamentTrack::NameOf(int round) {
    // The round must lie between 1 and the number of stages, as the index is not checked. The
    // returned function keeps a reference to the stage, so the table has to outlive the label.
    const TournamentStage& stage = TournamentRules::Stages()[static_cast<std::size_t>(round - 1)];
    return [&stage] {
        return stage.IsFinal() ? Loc::Format("tournament.stage_final", {stage.Players})
                               : Loc::Format("tournament.stage", {stage.Players, stage.Survivors});
    };
}

// In round 2 of 3, the first chip is green with a check, the second gold and slightly larger, the
// third dark with a crown. Once the tournament has finished, all are green, including the last
// round.
void TournamentTrack::Fill(const Tournament& tournament) {
    for (int round = 1; TournamentPieces::Chip & chip : chips) {
        const bool isDone = round < tournament.RoundNumber() || tournament.Finished();
        const bool isNow = !isDone && round == tournament.RoundNumber(), isFinal = round == Tournament::RoundCount();
        chip.Show(isDone    ? UiIcon::Check
                  : isFinal ? UiIcon::Crown
                            : UiIcon::Play,
                  isDone  ? UiArt::Green
                  : isNow ? UiArt::Gold
                          : UiArt::Dark,
                  NameOf(round));
        chip.Root().SetScale(isNow ? 1.08f : 1);
        ++round;
    }
}
