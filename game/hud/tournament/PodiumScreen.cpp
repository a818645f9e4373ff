#include "game/hud/tournament/PodiumScreen.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "game/hud/tournament/Tournament.h"
#include "game/hud/tournament/TournamentPieces.h"
#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

using TournamentPieces::Entrance;

namespace {
// Layout units.
constexpr Vec2 BarSize{1316, 132}, PlaceSize{214, 104};
constexpr float CrownY = -58, CrownFall = 240, BarY = 14, BarBelow = -220;
constexpr float SideMargin = 32, BandGap = 14, LineGap = 12;
// Seconds after the screen opened. The creatures land on the podium before these.
constexpr float RibbonAt = 1.9f, CrownAt = 2.1f, BarAt = 2.3f, PlacesAt = 2.5f, ButtonsAt = 2.9f, ConfettiAt = 2;
constexpr float ConfettiRain = 7; // seconds
} // namespace

PodiumScreen& PodiumScreen::Create(SceneObject& parent, const Tournament& tournament, const MatchReward* reward) {
    Canvas& canvas = UiRoot::CreateCanvas("PodiumScreen", &parent, UiRoot::PodiumOrder);
    PodiumScreen& screen = canvas.Object().Add<PodiumScreen>();
    screen.Build(tournament, reward);
    return screen;
}

void PodiumScreen::Build(const Tournament& tournament, const MatchReward* reward) {
    RectTransform& canvas = *Object().Get<RectTransform>();
    group = Object().Add<CanvasGroup>();
    group->SetAlpha(0);
    // Darkens only the sky behind the texts. Covering all of it would cost as much time as drawing the creatures.
    Image& shade = Ui::CreateFillImage("Shade", canvas, MenuUi::VerticalFade(0, 1), {0.05f, 0.12f, 0.62f, 0.42f});
    shade.Rect().SetAnchors({0, 0.6f}, {1, 1});
    UiCoverScreen::Add(shade.Rect(), CoverEdges::Left | CoverEdges::Right | CoverEdges::Top);
    if (tournament.Player().Placement == 1) confetti.emplace(canvas);
    root = &UiRoot::SafeArea(canvas);
    BuildHead(tournament);
    BuildBar(tournament, reward);
    Update();
}

void PodiumScreen::BuildHead(const Tournament& tournament) {
    const bool won = confetti.has_value();
    Image& light =
        Ui::CreateImage("Rays", *root, UiArt::Rays(), won ? Color(1, 0.9f, 0.5f, 0.45f) : Color(0.8f, 0.65f, 1, 0.25f),
                        {.Anchor = Ui::Top, .Position = {0, -140}, .Size = {560, 560}});
    light.Object().Add<UiOverhang>();
    rays = &light.Rect();
    crown = &Ui::CreateImage("Crown", *root, UiIcons::Get(UiIcon::Crown), Color::White,
                             {.Anchor = Ui::Top, .Position = {0, CrownY}, .Size = {124, 92}});
    crown->SetKeepsAspect(true);
    crown->Object().Add<UiOverhang>();
    const Ui::Ribbon banner = Ui::CreateRibbon("Ribbon", *root, {}, won ? UiArt::Gold : UiArt::Purple,
                                               {.Anchor = Ui::Top, .Position = {0, -160}, .Size = {720, 112}}, 60);
    ribbon = &banner.Root;
    if (won)
        LocalizedText::Bind(banner.Title, "tournament.crown_yours");
    else if (const TournamentEntry* champion = tournament.Champion())
        LocalizedText::Bind(banner.Title, [key = champion->Who.NameKey] {
            return Loc::Format("tournament.champion_is", {Loc::ToUpper(Loc::Get(key))});
        });
    else
        LocalizedText::Bind(banner.Title, "results.draw");

    Label& summary = Ui::CreateLabel("Line", *root, {},
                                     {.Look = UiTheme::BodyOnDark(), .Size = 28, .Lies = Ui::Centered, .Least = 0.6f},
                                     {.Anchor = Ui::Top, .Position = {0, -228}, .Size = {1000, 38}});
    line = &summary.Rect();
    const int place = tournament.PlayerPlacement(), players = tournament.EntryCount(),
              rounds = tournament.RoundsPlayed();
    LocalizedText::Bind(summary, [=] {
        return won ? Loc::Format("tournament.you_won_line", {players, rounds})
                   : Loc::Format("tournament.your_place_line", {Loc::Ordinal(place), players, rounds});
    });
}

void PodiumScreen::BuildBar(const Tournament& tournament, const MatchReward* reward) {
    bar = &Ui::CreateRect("Bottom", *root, Ui::At(Ui::Bottom, {0, BarY}, BarSize));
    RectTransform& panel = MenuUi::Panel("Panel", *bar, UiArt::CardStyle, Ui::At(Ui::Left, {0, 0}, {996, BarSize.y}));
    const auto standings = tournament.Standings();
    for (std::size_t place = 0; place < places.size(); ++place)
        AddPlace(panel, place, place < standings.size() ? standings[place] : nullptr);
    AddRewards(panel, reward);
    again = &Ui::CreateButton("Again", *bar, {"tournament.again", UiArt::Green, UiIcon::Play},
                              Ui::At(Ui::TopRight, {0, 0}, Ui::ButtonArea(UiButtonSize::Large, 300)));
    leave = &Ui::CreateButton("Leave", *bar, {"hud.main_menu", UiArt::White, UiIcon::Home},
                              Ui::At(Ui::BottomRight, {-10, 0}, Ui::ButtonArea(UiButtonSize::Medium, 280)));
    again->Clicked = [this] {
        if (Again) Again();
    };
    leave->Clicked = [this] {
        if (Leave) Leave();
    };
}

void PodiumScreen::AddPlace(RectTransform& panel, std::size_t place, const TournamentEntry* entry) {
    constexpr float Pitch = 226;
    const UiArt::PillStyle& style = place == 0 ? UiArt::Gold : place == 1 ? UiArt::White : UiArt::Orange;
    RectTransform& spot = Ui::CreateRect(fmt::format("Place{}", place), panel,
                                         {.Anchor = Ui::Left,
                                          .Position = {22 + PlaceSize.x / 2 + Pitch * static_cast<float>(place), 2},
                                          .Size = PlaceSize});
    spot.Object().Add<UiOverhang>(); // the number badge sticks out at the corner
    places[place] = &spot;
    Ui::CreatePill("Plate", spot, style, {.Size = PlaceSize});
    const float lift = UiKit::FaceLift(KitShape::Pill, PlaceSize);
    if (entry) {
        NorbleAvatar& avatar = NorbleAvatar::Create(
            "Avatar", spot, {entry->Who.Class, entry->Who.Color, entry->Who.Variant, entry->Who.LookLevel},
            {.Anchor = Ui::Left, .Position = {62, lift}, .Size = {76, 76}});
        if (entry->IsPlayer())
            avatar.SetPlayerLook();
        else
            avatar.SetOutfit(entry->Who.Outfit);
        avatar.Mascot().Happy(place == 0 ? 6 : 2);
        Label& name =
            Ui::CreateLabel("Name", spot, {},
                            {.Look = style.IsLight() ? UiTheme::InkDisplay() : UiTheme::CandyLook(style.Border),
                             .Size = 24,
                             .Lies = Ui::LeftOfCenter,
                             .Least = 0.6f,
                             .Wraps = true},
                            Ui::At(Ui::Left, {106, lift + 1}, {94, 56}));
        LocalizedText::Bind(name, entry->Who.NameKey);
    }
    TournamentPieces::Badge("Badge", spot, 24, {.Anchor = Ui::TopLeft, .Position = {30, -4}, .Size = {40, 40}})
        .Show(static_cast<int>(place) + 1, "Navy");
    if (entry && place == 0)
        Ui::CreateImage("Crown", spot, UiIcons::Get(UiIcon::Crown), Color::White,
                        {.Anchor = Ui::TopLeft, .Position = {70, 14}, .Size = {54, 40}})
            .SetKeepsAspect(true);
}

void PodiumScreen::AddRewards(RectTransform& panel, const MatchReward* reward) {
    constexpr Vec2 WellSize{270, 104}, Wide{240, 44}, Narrow{118, 44};
    RectTransform& rewards = Ui::CreateRect("Rewards", panel, Ui::At(Ui::Right, {-22, 2}, WellSize));
    Ui::CreateInset("Well", rewards, true, 30, {.Size = WellSize});
    if (!reward) {
        Label& none = Ui::CreateFillLabel(
            "None", rewards, {},
            {.Look = UiTheme::BodyOnDark(), .Size = 24, .Lies = Ui::Centered, .Least = 0.6f, .Wraps = true});
        none.Rect().SetOffsets({16, 8}, {-16, -8});
        LocalizedText::Bind(none, "tournament.no_reward");
        return;
    }
    const auto add = [&](const char* name, UiIcon icon, const UiPlace& place, std::function<std::string()> text) {
        const auto chip = MenuUi::Chip(name, rewards, {icon, {}, UiArt::Dark, 24}, place);
        LocalizedText::Bind(chip.Text, std::move(text));
        return chip.Icon;
    };
    const bool hasKristal = reward->Kristal > 0;
    Image* star =
        add("Xp", UiIcon::Star, {.Anchor = Ui::Top, .Position = {0, -28}, .Size = Wide},
            [amount = reward->Xp] { return Loc::Format("reward.xp_amount", {Loc::Culture().Show(amount, "N0")}); });
    Ui::ShowArt(*star, UiArt::Star(), 27);
    add("Damla", UiIcon::Drop,
        {.Anchor = Ui::Bottom, .Position = {hasKristal ? -61 : 0, 28}, .Size = hasKristal ? Narrow : Wide},
        [amount = reward->Damla] { return PlayerWallet::FormatGain(amount); });
    if (hasKristal)
        add("Kristal", UiIcon::Gem, {.Anchor = Ui::Bottom, .Position = {61, 28}, .Size = Narrow},
            [amount = reward->Kristal] { return fmt::format("+{}", Loc::Culture().Show(amount)); });
    if (reward->DoubleXp) {
        const auto chip = MenuUi::Chip("Bonus", rewards, {UiIcon::Bolt, "reward.double_xp", UiArt::Orange, 18},
                                       {.Anchor = Ui::Top, .Position = {66, 2}, .Size = {140, 32}});
        chip.Root.Object().Add<UiOverhang>();
    }
}

void PodiumScreen::Update() {
    const float dt = UiFx::FrameTime(0.1f), before = time;
    time += dt;
    group->SetAlpha(Clamp01(4 * time));
    const float open = Entrance(time, RibbonAt, 0.5f);
    ribbon->SetScale(open);
    ribbon->SetRotation(1.2f * std::sin(1.5f * time));
    rays->SetScale(open * (1 + 0.05f * std::sin(3 * time)));
    rays->SetRotation(-14 * time);

    const float fall = 1 - UiAnim::EaseOutBounce((time - CrownAt) / 0.55f);
    crown->Rect().SetPosition({0, CrownY + CrownFall * fall + 3 * std::sin(2.5f * time)});
    crown->Rect().SetRotation(5 * std::sin(1.8f * time));
    crown->SetTint(Color::White.WithAlpha(Clamp01((time - CrownAt + 0.1f) / 0.2f)));

    bar->SetScale(std::clamp((root->Size().x - SideMargin) / BarSize.x, 0.6f, 1.0f));
    bar->SetPosition({0, std::lerp(BarBelow, BarY, Entrance(time, BarAt, 0.45f, 1.4f))});
    for (float delay = PlacesAt; RectTransform * place : places) {
        place->SetScale(Entrance(time, delay, 0.35f, 1.8f));
        delay += 0.12f;
    }
    for (const UiButton* button : {again, leave}) button->Root().SetScale(Entrance(time, ButtonsAt, 0.35f));
    if (!confetti) return;
    if (before < ConfettiAt && time >= ConfettiAt) confetti->Start(ConfettiRain);
    confetti->Tick(dt);
}

std::optional<PodiumScreen::Band> PodiumScreen::FreeBand() const {
    const float height = root->Root()->Rect().ScreenRect().Height;
    if (height <= 0) return std::nullopt;
    // Uses the bar's final position, even while the bar is still sliding in.
    const Rect area = root->LocalRect();
    const float barTop = area.Y + BarY + BarSize.y * bar->Scale().y + BandGap;
    const float lineBottom = area.Y + area.Height + line->Position().y - line->Size().y / 2 - LineGap;
    const Band band{root->ToScreen(Vec2(0, barTop)).y / height, root->ToScreen(Vec2(0, lineBottom)).y / height};
    return band.Top - band.Bottom > 0.2f ? std::optional(band) : std::nullopt;
}
