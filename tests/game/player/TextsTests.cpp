/*
 * Both tests run against the built resources instead of a test table, so they check the texts that
 * the game really loads. The first collects the text keys of modes, norbles, cosmetics, progress
 * and other tables, then looks each one up. The second goes through the languages and compares the
 * confirming answers with the word for cancelling. Both end by resetting the statics, because the
 * chosen folder and the loaded data would otherwise reach later tests in the same process.
 */
#include "engine/base/Statics.h"
#include "engine/store/Resources.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerNames.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/SeasonPass.h"
#include "game/ui/text/Loc.h"

#include "tests/support/BuiltResources.h"
#include <gtest/gtest.h>

// Keys of texts are built from ids. A new hat without a text would appear as "cos.hat.fez".
TEST(Texts, ExistForEverythingThatAPlayerCanHaveOrDo) {
    Resources::SetFolder(BuiltResources);
    std::vector<std::string> keys;
    // Takes any number of keys in one call and appends them in order.
    const auto add = [&](const auto&... key) { (keys.emplace_back(key), ...); };
    for (const ModeDef& mode : ModeCatalog::Modes()) add(mode.NameKey, mode.DescKey);
    for (const NorbleClassDef& def : NorbleClasses::All())
        add(def.NameKey(), def.AbilityNameKey(), def.AbilityDescKey(), def.VariantNameKey(), def.RoleKey());
    for (const EggDef& egg : NorbleClasses::Eggs()) add(egg.NameKey);
    add(NorbleClasses::DailyChest()->NameKey);
    for (const ColorDef& color : SkinCatalog::Colors()) add(color.NameKey());
    // Rarities and name issues are walked by number, so a value added beyond the bound stays
    // unchecked until the bound is raised.
    for (int rarity = 0; rarity < 4; ++rarity) add(SkinCatalog::RarityKey(static_cast<Rarity>(rarity)));
    for (const CosmeticDef& item : CosmeticCatalog::All()) add(item.NameKey());
    for (const CosmeticSlot slot : CosmeticCatalog::Slots)
        add(CosmeticCatalog::SlotKey(slot), CosmeticCatalog::SlotNameKey(slot));
    for (const AchievementDef& def : Achievements::All()) add(def.NameKey(), def.DescKey());
    for (const ChallengeDef& def : Challenges::Pool()) add(def.NameKey());
    // Seasons are created from their number; this covers seasons 1 to 8.
    for (int season = 1; season < 9; ++season) add(SeasonDefaults::Create(season).NameKey);
    for (int issue = 0; issue < 6; ++issue) add(PlayerNames::IssueKey(static_cast<NameIssue>(issue)));
    for (const Currency currency : {Currency::Damla, Currency::Kristal}) add(PlayerWallet::NameKey(currency));

    // A missing text does not stop the loop, so one run reports every missing key.
    for (const std::string& key : keys) EXPECT_TRUE(Loc::Has(key)) << key;
    Statics::ResetAll();
}

// In Japanese, "Leave the game?" once had the same word on both buttons.
TEST(Texts, OfferTwoDifferentAnswersInEveryLanguage) {
    Resources::SetFolder(BuiltResources);
    for (const LanguageInfo& language : Loc::Languages()) {
        Loc::SetLanguage(language.Code, false);
        // This is a search and not a comparison: an answer fails even if it merely contains the
        // word for cancelling. An empty cancel text fails too, since it is found at position 0.
        for (const char* answer : {"menu.quit", "pause.leave_confirm", "room.leave", "room.kick", "friends.remove",
                                   "safety.block", "account.signout", "privacy.delete_confirm",
                                   "challenges.reroll_confirm", "ads.mock_close_confirm", "shop.buy", "season.buy"})
            EXPECT_EQ(Loc::Get(answer).find(Loc::Get("common.cancel")), std::string::npos)
                << language.Code << ' ' << answer;
    }
    Statics::ResetAll();
}
