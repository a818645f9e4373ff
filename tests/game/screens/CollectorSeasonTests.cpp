/*
 * Plays a season day by day through the real menu by tapping its buttons, and checks after each
 * step that the player owns what the screens announced. Collector keeps its books in a Belongings
 * value. An action usually reads amounts from labels or reward tables before it taps, then calls
 * Balance(), which waits until the counters stand still, compares the real holdings with the books
 * plus the announced change, and takes them over as the new books. Wake() must open each day,
 * since other actions depend on its date.
 */
#include "engine/base/Clock.h"
#include "engine/ui/Label.h"
#include "game/menu/MainMenu.h"
#include "game/menu/home/HomeScreen.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/Progression.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiTabs.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <map>
#include <ostream>

namespace {
struct Belongings {
    int Damla = 0, Kristal = 0, Xp = 0, Points = 0;
    int Copies = 0; // copies needed to make all owned creatures
    int Things = 0; // clothes and accessories

    static Belongings Now() {
        Belongings now{.Damla = PlayerWallet::Damla(),
                       .Kristal = PlayerWallet::Kristal(),
                       .Xp = PlayerLevel::TotalXp(),
                       .Points = SeasonPass::Points(),
                       .Things = PlayerCosmetics::OwnedTotal()};
        // A copy of level 1 counts 1, level 2 counts 3 and level 3 counts 9. Three copies merged
        // into one of the next level thus leave the sum as it was, so a merge has to balance with
        // no change.
        for (const NorbleClassDef& def : NorbleClasses::All())
            for (int level = 1, worth = 1; level <= NorbleClasses::MaxLevel(); ++level, worth *= 3)
                now.Copies += worth * NorbleCollection::CountAt(def.Id, level);
        return now;
    }
    Belongings operator+(const Belongings& more) const {
        return {Damla + more.Damla,   Kristal + more.Kristal, Xp + more.Xp,
                Points + more.Points, Copies + more.Copies,   Things + more.Things};
    }
    static Belongings Of(Price price) {
        return price.Currency == Currency::Damla ? Belongings{.Damla = price.Amount}
                                                 : Belongings{.Kristal = price.Amount};
    }
    bool operator==(const Belongings&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Belongings& all) {
        return out << fmt::format("{} Damla, {} Kristal, {} XP, {} points, {} copies, {} things", all.Damla,
                                  all.Kristal, all.Xp, all.Points, all.Copies, all.Things);
    }
};

// Adds up the rewards of the levels reached between two XP totals, without the level held before:
// from level 3 to 5 it pays for 4 and 5, and within one level nothing. Balance() needs this
// because level rewards arrive along with the XP and are not part of what an action announces.
Belongings LevelsPay(int xpBefore, int xpAfter) {
    Belongings pay;
    for (int level = PlayerLevel::LevelOf(xpBefore) + 1; level <= PlayerLevel::LevelOf(xpAfter); ++level) {
        const LevelReward reward = PlayerLevel::RewardFor(level);
        pay = pay
              + Belongings{.Damla = reward.Damla,
                           .Kristal = reward.Kristal,
                           .Things = static_cast<int>(reward.Cosmetics.size())};
    }
    return pay;
}

// Finds all numbers in a text such as "1,500 Drops for 65 Crystals".
std::vector<int> NumbersIn(std::string_view text) {
    std::vector<int> numbers;
    bool isInside = false;
    for (const char letter : text) {
        const bool isDigit = letter >= '0' && letter <= '9';
        if (isDigit && !isInside) numbers.push_back(0);
        if (isDigit) numbers.back() = 10 * numbers.back() + (letter - '0');
        // A comma keeps a number open but does not start one: 1,500 grows from 1 over 15 and 150
        // to 1500. A space or letter closes it, so the next digit starts a new number.
        isInside = isDigit || (isInside && letter == ',');
    }
    return numbers;
}
int NumberOn(const SceneObject& chip) { return NumbersIn(chip.Find("Text")->Get<Label>()->Text()).at(0); }

// A player who comes back every day, collects every reward, and keeps their own account of everything they own.
class Collector {
public:
    Collector() {
        GuestAccount::Current()->Id = "g_0123456789abcdef0123456789abcdef"; // eggs and challenges depend on the id
        PlayerWallet::Set(Currency::Kristal, 200);
        Progression::Init();
        menu.Show(true);
        GuestAccount::Saved.Add([this] { ++saves; });
        // Taken last, so that whatever the setup gives the player belongs to the opening books.
        books = Belongings::Now();
    }

    void Wake(int day) {
        constexpr std::int64_t Day = 24 * 3600 * 1000, Noon = Day / 2; // milliseconds
        today = day;
        // Noon in UTC, on the day counted from the start of the season. The clock stays frozen
        // there.
        Clock::FreezeUtc((SeasonPass::StartDay + day) * Day + Noon);
        stage.Run(3); // until the home screen has noticed the new day
        // A new season starts with no points, so the books drop them before the first comparison.
        if (day % SeasonPass::LengthDays == 0) books.Points = 0;
        Balance("a new day", {});
    }

    void PlayMatches() {
        GoHome();
        // One win and one lower place, which runs from 2 to 6: on day 7 it is 2 + 7 % 5 = 4.
        for (const int place : {1, 2 + today % 5}) {
            MatchRewards::Settle({.Kind = static_cast<GameModeKind>(today % 8),
                                  .Placement = place,
                                  .Total = 8,
                                  .Won = place == 1,
                                  .Survived = true,
                                  .Score = 12});
            // Settle() leaves the reward here. This pointer keeps it alive for the comparison
            // after the menu has shown it.
            const std::shared_ptr<MatchReward> reward = MatchRewards::Unshown;
            menu.PlayRewards(reward);
            while (menu.Busy()) CloseNews();
            Balance("match", {.Damla = reward->Damla, .Xp = reward->Xp, .Points = reward->SeasonPoints});
        }
        // Completes the challenges. Every other day, one of them is left unfinished because the player dislikes it.
        for (const ChallengePeriod period : {ChallengePeriod::Daily, ChallengePeriod::Weekly})
            for (std::size_t index = 0; index < Challenges::Of(period).size(); ++index) {
                const ChallengeState& state = Challenges::Of(period)[index];
                // Daily targets are met in one go. Weekly ones take at most six days: a target of
                // 20 gives 20 / 6 + 1 = 4 a day and is met on the fifth.
                const int share = period == ChallengePeriod::Daily ? state.Target : state.Target / 6 + 1;
                const bool isDisliked = period == ChallengePeriod::Daily && index == 0 && today % 2 == 1;
                if (!state.Done() && !isDisliked) Progression::Count(Challenges::Find(state.Id)->Stat, share);
            }
    }

    void TakeGift() {
        Open("DailyGift");
        const int slot = DailyRewards::TodaySlot();
        const Currency kind = DailyRewards::Rewards[static_cast<std::size_t>(slot)].Currency;
        // Slots count from 0 and the cards from 1. The amount is what the card says, while the
        // currency comes from the table.
        const int amount = NumberOn(On(fmt::format("Daily/Day{}/Card/Amount", slot + 1)));
        TapTwice(On("Daily/Claim"));
        Balance("gift", Belongings::Of({kind, amount}));
        EXPECT_FALSE(On("Daily/Claim").IsActive());
    }

    void Shop() {
        Open("Shop");
        TapTwice(On("Featured/Chest/Open"));
        while (!NorbleReveal::Current()->ShowingResult()) stage.Run(0.5f);
        // Must be read now, because CloseNews() closes the reveal that shows it.
        const int bonus = NumberOn(*NorbleReveal::Current()->Stage().Object().Find("Result/Damla"));
        CloseNews();
        Balance("chest", {.Damla = bonus, .Copies = 1});
        EXPECT_FALSE(On("Featured/Chest/Open").IsActive());

        const EggDef& egg = *NorbleCollection::DealEgg();
        // After the first egg, today % 3 asks for up to two more from the reveal itself.
        if (WouldPay(egg.PriceCurrency)) Buy("egg", On("Featured/Egg_" + egg.Id + "/Buy"), {.Copies = 1}, today % 3);
        const Rarity rarity = NorbleCollection::CopyOfTheDay().Rarity;
        if (WouldPay(NorbleClasses::Config().CopyPriceOf(rarity).Currency))
            Buy("copy", On("Featured/Copy/Buy"), {.Copies = 1});
        if (today % 4 == 0) Dress();
        if (SeasonPass::Premium()) {
            Tab(3);
            // The announced gain is empty because Buy() reads the Damla of the pack from the
            // question.
            Buy("pack", On("Currency/Section_shop.damla_packs/Pack1/Buy"), {});
        }
    }

    // Tries on today's new items and buys them in the wardrobe.
    void Dress() {
        Tab(1);
        for (const CosmeticDef* item : PlayerCosmetics::Showcase()) {
            const std::string card = "Showcase/Item_" + item->Id;
            if (PlayerCosmetics::Owns(item) || !WouldPay(item->Price.Currency)
                || !PlayerWallet::CanAfford(PlayerCosmetics::PriceOf(*item)))
                continue;
            // Trying on leads to the wardrobe, so the paths below belong to that page, and Open()
            // has to return to the shop after the purchase.
            Press(On(card + "/Try"));
            Balance("trying on", {});
            Buy("outfit", On("Panel/Info/Buy"), {.Things = 1});
            EXPECT_TRUE(PlayerCosmetics::IsEquipped(*item)) << item->Id;
            Press(*menu.CurrentPage()->Object().FindDeep("Random"));
            Balance("dice", {});
            return Open("Shop");
        }
    }

    void Merge() {
        Open("Norbles");
        for (const NorbleClassDef& def : NorbleClasses::All()) {
            // Opening its tile is what clears the mark of a new class, so new ones are visited
            // even without a merge.
            if (!NorbleCollection::CanMerge(def.Id) && !NorbleCollection::IsNew(def.Id)) continue;
            Press(On("Panel/Classes/Tile_" + def.Id));
            EXPECT_FALSE(NorbleCollection::IsNew(def.Id));
            // Runs until there is no level left to merge, which is 0. A merge can complete a set
            // on the next level, so the level is asked anew.
            while (const int level = NorbleCollection::MergeableLevel(def.Id)) {
                const int above = NorbleCollection::CountAt(def.Id, level + 1);
                TapTwice(On("Panel/Classes/Details/MergeButton"));
                CloseNews();
                Balance("merge", {});
                // Exactly one more, although the button was tapped twice. ASSERT leaves Merge() on
                // failure, which also keeps the loop from running on forever.
                ASSERT_EQ(NorbleCollection::CountAt(def.Id, level + 1), above + 1);
            }
            if (const SceneObject& use = On("Panel/Classes/Details/Use"); use.IsActive()) Press(use);
            EXPECT_EQ(PlayerLook::StyleId(), def.Id);
            const SceneObject& variant = On("Panel/Classes/Details/Variant");
            if (!variant.IsActive()) continue;
            const bool isWorn = NorbleCollection::WearsVariant(def.Id);
            Press(variant);
            EXPECT_NE(NorbleCollection::WearsVariant(def.Id), isWorn);
            ++Done["variant"];
        }
        Press(On("Panel/Tabs").Get<UiTabs>()->TabRoot(1).Object());
        for (const ColorDef& color : SkinCatalog::Colors()) {
            const std::string before = PlayerLook::ColorId();
            if (color.Id == before) continue;
            Press(On("Panel/Colors/Color_" + color.Id));
            // A colour above the player's level stays locked, and pressing it must leave the old
            // one on.
            EXPECT_EQ(PlayerLook::ColorId(), PlayerLevel::Level() < color.UnlockLevel ? before : color.Id);
        }
        Balance("colours", {});
    }

    void ClaimChallenges() {
        Open("Quests");
        for (const char* card : {"Daily", "Weekly"})
            for (int row = 0; row < Challenges::PerPeriod; ++row) {
                const std::string place = fmt::format("QuestsPage/{}/Row{}", card, row);
                // Not every row needs to have this button, hence the test for null. The swap comes
                // before the claim, since it puts another challenge in the row.
                const SceneObject* again = On(place).Find("Reroll");
                if (again && again->IsActive()) Reroll(*again, static_cast<std::size_t>(row));
                if (On(place + "/Claim").IsActive()) Claim("challenge", On(place + "/Claim"), On(place + "/Chips"));
            }
        SceneObject& bonus = On("QuestsPage/Daily/Bonus");
        if (const SceneObject& claim = *bonus.FindDeep("Claim"); claim.IsActive())
            Claim("bonus", claim, *bonus.FindDeep("Chips"));
    }

    void ClaimSeason() {
        GoHome();
        Press(menu.Season().Button->Object());
        stage.Run(1);
        if (const SceneObject& buy = On("SeasonPage/SeasonCard/Premium"); buy.IsActive()) {
            const int price = NumbersIn(buy.Get<UiButton>()->Label->Text()).at(0), tier = SeasonPass::Tier();
            if (PlayerWallet::Kristal() >= price) {
                Press(buy);
                // Reset after the question has opened, so that only the confirmation is counted.
                // Two taps must end in one purchase and one save.
                saves = 0;
                TapTwice(*UiPopups::Top()->Footer().Object().Find("Button1"));
                EXPECT_EQ(saves, 1);
                // Premium lifts the player two tiers, but not past the last: of 30 tiers, 28
                // becomes 30 and 29 also 30.
                EXPECT_EQ(SeasonPass::Tier(), std::min(tier + 2, SeasonPass::TierCount()));
                // The gain in points is taken from the game itself, so this line checks the price,
                // and the tier check above covers the points.
                Balance("premium", {.Kristal = -price, .Points = SeasonPass::Points() - books.Points});
            }
        }
        if (SeasonPass::ClaimableCount() == 0) return;
        Belongings said;
        for (int tier = 1; tier <= SeasonPass::TierCount(); ++tier)
            for (const bool premium : {false, true}) {
                if (!SeasonPass::CanClaim(tier, premium)) continue;
                const SceneObject& card =
                    *menu.CurrentPage()->Object().FindDeep(fmt::format("{}{}", premium ? "Premium" : "Free", tier));
                // Cards outside of the visible area are hidden.
                EXPECT_EQ(card.Find("Claim")->IsActive(), card.IsActive());
                const RewardDef reward = SeasonPass::RewardOf(tier, premium);
                if (reward.Kind == RewardKind::Damla) said.Damla += NumberOn(*card.Find("Card/Amount"));
                if (reward.Kind == RewardKind::Kristal) said.Kristal += NumberOn(*card.Find("Card/Amount"));
                if (reward.Kind == RewardKind::Egg) ++said.Copies;
                if (reward.Kind != RewardKind::Cosmetic) continue;
                if (reward.CosmeticOwned())
                    said.Damla += reward.CosmeticFallbackDamla();
                else
                    ++said.Things;
            }
        TapTwice(On("SeasonPage/Track/ClaimAll"));
        CloseNews();
        Balance("season", said);
        EXPECT_EQ(SeasonPass::ClaimableCount(), 0);
    }

    void ClaimAchievements() {
        Open("Quests");
        Tab(2);
        SceneObject& view = On("AchievementsPage");
        const SceneObject& all = *view.FindDeep("Footer")->Find("ClaimAll");
        if (!all.IsActive()) return;
        Belongings said;
        int tiers = 0;
        for (const AchievementDef& def : Achievements::All()) {
            const int claimed = Achievements::ClaimedTiers(def), ready = Achievements::ReadyTiers(def);
            EXPECT_EQ(view.FindDeep("Ach_" + def.Id)->FindDeep("Claim") != nullptr, ready > 0) << def.Id;
            // With 2 tiers claimed and 2 ready, this adds indexes 2 and 3 of the tables.
            for (int tier = claimed; tier < claimed + ready; ++tier, ++tiers) {
                const auto place = static_cast<std::size_t>(tier);
                said = said
                       + Belongings{.Damla = Achievements::DamlaPerTier[place],
                                    .Kristal = Achievements::KristalPerTier[place],
                                    .Xp = Achievements::XpPerTier[place]};
            }
        }
        EXPECT_EQ(all.Get<UiButton>()->Badge->Count(), tiers);
        TapTwice(all);
        Balance("achievements", said);
    }

    // Balance() counts under its own text; again, variant and reroll are counted by hand.
    std::map<std::string, int> Done; // how often each action was done

private:
    // The player saves Kristal for the premium track.
    static bool WouldPay(Currency currency) { return currency == Currency::Damla || SeasonPass::Premium(); }
    // Paths start at the frame of the page now open. A missing object throws with its path, so the
    // test fails with a name and not through a null pointer.
    SceneObject& On(const std::string& path) {
        SceneObject* found = menu.CurrentPage()->Object().Find("Frame/" + path);
        return found ? *found : throw std::runtime_error("nothing is at " + path);
    }
    void Press(const SceneObject& object) {
        stage.Tap(object);
        stage.Run(0.5f);
    }
    // An impatient player taps twice. This must not pay twice or press anything below.
    void TapTwice(const SceneObject& object) {
        // Measured before the first tap, which may hide or remove the object. The second tap must
        // hit the same place, whatever lies there by then.
        const Vec2 place = UiStage::MiddleOf(object);
        stage.TouchScreen::Tap(place);
        stage.Frame(4);
        stage.TouchScreen::Tap(place);
        stage.Run(0.5f);
    }
    void Open(std::string_view place) {
        GoHome();
        Press(*menu.Object().FindDeep(place));
        stage.Run(1);
    }
    void Tab(int index) { Press(On("Tabs").Get<UiTabs>()->TabRoot(index).Object()); }

    // Buys something and checks the price in the question and that everything happens in one save. If the money is
    // missing, checks that the game says so.
    void Buy(const std::string& what, const SceneObject& button, Belongings gets, int moreEggs = 0) {
        Press(button);
        const UiPopup& question = *UiPopups::Top();
        if (question.Object().Name() == "NotEnough") {
            Press(*question.Footer().Object().Find("Button0"));
            // Has its own text, so a refused purchase does not count as a real one in Done.
            return Balance("no money for " + what, {});
        }
        const std::string text = question.Body().Object().Find("Message")->Get<Label>()->Text();
        const std::vector<int> numbers = NumbersIn(text);
        const bool isKristal = text.ends_with("Crystals?");
        // The last number in the question is the price. A pack names its content first: 1,500
        // Drops for 65 Crystals adds 1500 Damla and takes 65 Kristal.
        EXPECT_EQ(NumbersIn(button.Get<UiButton>()->Label->Text()), std::vector{numbers.back()});
        if (numbers.size() > 1) gets.Damla += numbers.front();
        (isKristal ? gets.Kristal : gets.Damla) -= numbers.back();
        saves = 0;
        TapTwice(*question.Footer().Object().Find("Button1"));
        EXPECT_EQ(saves, 1) << what;
        // The price is read anew for each further egg, and the loop ends early when the money no
        // longer covers it.
        for (; moreEggs > 0; --moreEggs) {
            while (!NorbleReveal::Current()->ShowingResult()) stage.Run(0.5f);
            stage.Run(1);
            const UiButton& again = *NorbleReveal::Current()->Object().FindDeep("Again")->Get<UiButton>();
            const int price = NumbersIn(again.Label->Text()).at(0);
            if (PlayerWallet::Get(isKristal ? Currency::Kristal : Currency::Damla) < price) break;
            (isKristal ? gets.Kristal : gets.Damla) -= price;
            ++gets.Copies;
            TapTwice(again.Object());
            ++Done["again"];
        }
        CloseNews();
        Balance(what, gets);
    }
    // Chip0 holds points, Chip1 Damla and Chip2 XP; Chip3 may be absent and holds Kristal. They
    // are read before the tap, because the row may change with it.
    void Claim(const std::string& what, const SceneObject& claim, const SceneObject& chips) {
        Belongings said{.Damla = NumberOn(*chips.Find("Chip1")),
                        .Xp = NumberOn(*chips.Find("Chip2")),
                        .Points = NumberOn(*chips.Find("Chip0"))};
        if (const SceneObject* kristal = chips.Find("Chip3")) said.Kristal = NumberOn(*kristal);
        TapTwice(claim);
        Balance(what, said);
        EXPECT_FALSE(claim.IsActive());
    }
    void Reroll(const SceneObject& again, std::size_t row) {
        const std::string before = Challenges::Of(ChallengePeriod::Daily)[row].Id;
        Press(again);
        TapTwice(*UiPopups::Top()->Footer().Object().Find("Button1"));
        EXPECT_NE(Challenges::Of(ChallengePeriod::Daily)[row].Id, before);
        EXPECT_FALSE(again.IsActive()) << "once a day";
        ++Done["reroll"];
    }

    // Waits for every popup and reveal, and closes it with its button.
    void CloseNews() {
        // Ends after three looks in a row, 1.2 seconds, with nothing open. One look is not enough,
        // since the next window may take a moment to appear.
        for (int quiet = 0; quiet < 3;) {
            stage.Run(0.4f);
            ++quiet;
            if (UiPopup* news = UiPopups::Top()) {
                Press(*news->Footer().Object().Find("Button0"));
                quiet = 0;
            } else if (NorbleReveal* reveal = NorbleReveal::Current()) {
                if (reveal->ShowingResult() && !reveal->Closing()) {
                    stage.Run(1);
                    Press(*reveal->Object().FindDeep("Ok"));
                } else {
                    stage.Tap(Vec2(40, 40));
                }
                quiet = 0;
            }
        }
    }

    // Waits until nothing moves. Then the player must own exactly what the screens announced, and the counters must
    // show it.
    void Balance(const std::string& what, const Belongings& said) {
        const HomeScreen& home = menu.Home();
        const auto shown = [&] {
            // The counters do not cover copies and clothes, so these two come from the books.
            return Belongings{.Damla = RoundToInt(home.PillOf(Currency::Damla).Shown()),
                              .Kristal = RoundToInt(home.PillOf(Currency::Kristal).Shown()),
                              .Xp = home.Profile().ShownXp(),
                              .Points = home.Season().ShownPoints(),
                              .Copies = books.Copies,
                              .Things = books.Things};
        };
        const auto isStill = [&] {
            const Belongings has = Belongings::Now(), seen = shown();
            return menu.FlightLayer().Object().ChildCount() == 0 && seen.Damla == has.Damla
                   && seen.Kristal == has.Kristal
                   // Pages hide these two counters.
                   && (!menu.IsHome() || (seen.Xp == has.Xp && seen.Points == has.Points));
        };
        stage.Frame();
        // Waits up to 30 * 0.3 = 9 seconds and then lets the check below report what the screen
        // shows.
        for (int turn = 0; turn < 30 && !isStill(); ++turn) stage.Run(0.3f);
        EXPECT_TRUE(isStill()) << what << ": the screen shows " << shown() << " on day " << today;
        const Belongings now = Belongings::Now();
        // With 100 Damla in the books, 50 announced and a level on the way that pays 20, the
        // player must own 170.
        EXPECT_EQ(now, books + said + LevelsPay(books.Xp, now.Xp)) << what << " on day " << today;
        // Takes the real holdings even after a failure, so that one error is not reported again by
        // later steps.
        books = now;
        ++Done[what];
        const auto expectBadge = [&](std::string_view place, int count) {
            EXPECT_EQ(menu.Object().FindDeep(place)->Get<UiButton>()->Badge->Count(), count)
                << place << " after " << what << " on day " << today;
        };
        EXPECT_EQ(home.Season().Badge->Count(), SeasonPass::ClaimableCount()) << what;
        expectBadge("Quests", Challenges::ClaimableCount() + Achievements::ClaimableCount());
        expectBadge("Norbles", NorbleCollection::AttentionCount());
        expectBadge("Wardrobe", PlayerCosmetics::NewTotal());
    }
    void GoHome() {
        while (!menu.IsHome()) {
            menu.HandleBack();
            stage.Run(1);
        }
        Balance("home", {});
    }

    // Declared first so that it exists before menu, which is created on the UI host in the next
    // line.
    ScreenPlayer stage;
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    Belongings books;
    int today = 0, saves = 0;
};
} // namespace

TEST(Collector, GetsExactlyWhatTheScreensSayForAWholeSeason) {
    Collector collector;
    // The last day is a multiple of the season length, so the next season begins on it and the
    // points fall to 0.
    for (int day = 2; day <= SeasonPass::LengthDays; ++day) {
        collector.Wake(day);
        collector.TakeGift();
        collector.PlayMatches();
        collector.Shop();
        // Follows PlayMatches(), which completes the challenges, and comes before the season,
        // whose points it raises.
        collector.ClaimChallenges();
        if (day % 3 == 0) collector.Merge();
        if (day % 5 == 0) collector.ClaimAchievements();
        collector.ClaimSeason();
        // Later days build on this one, so they would add little but follow-up errors.
        if (testing::Test::HasFailure()) break;
    }
    // operator[] gives 0 for an action that never took place. Without this check, a step that was
    // skipped every day would pass unnoticed.
    for (const char* what : {"egg", "again", "copy", "merge", "variant", "outfit", "pack", "premium", "bonus", "reroll",
                             "season", "achievements"})
        EXPECT_GT(collector.Done[what], 0) << what;
}
