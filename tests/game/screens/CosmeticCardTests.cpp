/*
 * Builds cosmetic cards on a test page and checks which marks they show as the player comes to
 * own, see and wear an item. The wallet and the cosmetics are reached through static calls, so
 * cards read state that the tests change behind them. A test therefore changes that state first,
 * then calls Refresh, then looks at the marks. The stage has to exist before all this, because it
 * creates the player. The remaining tests fill a page with cards or dressed creatures, either for
 * a picture or for a layout check in each language.
 */
#include "game/screens/CosmeticCard.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "game/ui/art/BootMascot.h"
#include "tests/game/screens/ScreenPlayer.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

// Cards of clothes and accessories in the wardrobe. Pictures are saved for a check by eye when QUORBEL_PICTURES names a
// folder.
namespace {
constexpr Vec2 CardSize{162, 186};

// The id must be in the catalog, since the found item is used without a check. Cards left at the
// default place lie on top of each other, which does not matter to tests that only ask for marks.
CosmeticCard& CardOf(const char* id, Vec2 place = {200, -200}) {
    return CosmeticCard::Create(UiStage::Page(), CosmeticCatalog::Find(id)->Slot, CosmeticCatalog::Find(id), CardSize,
                                place);
}
// A mark that the card does not have counts as not shown, just like one that is switched off.
bool Shows(const CosmeticCard& card, const char* mark) {
    const SceneObject* found = card.Object().FindDeep(mark);
    return found && found->IsActive();
}

// Shows many cards, in every state.
void FillPage() {
    // The money comes first, so that the purchase below can be paid.
    PlayerWallet::Set(Currency::Damla, 5000);
    // One hat is bought and worn, the other is granted and left unworn, so both states appear next
    // to items the player does not own.
    PlayerCosmetics::Buy(*CosmeticCatalog::Find("hat.cap"));
    PlayerCosmetics::Grant(CosmeticCatalog::Find("hat.crown"), true);
    PlayerCosmetics::Equip(CosmeticCatalog::Find("hat.cap"));
    constexpr const char* Ids[] = {"",
                                   "hat.cap",
                                   "hat.crown",
                                   "hat.party",
                                   "hat.wizard",
                                   "hat.viking",
                                   "hat.halo",
                                   "acc.clown_nose",
                                   "acc.star_glasses",
                                   "acc.monocle",
                                   "eyes.classic",
                                   "eyes.heart",
                                   "eyes.hypno",
                                   "eyes.monster",
                                   "mouth.shark",
                                   "mouth.tongue",
                                   "skin.dots",
                                   "skin.tiger",
                                   "skin.rainbow",
                                   "skin.disco",
                                   "skin.watermelon",
                                   "acc.sunglasses",
                                   "hat.flower_crown",
                                   "hat.bunny"};
    for (int number = 0; const char* id : Ids) {
        const CosmeticDef* item = CosmeticCatalog::Find(id);
        // Eight cards to a row. Number 10 lands in column 2 of row 1, at 140 + 372 = 512 and -160
        // - 220 = -380. The steps of 186 and 220 leave gaps of 24 and 34 between cards.
        const Vec2 place{140 + 186 * (number % 8), -160 - 220 * (number / 8)};
        // Without an item there is no slot to read, so such a card becomes the one for wearing no
        // hat.
        CosmeticCard& card =
            CosmeticCard::Create(UiStage::Page(), item ? item->Slot : CosmeticSlot::Hat, item, CardSize, place);
        // Selects the fifth card and counts on. The place above has already used the old number.
        // Refresh follows because Selected is set after the card was created.
        card.Selected = number++ == 4;
        card.Refresh();
    }
}

// The stage is a member, so it is ready when the constructor's body creates the canvas. The
// coloured canvas is ordered ten below the HUD, to lie behind the cards.
struct CardPictures : ScreenPictures {
    CardPictures() {
        Canvas& canvas = UiRoot::CreateCanvas("Behind", nullptr, UiRoot::HudOrder - 10);
        Ui::Stretch(Ui::CreatePlain("Card", canvas.Rect(), {0.20f, 0.22f, 0.60f}, {}).Rect());
    }
    // Hides the inherited method to let a second pass first, so the picture shows the page after
    // its first frames.
    void Look(std::string_view name) {
        stage.Run(1);
        ScreenPictures::Look(name);
    }

    ScreenPlayer stage;
};
} // namespace

TEST(CosmeticCard, ShowsWhetherAnItemIsLockedForSaleOrWorn) {
    ScreenPlayer stage;
    const CosmeticDef& crown = *CosmeticCatalog::Find("hat.crown");
    CosmeticCard& card = CardOf("hat.crown");
    EXPECT_TRUE(Shows(card, "Price"));
    EXPECT_FALSE(Shows(card, "Lock") || Shows(card, "New") || Shows(card, "Equipped"));
    EXPECT_TRUE(Shows(CardOf("hat.party"), "Lock"));
    EXPECT_FALSE(Shows(CardOf("eyes.classic"), "Price") || Shows(CardOf("eyes.classic"), "Lock"));

    // The card was created before the grant, so it is refreshed before its marks are checked
    // again.
    PlayerCosmetics::Grant(&crown, true);
    card.Refresh();
    EXPECT_FALSE(Shows(card, "Price"));
    EXPECT_TRUE(Shows(card, "New"));
    card.Selected = true;
    card.Refresh();
    EXPECT_FALSE(Shows(card, "New")) << "who looks at it has seen it";

    // A card without an item stands for an empty slot. It is marked as worn until the crown is put
    // on, and then the mark moves, so both cards need a refresh.
    CosmeticCard& none = CosmeticCard::Create(UiStage::Page(), CosmeticSlot::Hat, nullptr, CardSize, {400, -200});
    EXPECT_EQ(none.Object().Name(), "Card_none");
    EXPECT_TRUE(Shows(none, "Equipped"));
    PlayerCosmetics::Equip(&crown);
    card.Refresh();
    none.Refresh();
    EXPECT_TRUE(Shows(card, "Equipped"));
    EXPECT_FALSE(Shows(none, "Equipped"));
}

TEST_F(CardPictures, ShowAllKindsOfCards) {
    FillPage();
    Look("cards");
}

// Faces and hats must fit every creature, small and large, on light and dark backgrounds.
TEST_F(CardPictures, ShowEveryCreatureDressed) {
    const auto hats = CosmeticCatalog::OfSlot(CosmeticSlot::Hat),
               extras = CosmeticCatalog::OfSlot(CosmeticSlot::Accessory);
    std::size_t number = 0;
    const auto add = [&](Sprite* body, float size) {
        // Nine to a row. Number 10 stands in column 1 of row 1, at -720 + 180 = -540 and 180 - 280
        // = -100. The division by 9 is done in whole numbers before the cast, or the rows would
        // slope.
        const Vec2 place{-720 + 180 * static_cast<float>(number % 9), 180 - 280 * static_cast<float>(number / 9)};
        // Odd numbers get a light panel. Because a row has an odd length, light and dark alternate
        // downwards as well as across.
        if (number % 2)
            Ui::CreatePlain("Light", UiStage::Page(), {0.9f, 0.93f, 1},
                            {.Position = place + Vec2(0, 90), .Size = {180, 280}});
        BootMascot& mascot = BootMascot::Create("Mascot", UiStage::Page(), body, Color::White, size, place);
        // Of three creatures in a row, the first wears a hat, the second an accessory and the
        // third nothing. Dividing by 3 moves on to the next item once per group: number 7 gets the
        // accessory at index 2, wrapped to the size of the list.
        mascot.SetOutfit({.Hat = number % 3 ? "" : hats[number / 3 % hats.size()]->Id,
                          .Accessory = number % 3 == 1 ? extras[number / 3 % extras.size()]->Id : ""});
        ++number;
    };
    for (const NorbleClassDef& def : NorbleClasses::All())
        for (const bool isVariant : {false, true}) add(NorbleClasses::Portrait(def.Id, "blue", isVariant), 190);
    // The count goes on from the creatures, which come in twos, so it is even here. The colors
    // start at size 60 and alternate with 190.
    for (const ColorDef& color : SkinCatalog::Colors()) add(SkinCatalog::ColorPortrait(color), number % 2 ? 190 : 60);
    Look("creatures");
}

// Texts must fit in every language.
TEST(CosmeticCard, HasRoomForEveryLanguage) {
    // A new stage for each language gives a new player and an empty page, so FillPage starts from
    // the same state each time.
    for (const char* language : Languages) {
        ScreenPlayer stage({1600, 900}, language);
        FillPage();
        stage.Run(0.5f);
        ExpectNoFindings(language);
    }
}
