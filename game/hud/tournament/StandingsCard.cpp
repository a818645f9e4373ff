#include "game/hud/tournament/StandingsCard.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "game/hud/tournament/Tournament.h"
#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>
#include <fmt/format.h>

namespace {
// Sizes of the rows and of the stamp for eliminated players, in layout units.
constexpr Vec2 RowSize{700, 44}, StampSize{186, 40};
constexpr float RowPitch = 49;
constexpr std::string_view Medals[] = {"Gold", "White", "Orange"}, NoMedal = "Purple";

std::function<std::string()> Placed(const char* key, int place) {
    return [key, place] { return Loc::Format(key, {Loc::Ordinal(place)}); };
}
std::function<std::string()> Says(const char* key) {
    return [key] { return Loc::Get(key); };
}
} // namespace

StandingsCard::StandingsCard(RectTransform& parent, const UiPlace& place)
    : card(&MenuUi::Panel("Card", parent, MenuUi::CardOf(UiArt::Purple), place)) {
    RectTransform& list = Ui::CreateRect("List", *card, Ui::At(Ui::Top, {0, -30}, {RowSize.x, 8 * RowPitch}));
    for (int index = 0; index < TournamentRules::PlayerCount; ++index) rows.emplace_back(list, index);
}

StandingsCard::Row::Row(RectTransform& list, int index)
    : Index(index),
      Root(&Ui::CreateRect(fmt::format("Row{}", index), list, Ui::At(Ui::Top, {0, 0}, RowSize))),
      Group(&Root->Object().Add<CanvasGroup>()),
      Art(&Ui::CreatePill("Plate", *Root, UiArt::Dark, {.Size = RowSize}).Art),
      Rank("Badge", *Root, 22, {.Anchor = Ui::Left, .Position = {24, 0}, .Size = {40, 40}}),
      Avatar(&NorbleAvatar::Create("Avatar", *Root, {}, {.Anchor = Ui::Left, .Position = {66, 0}, .Size = {38, 38}})),
      Name(&Ui::CreateLabel("Name", *Root, {}, {UiTheme::BodyOnDark(), 24, Ui::LeftOfCenter, 0.6f},
                            Ui::At(Ui::Left, {94, 1}, {380, 40}))),
      Status("Status", *Root, 21, Ui::At(Ui::Right, {-8, 0}, {190, 34})),
      StampRoot(&Ui::CreateRect("Stamp", *Root, {.Anchor = Ui::Right, .Position = {-112, 2}, .Size = StampSize})) {
    Ui::CreatePill("Art", *StampRoot, UiArt::Red, {.Size = StampSize});
    StampText = &Ui::CreateFillLabel("Text", *StampRoot, {},
                                     {.Look = UiTheme::CandyLook(UiArt::Red.Border), .Size = 27, .Least = 0.6f});
    StampText->Rect().SetOffsets({16, 3}, {-16, 3});
}

void StandingsCard::Fill(const Tournament& tournament, StandingsMode mode) {
    const auto order = tournament.Standings();
    for (std::size_t place = 0; place < rows.size(); ++place) {
        const bool isTaken = place < order.size();
        rows[place].Root->Object().SetActive(isTaken);
        if (isTaken) rows[place].Show(*order[place], tournament, mode);
    }
}

void StandingsCard::Row::Show(const TournamentEntry& entry, const Tournament& tournament, StandingsMode mode) {
    const bool hasMedal = mode != StandingsMode::Intro && Index < 3;
    IsMine = entry.IsPlayer();
    Time = 0;
    StampTime = -0.55f - 0.08f * static_cast<float>(Index);
    Falls = mode != StandingsMode::Intro && tournament.EliminatedLastRound(entry) && !tournament.Finished();
    Group->SetAlpha(0);
    Art->SetSprite(UiArt::Pill(RowSize, RowSize.y / 2, IsMine ? UiArt::Gold : UiArt::Dark));
    Rank.Show(Index + 1, hasMedal ? Medals[Index] : NoMedal);
    if (IsMine)
        Avatar->SetPlayerLook();
    else {
        Avatar->SetLook({entry.Who.Class, entry.Who.Color, entry.Who.Variant, entry.Who.LookLevel});
        Avatar->SetOutfit(entry.Who.Outfit);
    }
    UiFonts::Apply(*Name, IsMine ? UiTheme::CandyLook(UiArt::Gold.Border) : UiTheme::BodyOnDark());
    LocalizedText::Bind(*Name, entry.Who.NameKey);
    ShowStatus(entry, tournament, mode);
    Status.Root().Object().SetActive(!Falls);
    StampRoot->Object().SetActive(false);
    LocalizedText::Bind(*StampText, IsMine ? "tournament.stamp_you_out" : "tournament.stamp_out");
    const bool isOut = !Falls && !entry.Alive();
    Dim(isOut ? 0.55f : 1, isOut ? 0.6f : 1);
}

void StandingsCard::Row::ShowStatus(const TournamentEntry& entry, const Tournament& tournament, StandingsMode mode) {
    if (mode == StandingsMode::Intro) return Status.Show(UiIcon::Check, UiArt::Green, Says("tournament.ready_chip"));
    if (entry.Placement == 1) return Status.Show(UiIcon::Crown, UiArt::Gold, Says("tournament.champion_chip"));
    if (entry.Alive()) {
        const bool isBest = entry.LastRank() == 1;
        return Status.Show(isBest ? UiIcon::Crown : UiIcon::Star, isBest ? UiArt::Gold : UiArt::Purple,
                           Placed("tournament.round_rank_chip", entry.LastRank()));
    }
    const bool onPodium = tournament.Finished() && entry.Placement <= 3;
    Status.Show(onPodium ? UiIcon::Trophy : UiIcon::Close, onPodium ? UiArt::Purple : UiArt::Dark,
                Placed("tournament.place_chip", entry.Placement));
}

void StandingsCard::Row::Dim(float art, float name) {
    // The player's own row must stand out: its plate fades less, because translucent gold over purple looks muddy, and
    // its name stays solid, because faded white is hard to read on gold.
    Art->SetTint(Color::White.WithAlpha(IsMine ? 0.6f + 0.4f * art : art));
    Name->SetTint(Name->Tint().WithAlpha(IsMine ? 1 : name));
}

void StandingsCard::Tick(float dt, TournamentPieces::StarBursts& bursts) {
    for (Row& row : rows)
        if (row.Root->Object().IsSwitchedOn()) row.Tick(dt, bursts);
}

void StandingsCard::Row::Tick(float dt, TournamentPieces::StarBursts& bursts) {
    const auto place = static_cast<float>(Index);
    Time += dt;
    const float come = UiAnim::EaseOutCubic((Time - 0.12f - 0.06f * place) / 0.35f);
    Group->SetAlpha(come);
    Root->SetPosition({120 * (1 - come), -RowPitch * place});
    if (come >= 1 && Falls) Stamp(dt, bursts);
}

void StandingsCard::Row::Stamp(float dt, TournamentPieces::StarBursts& bursts) {
    StampTime += dt;
    if (StampTime < 0) return;
    if (!StampRoot->Object().IsSwitchedOn()) {
        StampRoot->Object().SetActive(true);
        Haptics::Impact(false);
        Sfx::Play(SfxId::Stamp, 0.9f, Sfx::Vary(60));
        RectTransform& layer = *Root->ParentRect()->ParentRect()->ParentRect();
        bursts.Fire(StampRoot->Convert(Vec2(0.0f), layer), {1, 0.45f, 0.5f}, 6);
    }
    const float hit = Clamp01(StampTime / 0.22f), settled = UiAnim::EaseOutCubic(hit);
    StampRoot->SetScale(2.2f - 1.2f * settled);
    StampRoot->SetRotation(-22 + 15 * settled);
    Root->SetPosition(Root->Position() + Vec2(6 * std::sin(45 * StampTime) * std::exp(-9 * StampTime), 0));
    Dim(1 - 0.4f * hit, 1 - 0.3f * hit);
}
