/*
 * Looks up the text key, icon, pill style and matchups of a role in one constant table.
 */
#include "game/player/norbles/NorbleClasses.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"

namespace {
struct RoleRow {
    const char* Key;
    UiIcon Icon;
    const UiArt::PillStyle* Style;
    NorbleRole Beats, LosesTo;
};

// Indexed by the numeric value of NorbleRole, so the rows must stand in enum order. Beats and
// LosesTo must mirror each other: Heavy beats Striker, so Striker loses to Heavy.
constexpr RoleRow Roles[NorbleRoles::Count] = {
    {"role.heavy", UiIcon::RoleHeavy, &UiArt::Blue, NorbleRole::Striker, NorbleRole::Control},
    {"role.striker", UiIcon::RoleStriker, &UiArt::Red, NorbleRole::Agile, NorbleRole::Heavy},
    {"role.agile", UiIcon::RoleAgile, &UiArt::Teal, NorbleRole::Control, NorbleRole::Striker},
    {"role.control", UiIcon::RoleControl, &UiArt::Purple, NorbleRole::Heavy, NorbleRole::Agile},
};

// An unknown role falls back to the last row.
const RoleRow& RowOf(NorbleRole role) {
    // A negative value turns into a huge unsigned one, so the single comparison below covers both
    // ends.
    const auto row = static_cast<std::size_t>(role);
    return Roles[row < NorbleRoles::Count ? row : NorbleRoles::Count - 1];
}
} // namespace

std::string NorbleRoles::Key(NorbleRole role) { return RowOf(role).Key; }
UiIcon NorbleRoles::Icon(NorbleRole role) { return RowOf(role).Icon; }
const UiArt::PillStyle& NorbleRoles::Style(NorbleRole role) { return *RowOf(role).Style; }
NorbleRole NorbleRoles::Beats(NorbleRole role) { return RowOf(role).Beats; }
NorbleRole NorbleRoles::LosesTo(NorbleRole role) { return RowOf(role).LosesTo; }
