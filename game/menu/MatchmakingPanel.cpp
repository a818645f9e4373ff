#include "game/menu/MatchmakingPanel.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/ui/CanvasGroup.h"
#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/scene/Haptics.h"
#include "game/scene/Sfx.h"
#include "game/ui/BootMascot.h"
#include "game/ui/LocalizedText.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiFx.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr float SeatSize = 96, SeatGap = 22, CardHeight = 268, Shown = 24, Hidden = -320; // layout units
constexpr float SecondsBeforeMatch = 0.95f;

// One dot, then two, then three.
std::string Searching() {
    const auto dots = static_cast<std::size_t>(Clock::UnscaledTime() * 2.5) % 3 + 1;
    return Loc::Get("match.searching") + std::string(dots, '.');
}
} // namespace

MatchmakingPanel& MatchmakingPanel::Create(RectTransform& parent, const ModeDef& mode) {
    const int count = std::max(mode.Players, 2);
    const float row = static_cast<float>(count) * (SeatSize + SeatGap) - SeatGap, width = std::max(760.0f, row + 90);
    RectTransform& card =
        Ui::CreatePanel("Matchmaking", parent, UiArt::Glass, Ui::At(Ui::Bottom, {0, Hidden}, {width, CardHeight})).Root;
    Ui::CatchPointers(card, 0);
    MatchmakingPanel& panel = card.Object().Add<MatchmakingPanel>();
    panel.card = card;
    panel.group = card.Object().Add<CanvasGroup>();
    panel.title = Ui::CreateLabel("Title", card, {}, {UiTheme::TitleLook(), 46, Ui::OnCapitals, 0.6f},
                                  {.Anchor = Ui::Top, .Position = {0, -42}, .Size = {width - 440, 60}});
    MenuUi::LiveText(*panel.title, Searching);
    panel.counter = MenuUi::Chip("Counter", card, {UiIcon::Users, {}, UiArt::Dark, 28},
                                 {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {30, -42}, .Size = {150, 50}})
                        .Text;
    panel.cancel =
        Ui::CreateButton("Cancel", card, {"common.cancel", UiArt::Red, UiIcon::Close},
                         {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-28, -42}, .Size = {180, 56}});
    panel.cancel->Clicked = [panel = Ref(panel)] {
        if (panel && panel->Cancelled) panel->Cancelled();
    };
    Ui::CreateLocLabel("Note", card, "match.offline_note", {UiTheme::BodyOnDark(), 20, Ui::Centered, 0.6f},
                       Ui::At(Ui::Bottom, {0, 16}, {width - 80, 28}));
    for (int index = 0; index < count; ++index)
        panel.AddSeat({(SeatSize - row) / 2 + static_cast<float>(index) * (SeatSize + SeatGap), 138});
    panel.lineup = BotRoster::DrawLineup(count - 1);
    panel.Fill(panel.seats.front(), nullptr);
    return panel;
}

void MatchmakingPanel::AddSeat(Vec2 place) {
    Seat& seat = seats.emplace_back();
    seat.Root = Ui::CreateRect(fmt::format("Seat{}", seats.size()), *card,
                               {.Anchor = Ui::Bottom, .Position = place, .Size = Vec2(SeatSize)});
    seat.Empty = Ui::CreateInset("Empty", *seat.Root, true, SeatSize / 2, {.Size = Vec2(SeatSize)}).Rect();
    seat.Spinner = Ui::CreateRect("Spinner", *seat.Empty, {});
    for (int dot = 0; dot < 3; ++dot) {
        const float angle = 2.1f * static_cast<float>(dot);
        Ui::CreateImage("Dot", *seat.Spinner, UiArt::SolidPill(Vec2(13), 6.5f),
                        Color::White.WithAlpha(0.35f + 0.25f * static_cast<float>(dot)),
                        {.Position = 18.0f * Vec2(std::cos(angle), std::sin(angle)), .Size = Vec2(13)});
    }
    seat.Name = Ui::CreateLabel("Name", *seat.Root, {}, {UiTheme::BodyOnDark(), 19, Ui::Centered, 0.5f},
                                {.Anchor = Ui::Bottom, .Pivot = Ui::Top, .Position = {0, -10}, .Size = {116, 28}});
    seat.Name->Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
}

void MatchmakingPanel::Fill(Seat& seat, const BotProfile* bot) {
    constexpr Color OwnName{1, 0.88f, 0.35f};
    seat.Empty->Object().SetActive(false);
    seat.Avatar = NorbleAvatar::Create(
        "Avatar", *seat.Root, bot ? NorbleFigure{bot->Style, bot->Color} : NorbleFigure{}, {.Size = Vec2(SeatSize)});
    if (bot) {
        seat.Avatar->SetOutfit(bot->Outfit);
        LocalizedText::Bind(*seat.Name, [key = bot->NameKey] { return Loc::Get(key); });
        Sfx::Play(SfxId::Join, 0.7f, 1 + 0.04f * static_cast<float>(taken));
        UiFeedback::Tap();
    } else {
        seat.Avatar->SetPlayerLook();
        LocalizedText::Bind(*seat.Name, [] { return GuestAccount::DisplayName(); });
        seat.Name->SetTint(OwnName);
    }
    seat.Avatar->Mascot().Happy(0.8f);
    seat.Pop.Value = 0.2f;
    seat.Pop.Velocity = 8;
    ++taken;
    counter->SetText(fmt::format("{}/{}", taken, seats.size()));
}

// The last two keep one waiting.
void MatchmakingPanel::FillNext(float dt) {
    nextFill -= dt;
    if (nextFill > 0) return;
    if (taken == seats.size()) return BecomeReady();
    const bool isLate = taken + 2 >= seats.size();
    Fill(seats[taken], &lineup[(taken - 1) % lineup.size()]);
    nextFill = isLate ? Random::Range(0.35f, 0.6f) : Random::Range(0.16f, 0.42f);
}

void MatchmakingPanel::BecomeReady() {
    ready = true;
    LocalizedText::Bind(*title, "match.ready");
    title->Rect().SetScale(1.4f);
    cancel->SetInteractable(false);
    for (Seat& seat : seats) {
        seat.Avatar->Mascot().Happy(2);
        seat.Pop.Velocity += 4 + 0.4f * static_cast<float>(&seat - seats.data());
    }
    Haptics::Impact(false);
    if (Ready) Ready();
}

void MatchmakingPanel::Close() {
    closing = true;
    group->SetCatchesPointers(false);
}

void MatchmakingPanel::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    if (closing) {
        closeTime += dt;
        const float gone = Clamp01(closeTime / 0.25f);
        card->SetPosition({0, Shown + (Hidden - Shown) * UiAnim::EaseInCubic(gone)});
        group->SetAlpha(1 - gone);
        if (gone >= 1) Object().Destroy();
        return;
    }
    time += dt;
    card->SetPosition({0, Hidden + (Shown - Hidden) * UiAnim::EaseOutBack(time / 0.45f, 1.4f)});
    for (std::size_t index = 0; index < seats.size(); ++index) {
        seats[index].Root->SetScale(seats[index].Pop.Step(1, 380, 12, dt));
        seats[index].Spinner->SetRotation(40 * static_cast<float>(index) - 260 * time);
    }
    if (!ready) return FillNext(dt);
    readyTime += dt;
    title->Rect().SetScale(UiAnim::Damp(title->Rect().Scale().x, 1, 10, dt));
    if (readyTime < SecondsBeforeMatch || std::exchange(finished, true)) return;
    if (Finished) Finished();
}
