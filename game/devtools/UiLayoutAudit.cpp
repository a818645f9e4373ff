/*
 * Measures where the visible graphics of a canvas lie on the screen, compares that with the cards
 * drawn in the UI kit's art, and writes what doesn't fit into a Report. CanvasAudit handles one
 * canvas in several passes. Collect turns the card images into pieces, and the later passes use
 * them to find the card under a graphic or the frame around a masked picture, so all pieces must
 * exist before the first check. Places are measured in pixels and divided by PixelsPerUnit
 * wherever a limit or message is in layout units. Each canvas has its own pieces, but ScanAll
 * gathers all canvases in one Report.
 */
#include "game/devtools/UiLayoutAudit.h"

#include "engine/app/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/devtools/LayoutMeasure.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <optional>

using namespace LayoutMeasure;
using UiLayoutAudit::Finding;
using UiLayoutAudit::Report;

namespace {
// How far content may stick out of its place without a finding, in the card's layout units.
constexpr float Tolerance = 1.5f;

// A visible card drawn with the UI kit's art. Rectangles are in pixels.
struct Piece {
    const Image* Art = nullptr;
    const SceneObject* Owner = nullptr; // the widget that the card belongs to
    // The same object as Owner, unless Collect widens it to the owner's parent.
    const SceneObject* Scope = nullptr; // all content below this object lies on the card
    // Outline is the image without the padding of its art. Face is the flat part within it, with a
    // separate inset for each side.
    Rect Outline, Face;
    Rect Hard; // the area inside the card's rim and above its lip
    bool IsButton = false;
    // Screen pixels for one layout unit: a card 300 units wide that covers 600 pixels has 2.
    float PixelsPerUnit = 1;
    UiKit::Cut Cut;
    std::string_view Color;
    std::string Path;
};

std::string_view NameOf(KitShape shape) {
    // The shape's value is the index, so the names must stand in the order of KitShape, and a new
    // shape needs its name at the same position.
    constexpr std::array<std::string_view, 9> Names{"Pill",     "Bean",  "Hero",  "Badge", "WellPill",
                                                    "WellBean", "Plate", "Field", "Fill"};
    return Names[static_cast<std::size_t>(shape)];
}

template <std::size_t Count> bool IsOneOf(std::string_view name, const std::array<std::string_view, Count>& names) {
    return std::ranges::find(names, name) != names.end();
}
// Whether an image is decoration of a widget, not content.
bool IsChrome(std::string_view name) {
    return IsOneOf(name, std::array<std::string_view, 5>{"Lip", "Shadow", "Glow", "Kit", "Rays"});
}
// Children that are switched off don't count, so an object without any active child also passes.
bool HoldsOnlyArt(const SceneObject& owner) {
    constexpr std::array<std::string_view, 6> Art{"Kit", "Body", "Lip", "Shadow", "Glow", "Face"};
    for (int index = 0; index < owner.ChildCount(); ++index)
        if (owner.Child(index).IsSwitchedOn() && !IsOneOf(owner.Child(index).Name(), Art)) return false;
    return true;
}

// Searches from the object upwards and stops before `stop`. A UiOverhang on the card's scope
// itself therefore doesn't excuse the content on that card.
bool HangsOver(const SceneObject& object, const SceneObject* stop) {
    for (const SceneObject* at = &object; at && at != stop; at = at->Parent())
        if (at->Get<UiOverhang>()) return true;
    return false;
}

// The result is in layout units. Pills and fields are rounded by half their height: 120 pixels at
// 2 pixels per unit give 30. For the other shapes the radius shrinks as the scale grows, so a
// plate at scale 2 has 104.
float CornerRadius(const Piece& piece) {
    switch (piece.Cut.Shape) {
    case KitShape::Pill:
    case KitShape::Field:
        return piece.Outline.Height / piece.PixelsPerUnit / 2;
    case KitShape::Plate:
        return 208 / piece.Cut.Scale;
    default:
        return 101 / piece.Cut.Scale;
    }
}

class CanvasAudit {
public:
    CanvasAudit(Canvas& audited, Report& into) : root(audited.Object()), graphics(audited.Graphics()), result(into) {}

    void Run() {
        for (const Graphic* graphic : graphics)
            if (const Image* image = dynamic_cast<const Image*>(graphic)) Collect(*image);
        result.Cards += static_cast<int>(pieces.size());
        // Visibility is tested here for the place and area checks, while CheckText and CheckMask
        // test it themselves.
        for (const Graphic* graphic : graphics)
            if (IsSeen(*graphic) && !dynamic_cast<const HitArea*>(graphic)) CheckPlace(*graphic);
        for (const Graphic* graphic : graphics)
            if (const Label* label = dynamic_cast<const Label*>(graphic)) CheckText(*label);
        for (const Graphic* graphic : graphics)
            if (const Image* image = dynamic_cast<const Image*>(graphic)) CheckMask(*image);
        for (const Graphic* graphic : graphics)
            if (IsSeen(*graphic) && !dynamic_cast<const HitArea*>(graphic)) CheckArea(*graphic);
    }

private:
    // Keeps a finding once per report. Two findings are the same if kind, path and detail all
    // match, so equal parts with the same path and the same numbers give one entry.
    void Add(const char* kind, std::string path, std::string detail) {
        Finding finding{kind, std::move(path), std::move(detail)};
        if (std::ranges::find(result.Findings, finding) == result.Findings.end())
            result.Findings.push_back(std::move(finding));
    }
    const Piece* PieceOf(const Graphic& graphic) const {
        // The projection turns the stored Image pointer into a Graphic pointer, so that it can be
        // compared with the address of any graphic. The result points into `pieces` and is valid
        // only while nothing is added there.
        const auto piece =
            std::ranges::find(pieces, &graphic, [](const Piece& known) -> const Graphic* { return known.Art; });
        return piece == pieces.end() ? nullptr : &*piece;
    }
    static std::string CardText(const Piece& card) {
        return fmt::format("{} {} card {}", NameOf(card.Cut.Shape), card.Color, card.Path);
    }

    void Collect(const Image& image);
    void CheckPlace(const Graphic& graphic);
    const Piece* CardBelow(const Graphic& graphic, const Piece* own, const Rect& place) const;
    void CheckText(const Label& label);
    void CheckMask(const Image& image);
    void CheckArea(const Graphic& graphic);

    const SceneObject& root;
    const std::vector<Graphic*>& graphics;
    Report& result;
    std::vector<Piece> pieces;
};

void CanvasAudit::Collect(const Image& image) {
    constexpr float SmallestCard = 8; // smaller cards are not checked; in pixels
    const auto cut = UiKit::TryParse(image.Art());
    const std::string& name = image.Object().Name();
    // Lip and shadow are drawn with kit art too, but they are layers of a card and would otherwise
    // count as cards of their own.
    if (!cut || !IsSeen(image) || name == "Lip" || name == "Shadow") return;
    // These shapes don't become pieces, so nothing is measured against them. Images with such art
    // can still be checked as content of another card.
    if (cut->Shape == KitShape::Badge || cut->Shape == KitShape::WellPill || cut->Shape == KitShape::WellBean
        || cut->Shape == KitShape::Fill)
        return;
    Piece piece{.Art = &image, .Cut = *cut, .Color = UiKit::ColorOfSprite(image.Art())};
    // A button's body is a piece, so that its own place can be checked, but CardBelow doesn't
    // accept it as a card for other content.
    piece.IsButton = name == "Body" && image.Object().GetInParents<UiJellyBody>();
    const Rect whole = image.Rect().ScreenRect();
    const float pixels = piece.PixelsPerUnit = PixelsPerUnit(image.Rect(), whole);
    // The art has an empty margin around the drawn shape. Without removing it, every card would
    // seem larger than it looks.
    const float margin = pixels * cut->Padding;
    piece.Outline = Shrunk(whole, margin, margin, margin, margin);
    if (piece.Outline.Width < SmallestCard || piece.Outline.Height < SmallestCard) return;
    const UiKit::Bands hard = UiKit::HardBands(cut->Shape, cut->Scale);
    const float edge = pixels * hard.Edge;
    piece.Hard = Shrunk(piece.Outline, edge, pixels * hard.Bottom, edge, edge);
    const UiKit::Insets face = UiKit::FaceInsets(cut->Shape, cut->Scale);
    piece.Face =
        Shrunk(piece.Outline, pixels * face.Left, pixels * face.Bottom, pixels * face.Right, pixels * face.Top);

    const SceneObject* parent = image.Object().Parent();
    // An image without a parent is its own owner.
    piece.Owner = piece.Scope = parent ? parent : &image.Object();
    piece.Path = PathOf(*piece.Owner, root);
    // If the card's object holds only its art, the card's content lies next to that object, below the same parent.
    const SceneObject* above = piece.Owner->Parent();
    const RectTransform* around = above ? above->Get<RectTransform>() : nullptr;
    // The size limit keeps a whole page from becoming the scope of a small card on it. For a card
    // of 400 x 200 pixels (80,000), the parent may cover up to 100,000 square pixels.
    if (around && HoldsOnlyArt(*piece.Owner) && Area(around->ScreenRect()) <= 1.25f * Area(piece.Outline))
        piece.Scope = above;
    pieces.push_back(std::move(piece));
}

// Finds the smallest card that holds the center of `place` and whose scope contains the graphic,
// because with nested cards the innermost one is what the content lies on. Returns null if there
// is none. `own` is the graphic's own piece, or null if it isn't a card.
const Piece* CanvasAudit::CardBelow(const Graphic& graphic, const Piece* own, const Rect& place) const {
    const Piece* smallest = nullptr;
    for (const Piece& piece : pieces) {
        // Kit art that isn't a piece and sits directly in the card's owner is another layer of the
        // same card, not content on it.
        const bool isLayer = !own && dynamic_cast<const Image*>(&graphic)
                             && UiKit::TryParse(static_cast<const Image&>(graphic).Art())
                             && graphic.Object().Parent() == piece.Owner;
        // Only a graphic that is larger in both directions counts as a background. On a card of
        // 300 x 100 pixels, one of 320 x 90 is still checked, and its ends are found to stick out,
        // while one of 320 x 120 is passed over.
        const bool isLarger = place.Width > piece.Outline.Width + 1 && place.Height > piece.Outline.Height + 1;
        if (&piece == own || piece.IsButton || piece.Owner->IsBelow(graphic.Object()) || isLayer || isLarger
            || !piece.Outline.Contains(place.Center()) || !graphic.Object().IsBelow(*piece.Scope))
            continue;
        if (!smallest || Area(piece.Outline) < Area(smallest->Outline)) smallest = &piece;
    }
    return smallest;
}

// Gives at most one finding for each graphic: the lip is tested first, then the other edges, and
// only then the flat face, which leads to a mere note.
void CanvasAudit::CheckPlace(const Graphic& graphic) {
    ++result.Graphics;
    const Piece* own = PieceOf(graphic);
    const SceneObject& object = graphic.Object();
    if (!own && IsChrome(object.Name())) return;
    const bool isBody = own && own->IsButton;
    // Within a button, only the body is compared with the card below. Its label and icons are left
    // out.
    if (!isBody && object.GetInParents<UiButton>()) return;

    Rect place = graphic.Rect().ScreenRect();
    if (own) {
        place = own->Outline;
    } else if (const Label* label = dynamic_cast<const Label*>(&graphic)) {
        if (!HasInk(*label)) return;
        // Measure only the letters: the label's rectangle may be larger than the card.
        place = label->Rect().ScreenRect(InkOf(*label));
    } else if (const Image* image = dynamic_cast<const Image*>(&graphic)) {
        place = image->Rect().ScreenRect(InkOf(*image));
    }
    // Parts cut off by clip areas can't be seen, so only the remaining rectangle is compared. It
    // is empty if nothing remains.
    const std::optional<Rect> seen = Clipped(object, place);
    const Piece* card = seen ? CardBelow(graphic, own, *seen) : nullptr;
    // Strips thinner than 3 units, such as divider lines, are not checked.
    if (!card || std::min(seen->Width, seen->Height) < 3 * card->PixelsPerUnit) return;
    if (HangsOver(object, card->Scope)) {
        ++result.AllowedOverhangs;
        return;
    }
    const float pixels = card->PixelsPerUnit, tolerance = Tolerance * pixels;
    // Holds how far the content reaches past the hard area on each side, in pixels. With 2 pixels
    // per unit, 6 pixels at the bottom are 3 units and give a LIP finding, while 3 pixels are
    // exactly the tolerance and pass.
    Sides hard = Beyond(*seen, card->Hard);
    if (hard.Bottom > tolerance)
        return Add("LIP", PathOf(object, root),
                   fmt::format("{} units into the 3D lip of {}", Number(hard.Bottom / pixels), CardText(*card)));
    hard.Bottom = 0;
    if (hard.Any(tolerance))
        return Add("EDGE", PathOf(object, root),
                   fmt::format("over the shell / {} ({}) of {}", card->Cut.Shape == KitShape::Plate ? "rim" : "bevel",
                               hard.Text(tolerance, pixels), CardText(*card)));
    const Sides face = Beyond(*seen, card->Face);
    // Notes go straight into the report: they aren't counted as findings, and equal ones are kept.
    if (face.Any(tolerance))
        result.Notes.push_back(
            {"face", PathOf(object, root),
             fmt::format("outside the flat face ({}) of {}", face.Text(tolerance, pixels), CardText(*card))});
}

void CanvasAudit::CheckText(const Label& label) {
    // Skip texts in input fields: they may be too long, because these fields scroll.
    if (!IsSeen(label) || !HasInk(label) || label.Object().GetInParents<InputField>()) return;
    // The label's rectangle and its ink are compared in the label's own units, so the scale on the
    // screen doesn't matter here. Sides of 1 unit or less are taken as having no set size and are
    // skipped.
    const Vec2 room = label.Rect().Size();
    const Rect ink = InkOf(label);
    const std::string path = PathOf(label.Object(), root);
    if (label.IsTruncated()) return Add("TEXT", path, fmt::format("truncated \"{}\"", Sample(label)));
    if (room.x > 1 && ink.Width > room.x + 2) {
        std::string detail =
            fmt::format("\"{}\" is {} wide in a {} rect", Sample(label), Number(ink.Width), Number(room.x));
        if (label.Style().AutoSize)
            detail +=
                fmt::format(" (auto-size at {}, min {})", Number(label.ShownSize()), Number(label.Style().MinSize));
        return Add("TEXT", path, std::move(detail));
    }
    // Height is tested only for texts of several lines. The allowance grows with the letters: 14
    // units at size 40, but never less than 6, which applies at size 12.
    if (room.y > 1 && label.LineCount() > 1 && ink.Height > room.y + std::max(6.0f, 0.35f * label.ShownSize()))
        Add("TEXT", path,
            fmt::format("\"{}\" is {} tall in a {} rect ({} lines)", Sample(label), Number(ink.Height), Number(room.y),
                        label.LineCount()));
}

// Compares the rounded corners of a masked picture with those of the smallest card around it.
// Unlike CardBelow, this accepts buttons as frames. A mask whose art name ReadMask can't interpret
// is skipped.
void CanvasAudit::CheckMask(const Image& image) {
    const PictureMask* mask = image.Object().Get<PictureMask>();
    if (!mask || !mask->IsActive() || !IsSeen(image) || !image.Art()) return;
    const auto shape = ReadMask(image.Art()->Name());
    if (!shape) return;
    const Rect place = image.Rect().ScreenRect();
    const Piece* frame = nullptr;
    for (const Piece& piece : pieces)
        if (piece.Outline.Contains(place.Center()) && image.Object().IsBelow(*piece.Scope)
            && (!frame || Area(piece.Outline) < Area(frame->Outline)))
            frame = &piece;
    if (!frame) return;

    const float pixels = frame->PixelsPerUnit, frameRadius = CornerRadius(*frame);
    const UiKit::Bands hard = UiKit::HardBands(frame->Cut.Shape, frame->Cut.Scale);
    // Gaps between picture and frame in layout units; a negative one means that the picture
    // reaches past the frame. The bottom gap is counted from the upper edge of the lip, because
    // that is where the visible frame ends.
    const float left = (place.X - frame->Outline.X) / pixels, right = (frame->Outline.XMax() - place.XMax()) / pixels;
    const float top = (frame->Outline.YMax() - place.YMax()) / pixels;
    const float bottom = (place.Y - frame->Outline.Y) / pixels - hard.Bottom;
    // No corner can be rounder than half the shorter side, so this caps the expected radius as
    // well.
    const float largest = std::min(place.Width, place.Height) / PixelsPerUnit(image.Rect(), place) / 2;

    // Whether the picture is round, with no corners to compare.
    const bool isPorthole = std::min(shape->Top, shape->Bottom) > largest - 1;
    std::vector<std::string> issues;
    const auto corner = [&](const char* name, float across, float along, float radius) {
        if (isPorthole) return;
        const float inset = (across + along) / 2;
        // Skip corners that are far from the frame's own corner.
        if (inset < 0 || std::max(across, along) > 0.8f * frameRadius) return;
        // Two curves run parallel if the inner radius is the outer one minus the gap. With a frame
        // radius of 40 and gaps of 10 and 14, the inset is 12 and the expected radius 28: a mask
        // with 30 passes, one with 33 is reported.
        const float concentric = std::min(std::max(frameRadius - inset, 0.0f), largest);
        if (std::abs(radius - concentric) > 2.5f)
            issues.push_back(fmt::format("{} radius {}, concentric with the frame would be {}", name, Number(radius),
                                         Number(concentric)));
    };
    corner("top-left", left, top, shape->Top);
    corner("top-right", right, top, shape->Top);
    corner("bottom-left", left, bottom, shape->Bottom);
    corner("bottom-right", right, bottom, shape->Bottom);
    // This also applies to round pictures. The bottom is left out, because its gap is measured
    // from the lip and not from the outline.
    if (std::min({left, right, top}) < hard.Edge - 0.5f)
        issues.push_back(fmt::format("over the frame's shell / bevel (left {}, right {}, top {})", Number(left),
                                     Number(right), Number(top)));
    if (!issues.empty())
        Add("MASK", PathOf(image.Object(), root),
            fmt::format("{} in {} {} {}", fmt::join(issues, "; "), NameOf(frame->Cut.Shape), frame->Color,
                        frame->Path));
}

// A card is checked only for too much green, any other graphic only for being a backdrop that ends
// too early.
void CanvasAudit::CheckArea(const Graphic& graphic) {
    const Vec2 screen(Display::Width(), Display::Height());
    if (const Piece* piece = PieceOf(graphic)) {
        if (piece->Color != "Green") return;
        const Vec2 size = piece->Outline.Size() / piece->PixelsPerUnit;
        const bool isButton = piece->Owner->GetInParents<UiButton>();
        if (UiKit::IsLargeGreenArea(size, isButton))
            Add("GREEN", piece->Path,
                fmt::format("CTA green over {} x {} units ({:.1f} % of the screen) ({})", Number(size.x),
                            Number(size.y), Area(piece->Outline) / (screen.x * screen.y) * 100,
                            isButton ? "button" : "card / background"));
        return;
    }
    const Color tint = graphic.Tint();
    const Rect place = graphic.Rect().ScreenRect();
    // The weighted sum is the brightness of the tint. A tint of (0.1, 0.1, 0.2) gives about 0.11
    // and counts as dark, if it is opaque enough to dim what lies behind it.
    const bool isDim = tint.A >= 0.2f && 0.299f * tint.R + 0.587f * tint.G + 0.114f * tint.B < 0.3f;
    // Only something that spans at least 90 % of both sides is taken for a backdrop; on a screen
    // of 1080 x 1920 that is 972 x 1728 pixels. Smaller dark panels may end anywhere.
    if (!isDim || place.Width < 0.9f * screen.x || place.Height < 0.9f * screen.y) return;
    const float right = screen.x - place.XMax(), top = screen.y - place.YMax();
    // A gap is negative where the backdrop reaches past the screen, which is fine. Up to 1 pixel
    // is allowed for rounding.
    if (std::max({place.X, place.Y, right, top}) > 1)
        Add("COVER", PathOf(graphic.Object(), root),
            fmt::format("dim / backdrop stops short of the screen edge ({}, {}, {}, {} px left / bottom / right / top)",
                        Number(place.X), Number(place.Y), Number(right), Number(top)));
}
} // namespace

// The kind is padded to 8 characters, so that the paths line up below each other in a list.
std::string Finding::ToString() const { return fmt::format("{:<8}{} - {}", Kind, Path, Detail); }

Report UiLayoutAudit::ScanAll() {
    Report result;
    for (Canvas* canvas : Canvas::All()) Scan(*canvas, result);
    return result;
}

void UiLayoutAudit::Scan(Canvas& canvas, Report& result) { CanvasAudit(canvas, result).Run(); }
