/*
 * Builds short translated texts about a mode's length and players; Summary puts the text of Length
 * into its own.
 */
#include "game/menu/ModeTexts.h"

#include "game/player/ModeCatalog.h"
#include "game/ui/text/Loc.h"

std::string ModeTexts::Length(const ModeDef& mode) {
    // Rounds take precedence: a mode with 3 rounds and 90 seconds shows its rounds.
    if (mode.Rounds > 0) return Loc::Format("modes.rounds", {mode.Rounds});
    return mode.Seconds > 0 ? Loc::Format("modes.seconds", {mode.Seconds}) : Loc::Get("modes.free");
}

std::string ModeTexts::Summary(const ModeDef& mode) {
    const std::string company =
        mode.Players > 1 ? Loc::Format("menu.mode_players", {mode.Players}) : Loc::Get("modes.solo");
    return Loc::Format("menu.mode_info", {company, Length(mode)});
}
