// The shop's packs of Damla, which are sold for Kristal.

#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ShopArt.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerWallet.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/UiBob.h"
#include "game/screens/rewards/HeldMoney.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/screens/shop/Purchase.h"
#include "game/screens/shop/ShopPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr Vec2 CardSize{176, 470};
constexpr float Gap = 12;

} // namespace

// The buy buttons and `packCards` keep references and pointers to these entries, so the list must
// stay unchanged while a page exists. The packs give 20, about 23 and about 27 Damla per Kristal.
// Changing an amount or a price shifts these rates, so check the tags as well.
const std::vector<ShopPage::Pack> ShopPage::DamlaPacks{
    {"Drops_S", Currency::Damla, 500, Price::Kristal(25), {}},
    {"Drops_M", Currency::Damla, 1500, Price::Kristal(65), "shop.tag.save15"},
    {"Drops_L", Currency::Damla, 4000, Price::Kristal(150), "shop.tag.best"}};

RectTransform& ShopPage::BuildCurrency(RectTransform& frame, Vec2 size) {
    RectTransform& page = Page(frame, "Currency", size);
    const auto count = static_cast<float>(DamlaPacks.size());
    // Three cards and two gaps make 3 * 176 + 2 * 12 = 552. The section's left edge is therefore
    // at -276, which centres it on the page.
    const float width = count * CardSize.x + (count - 1) * Gap;
    RectTransform& section = Ui::CreateRect("Section_shop.damla_packs", page,
                                            {.Anchor = Ui::Bottom,
                                             .Pivot = Ui::BottomLeft,
                                             .Position = {-width / 2, 10},
                                             .Size = {width, CardSize.y + 70}});
    Ui::CreateIcon("Icon", section, UiIcon::Drop, {.Anchor = Ui::TopLeft, .Position = {26, -26}, .Size = Vec2(42)});
    Ui::CreateLocLabel("Heading", section, "shop.damla_packs",
                       {UiTheme::CandyLook(UiTheme::PurpleDeep), 36, Ui::LeftOfCenter, 0.6f},
                       {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {60, -26}, .Size = {width - 60, 50}});
    for (std::size_t index = 0; index < DamlaPacks.size(); ++index) BuildPack(section, DamlaPacks[index], index);
    BuildAdButton(page);
    return page;
}

// Adds one card and registers its buy button in `packCards`. `pack` must outlive the page, because
// the button's callback refers to it.
void ShopPage::BuildPack(RectTransform& section, const Pack& pack, std::size_t index) {
    const auto place = static_cast<float>(index);
    const float width = CardSize.x;
    // The cards are placed by their centres, at 88, 276 and 464 in the section. The last one ends
    // at 552, the section's full width.
    RectTransform& card = MenuUi::Panel(fmt::format("Pack{}", index), section, MenuUi::CardOf(UiArt::Blue),
                                        {.Anchor = Ui::BottomLeft,
                                         .Pivot = Ui::Bottom,
                                         .Position = {width / 2 + (width + Gap) * place, 0},
                                         .Size = CardSize});
    Ui::CreateImage("Glow", card, BootArt::SoftDisc(), Color::White.WithAlpha(0.4f),
                    Ui::AtTopEdge({0, -150}, {190, 170}));
    // The picture grows with the pack, by 156, 168 and 180, but keeps a margin of 6 within the
    // card's face.
    const float size = std::min(156 + 12 * place, Ui::Face(card).Size().x - 6);
    Image& art =
        Ui::CreateImage("Art", card, ShopArt::Named(pack.Art), Color::White, Ui::AtTopEdge({0, -150}, Vec2(size)));
    art.SetKeepsAspect(true);
    UiBob::Attach(art.Rect(), 8, 0.9f * place);

    RectTransform& amount = Ui::CreateRect("Amount", card, Ui::AtBottomEdge({0, 180}, {width - 16, 60}));
    constexpr float IconSize = 38, Widest = 96;
    Label& value =
        Ui::CreateLabel("Value", amount, {}, {UiTheme::CandyLook(UiArt::Blue.Border), 34, Ui::LeftOfCenter, 0.6f},
                        {.Pivot = Ui::Left, .Size = {Widest, 60}});
    // The text has to be bound before its preferred width is measured for the centring below.
    LocalizedText::Bind(value, [given = pack.Amount] { return PlayerWallet::Format(given); });
    // With a text 70 wide, `left` is -54: the icon's room takes 38, the text starts at -16 and
    // ends at 54. Texts wider than 96 count as 96, the width of their label.
    const float left = -(IconSize + std::min(value.PreferredSize().x, Widest)) / 2; // centres icon and amount together
    value.Rect().SetPosition({left + IconSize, 2});
    // The icon is drawn 6 further left than the middle of its room, which leaves a small gap
    // before the amount.
    Ui::CreateIcon("Icon", amount, PlayerWallet::IconOf(pack.Gives),
                   {.Position = {left + IconSize / 2 - 6, 2}, .Size = Vec2(IconSize)});
    if (!pack.TagKey.empty()) {
        RectTransform& tag =
            MenuUi::Chip("Tag", card, {UiIcon::None, pack.TagKey, UiArt::Red, 20}, Ui::AtTopEdge({0, -2}, {160, 40}))
                .Root;
        tag.SetRotation(4);
        tag.Object().Add<UiOverhang>();
    }
    UiButton& buy =
        MenuUi::PriceButton("Buy", card, pack.Cost, UiArt::Green, Ui::AtBottomEdge({0, 62}, {width - 28, 58}));
    // The picture is held by a Ref, since it may be gone by the time the player has answered the
    // question.
    buy.Clicked = [this, &pack, from = Ref(art.Rect())] { BuyPack(pack, from); };
    packCards.push_back({&pack, buy});
}

void ShopPage::RefreshPacks() {
    for (const PackCard& card : packCards) ShowPrice(*card.Buy, card.Offer->Cost);
}

// Prepares the payment as a callback and hands it to Purchase::Ask, so nothing is spent until the
// player agrees.
void ShopPage::BuyPack(const Pack& pack, const Ref<RectTransform>& art) {
    constexpr int Pieces = 10;
    const Price gives{pack.Gives, pack.Amount};
    const auto pay = [page = Ref(*this), &pack, art, gives] {
        // The page may have closed while the question was open. In that case nothing is paid.
        if (!page || page->IsClosing()) return;
        // Read before anything is added, so that the difference below is what the wallet really
        // took. If it goes from 9,000 to 9,999 for a pack of 1,500, the flight stands for 999.
        const int before = PlayerWallet::Get(gives.Currency);
        {
            // The inner braces end the batch right after the purchase, before the effects start.
            // It also ends on the early return.
            const GuestAccount::Batch batch; // saves payment and purchase together
            // The wallet may have changed since Ask checked it, so this result decides. Nothing is
            // added unless the price was paid.
            if (!PlayerWallet::TrySpend(pack.Cost)) return;
            PlayerWallet::Add(gives);
        }
        const MainMenu& menu = page->Menu();
        // The wallet may be full and take less than the whole amount.
        const Price gain{gives.Currency, PlayerWallet::Get(gives.Currency) - before};
        // The money is already in the wallet here. If the picture is gone, only the flight is left
        // out.
        if (art) HeldMoney::Hold(menu, gain)->Fly(menu, ProgressionUi::FlightPoint(menu, *art), Pieces);
        UiToasts::ShowKey("shop.bought_pack", ToastKind::Reward, {Purchase::TextOf(gives)});
        Haptics::Impact(false);
    };
    // A pack's cost is constant, so the price comparison in Ask finds it unchanged and the
    // question isn't repeated.
    Purchase::Ask(Menu(),
                  {"shop.confirm_pack", Purchase::TextOf(gives), "shop.buy", [&pack] { return pack.Cost; }, pay});
}
