#include "game/menu/home/TopBar.h"

#include "game/menu/home/HomeBadges.h"
#include "game/menu/home/HomePlaces.h"
#include "game/player/progress/MatchRewards.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"

RectTransform& TopBar::AddRoot(RectTransform& layer) {
    return Ui::CreateRect("TopRight", layer, Ui::At(Ui::TopRight, {-16, -12}, {820, 70}));
}

TopBar::TopBar(MainMenu& menu, RectTransform& layer, HomeBadges& badges)
    : root(AddRoot(layer)), slide(*root, {0, 200}) {
    constexpr Vec2 MenuSize{86, 70};
    UiButton& settings = Ui::CreateButton("Menu", *root, {{}, UiArt::Navy}, Ui::At(Ui::Right, {0, 0}, MenuSize));
    settings.Label->Object().SetActive(false);
    Image& bars = Ui::CreateImage("Icon", *settings.Content, UiIconArt::Get("Menu"), Color::White,
                                  {.Position = {0, settings.Jelly->FaceLift() + 1}, .Size = Vec2(0.86f * MenuSize.y)});
    bars.SetKeepsAspect(true);
    settings.Clicked = [] { SettingsPopup::Open(); };

    kristal = CurrencyPill::Create("Kristal", *root, Currency::Kristal, Ui::At(Ui::Right, {-110, -2}, {168, 0}));
    damla = CurrencyPill::Create("Damla", *root, Currency::Damla, Ui::At(Ui::Right, {-307, -2}, {196, 0}));
    for (const Ref<CurrencyPill>& pill : {kristal, damla})
        pill->PlusButton->Clicked = [&menu] { HomePlaces::Open(menu, HomePlace::Currencies); };
    AddCrowns(menu, badges);
}

void TopBar::AddCrowns(MainMenu& menu, HomeBadges& badges) {
    constexpr Vec2 Size{124, 54};
    RectTransform& crowns = Ui::CreateRect("Crowns", *root, Ui::At(Ui::Right, {-532, -2}, Size));
    Image& plate = UiKit::AddStatic(crowns, "Navy", Size, KitShape::Field);
    const float lift = UiKit::FaceLift(KitShape::Field, Size);
    Image& crown = Ui::CreateImage("Icon", crowns, UiIconArt::Get("Crown"), Color::White,
                                   {.Anchor = Ui::Left, .Position = {12, lift + 2}, .Size = Vec2(52)});
    crown.SetKeepsAspect(true);
    crown.Object().Add<UiOverhang>();
    Label& amount =
        Ui::CreateFillLabel("Amount", crowns, {}, {.Look = UiTheme::PunchLook(), .Size = 30, .Least = 0.6f});
    amount.Rect().SetOffsets({34, lift}, {-12, lift});
    UiButton& button = UiButton::Attach(crowns, &plate, &amount, 4);
    button.Icon = crown;
    button.Clicked = [&menu] { HomePlaces::Open(menu, HomePlace::Champions); };
    badges.Add([amount = Ref(amount)] { amount->SetText(Loc::Culture().Show(MatchRewards::TotalWins(), "N0")); });
}
