#include "game/ads/MockAdOverlay.h"

#include "engine/base/Statics.h"
#include "engine/ui/CanvasGroup.h"
#include "game/ads/provider/MockAds.h"
#include "game/diagnostics/Analytics.h"
#include "game/menu/MenuUi.h"
#include "game/menu/UiTickers.h"
#include "game/scene/sound/Sfx.h"
#include "game/screens/UiBob.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>
#include <fmt/format.h>
#include <initializer_list>
#include <string>
#include <utility>

namespace {
constexpr float FadeIn = 3, FadeOut = 4; // speed at which the overlay fades: change of alpha per second
constexpr Color Night{0.07f, 0.03f, 0.18f}, Dusk{0.42f, 0.2f, 0.9f}, GlowTint{1, 0.45f, 0.75f};

Ref<MockAdOverlay> open;
const Statics::Entry reset{&MockAdOverlay::ResetStatics};

// Draws a cloud from circles, given as x, y and width, with a dark outline around all of them.
void AddPuffs(const std::string& name, RectTransform& card, std::initializer_list<Vec3> puffs, Color tint) {
    constexpr float Outline = 4;
    RectTransform& cloud = Ui::CreateRect(name, card, {});
    for (const auto& [growth, color] : {std::pair(2 * Outline, UiTheme::PurpleDeep), std::pair(0.0f, tint)})
        for (const Vec3& puff : puffs) {
            const float width = puff.z + growth;
            Ui::CreateImage("Puff", cloud, UiArt::SolidPill(Vec2(width), width / 2), color,
                            {.Position = Vec2(puff), .Size = Vec2(width)});
        }
}
} // namespace

MockAdOverlay* MockAdOverlay::Current() { return open.Get(); }
void MockAdOverlay::ResetStatics() { open = nullptr; }

MockAdOverlay& MockAdOverlay::Open(MockAds* provider) {
    if (open && !open->finished) return *open;
    if (open) open->Object().Destroy(); // remove the previous advertisement if it is still fading out
    UiToasts::Clear();
    RectTransform& root = Ui::CreateRect("MockAd", UiRoot::PopupLayer(), {});
    Ui::Stretch(root);
    MockAdOverlay& overlay = root.Object().Add<MockAdOverlay>();
    open = overlay;
    overlay.mock = provider;
    if (provider) overlay.seconds = provider->AdSeconds();
    overlay.Build();
    Analytics::Screen("mock_ad");
    return overlay;
}

void MockAdOverlay::Build() {
    RectTransform& root = *Object().Get<RectTransform>();
    group = Object().Add<CanvasGroup>();
    group->SetAlpha(0);
    UiCoverScreen::Backdrop("Night", root, nullptr, Night).SetCatchesPointers(true);
    UiCoverScreen::Backdrop("Fade", root, MenuUi::VerticalFade(0.9f, 0), Dusk);
    Ui::CreateImage("Rays", root, UiArt::Rays(), GlowTint.WithAlpha(0.3f), {.Position = {0, 24}, .Size = Vec2(1100)})
        .Object()
        .Add<UiSpinner>()
        .Speed = 6;
    glow = Ui::CreateImage("Glow", root, BootArt::SoftDisc(), GlowTint.WithAlpha(0.45f),
                           {.Position = {0, -20}, .Size = {900, 700}});
    BuildCard(root);
    BuildCorner(root);
    bar = UiProgressBar::Create("Progress", root, UiArt::Gold, true, Ui::At(Ui::Bottom, {0, 36}, {620, 22}));
    claim = Ui::CreateButton("Claim", root, {"ads.mock_claim", UiArt::Green, UiIcon::Check},
                             Ui::At(Ui::Bottom, {0, 80}, Ui::ButtonArea(UiButtonSize::Large, 380)));
    claim->Clicked = [this] { Claim(); };
    claim->SetVisible(false);
    ShowSecondsLeft();
}

void MockAdOverlay::BuildCard(RectTransform& root) {
    card = MenuUi::Panel("AdCard", root, MenuUi::CardOf(UiArt::Pink), {.Position = {0, 24}, .Size = {620, 470}});
    AddPuffs("Cloud", *card, {{-112, 20, 76}, {-66, 40, 96}, {0, 46, 104}, {66, 40, 96}, {112, 20, 76}},
             {0.86f, 0.8f, 1});
    mascot = BootMascot::Create("Mascot", *card, MascotKind::Pink, 230, {0, 6});
    AddPuffs("Sock", *card, {{-92, 4, 62}, {-46, -1, 70}, {4, 0, 66}, {50, -2, 72}, {94, 5, 60}}, Color::White);
    mascot->Object().Add<UiOverhang>(); // the mascot may leave the card when it hops
    mascot->IdleHops = true;
    mascot->IdleHopStrength = 380;
    for (int number = 0; number < 3; ++number) {
        const bool isMiddle = number == 1;
        Image& star = Ui::CreateImage(fmt::format("Star{}", number), *card, UiArt::Star(), Color::White,
                                      {.Anchor = Ui::Top,
                                       .Position = {230 * static_cast<float>(number - 1), isMiddle ? 4 : -10},
                                       .Size = Vec2(isMiddle ? 72.0f : 54.0f)});
        star.Object().Add<UiOverhang>();
        UiBob::Attach(star.Rect(), 4, 1.4f * static_cast<float>(number));
    }
    Ui::CreateLocLabel(
        "Headline", *card, "ads.mock_headline",
        {UiTheme::CandyLook(UiTheme::PurpleDeep).WithGradient(Color::White, {1, 0.86f, 0.45f}), 58, Ui::Centered, 0.5f},
        {.Anchor = Ui::Bottom, .Position = {0, 155}, .Size = {560, 70}});
    Ui::CreateLocLabel("Tagline", *card, "ads.mock_tagline", {UiTheme::BodyOnDark(), 25, Ui::Centered, 0.7f},
                       {.Anchor = Ui::Bottom, .Position = {0, 98}, .Size = {540, 34}});
    UiButton& install =
        Ui::CreateButton("Install", *card, {"ads.mock_cta", UiArt::Green, UiIcon::Forward},
                         {.Anchor = Ui::Bottom, .Position = {0, 49}, .Size = Ui::ButtonArea(UiButtonSize::Small, 260)});
    // The install button only bounces: a test advertisement has nothing to install.
    install.Clicked = [button = Ref(install)] { button->Pop(6); };
}

void MockAdOverlay::BuildCorner(RectTransform& root) {
    MenuUi::Chip("TestChip", root, {UiIcon::Alert, "ads.mock_chip", UiArt::Orange, 22},
                 Ui::At(Ui::TopLeft, {24, -22}, {420, 46}));
    const MenuUi::ChipParts chip = MenuUi::Chip("Countdown", root, {UiIcon::Clock, {}, UiArt::Dark, 24},
                                                Ui::At(Ui::TopRight, {-100, -22}, {260, 50}));
    countdown = chip.Root;
    LocalizedText::Bind(chip.Text, [this] { return Loc::Format("ads.mock_countdown", {shownSeconds}); });
    Ui::CreateIconButton("Close", root, UiIcon::Close, UiArt::Dark, 64, Ui::At(Ui::TopRight, {-24, -20})).Clicked =
        [this] { PressClose(); };
}

void MockAdOverlay::ShowSecondsLeft() {
    const int left = static_cast<int>(std::ceil(std::max(seconds - elapsed, 0.0f)));
    if (std::exchange(shownSeconds, left) == left) return;
    if (left > 0)
        countdown->Object().Find("Text")->Get<LocalizedText>()->Refresh();
    else
        OfferReward();
}

void MockAdOverlay::OfferReward() {
    RectTransform& root = *Object().Get<RectTransform>();
    countdown->Object().SetActive(false);
    MenuUi::Chip("Ready", root, {UiIcon::Check, "ads.mock_ready", UiArt::Green, 24},
                 Ui::At(Ui::TopRight, {-100, -22}, {260, 50}));
    claim->SetVisible(true);
    claim->Pop(8);
    Sfx::Play(SfxId::ToastSuccess);
}

void MockAdOverlay::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    fade = Clamp01(fade + (finished ? -FadeOut : FadeIn) * dt);
    group->SetAlpha(fade);
    if (finished) {
        if (fade <= 0) Object().Destroy();
        return;
    }
    elapsed += dt;
    bar->SetValue(Clamp01(elapsed / seconds));
    ShowSecondsLeft();
    Rock();
}

void MockAdOverlay::Rock() {
    clock += UiFx::FrameTime(0.1f);
    glow->SetTint(GlowTint.WithAlpha(0.5f + 0.2f * std::sin(2.4f * clock)));
    card->SetRotation(1.2f * std::sin(1.3f * clock));
}

void MockAdOverlay::Claim() {
    if (RewardReady()) End(true);
}

void MockAdOverlay::PressClose() {
    if (finished) return;
    if (RewardReady()) return End(true);
    if (question) return;
    question = UiPopups::Confirm("ads.mock_close_title", "ads.mock_close_text", {}, "ads.mock_close_confirm",
                                 [overlay = Ref(*this)] {
                                     if (overlay) overlay->End(false);
                                 });
}

void MockAdOverlay::End(bool watchedToEnd) {
    if (std::exchange(finished, true)) return;
    if (question) question->Close();
    if (watchedToEnd) Sfx::Play(SfxId::ToastReward);
    if (MockAds* provider = std::exchange(mock, nullptr).Get()) provider->Finish(watchedToEnd);
}

// Removing the overlay from outside counts as closing it early, without a reward.
void MockAdOverlay::Destroyed() {
    finished = true;
    if (MockAds* provider = std::exchange(mock, nullptr).Get()) provider->Finish(false);
}
