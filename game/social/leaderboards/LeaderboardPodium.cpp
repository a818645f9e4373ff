/*
 * Builds a stand for each of the first three entries, with a block, rank, score, creature and
 * name, and lets the stands grow one after another. Show replaces the old stands and resets the
 * clock; new stands start at scale 0, and Update derives their size from that shared clock and
 * their order in the vector. Colours, crown and creature size depend on an entry's rank, while
 * position and block height depend on its index in the list.
 */
#include "game/social/leaderboards/LeaderboardPodium.h"

#include "game/menu/MenuUi.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/player/PlayerLook.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/social/leaderboards/LeaderboardRowView.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float Width = 152, Radius = 24;
// The tallest block, 270 units, and this headroom add up to the 500 units of the area made in
// Create.
constexpr float Headroom = 230; // layout units above a block, for its creature and name

struct Medal {
    const char* Kit; // colour of the block
    Color Stroke;
};
// Goes by rank and not by place on the podium: in a list that starts at rank 41, all three blocks
// are orange.
Medal MedalOf(int rank) {
    if (rank == 1) return {"Gold", UiArt::Gold.Border};
    if (rank == 2) return {"White", {0.32f, 0.34f, 0.5f}};
    return {"Orange", UiArt::Orange.Border};
}

// The leader wears a crown instead of their hat.
void AddCrown(BootMascot& mascot) {
    // The creature's height in layout units, measured from the bottom of its root, where the crown
    // is anchored.
    const float head = BootArt::BodyHeight * mascot.Size();
    Image& crown = Ui::CreateImage("Crown", mascot.Root(), UiIconArt::Get("Crown"), Color::White,
                                   {.Anchor = Ui::Bottom, .Position = {-6, head + 16}, .Size = {96, 78}});
    crown.SetKeepsAspect(true);
    crown.Rect().SetRotation(8);
}
} // namespace

LeaderboardPodium& LeaderboardPodium::Create(RectTransform& parent) {
    RectTransform& area = Ui::CreateRect("Stands", parent, Ui::At(Ui::Bottom, {0, 92}, {520, 500}));
    LeaderboardPodium& podium = area.Object().Add<LeaderboardPodium>();
    // AddStand creates the stands in this area, so it must be set before the first Show.
    podium.area = area;
    return podium;
}

void LeaderboardPodium::Clear() {
    for (const Ref<RectTransform>& stand : stands)
        if (stand) stand->Object().Destroy();
    // Update scales everything in this vector, so destroyed stands must not stay in it.
    stands.clear();
}

// Places runs from left to right, with the second entry at the left, the first in the middle and
// the third at the right. Stands are added and therefore grow in that order. Missing entries leave
// their place empty, so a single entry stands alone in the middle.
void LeaderboardPodium::Show(std::span<const LeaderboardEntry> entries) {
    constexpr struct {
        std::size_t Entry;
        float X, Height;
    } Places[] = {{1, -166, 205}, {0, 0, 270}, {2, 166, 160}};
    Clear();
    for (const auto& place : Places)
        if (place.Entry < entries.size()) AddStand(entries[place.Entry], place.X, place.Height);
    clock = 0;
}

void LeaderboardPodium::AddStand(const LeaderboardEntry& entry, float x, float height) {
    const bool leads = entry.Rank == 1;
    const Medal medal = MedalOf(entry.Rank);
    RectTransform& stand = Ui::CreateRect(fmt::format("Stand{}", entry.Rank), *area,
                                          Ui::At(Ui::Bottom, {x, 0}, {Width, height + Headroom}));
    // Keeps the stand invisible until its turn comes in Update.
    stand.SetScale(0);
    stands.emplace_back(stand);

    RectTransform& block = Ui::CreateRect("Block", stand, Ui::At(Ui::Bottom, {0, 0}, {Width, height}));
    UiKit::AddBean(block, medal.Kit, Radius);
    // The rank is centred above the score, but not too far below the block's top edge.
    constexpr float ScoreTop = 62, HighestRank = 62;
    // The score chip takes up the lowest 18 + 44 = 62 units of the block. The rank is centred in
    // the rest, at most 62 below the top: a height of 160 gives (160 - 62) / 2 = 49, while 205
    // would give 71.5 and is held at 62.
    Label& rank = Ui::CreateLabel("Rank", block, {}, {UiTheme::CandyLook(medal.Stroke), 84, Ui::OnCapitals, 0.25f},
                                  {.Anchor = Ui::Top,
                                   .Position = {0, -std::min(HighestRank, (height - ScoreTop) / 2)},
                                   .Size = {Width - 30, 90}});
    LeaderboardRowView::ShowNumber(rank, entry.Rank);
    const MenuUi::ChipParts score = MenuUi::Chip("Score", block, {UiIcon::Crown, {}, UiArt::Dark, 24},
                                                 Ui::At(Ui::Bottom, {0, 18}, {Width - 24, 44}));
    LeaderboardRowView::ShowNumber(score.Text, entry.Score);
    Ui::AutoSize(score.Text, 0.45f);

    const float size = leads ? 190 : 160;
    BootMascot& mascot = BootMascot::Create("Mascot", stand, NorbleClasses::Portrait(entry.Style, entry.Color, false),
                                            NorbleClasses::Accent(entry.Style, entry.Color, false), size, Vec2(0.0f));
    mascot.Root().SetAnchor(Ui::Bottom);
    mascot.Root().SetPosition({0, height - 10});
    mascot.IdleHops = true;
    mascot.IdleHopStrength = leads ? 520 : 380;
    // Only the player's own creature is dressed, from the local outfit. As leader it loses the
    // hat, because the crown takes that spot.
    if (entry.IsPlayer)
        mascot.SetOutfit(leads ? PlayerLook::Outfit().With(CosmeticSlot::Hat, {}) : PlayerLook::Outfit());
    if (leads) {
        constexpr float Always = 99; // seconds; longer than anybody looks at the podium
        mascot.Happy(Always);
        AddCrown(mascot);
    }

    // The name sits above the creature's head, 40 units higher for the leader to make room for the
    // crown.
    const float head = height + BootArt::BodyHeight * size + (leads ? 58 : 18);
    const TextLook look = entry.IsPlayer ? UiTheme::PillLook().WithFace({1, 0.9f, 0.4f}) : UiTheme::PillLook();
    Ui::CreateLabel("Name", stand, entry.Name,
                    {look, 24, {TextAlign::Center, TextAnchor::Bottom}, 0.55f, true}, // long names wrap
                    Ui::At(Ui::Bottom, {0, head}, {Width + 6, 56}));
    // Centred 4 units inside the block's corner, the 42 unit button reaches 17 units beyond both
    // edges.
    LeaderboardRowView::AddSafety(block, entry, {.Anchor = Ui::TopRight, .Position = {-4, -4}, .Size = Vec2(42)});
}

void LeaderboardPodium::Update() {
    // Seconds until the first block grows, from block to block, and that each one grows.
    constexpr float First = 0.15f, Step = 0.12f, Growth = 0.4f;
    if (stands.empty()) return;
    clock += UiFx::FrameTime(0.1f);
    float start = First;
    for (const Ref<RectTransform>& stand : stands) {
        // The stands start at 0.15, 0.27 and 0.39 seconds, so the last is full size after 0.79.
        // The progress is negative before a stand's start and exceeds 1 after its end, so the
        // easing must hold its end values there.
        stand->SetScale(UiAnim::EaseOutBack((clock - start) / Growth, 2));
        start += Step;
    }
}
