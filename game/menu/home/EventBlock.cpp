/*
 * Builds a strip with the tournament countdown above a wide button for the selected mode. Create
 * lays out both and puts a ModeButton component on the button, which redraws its picture and texts
 * whenever ModeCatalog reports a change or the object is enabled again. The strip's text comes
 * from a function that is asked again and again, so the countdown needs no event. Strip is also
 * open to other callers, which bring their own picture, colour and text function.
 */
#include "game/menu/home/EventBlock.h"

#include "game/menu/EventSpotlight.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/ModeTexts.h"
#include "game/player/ModeCatalog.h"
#include "game/player/progress/DailyRewards.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

namespace {
// Sizes in layout units. The block fills the space between the tiles on its left and the PLAY button on its right.
constexpr float LeftOf = 476, RightOf = 434, Foot = 14, Height = 144, Width = 690;
// Together the strip and the button take 140 of the block's 144 units, which leaves a gap of 4
// between them.
constexpr float StripHeight = 36, ModeHeight = 104;
constexpr Vec2 Tile{118, 76};
constexpr float TextStart = 148, TextEnd = 74;
constexpr Color KickerTint{1, 0.86f, 0.3f}, SubTint{0.55f, 0.88f, 1}, WindowFloor{0.1f, 0.2f, 0.55f};

std::string TournamentText() {
    // Without a valid spot there is no countdown to show, so the plain name of the event stands
    // in. Otherwise the same countdown goes into one of two sentences, chosen by whether the
    // tournament is live.
    const EventSpot spot = EventSpotlight::Tournament();
    if (!spot.Valid) return Loc::Get("event.tournament");
    return Loc::Format(spot.Live ? "menu.event_live" : "menu.event_in", {LiveEvents::FormatShort(spot.Countdown)});
}

// Stretches a rectangle between the sides of its parent. `middle` is its height above the centre of the parent.
void Span(RectTransform& rect, float left, float right, float middle, float height) {
    rect.SetAnchors(Ui::Left, Ui::Right);
    // The kicker's middle of 30 and height of 22, for example, give edges at 19 and 41 above the
    // centre, before the face lift is added. The right offset is negative because it is measured
    // inwards from the right anchor.
    rect.SetOffsets({left, middle - height / 2}, {-right, middle + height / 2});
}

// The label starts without text or place: Span gives it its place here, and the caller binds the
// text.
Label& Line(const char* name, RectTransform& parent, float size, float middle, float height, Color tint) {
    Label& label = Ui::CreateLabel(
        name, parent, {}, {.Look = UiTheme::PunchLook(), .Size = size, .Lies = Ui::LeftOfCenter, .Least = 0.55f}, {});
    Span(label.Rect(), TextStart, TextEnd, middle, height);
    label.SetTint(tint);
    return label;
}

// The button that shows the chosen mode.
class ModeButton final : public Component {
public:
    // Must run once, right after the component is added. Refresh writes to the name, the facts and
    // both pictures, so all of them have to exist before the first call at the end.
    void Build(UiButton& button) {
        RectTransform& content = *button.Content;
        const float lift = button.Jelly->FaceLift();
        AddWindow(Ui::CreateRect("ThumbTile", content, Ui::At(Ui::Left, {12, lift}, Tile)));
        LocalizedText::Bind(Line("Kicker", content, 17, lift + 30, 22, KickerTint), "menu.mode");
        name = Line("Name", content, 38, lift + 5, 40, Color::White);
        facts = Line("Sub", content, 21, lift - 25, 26, SubTint);
        constexpr Vec2 SwapSize(46);
        RectTransform& swap =
            Ui::CreateRect("Swap", content, {.Anchor = Ui::Right, .Position = {-39, lift}, .Size = SwapSize});
        UiKit::AddStatic(swap, "Blue", SwapSize);
        Ui::CreateIcon("Icon", swap, UiIcon::Forward,
                       {.Position = {2, UiKit::FaceLift(KitShape::Bean, SwapSize) + 1}, .Size = Vec2(22)});
        ModeCatalog::Changed.Add(this, [this] { Refresh(); });
        Refresh();
    }
    void Enabled() override {
        // The component can be enabled before Build has run; there are no labels to fill then.
        if (name) Refresh(); // a different profile may have chosen a different mode
    }

private:
    void AddWindow(RectTransform& tile) {
        constexpr float Radius = 26, Corner = 21, Inset = 5;
        UiKit::AddBean(tile, "Blue", Radius);
        const float lip = UiKit::BeanLip(Radius);
        // The lip takes away from the height only, so the window is 108 wide and 66 minus the lip
        // high. Moving it up by half the lip leaves 5 units free above it and 5 between it and the
        // lip.
        const Vec2 size = Tile - Vec2(2 * Inset, lip + 2 * Inset);
        // Refresh crops thumbnails to this ratio, so it has to be set before the first Refresh.
        aspect = size.x / size.y;
        RectTransform& window = MenuUi::PictureWindow("Window", tile, Corner, Corner, WindowFloor,
                                                      {.Position = {0, lip / 2}, .Size = size});
        art = Ui::CreateImage("Art", window, nullptr, Color::White, {.Size = Vec2(1.1f * size.y)});
        art->SetKeepsAspect(true);
        picture = Ui::CreateFillImage("Thumb", window, nullptr, Color::White);
    }

    void Refresh() {
        const ModeDef& mode = ModeCatalog::Selected();
        LocalizedText::Bind(*name, mode.NameKey);
        // The function keeps a reference to the mode and runs after this method has returned, so
        // the mode must stay in place until another one is bound.
        LocalizedText::Bind(*facts, [&mode] { return ModeTexts::Summary(mode); });
        Texture* thumbnail = ModeArt::Thumbnail(mode);
        // Just one of the two pictures shows. A thumbnail fills the window; without one its object
        // is switched off and the illustration takes over. If that is missing too, the art is
        // disabled and the window's floor colour remains.
        picture->Object().SetActive(thumbnail);
        if (thumbnail) picture->SetTexture(Ref(thumbnail), ModeArt::CropFor(mode, aspect));
        Sprite* illustration = thumbnail ? nullptr : ModeArt::Illustration(mode);
        art->SetSprite(illustration);
        art->SetEnabled(illustration);
    }

    Ref<Label> name, facts;
    Ref<Image> art, picture;
    float aspect = 1.5f; // width / height of the mode's picture
};
} // namespace

RectTransform& EventBlock::Strip(std::string name, RectTransform& parent, std::string_view art, std::string_view color,
                                 const UiPlace& place, std::function<std::string()> text, float textEnd) {
    // The cap is higher than the 36 units of the strips made here and on the home screen, so it
    // sticks out above and below.
    constexpr Vec2 CapSize(48);
    RectTransform& strip = Ui::CreateRect(std::move(name), parent, place);
    // The pill's art and the lift of the text are both worked out from place.Size, so callers must
    // give a size even if they stretch the strip afterwards.
    UiKit::AddStatic(strip, "Navy", place.Size, KitShape::Pill);
    RectTransform& cap = Ui::CreateRect("Cap", strip, {.Anchor = Ui::Left, .Position = {4, 3}, .Size = CapSize});
    cap.Object().Add<UiOverhang>();
    UiKit::AddStatic(cap, color, CapSize);
    Image& picture = Ui::CreateImage("Icon", cap, UiIconArt::Get(art), Color::White,
                                     {.Position = {0, UiKit::FaceLift(KitShape::Bean, CapSize) + 5}, .Size = CapSize});
    picture.SetKeepsAspect(true);
    picture.Object().Add<UiOverhang>();
    Label& label = Ui::CreateFillLabel(
        "Text", strip, {},
        {.Look = UiTheme::PillLook(), .Size = 19, .Lies = {TextAlign::Center, TextAnchor::Geometry}, .Least = 0.6f});
    const float lift = UiKit::FaceLift(KitShape::Pill, place.Size) + 1;
    // The same lift in both offsets moves the text up without changing its height. The left 50
    // keeps it clear of the cap.
    label.Rect().SetOffsets({50, lift}, {-textEnd, lift});
    MenuUi::LiveText(label, std::move(text));
    return strip;
}

RectTransform& EventBlock::Create(MainMenu& menu, RectTransform& parent) {
    RectTransform& block = Ui::CreateRect("EventBlock", parent, {});
    block.SetAnchors(Ui::BottomLeft, Ui::BottomRight);
    block.SetPivot(Ui::BottomLeft);
    // In a parent 1600 units wide this leaves 1600 - 476 - 434 = 690, which is Width. In other
    // parents the block stretches, while Width still serves as the size that its parts are created
    // with.
    block.SetOffsets({LeftOf, Foot}, {-RightOf, Foot + Height});

    constexpr float StripStart = 14, StripEnd = 30;
    RectTransform& strip = Strip("Strip", block, "Crown", "Purple",
                                 {.Size = {Width - StripStart - StripEnd, StripHeight}}, TournamentText);
    // The strip was created with a fixed size for its art; from here on it follows the width of
    // the block.
    strip.SetAnchors(Ui::TopLeft, Ui::TopRight);
    strip.SetOffsets({StripStart, -StripHeight}, {-StripEnd, 0});
    UiButton& info = Ui::CreateButton("Info", strip, {{}, UiArt::Blue},
                                      {.Anchor = Ui::Right, .Position = {-6, 2}, .Size = Vec2(46)});
    info.Object().Add<UiOverhang>();
    info.Label->Object().SetActive(false);
    Ui::CreateImage("Icon", *info.Content, UiIconArt::Get("Info"), Color::White,
                    {.Position = {0, info.Jelly->FaceLift()}, .Size = Vec2(40)})
        .SetKeepsAspect(true);
    info.Clicked = [] {
        // The mode is looked up at the click, so the popup describes the present choice and not
        // the one from when the block was built.
        const ModeDef& mode = ModeCatalog::Selected();
        UiPopups::Alert(mode.NameKey, mode.DescKey);
    };

    UiButton& button = Ui::CreateButton("Mode", block, {{}, UiArt::Navy}, {.Size = {Width, ModeHeight}});
    button.Root().SetAnchors(Ui::BottomLeft, Ui::BottomRight);
    button.Root().SetOffsets(Vec2(0.0f), {0, ModeHeight});
    button.Label->Object().SetActive(false);
    button.Jelly->SetShape(KitShape::Bean);
    button.Clicked = [&menu] { menu.OpenPage<ModeSelectPage>(); };
    // Build comes after SetShape because it reads the lift of the face from the jelly body, and
    // that depends on the shape.
    button.Object().Add<ModeButton>().Build(button);
    return block;
}
