/*
 * Sets up the rewards of the home screen with generous values, for pictures and for a layout
 * check. The picture tests build counters, a banner or popups, let them settle and save what is on
 * screen at a chosen moment; they make no expectations of their own. The audit builds the same
 * things anew for each language and fails when the layout check finds something. Both draw on the
 * same sample reward, level and balances.
 */
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/progress/LevelUpPopup.h"
#include "game/screens/progress/NewCosmeticPopup.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/RewardBanner.h"
#include "game/screens/rewards/RewardFlight.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/Ui.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/UiIcons.h"
#include "tests/game/screens/ScreenPlayer.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

// Rewards on the home screen. Pictures are saved for a check by eye when QUORBEL_PICTURES names a folder.
namespace {
// Every kind of reward is above zero, so the banner has to find room for all of them at once.
const MatchReward Rich{.Placement = 1,
                       .Total = 8,
                       .Won = true,
                       .Xp = 240,
                       .DoubleXp = true,
                       .Damla = 1250,
                       .Kristal = 6,
                       .SeasonPoints = 85};

// Holds references only. The widgets belong to the page they were created on and stay there when
// this object goes away.
struct Counters {
    explicit Counters(RectTransform& page)
        : Damla(CurrencyPill::Create("Damla", page, Currency::Damla, Ui::At(Ui::TopRight, {-323, -22}, {196, 0}))),
          Kristal(
              CurrencyPill::Create("Kristal", page, Currency::Kristal, Ui::At(Ui::TopRight, {-126, -22}, {168, 0}))),
          Profile(ProfileChip::Create(page, Ui::At(Ui::TopLeft, {16, -12}))),
          Season(SeasonBanner::Create(page, Ui::At(Ui::TopLeft, {436, -12}, {238, 104}))) {}

    CurrencyPill &Damla, &Kristal;
    ProfileChip& Profile;
    SeasonBanner& Season;
};

// Balances are replaced, but experience and season points are added to what the player has.
void MakeRich() {
    PlayerWallet::Set(Currency::Damla, 12'480);
    PlayerWallet::Set(Currency::Kristal, 240);
    PlayerLevel::AddXp(6200);
    SeasonPass::AddPoints(650);
}

// Each list has an entry, so the popup shows every kind of reward. The index needs at least three
// items in the eyes slot.
LevelReward BigLevel() {
    return {.Level = 12,
            .Damla = 250,
            .Kristal = 10,
            .Colors = {SkinCatalog::FindColor("pink")},
            .Cosmetics = {CosmeticCatalog::OfSlot(CosmeticSlot::Eyes)[2]}};
}

struct RewardPictures : ScreenPictures {
    // Base classes and members are constructed before this body runs, so the stage exists when the
    // sky is shown.
    RewardPictures() { ShowSky(); }

    ScreenPlayer stage;
};
} // namespace

TEST_F(RewardPictures, ShowRewardsOnTheirWayToTheCounters) {
    MakeRich();
    RectTransform& page = UiStage::Page();
    Counters counters(page);
    RewardBanner& banner = RewardBanner::Show(page, Rich);
    stage.Run(1.5f);
    Look("banner");
    // The flights start together, each from the place of its reward in the banner to the counter
    // it belongs to. The first number is how many pieces fly. The empty callback means that
    // nothing is counted up on landing.
    RewardFlight::Launch(page, {UiIcons::Get(UiIcon::Drop), 12, 58}, banner.DamlaPoint(), *counters.Damla.IconTarget,
                         {});
    RewardFlight::Launch(page, {UiIcons::Get(UiIcon::Gem), 6, 54}, banner.KristalPoint(), *counters.Kristal.IconTarget,
                         {});
    RewardFlight::Launch(page, {UiArt::Star(), 7, 52}, banner.XpPoint(), counters.Profile.XpTarget(), {});
    RewardFlight::Launch(page, {UiIcons::Get(UiIcon::Ticket), 7, 50}, banner.SeasonPoint(), *counters.Season.IconTarget,
                         {});
    // Chosen to catch the pieces in the air: in RewardsTests.cpp, none of twelve has landed after
    // 0.7 seconds and all have after 1.7.
    stage.Run(0.9f);
    Look("flight");
}

TEST_F(RewardPictures, ShowTheRewardsOfALevel) {
    LevelUpPopup::Open(BigLevel());
    stage.Run(1.5f);
    Look("levelup");
    // The first popup has to be gone before the next one opens, or both would be in the second
    // picture.
    UiPopups::CloseAll();
    stage.Run(0.5f);
    NewCosmeticPopup::Open(*CosmeticCatalog::OfSlot(CosmeticSlot::Hat)[5]);
    stage.Run(1.5f);
    Look("cosmetic");
}

// Texts must fit in every language.
TEST(RewardAudit, FindsNoLayoutFaultsInAnyLanguage) {
    for (const char* language : Languages) {
        // A new stage for each language, so that the texts are created in that language from the
        // start.
        ScreenPlayer stage({1280, 590}, language);
        MakeRich();
        // The largest balance is the widest number the counter must hold. It has to be set after
        // MakeRich, which would overwrite it.
        PlayerWallet::Set(Currency::Damla, PlayerWallet::MaxBalance);
        const Counters counters(UiStage::Page());
        RewardBanner::Show(UiStage::Page(), Rich);
        LevelUpPopup::Open(BigLevel());
        NewCosmeticPopup::Open(*CosmeticCatalog::OfSlot(CosmeticSlot::Accessory)[3]);
        stage.Run(1.5f);
        // The language is passed along so that a failure tells which one it was.
        ExpectNoFindings(language);
    }
}
