/*
 * Shows the game modes as a scrolling row of cards and lets the player choose one. Build creates
 * the row, a card for each catalog entry and two arrows, then places the chosen card in view.
 * After that, Update drives everything: it fits the row to the screen, glides towards `target`,
 * animates the cards and counts down `closeTimer`. ScrollTo, Turn and Choose merely set these
 * values, and the following frames act on them. Cards and click handlers hold the address of their
 * ModeDef, so the catalog's entries must stay in place while the page exists.
 */
#include "game/menu/ModeSelectPage.h"

#include "engine/ui/ClipArea.h"
#include "engine/ui/ScrollView.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/menu/ModeTexts.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
// Sizes and distances of the cards and the arrows, in layout units.
constexpr Vec2 CardSize{342, 640};
// Pitch is the distance between the middles of neighbouring cards, 342 + 24 = 366. FirstMiddle is
// the middle of the first card, 40 + 171 = 211 from the left end of the content.
constexpr float RowHeight = 680, Gap = 24, Pad = 40, Pitch = CardSize.x + Gap, FirstMiddle = Pad + CardSize.x / 2;
constexpr float PictureInset = 24, PictureHeight = 220, PictureFoot = 22; // PictureFoot: radius of the lower corners
constexpr float InnerWidth = CardSize.x - 2 * PictureInset;
constexpr float ArrowSize = 78, ArrowGap = 14, ArrowMargin = 10;
constexpr std::string_view RimColor = "Gold"; // colour of the chosen card's rim
constexpr float SecondsToSee = 0.45f;         // the page stays open this long after a choice

// Subtracting the inset gives the picture's corners the same centre as the card's, so that the
// border between them is equally wide around the curve.
float PictureHead() { return UiKit::PlateRadius(CardSize) - PictureInset; } // radius of the picture's upper corners

constexpr float TitleSize = 44, LeastTitle = 0.5f, TitleRoom = InnerWidth - 24;

// Shrinks long names, so that they do not touch the rim of the card.
void KeepOffRim(Label& title) {
    // Goes back to the full size before measuring, as the label may still have the smaller size of
    // an earlier text. A name 360 wide at size 44 then gets 44 * 270 / 360 = 33.
    Ui::SetFontSize(title, TitleSize, LeastTitle);
    const float width = title.PreferredSize().x;
    if (width > TitleRoom) Ui::SetFontSize(title, TitleSize * TitleRoom / width, LeastTitle);
}

const UiArt::PillStyle& StyleOf(const ModeDef& mode) { return mode.Available ? mode.Style : UiArt::Grey; }
} // namespace

Task<> ModeSelectPage::Prepare(const MainMenu&) {
    co_await UiKit::Prepare(KitShape::Plate, std::string(RimColor));
    co_await UiKit::Prepare(KitShape::Pill, "White");
    co_await UiKit::Prepare(KitShape::Bean, "Grey"); // paints the picture of a disabled arrow
    for (const ModeDef& mode : ModeCatalog::Modes()) {
        const std::string_view color = UiKit::ColorOf(MenuUi::CardOf(StyleOf(mode)));
        co_await UiKit::Prepare(KitShape::Plate, std::string(UiKit::Tone(color, CardSize, false)));
        if (&mode == &ModeCatalog::Selected()) continue; // the home screen has loaded this mode's picture
        co_await ModeArt::Prepare(mode);
    }
    co_await NextFrame(); // painting these sprites is slow: one per frame
    // The radii must equal those that AddPicture passes to PictureWindow; with others, the sprites
    // would still have to be painted when the page opens.
    MenuUi::WindowMask(PictureHead(), PictureFoot);
    co_await NextFrame();
    MenuUi::WindowFrame(PictureHead(), PictureFoot);
}

// The order matters: Refresh needs the cards, KeepArrowsOnScreen needs the arrows and the
// carousel, and the scroll position depends on the width that KeepArrowsOnScreen may have reduced.
void ModeSelectPage::Build(RectTransform& frame, Vec2 size) {
    constexpr float SoftEdge = 36;
    const auto& modes = ModeCatalog::Modes();
    width = size.x;
    carousel = Ui::CreateRect("Carousel", frame, {.Size = {width, RowHeight}});
    Ui::CatchPointers(*carousel, 0);
    // The row fades out beside the carousel, so that the outermost cards keep their rims.
    RectTransform& fade = Ui::CreateRect("Fade", *carousel, {});
    Ui::Stretch(fade);
    // The fading area reaches one Gap beyond the carousel on both sides. The viewport inside takes
    // this back, so it is as wide as the carousel again.
    fade.SetOffsets({-Gap, 0}, {Gap, 0});
    fade.Object().Add<ClipArea>().SetSoftness({SoftEdge, 0});
    RectTransform& viewport = Ui::CreateRect("Viewport", fade, {});
    Ui::Stretch(viewport);
    viewport.SetOffsets({Gap, 0}, {-Gap, 0});
    // The last card has no gap after it, hence the minus. Five modes give 366 * 5 - 24 + 80 =
    // 1886. The content below is at least as wide as the visible part, even if there are few
    // cards.
    const float row = Pitch * static_cast<float>(modes.size()) - Gap + 2 * Pad;
    content = Ui::CreateRect("Content", viewport, Ui::At(Ui::Left, {0, 0}, {std::max(width, row), RowHeight}));
    scroll = carousel->Object().Add<ScrollView>();
    scroll->SetParts(*content, viewport);
    scroll->Vertical = false;
    scroll->Elasticity = 0.12f;
    scroll->Deceleration = 0.1f;
    scroll->WheelSensitivity = 50;

    for (const ModeDef& mode : modes) AddCard(mode);
    previous = Ui::CreateIconButton("Prev", frame, UiIcon::Back, UiArt::Purple, ArrowSize, {});
    next = Ui::CreateIconButton("Next", frame, UiIcon::Forward, UiArt::Purple, ArrowSize, {});
    previous->Clicked = [this] { Turn(-1); };
    next->Clicked = [this] { Turn(1); };
    Refresh();
    KeepArrowsOnScreen();
    // The distance between the two addresses is the index of the chosen mode. This works because
    // Selected() refers to an element of the same array.
    scroll->SetHorizontalPosition(ShareFor(static_cast<std::size_t>(&ModeCatalog::Selected() - modes.data())));
}

void ModeSelectPage::AddCard(const ModeDef& mode) {
    constexpr float Rim = 18;
    // cards.size() is the index of the new card, as the card is added to the list further down.
    // The third card gets 211 + 2 * 366 = 943.
    RectTransform& root = Ui::CreateRect("Mode_" + mode.Id, *content,
                                         {.Anchor = Ui::Left,
                                          .Position = {FirstMiddle + Pitch * static_cast<float>(cards.size()), 0},
                                          .Size = CardSize});
    // Starts invisible; ShowCards sets the scale in each frame and lets the card grow.
    root.SetScale(0);
    RectTransform& glow = Ui::CreateRect("Glow", root, {.Size = CardSize + Rim});
    Image& rim = UiKit::AddStatic(glow, RimColor, CardSize + Rim, KitShape::Plate);
    // The rim is transparent until ShowCards fades it in for the chosen mode. It is 18 units
    // larger than the card, so 9 show on each side.
    rim.SetTint(Color::White.WithAlpha(0));

    const auto [card, art] = Ui::CreatePanel("Card", root, MenuUi::CardOf(StyleOf(mode)), {.Size = CardSize});
    UiButton::Attach(card, &art, nullptr, 0).Clicked = [this, &mode] { Choose(mode); };
    // Must come before AddAction, which stores its button in cards.back().
    cards.push_back({.Mode = &mode, .Root = root, .Glow = rim});
    AddPicture(card, mode);
    AddTexts(card, mode);
    AddAction(card, mode);
}

void ModeSelectPage::AddPicture(RectTransform& card, const ModeDef& mode) {
    constexpr Color Floor{0.16f, 0.07f, 0.4f}, Dimmed{0.6f, 0.6f, 0.7f};
    RectTransform& window = MenuUi::PictureWindow("Picture", card, PictureHead(), PictureFoot, Floor,
                                                  Ui::At(Ui::Top, {0, -PictureInset}, {InnerWidth, PictureHeight}));
    // A thumbnail fills the whole window. Without one, the window gets a shade in the card's
    // colour and, if there is one, the mode's illustration.
    if (Texture* picture = ModeArt::Thumbnail(mode)) {
        Image& shot = Ui::CreateFillImage("Shot", window, nullptr, mode.Available ? Color::White : Dimmed);
        shot.SetTexture(Ref(picture), ModeArt::CropFor(mode, InnerWidth / PictureHeight));
        return;
    }
    Ui::CreateFillImage("Shade", window, MenuUi::VerticalFade(0, 1), Lerp(StyleOf(mode).Top, Color::White, 0.2f));
    if (Sprite* picture = ModeArt::Illustration(mode))
        Ui::CreateImage("Art", window, picture, Color::White, {.Position = {0, -6}, .Size = Vec2(PictureHeight)})
            .SetKeepsAspect(true);
}

void ModeSelectPage::AddTexts(RectTransform& card, const ModeDef& mode) {
    Label& title =
        Ui::CreateLocLabel("Title", card, mode.NameKey,
                           {.Look = UiTheme::CandyLook(StyleOf(mode).Border), .Size = TitleSize, .Least = LeastTitle},
                           {.Anchor = Ui::Top, .Position = {0, -284}, .Size = {CardSize.x - 40, 60}});
    KeepOffRim(title);
    // Fits the name again after a change of its text, since a translation may be longer or
    // shorter.
    LocalizedText::Of(title).Changed.Add(&title, KeepOffRim);
    Ui::CreateLocLabel("Desc", card, mode.DescKey,
                       {.Look = UiTheme::BodyOnDark(), .Size = 23, .Lies = Ui::FromTop, .Least = 0.7f, .Wraps = true},
                       Ui::At(Ui::Top, {0, -322}, {InnerWidth, 118}))
        .Restyle([](TextStyle& style) { style.LineSpacing = -6; });

    constexpr float Height = 46, FromFoot = 132;
    const auto addChip = [&](const char* chipName, UiIcon icon, float x, float wide, LocalizedText::Builder text) {
        LocalizedText::Bind(MenuUi::Chip(chipName, card, {icon, {}, UiArt::Dark, 24},
                                         {.Anchor = Ui::Bottom, .Position = {x, FromFoot}, .Size = {wide, Height}})
                                .Text,
                            std::move(text));
    };
    addChip("Players", UiIcon::Users, -92, 124,
            [&mode] { return mode.Players > 1 ? Loc::Culture().Show(mode.Players) : Loc::Get("modes.solo"); });
    // Tests Rounds first, as ModeTexts::Length does, so that the trophy stands beside a number of
    // rounds. Modes with seconds or without a limit get the clock.
    addChip("Time", mode.Rounds > 0 ? UiIcon::Trophy : UiIcon::Clock, 62, 172,
            [&mode] { return ModeTexts::Length(mode); });
}

void ModeSelectPage::AddAction(RectTransform& card, const ModeDef& mode) {
    UiButton& action = Ui::CreateButton("Action", card, {"modes.select", UiArt::White, UiIcon::Forward},
                                        {.Anchor = Ui::Bottom, .Position = {0, 62}, .Size = {CardSize.x - 56, 56}});
    action.Clicked = [this, &mode] { Choose(mode); };
    cards.back().Action = action;
    // The button was created with the look for available modes. The lines below replace its text
    // and icon and disable it; Refresh leaves such cards alone, so this look stays.
    if (mode.Available) return;
    MenuUi::CornerRibbon(card, "common.soon", UiArt::Orange);
    action.SetLabelKey("common.soon");
    action.SetIcon(UiIcon::Lock);
    action.SetInteractable(false);
}

void ModeSelectPage::Refresh() {
    for (const Card& card : cards) {
        if (!card.Mode->Available) continue;
        const bool isChosen = card.Mode == &ModeCatalog::Selected();
        card.Action->SetStyle(isChosen ? UiArt::Green : UiArt::White, 36);
        card.Action->SetLabelKey(isChosen ? "modes.selected" : "modes.select");
        card.Action->SetIcon(isChosen ? UiIcon::Check : UiIcon::Forward);
    }
}

void ModeSelectPage::Choose(const ModeDef& mode) {
    // The action button of such a mode is disabled, but the card itself is a button too and still
    // leads here. The player gets a message, and the page stays open.
    if (!mode.Available) return UiToasts::ShowKey("modes.soon_toast", ToastKind::Info, {LocKey{mode.NameKey}});
    // A choice has been made already and the page is about to close, so further clicks are
    // ignored.
    if (closeTimer >= 0) return;
    const ModeDef& before = ModeCatalog::Selected();
    ModeCatalog::Select(mode.Id);
    Refresh();
    // Gives the card's spring a push, which ShowCards turns into a short bounce. The search
    // succeeds because the click handlers pass modes for which AddCard has made a card.
    std::ranges::find(cards, &mode, &Card::Mode)->Pop.Velocity += 5;
    // Choosing the current mode again closes the page too, but without a message.
    if (&mode != &before) UiToasts::ShowKey("modes.chosen", ToastKind::Success, {LocKey{mode.NameKey}});
    closeTimer = SecondsToSee;
}

// At least 1, because ShareFor and Turn divide by it and a row that fits has no overflow.
float ModeSelectPage::Overflow() const { return std::max(content->Size().x - width, 1.0f); }

float ModeSelectPage::ShareFor(std::size_t card) const {
    // Gives the scroll position that puts the card in the middle of the visible part. With five
    // cards and a width of 1480, the third gives (943 - 740) / 406 = 0.5; the first would be
    // negative and becomes 0.
    return Clamp01((FirstMiddle + Pitch * static_cast<float>(card) - width / 2) / Overflow());
}

void ModeSelectPage::ScrollTo(int card) {
    target = ShareFor(static_cast<std::size_t>(std::clamp(card, 0, static_cast<int>(cards.size()) - 1)));
}

void ModeSelectPage::Turn(int direction) {
    // Counts from the target of a running glide, so that quick clicks add up. With ten cards and a
    // width of 1480, a click adds 1098 / 2236 = 0.49, and two clicks lead to 0.98 even if the row
    // is still moving.
    const float from = target >= 0 ? target : scroll->HorizontalPosition();
    target = Clamp01(from + static_cast<float>(direction) * 3 * Pitch / Overflow());
}

// Makes the row narrower on narrow screens, so that the arrows fit beside it.
void ModeSelectPage::KeepArrowsOnScreen() {
    const float scale = Frame().Scale().x;
    // The scale is a divisor below. While the frame is scaled to almost nothing, the last layout
    // stays.
    if (scale <= 0.01f) return;
    const float side =
        (Root().Size().x / 2 - std::abs(Frame().Position().x)) / scale - ArrowGap - ArrowSize / 2 - ArrowMargin;
    // `side` is the room for half the row, in units of the frame. With a root 1600 wide, scale 1
    // and a centred frame, it is 800 - 14 - 39 - 10 = 737, so the row becomes 1474 wide and the
    // arrows end 10 units before the edge.
    width = std::min(DesignSize().x, 2 * side);
    carousel->SetSizeDelta({width, RowHeight});
    previous->Root().SetPosition({-width / 2 - ArrowGap, 0});
    next->Root().SetPosition({width / 2 + ArrowGap, 0});
}

void ModeSelectPage::Update() {
    MenuPage::Update();
    if (IsClosing()) return; // MenuPage::Update may even have destroyed the page
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    KeepArrowsOnScreen();
    Glide(dt);
    ShowCards(dt);
    if (closeTimer < 0) return;
    closeTimer -= dt;
    // The timer is negative again by now, so one choice closes the page once.
    if (closeTimer < 0) Menu().ClosePage();
}

// Glides to the target position. Dragging the row cancels this.
void ModeSelectPage::Glide(float dt) {
    constexpr float Arrived = 0.0005f;
    const float at = scroll->HorizontalPosition();
    previous->SetInteractable(at > 0.01f);
    next->SetInteractable(at < 0.99f);
    if (scroll->IsDragged()) target = -1;
    if (target < 0) return;
    // Stops the momentum of the scroll view, which would otherwise move the row as well.
    scroll->SetVelocity(Vec2(0.0f));
    const float now = UiAnim::Damp(at, target, 9, dt);
    const bool there = std::abs(now - target) < Arrived;
    // Damping comes ever closer without quite arriving, so the last bit is a jump to the exact
    // target, which ends the glide.
    scroll->SetHorizontalPosition(there ? target : now);
    if (there) target = -1;
}

void ModeSelectPage::ShowCards(float dt) {
    constexpr float Between = 0.06f, Growing = 0.4f; // seconds until the next card appears, and for each card to grow
    for (std::size_t index = 0; index < cards.size(); ++index) {
        Card& card = cards[index];
        // The fourth card begins after 0.18 s. From the sixth on, all begin at 0.3 s, so that a
        // long row does not keep the player waiting.
        const float begin = Between * static_cast<float>(std::min<std::size_t>(index, 5));
        card.Root->SetScale(card.Pop.Step(1, 320, 13, dt) * UiAnim::EaseOutBack((clock - begin) / Growing, 1.8f));
        const bool isChosen = card.Mode == &ModeCatalog::Selected();
        // The rim of the chosen card pulses between 0.88 and 1. The tint moves there by at most 3
        // per second, so a change of the choice fades over about a third of a second.
        const float glow = isChosen ? 0.94f + 0.06f * std::sin(3 * clock) : 0;
        card.Glow->SetTint(Color::White.WithAlpha(MoveToward(card.Glow->Tint().A, glow, 3 * dt)));
    }
}
