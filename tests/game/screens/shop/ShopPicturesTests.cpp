/*
 * Opens the shop, events and wardrobe pages in many states, with money and some items already
 * owned. A table of views, each a name and a function that opens it, drives both kinds of test.
 * The picture tests give each view its own menu, save a picture and limit the draw calls. The
 * audit goes through the whole table in a single menu, so there a view starts from what the ones
 * before it left behind.
 */
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "game/ads/AdService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/menu/MainMenu.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/player/progress/DailyRewards.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "tests/game/screens/ScreenPlayer.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

#include <fmt/format.h>

// All pages where players spend money. Pictures are saved for a check by eye when QUORBEL_PICTURES names a folder.
namespace {
void GetRich() {
    AdService::Start(); // the shop offers rewards for ads
    PlayerWallet::Set(Currency::Damla, 2480);
    PlayerWallet::Set(Currency::Kristal, 96);
    // One item of the showcase is already owned, so the shop also has to show that state.
    PlayerCosmetics::Grant(PlayerCosmetics::Showcase()[1], true);
    PlayerCosmetics::Grant(CosmeticCatalog::Find("hat.wizard"), true);
}

// A tournament is running, in which the player has a low rank.
void HoldTournament() {
    ApiClient::Configure("http://api.test", false);
    // Gives the same answer to every request, whatever its address.
    HttpClient::AnswerWith([](const HttpRequest&) {
        return Finished(HttpAnswer{200, R"({"current":{"id":"a","state":"live","endsIn":1234},"everyMin":180,
            "prize":{"kristal":60,"damla":1800},"rank":128,"players":1534})"});
    });
}

// The name serves as picture name, as part of the test name and in audit messages. GoogleTest
// wants such names to be unique and made of letters, digits and underscores.
struct View {
    const char* Name;
    // A plain function pointer, so the lambdas in the table cannot capture anything.
    void (*Open)(MainMenu& menu);
};
// The order matters to the audit, which opens all views one after another. The plain events page
// comes before the view that claims the day's gift, and the tournament comes last.
const View Views[] = {
    {"shop_today", [](MainMenu& menu) { ShopPage::Open(menu, ShopPage::FeaturedTab); }},
    {"shop_style", [](MainMenu& menu) { ShopPage::Open(menu, ShopPage::CosmeticsTab); }},
    {"shop_eggs", [](MainMenu& menu) { ShopPage::Open(menu, ShopPage::EggsTab); }},
    {"shop_currency", [](MainMenu& menu) { ShopPage::Open(menu, ShopPage::CurrencyTab); }},
    {"shop_odds", [](MainMenu&) { ShopPage::ShowOdds(NorbleClasses::Eggs().front()); }},
    {"events", [](MainMenu& menu) { menu.OpenPage<EventsPage>(); }},
    {"events_later",
     [](MainMenu& menu) {
         // The call needs somewhere to put the gift, but only its effect matters: the page now has
         // nothing left to claim today.
         Price gift;
         DailyRewards::TryClaim(gift);
         menu.OpenPage<EventsPage>();
     }},
    {"wardrobe_hats", [](MainMenu& menu) { menu.OpenPage<WardrobePage>(); }},
    {"wardrobe_accessories", [](MainMenu& menu) { menu.OpenPage<WardrobePage>()->ShowSlot(CosmeticSlot::Accessory); }},
    {"wardrobe_eyes",
     [](MainMenu& menu) { menu.OpenPage<WardrobePage>()->ShowItem(CosmeticCatalog::Find("eyes.heart")); }},
    {"wardrobe_mouths", [](MainMenu& menu) { menu.OpenPage<WardrobePage>()->ShowSlot(CosmeticSlot::Mouth); }},
    {"wardrobe_skins",
     [](MainMenu& menu) {
         menu.OpenPage<WardrobePage>()->ShowItem(CosmeticCatalog::OfSlot(CosmeticSlot::Skin).back());
     }},
    {"events_tournament",
     [](MainMenu& menu) {
         // The answer has to be in place before the page opens.
         HoldTournament();
         menu.OpenPage<EventsPage>();
     }},
};

// The parameter comes in through WithParamInterface, because ScreenPictures already is a test
// fixture and TestWithParam would bring in a second testing::Test.
struct ShopPictures : ScreenPictures, testing::WithParamInterface<View> {
    ShopPictures() {
        ShowSky();
        GetRich();
    }
    ScreenPlayer stage;
};
} // namespace

TEST_P(ShopPictures, ShowAPageInFewDrawCalls) {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    GetParam().Open(menu);
    stage.Run(1.5f);
    Look(GetParam().Name);
    // An upper limit, not an exact count, so small changes to a page pass while a page that needs
    // many more calls fails.
    EXPECT_LE(renderer->Counters().DrawCalls, 70);
}

// The names end up in the test names, as in Pages/ShopPictures.ShowAPageInFewDrawCalls/shop_today,
// which makes a single page easy to run.
INSTANTIATE_TEST_SUITE_P(Pages, ShopPictures, testing::ValuesIn(Views),
                         [](const auto& view) { return std::string(view.param.Name); });

namespace {
// Checks all views in one language and screen size. Layout findings and small texts are reported
// with the name of the view, and the loop goes on, so one run lists the faults of all views.
void Audit(Int2 pixels, std::string_view language, bool ownsEverything) {
    constexpr float Readable = 12; // smallest readable font size, in layout units
    ScreenPlayer stage(pixels, language);
    GetRich();
    if (ownsEverything)
        for (const CosmeticDef& item : CosmeticCatalog::All()) PlayerCosmetics::Grant(&item, true);
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    for (const View& view : Views) {
        view.Open(menu);
        stage.Run(1);
        ExpectNoFindings(fmt::format("{} {}", language, view.Name));
        std::vector<Label*> labels;
        // Collected anew for each view, because the page may have been replaced since the last
        // one.
        menu.CurrentPage()->Object().Collect(labels, false);
        for (const Label* label : labels)
            EXPECT_GE(label->ShownSize(), Readable) << language << ' ' << view.Name << ' ' << label->Text();
        // An open popup, such as the one with the odds, would otherwise lie over the next view.
        UiPopups::CloseAll();
    }
}
} // namespace

// Texts must fit in every language.
TEST(ShopAudit, FindsNoLayoutFaultsInAnyLanguage) {
    for (const char* language : Languages) Audit({1280, 590}, language, false);
}

TEST(ShopAudit, FindsNoLayoutFaultsWhenThePlayerOwnsEverything) {
    // Owned items look different from those for sale, so the pages are checked again, on a 16:9
    // screen and on a 4:3 one.
    Audit({1600, 900}, "de", true);
    Audit({2048, 1536}, "ru", true);
}
