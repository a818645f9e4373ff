#include "game/hud/tournament/NextGamePanel.h"

#include "game/hud/tournament/Tournament.h"
#include "game/hud/tournament/TournamentTrack.h"
#include "game/menu/MenuUi.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

NextGamePanel::NextGamePanel(RectTransform& parent, const UiPlace& place)
    : card(&MenuUi::Panel("Next", parent, UiArt::CardStyle, place)) {
    Ui::CreateRibbon("Ribbon", *card, "tournament.next_round", UiArt::Purple,
                     {.Anchor = Ui::Top, .Position = {0, 6}, .Size = {300, 78}}, 36);
    stage = &Ui::CreateLabel("Stage", *card, {}, {.Look = UiTheme::PunchLook(), .Size = 25, .Least = 0.6f},
                             {.Anchor = Ui::Top, .Position = {0, -62}, .Size = {300, 32}});

    constexpr Vec2 FrameSize{292, 156};
    constexpr float Radius = 26, Rim = 6;
    RectTransform& frame = Ui::CreateRect("Picture", *card, Ui::At(Ui::Top, {0, -84}, FrameSize));
    UiKit::AddBean(frame, "Blue", Radius);
    const float lip = UiKit::BeanLip(Radius);
    const Vec2 inside{FrameSize.x - 2 * Rim, FrameSize.y - lip - 2 * Rim};
    picture.emplace(MenuUi::PictureWindow("Window", frame, Radius - Rim, Radius - Rim, {0.12f, 0.2f, 0.5f},
                                          {.Position = {0, lip / 2}, .Size = inside}),
                    inside.x / inside.y);
    name =
        &Ui::CreateLabel("Name", *card, {}, {.Look = UiTheme::CandyLook(UiArt::Gold.Border), .Size = 34, .Least = 0.5f},
                         {.Anchor = Ui::Top, .Position = {0, -276}, .Size = {296, 50}});

    RectTransform& countdown = Ui::CreateRect("Countdown", *card, Ui::At(Ui::Top, {0, -308}, {296, 50}));
    clock.emplace(
        TournamentPieces::Badge("Seconds", countdown, 30, {.Anchor = Ui::Left, .Position = {27, 0}, .Size = {46, 46}}),
        UiProgressBar::Create("Well", countdown, UiArt::Gold, true, Ui::At(Ui::Right, {0, 0}, {230, 28})));
    button = &Ui::CreateButton("Continue", *card, {"tournament.continue", UiArt::Green, UiIcon::None, 36},
                               Ui::At(Ui::Bottom, {0, 20}, {290, 80}));
    button->Jelly->SetShape(KitShape::Hero);
}

void NextGamePanel::Fill(const Tournament& tournament, GameModeKind game) {
    const ModeDef& mode = ModeCatalog::Of(game);
    LocalizedText::Bind(
        *stage, [number = tournament.RoundNumber(), change = TournamentTrack::NameOf(tournament.RoundNumber())] {
            if (number == Tournament::RoundCount()) return change();
            return fmt::format("{}  ·  {}", Loc::Format("tournament.round_short", {number, Tournament::RoundCount()}),
                               change());
        });
    LocalizedText::Bind(*name, mode.NameKey);
    picture->Show(mode);
}
