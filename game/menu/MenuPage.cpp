/*
 * Builds a page, slides it in, and slides it out again. Open creates the page's object and runs
 * Setup, which adds the background, frame and header and then lets the subclass fill the frame
 * through Build. Update plays the opening or, after Close, the closing animation, which ends by
 * destroying the page and calling the callback given to Close.
 */
#include "game/menu/MenuPage.h"

#include "engine/ui/CanvasGroup.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>

namespace {
constexpr float Margin = 24, FrameDrop = 44; // layout units around the page's frame, and its offset down
constexpr Color Shade{0.05f, 0.06f, 0.22f};
constexpr float SlideIn = 260, SlideOut = 200, ClosingSeconds = 0.2f;
} // namespace

MenuPage& MenuPage::Open(const MenuPageKind& kind, MainMenu& menu, RectTransform& layer) {
    RectTransform& root = Ui::CreateRect(std::string(kind.Name), layer, {});
    Ui::Stretch(root);
    MenuPage& page = kind.Add(root.Object());
    page.kind = &kind;
    page.menu = menu;
    // Runs after kind and menu are set, because the back button copies menu and a subclass may use
    // Kind and Menu in Build.
    page.Setup();
    return page;
}

void MenuPage::Setup() {
    group = Object().Add<CanvasGroup>();
    group->SetAlpha(0);
    Sfx::Play(SfxId::PageOpen);
    dim = UiCoverScreen::Backdrop("Dim", Root(), MenuUi::VerticalFade(0.92f, 0.7f), Shade.WithAlpha(0));
    dim->SetCatchesPointers(DimAlpha() > 0);
    frame = Ui::CreateRect("Frame", Root(), {.Position = {0, -FrameDrop}, .Size = DesignSize()});
    BuildHeader();
    Build(*frame, DesignSize());
    PlaceFrame(0, 1);
}

void MenuPage::BuildHeader() {
    RectTransform& header = Ui::CreateRect("Header", Root(), Ui::At(Ui::TopLeft, {0, 0}, {700, HeaderHeight}));
    back = Ui::CreateIconButton("Back", header, UiIcon::Back, UiArt::Blue, 84,
                                {.Anchor = Ui::TopLeft, .Position = {49, -47}});
    back->Clicked = [menu = menu] {
        if (menu) menu->ClosePage();
    };
    title = Ui::CreateLocLabel("Title", header, TitleKey(), {UiTheme::PunchLook(), 56, Ui::LeftOnCapitals, 0.6f},
                               {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {100, -44}, .Size = {560, 70}});
}

void MenuPage::Close(std::function<void()> onClosed) {
    // A second call is ignored together with its callback, which is then not called.
    if (std::exchange(closing, true)) return;
    closed = std::move(onClosed);
    group->SetCatchesPointers(false);
    Sfx::Play(SfxId::PageClose);
    OnClosing();
    if (menu) menu->OnPageClosing(*this);
}

void MenuPage::PlaceFrame(float aside, float scale) {
    const Vec2 room = Root().Size(), design = DesignSize();
    // Without a size yet, the scale would come out negative; the frame keeps its place until a
    // later frame.
    if (room.x <= 0 || room.y <= 0) return;
    // In a room of 1600 x 800, the default design could be 1.05 times as large by width but 0.91
    // by height, so it shrinks to 0.91. It is not enlarged beyond 1.
    const float fitting =
        std::min({1.0f, (room.x - 2 * Margin) / design.x, (room.y - HeaderHeight - Margin) / design.y});
    // The offset from the middle that leaves Margin between the scaled frame and the right edge.
    const float home = AlignRight() ? (room.x - design.x * fitting) / 2 - Margin : 0;
    frame->SetPosition({home + aside, -FrameDrop});
    frame->SetScale(fitting * scale);
}

void MenuPage::Update() {
    (closing ? closeTime : time) += UiFx::FrameTime(0.1f);
    if (closing)
        ShowClosing();
    else
        ShowOpening();
}

void MenuPage::ShowOpening() {
    const float arrived = UiAnim::EaseOutBack(time / 0.38f, 1.3f);
    group->SetAlpha(Clamp01(time / 0.15f));
    // arrived overshoots 1, which carries the frame briefly past its place; the clamp keeps the
    // scale from overshooting too.
    PlaceFrame(SlideIn * (1 - arrived), 0.94f + 0.06f * Clamp01(arrived));
    dim->SetTint(Shade.WithAlpha(DimAlpha() * Clamp01(4 * time)));
    title->Rect().SetScale(UiAnim::EaseOutBack((time - 0.05f) / 0.4f, 2.4f));
    back->Root().SetScale(UiAnim::EaseOutBack((time - 0.1f) / 0.3f, 2.6f));
}

void MenuPage::ShowClosing() {
    const float gone = Clamp01(closeTime / ClosingSeconds);
    group->SetAlpha(1 - gone);
    PlaceFrame(SlideOut * UiAnim::EaseInCubic(gone), 1);
    if (gone < 1) return;
    // Moved out of the page first, so that the call below does not depend on a destroyed object.
    const auto whenGone = std::exchange(closed, nullptr);
    Object().Destroy();
    if (whenGone) whenGone();
}

Label& MenuPage::Heading(RectTransform& card, std::string_view key, UiIcon icon, Vec2 place, float width) {
    constexpr float Height = 44, TextStart = 46;
    Ui::CreateIcon("HeadingIcon", card, icon,
                   {.Anchor = Ui::TopLeft, .Position = place + Vec2(20, -Height / 2), .Size = Vec2(27)});
    return Ui::CreateLocLabel("Heading", card, key, {UiTheme::HeadingOnCard(), 32, Ui::LeftOnCapitals, 0.6f},
                              Ui::At(Ui::TopLeft, place + Vec2(TextStart, 0), {width - TextStart, Height}));
}
