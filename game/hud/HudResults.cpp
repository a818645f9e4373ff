/*
 * Builds the result card once and then reuses it for each match. Show() sets the texts and colours
 * for the outcome and restarts the age, from which Tick() computes nearly all of the motion. The
 * rewards, the room mode, the restart button and the offer to double are set by separate calls.
 * Those that change the layout end in Arrange(), which picks the card's height and places the
 * bottom buttons. The offer button and the chip that replaces it share one place, and either of
 * them makes the card tall.
 */
#include "game/hud/HudResults.h"

#include "game/look/ProceduralTextures.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>
#include <fmt/format.h>

namespace {
constexpr Vec2 CardSize{700, 480}, TallCardSize{700, 548}; // TallCardSize: if it offers to double the reward
constexpr Vec2 HomeSize{232, 67}, LoneHomeSize{330, 67};
constexpr float CrownPlace = 310, CrownFall = 260;
constexpr float ToastTop = 60; // position of toasts above the card, in layout units from the top
// These delays count from Show(), in seconds.
constexpr float RewardsDelay = 0.45f, OfferDelay = 0.75f, StarDelay = 0.35f;
constexpr Color DimTint{0.05f, 0.02f, 0.16f, 0.6f};

} // namespace

// The order of the build steps matters. Each step adds to parents made by the ones before it, and
// BuildButtons() ends with a call that lays out the whole card.
HudResults::HudResults(RectTransform& root) : panel(&Ui::CreateRect("Results", root, {})) {
    Ui::Stretch(*panel);
    dim = &UiCoverScreen::Backdrop("Dim", *panel, nullptr, DimTint);
    confetti.emplace(*panel);
    BuildCard();
    BuildRewards();
    BuildButtons();
    panel->Object().SetActive(false);
}

void HudResults::BuildCard() {
    card = &Ui::CreateRect("Card", *panel, {.Position = {0, -50}, .Size = CardSize});
    rays = &Ui::CreateImage("Rays", *card, UiArt::Rays(), Color::White, {.Position = {0, 190}, .Size = {760, 760}});
    cardArt = &Ui::CreateImage("CardArt", *card, UiArt::Card(CardSize), Color::White, {});
    UiKit::Fit(*cardArt);
    upper = &Ui::CreateRect("Upper", *card, {});
    // If there is no art for the crown, a procedural texture takes its place.
    Sprite* art = UiIconArt::Get("Crown");
    crown = &Ui::CreateImage("Crown", *upper, art ? art : &ProceduralTextures::Crown(), Color::White,
                             {.Position = {0, CrownPlace}, .Size = {200, 180}});
    crown->SetKeepsAspect(true);
    banner.emplace(Ui::CreateRect("Banner", *upper, {.Position = {0, 198}, .Size = {440, 80}}), UiArt::Gold, 42, 0.32f);
    constexpr struct {
        Vec2 Place;
        float Size;
    } Stars[] = {{{-310, 236}, 58}, {{310, 236}, 58}, {{-260, 276}, 34}};
    // The number is also the index into the member array, which has room for exactly these three
    // stars.
    for (int number = 0; const auto& [place, size] : Stars) {
        Image& star = Ui::CreateImage(fmt::format("Star{}", number), *upper, UiArt::Star(), Color::White,
                                      {.Position = place, .Size = Vec2(size)});
        star.Object().Add<UiOverhang>();
        stars[static_cast<std::size_t>(number++)] = &star;
    }
    TextLook look = TextLook::Stroked(UiFont::Body, UiTheme::PurpleDeep, 0.26f);
    subtitle = &Ui::CreateLabel("Subtitle", *upper, {},
                                {.Look = look, .Size = 30, .Lies = Ui::Centered, .Least = 0.7f, .Wraps = true},
                                {.Position = {0, 88}, .Size = {600, 90}});
    // Keeps the second line clear of the double XP badge.
    subtitle->Restyle([](TextStyle& style) { style.LineSpacing = -20; });
}

void HudResults::BuildRewards() {
    // Chips 176 wide at steps of 184 leave gaps of 8. The three take 544 of the well's 560 units,
    // which leaves 8 at both ends.
    constexpr float Apart = 184;
    constexpr Vec2 WellSize{560, 76}, ChipSize{176, 58};
    rewards = &Ui::CreateRect("Rewards", *upper, {.Position = {0, -8}, .Size = WellSize});
    Ui::CreateInset("Well", *rewards, true, 36, {.Size = WellSize});
    const auto add = [&](const char* name, UiIcon icon, float x) {
        return HudPieces::AddChip(name, *rewards, icon, UiArt::Dark, 28, {.Position = {x, 0}, .Size = ChipSize});
    };
    const HudPieces::Chip first = add("Xp", UiIcon::Star, -Apart);
    Ui::ShowArt(first.Icon, UiArt::Star(), 30);
    xp = &first.Text;
    // The chip is a temporary, but its Text is a reference to the label, so the address stays
    // valid after the chip is gone.
    damla = &add("Damla", UiIcon::Drop, 0).Text;
    season = &add("Season", UiIcon::Ticket, Apart).Text;
    const HudPieces::Chip event = HudPieces::AddChip("Bonus", *rewards, UiIcon::Bolt, UiArt::Orange, 20,
                                                     {.Anchor = Ui::Top, .Position = {-Apart, 6}, .Size = {150, 34}});
    LocalizedText::Bind(event.Text, "reward.double_xp");
    // The badge is a child of the rewards row and disappears with it.
    bonus = &event.Root;
    rewards->Object().SetActive(false);
}

void HudResults::BuildButtons() {
    home =
        &Ui::CreateButton("HomeButton", *card, {"hud.main_menu", UiArt::White, UiIcon::Home, 27}, {.Size = {232, 67}});
    restart = &Ui::CreateButton("RestartButton", *card, {"hud.play_again", UiArt::Green, UiIcon::Play, 32},
                                {.Size = {284, 75}});
    twice = &Ui::CreateButton("DoubleButton", *upper, {"ads.double", UiArt::Gold, UiIcon::Play, 26},
                              {.Position = {0, -102}, .Size = {378, 55}});
    // This chip lies where the offer button was, so the two must not be visible together.
    const HudPieces::Chip chip = HudPieces::AddChip("Doubled", *upper, UiIcon::Star, UiArt::Gold, 28,
                                                    {.Position = {0, -102}, .Size = {400, 62}});
    LocalizedText::Bind(chip.Text, "ads.doubled");
    doubled = &chip.Root;
    // Needs all four widgets made above, because it switches the last two and then calls
    // Arrange().
    OfferDouble(false);
}

// Starts without an offer, even if the last match ended with one. The rewards row, the room mode
// and the restart permission stay as their own setters left them.
void HudResults::Show(HudView::TextSource title, HudView::TextSource line, bool playerWon) {
    panel->Object().SetActive(true);
    UiToasts::TopOffset = ToastTop;
    OfferDouble(false);
    banner->SetStyle(playerWon ? UiArt::Gold : UiArt::Purple);
    LocalizedText::Bind(banner->Title(), std::move(title));
    LocalizedText::Bind(*subtitle, std::move(line));
    crown->SetTint(playerWon ? Color::White : Color(0.75f, 0.7f, 0.85f)); // the crown is pale if another player won
    rays->SetTint(playerWon ? Color(1, 0.9f, 0.5f, 0.65f) : Color(0.75f, 0.6f, 1, 0.3f));
    for (Image* star : stars) star->Object().SetActive(playerWon);
    age = 0;
    // CelebrateDouble() may have moved this time during the last match.
    rewardsAt = RewardsDelay;
    if (playerWon)
        confetti->Start();
    else
        confetti->Stop();
    // Puts the widgets into their starting pose at once, so that the pose from the last match is
    // not seen for a frame. The panel must already be active, or Tick() would return early.
    Tick(0);
}

void HudResults::Hide() {
    // The toast offset is shared with other screens, so it is reset only if this card was up.
    if (!IsShown()) return;
    panel->Object().SetActive(false);
    UiToasts::TopOffset = UiToasts::UsualTop;
}

// Null hides the row. Otherwise the row stays at scale 0 until the next Tick(), which makes it pop
// in at rewardsAt.
void HudResults::ShowRewards(const MatchReward* reward) {
    rewards->Object().SetActive(reward != nullptr);
    if (!reward) return;
    // The texts capture the amounts by value, so the reward need not outlive this call.
    LocalizedText::Bind(
        *xp, [amount = reward->Xp] { return Loc::Format("reward.xp_amount", {Loc::Culture().Show(amount, "N0")}); });
    LocalizedText::Bind(*damla, [amount = reward->Damla] { return PlayerWallet::FormatGain(amount); });
    LocalizedText::Bind(*season, [amount = reward->SeasonPoints] { return "+" + Loc::Culture().Show(amount); });
    bonus->Object().SetActive(reward->DoubleXp);
    rewards->SetScale(0);
}

void HudResults::SetRoom(bool room) {
    isRoom = room;
    home->SetLabelKey(room ? "room.back_to_room" : "hud.main_menu");
    Arrange();
}

void HudResults::SetRestartAllowed(bool allowed) {
    restartAllowed = allowed;
    Arrange();
}

void HudResults::OfferDouble(bool offered) {
    doubleOffered = offered;
    twice->SetVisible(offered);
    twice->SetInteractable(true);
    // Tick() makes the button grow from OfferDelay on. An offer made more than about a second
    // after Show() appears at full size in the next tick.
    twice->Root().SetScale(0);
    doubled->Object().SetActive(false);
    Arrange();
}

void HudResults::Arrange() {
    // The chip counts too, so the card keeps its height after the offer has been accepted.
    const Vec2 size = doubleOffered || doubled->Object().IsSwitchedOn() ? TallCardSize : CardSize;
    card->SetSizeDelta(size);
    cardArt->SetSprite(UiArt::Card(size));
    // Keeps the card's contents at the same distance from its top edge on both card sizes.
    upper->SetPosition({0, (size.y - TallCardSize.y) / 2});
    const float row = size == TallCardSize ? -210 : -150;
    // A room hides the restart button even if restarting is allowed. The home button then moves to
    // the middle and gets wider.
    const bool showsRestart = restartAllowed && !isRoom;
    restart->SetVisible(showsRestart);
    restart->Root().SetPosition({148, row});
    const Vec2 homeSize = showsRestart ? HomeSize : LoneHomeSize;
    // Side by side, the buttons reach from -172 - 116 = -288 to 148 + 142 = 290, so the pair looks
    // centred.
    home->Root().SetPosition({showsRestart ? -172 : 0, row});
    home->Root().SetSizeDelta(homeSize);
    home->Jelly->Resize(homeSize);
}

// Expects that an offer is showing. Arrange() is not called here, because the offer has already
// made the card tall. OfferDouble(false) would not do either: it also hides the chip and shrinks
// the card.
void HudResults::CelebrateDouble(const MatchReward& reward) {
    ShowRewards(&reward);
    // Makes the new amounts and the chip pop in from this moment. With the old time, long past,
    // they would appear at full size at once.
    rewardsAt = age;
    doubleOffered = false;
    twice->SetVisible(false);
    doubled->Object().SetActive(true);
    doubled->SetScale(0);
    confetti->Start();
    Sfx::Play(SfxId::Purchase);
}

void HudResults::Tick(float dt) {
    if (!IsShown()) return;
    age += dt;
    card->SetScale(UiAnim::EaseOutBack(age / 0.42f, 1.9f));
    dim->SetTint(DimTint.WithAlpha(DimTint.A * Clamp01(age / 0.3f)));
    rays->Rect().SetRotation(-18 * age);
    rays->Rect().SetScale(1 + 0.05f * std::sin(3 * age));
    // The crown falls from age 0.2 to 0.7. It starts 260 units above its place, at 570, and
    // bounces to rest at 310, where it keeps bobbing by 6 units.
    const float fall = 1 - UiAnim::EaseOutBounce((age - 0.2f) * 2);
    crown->Rect().SetPosition({0, CrownPlace + CrownFall * fall + 6 * std::sin(2.5f * age)});
    crown->Rect().SetRotation(5 * std::sin(1.8f * age));

    const float since = age - rewardsAt, pop = UiAnim::EaseOutBack(since / 0.35f, 2.2f);
    if (rewards->Object().IsSwitchedOn()) rewards->SetScale(pop);
    if (doubled->Object().IsSwitchedOn()) {
        doubled->SetScale(pop);
        doubled->SetRotation(2 * std::sin(3 * since));
    }
    if (doubleOffered)
        twice->Root().SetScale(UiAnim::EaseOutBack((age - OfferDelay) / 0.35f, 2)
                               * (1 + 0.035f * std::sin(4.2f * age)));
    for (int number = 0; Image * star : stars) {
        const auto order = static_cast<float>(number++);
        // The stars pop in one after another, for a quarter of a second each: the first from age
        // 0.35, the second from 0.47, the third from 0.59.
        star->Rect().SetScale(UiAnim::EaseOutBack((age - StarDelay - 0.12f * order) * 4, 1.9f)
                              * (1 + 0.18f * std::sin(5 * age + 2.1f * order)));
        star->Rect().SetRotation(12 * std::sin(2 * age + order));
    }
    confetti->Tick(dt);
}
