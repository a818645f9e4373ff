/*
 * Formats the winner's seat into a fixed text, without logging it.
 */
#include "game/net/match/NetProtocol.h"

#include <fmt/format.h>

std::string NetProtocol::ResultLine(int winnersSeat) {
    return fmt::format("[Quorbel] Ağ maçı sonucu: kazanan koltuk {}", winnersSeat);
}
