/*
 * Runs the card on which a match's seats fill up, from sliding in to sliding out. Create builds
 * the card, puts the player into the first seat and, for an online match, subscribes to
 * Matchmaker's changes. Update animates the card and then calls Advance, which waits out a failed
 * search, seats bots one at a time, or lets a short pause pass once the seats are taken. When an
 * online search fails, PlayWithBots clears the online flag, and the offline path finishes the job.
 * A seat counts as taken while its Avatar is set; the counter and the searches for a free seat
 * rest on this.
 */
#include "game/menu/MatchmakingPanel.h"

#include "engine/base/Random.h"
#include "engine/ui/CanvasGroup.h"
#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/online/PlayerSafety.h"
#include "game/online/rooms/Matchmaker.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/rooms/WaitingDots.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// Sizes in layout units. Shown, Hidden: the card's y position.
constexpr float SeatSize = 96, SeatGap = 22, CardHeight = 296, Shown = 24, Hidden = -320;
constexpr float BelowSeat = 12;                                       // gap between a seat and its name
constexpr float SecondsBeforeMatch = 0.95f, SecondsBeforeBots = 1.6f; // SecondsBeforeBots: after a failed search
constexpr std::string_view HostTag = "match.host_tag", BotTag = "match.bot_tag";

std::string LocalStatus() { return Loc::Get("match.searching") + WaitingDots::Text(); }

std::string OnlineStatus() {
    const MatchmakingState state = Matchmaker::State();
    if (state == MatchmakingState::Idle) return LocalStatus(); // no search yet, or it was just cancelled
    // Dots mean that the wait is open-ended, so a settled state goes without them. A negative
    // Countdown is treated as no countdown running.
    const bool isSettled = state == MatchmakingState::Starting || state == MatchmakingState::Failed
                           || (state == MatchmakingState::Waiting && Matchmaker::Countdown() >= 0);
    return isSettled ? Matchmaker::StatusText() : Matchmaker::StatusText() + WaitingDots::Text();
}
} // namespace

MatchmakingPanel& MatchmakingPanel::Create(RectTransform& parent, const ModeDef& mode, bool online) {
    // At least two seats, so that the lineup below is drawn for at least one bot.
    const int count = std::max(mode.Players, 2);
    // The row has no gap after its last seat: four seats take 4 * 118 - 22 = 450 units and fit the
    // minimum width of 760. From six seats on (686 + 90 = 776) the card grows with the row.
    const float row = static_cast<float>(count) * (SeatSize + SeatGap) - SeatGap, width = std::max(760.0f, row + 90);
    RectTransform& card =
        Ui::CreatePanel("Matchmaking", parent, UiArt::Glass, Ui::At(Ui::Bottom, {0, Hidden}, {width, CardHeight})).Root;
    Ui::CatchPointers(card, 0);
    MatchmakingPanel& panel = card.Object().Add<MatchmakingPanel>();
    panel.online = online;
    panel.card = card;
    panel.group = card.Object().Add<CanvasGroup>();
    panel.title = Ui::CreateLabel("Title", card, {}, {UiTheme::TitleLook(), 46, Ui::OnCapitals, 0.6f},
                                  {.Anchor = Ui::Top, .Position = {0, -54}, .Size = {width - 466, 60}});
    panel.title->Restyle([](TextStyle& style) { style.Markup = true; });
    // Needs panel.online and panel.title, which are set above.
    panel.ShowSearching();
    panel.counter = MenuUi::Chip("Counter", card, {UiIcon::Users, {}, UiArt::Dark, 28},
                                 {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {36, -54}, .Size = {150, 50}})
                        .Text;
    panel.cancel =
        Ui::CreateButton("Cancel", card, {"common.cancel", UiArt::Red, UiIcon::Close},
                         {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-36, -54}, .Size = {180, 56}});
    // The button just reports the click. The card stays open until its owner calls Close.
    panel.cancel->Clicked = [panel = Ref(panel)] {
        if (panel && panel->Cancelled) panel->Cancelled();
    };
    panel.note = Ui::CreateLocLabel("Note", card, online ? "match.online_note" : "match.offline_note",
                                    {UiTheme::BodyOnDark(), 20, Ui::Centered, 0.6f},
                                    Ui::At(Ui::Bottom, {0, 20}, {width - 80, 28}));
    // Centers the row on the card: with four seats, the x positions are -177, -59, 59 and 177.
    for (int index = 0; index < count; ++index)
        panel.AddSeat({(SeatSize - row) / 2 + static_cast<float>(index) * (SeatSize + SeatGap), 150});
    panel.lineup = BotRoster::DrawLineup(count - 1);
    panel.SeatPlayer();
    // Subscribes last, so that a change finds the seats built and the player already in the first
    // one.
    if (online) Matchmaker::Changed.Add(&panel, [&panel] { panel.FollowMatchmaker(); });
    return panel;
}

// Picks the status function once, by the current value of online. PlayWithBots therefore calls
// this again after clearing the flag.
void MatchmakingPanel::ShowSearching() { MenuUi::LiveText(*title, online ? OnlineStatus : LocalStatus); }

// --- The seats on the card

void MatchmakingPanel::AddSeat(Vec2 place) {
    // Taken before the seat is added, so the names start with Slot0.
    const std::string name = fmt::format("Slot{}", seats.size());
    // This reference holds until the next seat is added, since the vector may then move its
    // elements. Nothing here may keep it for longer.
    Seat& seat = seats.emplace_back();
    seat.Root = Ui::CreateRect(name, *card, {.Anchor = Ui::Bottom, .Position = place, .Size = Vec2(SeatSize)});
    seat.Empty = Ui::CreateInset("Empty", *seat.Root, true, SeatSize / 2, {.Size = Vec2(SeatSize)}).Rect();
    seat.Spinner = Ui::CreateRect("Spinner", *seat.Empty, {});
    for (int dot = 0; dot < 3; ++dot) {
        // 2.1 radians is about a third of a turn, which spreads the three dots evenly. Their
        // opacity rises from 0.35 over 0.6 to 0.85, so the ring seems to have a tail when it
        // turns.
        const float angle = 2.1f * static_cast<float>(dot);
        Ui::CreateImage(fmt::format("Dot{}", dot), *seat.Spinner, UiArt::SolidPill(Vec2(13), 6.5f),
                        Color::White.WithAlpha(0.35f + 0.25f * static_cast<float>(dot)),
                        {.Position = 18.0f * Vec2(std::cos(angle), std::sin(angle)), .Size = Vec2(13)});
    }
    seat.Name =
        Ui::CreateLabel("Name", *seat.Root, {}, {UiTheme::BodyOnDark(), 21, Ui::Centered, 0.5f},
                        {.Anchor = Ui::Bottom, .Pivot = Ui::Top, .Position = {0, -BelowSeat}, .Size = {116, 28}});
    seat.Name->Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
}

// The shared last step of seating anyone. The caller must have set seat.Avatar, which is used here
// and counted by CountTaken.
void MatchmakingPanel::Welcome(Seat& seat) {
    seat.Empty->Object().SetActive(false);
    seat.Avatar->Mascot().Happy(0.8f);
    // Starts the seat at a fifth of its size and growing; Update lets the spring carry it to full
    // size.
    seat.Pop.Value = 0.2f;
    seat.Pop.Velocity = 8;
    CountTaken();
    // Derives the index from the address, so the seat must be an element of seats and not a copy.
    const auto index = static_cast<float>(&seat - seats.data());
    // The player's own seat is taken silently while the card opens. For the others the pitch rises
    // with the index: 1.04 for seat 1, 1.12 for seat 3.
    if (index == 0) return;
    Sfx::Play(SfxId::Join, 0.7f, 1 + 0.04f * index);
    UiFeedback::Tap();
}

void MatchmakingPanel::SeatPlayer() {
    constexpr Color OwnName{1, 0.88f, 0.35f};
    Seat& seat = seats.front();
    seat.Avatar = NorbleAvatar::Create("Avatar", *seat.Root, {}, {.Size = Vec2(SeatSize)}, false);
    seat.Avatar->SetPlayerLook();
    LocalizedText::Bind(*seat.Name, [] { return GuestAccount::DisplayName(); });
    seat.Name->SetTint(OwnName);
    Welcome(seat);
}

// The index must be at least 1, as seat 0 belongs to the player and index - 1 would wrap around.
// Seat 3 gets lineup[2]; the remainder reuses bots if the lineup is shorter than the row.
void MatchmakingPanel::SeatBot(std::size_t index) {
    const BotProfile& bot = lineup[(index - 1) % lineup.size()];
    Seat& seat = seats[index];
    seat.Avatar = NorbleAvatar::Create("Avatar", *seat.Root, {bot.Style, bot.Color}, {.Size = Vec2(SeatSize)}, false);
    seat.Avatar->Dress(bot.Outfit).Detach();
    LocalizedText::Bind(*seat.Name, [key = bot.NameKey] { return Loc::Get(key); });
    // Online, the tag tells bots from people. Offline, the other seats hold bots anyway, so they
    // get none.
    if (online) ShowTag(seat, BotTag);
    Welcome(seat);
}

void MatchmakingPanel::SeatOther(Seat& seat, const MatchSeat& other) {
    // FollowSeats recognizes the seat by this id on later changes.
    seat.PlayerId = other.PlayerId;
    seat.Avatar =
        NorbleAvatar::Create("Avatar", *seat.Root, {other.Style, other.Color}, {.Size = Vec2(SeatSize)}, false);
    seat.Avatar->Dress(other.Outfit).Detach();
    // Copies the name, because other belongs to a list that FollowSeats drops when it returns.
    LocalizedText::Bind(*seat.Name, [name = other.Name] { return name; });
    if (other.HasAccount() && PlayerSafety::CanActOn(other.PlayerId))
        seat.Safety = PlayerSafetyPopups::ActionsButton(
            *seat.Root, {other.PlayerId, other.Name, "match", {other.Style, other.Color, 1, other.Outfit}},
            {.Anchor = Ui::TopRight, .Position = {-6, -6}, .Size = Vec2(34)});
    Welcome(seat);
}

// Undoes SeatOther and makes the seat free again. The seat must have an avatar; FollowSeats
// ensures this by passing seats with a PlayerId, which SeatOther sets along with the avatar.
void MatchmakingPanel::Leave(Seat& seat) {
    seat.PlayerId.clear();
    // Clears the field at once, so that CountTaken and the search for a free seat in the same pass
    // see the seat as free.
    std::exchange(seat.Avatar, nullptr)->Object().Destroy();
    if (UiButton* safety = std::exchange(seat.Safety, nullptr).Get()) safety->Object().Destroy();
    seat.Empty->Object().SetActive(true);
    LocalizedText::Bind(*seat.Name, [] { return std::string(); });
    ShowTag(seat, {});
    CountTaken();
}

void MatchmakingPanel::ShowTag(Seat& seat, std::string_view key) {
    // FollowSeats calls this on each pass, so an unchanged tag must not be rebuilt. An empty key
    // removes the tag.
    if (seat.TagKey == key) return;
    seat.TagKey = key;
    if (seat.Tag) seat.Tag->Object().Destroy();
    if (key.empty()) return;
    seat.Tag = Ui::CreatePill("Tag", *seat.Root, key == HostTag ? UiArt::Gold : UiArt::Dark,
                              {.Anchor = Ui::Bottom, .Position = {0, 7}, .Size = {76, 31}})
                   .Root;
    Ui::CreateLocLabel("Text", *seat.Tag, key, {UiTheme::PillLook(), 16, Ui::Centered, 0.6f},
                       {.Position = {0, 3}, .Size = {58, 22}});
}

void MatchmakingPanel::CountTaken() {
    const auto taken = std::ranges::count_if(seats, [](const Seat& seat) { return bool(seat.Avatar); });
    counter->SetText(fmt::format("{}/{}", taken, seats.size()));
}

// --- Online search for other players

void MatchmakingPanel::FollowMatchmaker() {
    // Changes no longer matter once bots have taken over or the card slides out.
    if (!online || closing) return;
    const MatchmakingState state = Matchmaker::State();
    if (state == MatchmakingState::Failed) {
        // Repeated reports of the failure must not restart the countdown.
        if (!giveUpIn) giveUpIn = SecondsBeforeBots;
        return;
    }
    if (!Matchmaker::Active()) return; // without a search, Matchmaker still lists the seats of the last one
    FollowSeats();
    if (Matchmaker::UsesDedicated()) LocalizedText::Bind(*note, "match.server_note", {Matchmaker::DedicatedAddress()});
    const bool isFound = state == MatchmakingState::Connecting || state == MatchmakingState::Starting;
    // The exchange is reached only when the match is found, so the steps below run once, while
    // seats and tags keep following later changes.
    if (!isFound || std::exchange(found, true)) return;
    // Bots start right after this, because Advance holds them back online until found is set.
    nextFill = 0.1f;
    cancel->SetInteractable(false);
    Sfx::Play(SfxId::MatchFound);
    Haptics::Play(Haptics::Kind::Success);
}

// Frees the seats of players who left before seating newcomers, so that a newcomer can take a seat
// freed in the same pass.
void MatchmakingPanel::FollowSeats() {
    const std::vector<MatchSeat> others = Matchmaker::Seats();
    for (Seat& seat : seats) {
        const bool isHere = std::ranges::any_of(
            others, [&](const MatchSeat& other) { return !other.IsMe && other.PlayerId == seat.PlayerId; });
        // Seats of bots and of the player have no PlayerId, so they are not cleared here.
        if (!seat.PlayerId.empty() && !isHere) Leave(seat);
    }
    for (const MatchSeat& other : others) {
        // The player's own entry maps to the first seat, so that it can show the host tag too.
        auto seat = other.IsMe ? seats.begin() : std::ranges::find(seats, other.PlayerId, &Seat::PlayerId);
        if (seat == seats.end()) {
            seat = std::ranges::find_if(seats, [](const Seat& free) { return !free.Avatar; });
            if (seat == seats.end()) break; // more players than seats: the rest only watch
            SeatOther(*seat, other);
        }
        ShowTag(*seat, other.IsHost ? HostTag : std::string_view());
    }
}

// Gives up the online search and fills the free seats with bots. Players who already have a seat stay visible.
void MatchmakingPanel::PlayWithBots() {
    // Read before Cancel, so that the reason for the failure cannot get lost.
    const std::string why = Matchmaker::LastErrorKey();
    giveUpIn.reset();
    // Cleared before Cancel, so that FollowMatchmaker ignores any change this causes.
    online = false;
    nextFill = 0.4f;
    LocalizedText::Bind(*note, why.empty() ? "match.offline_note" : why);
    Matchmaker::Cancel();
    // Finding the match had disabled the button. It works again unless the seats are full already;
    // then readyTime has been running, and Finished may follow on the next frame.
    cancel->SetInteractable(!ready);
    if (ready)
        LocalizedText::Bind(*title, "match.ready");
    else
        ShowSearching();
}

// --- Bots for the free seats

// Seats the next bot. The last two take longer, to raise the tension.
void MatchmakingPanel::FillNext(float dt) {
    nextFill -= dt;
    if (nextFill > 0) return;
    const auto free = std::ranges::find_if(seats, [](const Seat& seat) { return !seat.Avatar; });
    // Reached one pause after the last seat was taken, not together with it.
    if (free == seats.end()) return BecomeReady();
    const auto index = static_cast<std::size_t>(free - seats.begin());
    SeatBot(index);
    // The pause drawn here comes after the bot just seated. With four seats offline, the long
    // pauses follow seats 2 and 3: one before the last bot, one before BecomeReady.
    nextFill = online                      ? Random::Range(0.1f, 0.22f)
               : index + 2 >= seats.size() ? Random::Range(0.35f, 0.6f)
                                           : Random::Range(0.16f, 0.42f);
}

void MatchmakingPanel::BecomeReady() {
    ready = true;
    // Online, the title keeps showing Matchmaker's status.
    if (!online) LocalizedText::Bind(*title, "match.ready");
    UiFonts::Apply(*title, UiTheme::CandyLook(UiArt::Green.Border).WithGradient(Color::White, {0.75f, 1, 0.6f}));
    title->Rect().SetScale(1.4f);
    cancel->SetInteractable(false);
    for (Seat& seat : seats) {
        if (seat.Avatar) seat.Avatar->Mascot().Happy(2);
        // Makes the row bounce once more, harder towards its end: 4 for the first seat, 5.2 for
        // the fourth.
        seat.Pop.Velocity += 4 + 0.4f * static_cast<float>(&seat - seats.data());
    }
    Haptics::Impact(false);
    if (Ready) Ready();
}

void MatchmakingPanel::Close() {
    // From now on Update skips Advance, so Finished is not called anymore. Update destroys the
    // card after 0.25 seconds.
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
        const float scale = seats[index].Pop.Step(1, 380, 12, dt);
        seats[index].Root->SetScale(scale);
        // While the seat bounces, its name neither grows nor slides down over the note.
        const float grown = std::max(scale, 1.0f);
        seats[index].Name->Rect().SetScale(1 / grown);
        // Keeps the name 60 units below the seat's center. At scale 1.2 the position is 48 - 60 /
        // 1.2 = -2, which is 50 below the center before scaling and 60 after it.
        seats[index].Name->Rect().SetPosition({0, SeatSize / 2 - (SeatSize / 2 + BelowSeat) / grown});
        // The offset of 40 degrees per seat keeps the spinners from turning in step.
        seats[index].Spinner->SetRotation(40 * static_cast<float>(index) - 260 * time);
    }
    title->Rect().SetScale(UiAnim::Damp(title->Rect().Scale().x, 1, 10, dt));
    Advance(dt);
}

void MatchmakingPanel::Advance(float dt) {
    // While this countdown runs, no bot is seated, so the failure message stays readable.
    if (giveUpIn) {
        *giveUpIn -= dt;
        if (*giveUpIn < 0) PlayWithBots();
        return;
    }
    if (!ready) {
        if (!online || found) FillNext(dt);
        return;
    }
    readyTime += dt;
    // The exchange comes last, so finished is set only when the other conditions are met, and
    // Finished is called once.
    if (online || readyTime < SecondsBeforeMatch || std::exchange(finished, true)) return;
    if (Finished) Finished();
}
