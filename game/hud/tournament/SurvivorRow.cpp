#include "game/hud/tournament/SurvivorRow.h"

#include "engine/scene/SceneObject.h"
#include "game/hud/tournament/Tournament.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/ui/Ui.h"
#include "game/ui/art/BootMascot.h"

namespace {
// Positions and sizes of the creatures, and the room that the row needs, in layout units.
constexpr float Places[] = {0, -230, 230, -440, 440}, Sizes[] = {180, 160, 160, 142, 142};
constexpr float Ground = 26, LeastRoom = 210, Width = 1050;
} // namespace

SurvivorRow::SurvivorRow(RectTransform& parent)
    : root(&Ui::CreateRect("Survivors", parent, Ui::At(Ui::Bottom, {0, 0}))) {
    for (std::size_t place = 0; place < figures.size(); ++place) {
        figures[place] =
            &BootMascot::Create("Survivor", *root, nullptr, Color::White, Sizes[place], {Places[place], Ground});
        figures[place]->IdleHops = true;
        figures[place]->IdleHopStrength = 300;
    }
    Hide();
}

void SurvivorRow::Hide() { root->Object().SetActive(false); }

void SurvivorRow::Fill(const Tournament& tournament, float room) {
    root->Object().SetActive(room >= LeastRoom);
    if (room < LeastRoom) return;
    root->SetScale(std::min(1.0f, root->ParentRect()->Size().x / Width));
    const auto order = tournament.Standings();
    const auto alive = static_cast<std::size_t>(tournament.AliveCount());
    for (std::size_t place = 0; place < figures.size(); ++place) {
        BootMascot& figure = *figures[place];
        figure.Object().SetActive(place < alive);
        if (place >= alive) continue;
        const Seat& who = order[place]->Who;
        figure.SetBody(NorbleClasses::Portrait(who.Class, who.Color, who.Variant),
                       NorbleClasses::Accent(who.Class, who.Color, who.Variant));
        figure.SetOutfit(who.Outfit);
        figure.StarEyes = NorbleClasses::HasStarEyes(who.LookLevel);
        figure.DropIn(0.5f + 0.1f * static_cast<float>(place), 320);
        if (order[place]->IsPlayer() || place == 0) figure.Happy(5);
    }
}
