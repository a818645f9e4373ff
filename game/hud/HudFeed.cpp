/*
 * Shows messages in a fixed ring of lines whose position in the array is also their place on the
 * screen. Add reuses the last line for the new text and puts it first, which gives all others a
 * place further down. Tick then slides them there, and the new line stays invisible until the one
 * below has cleared its space.
 */
#include "game/hud/HudFeed.h"

#include "engine/ui/CanvasGroup.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float ShownSeconds = 3.5f;
constexpr float Top = 122, Spacing = 50; // layout units: from the upper edge to the newest line, and from line to line
constexpr float Height = 42, Narrowest = 140, Widest = 480, Air = 44; // Air: total space left and right of the text

float PlaceOf(int line) { return -Top - Spacing * static_cast<float>(line); }
} // namespace

HudFeed::HudFeed(RectTransform& root) {
    for (int number = 0; number < Lines; ++number) {
        const HudPieces::Pill pill = HudPieces::AddPill(
            fmt::format("Feed{}", number), root, UiArt::Dark,
            {.Anchor = Ui::TopRight, .Pivot = Ui::Right, .Position = {-30, PlaceOf(number)}, .Size = {260, Height}});
        Label& text = Ui::CreateFillLabel("Text", pill.Root, {},
                                          {UiTheme::BodyOnDark(), 24, {TextAlign::Center, TextAnchor::Geometry}, 0.4f});
        text.Rect().SetOffsets({Air / 2 - 4, pill.Lift}, {4 - Air / 2, pill.Lift});
        lines[static_cast<std::size_t>(number)] = {&pill.Root, &pill.Root.Object().Add<CanvasGroup>(), &text};
        pill.Root.Object().SetActive(false);
    }
}

void HudFeed::Add(std::string_view text) {
    // Turns A B C D into D A B C. If all lines are in use, the oldest message gives way.
    std::rotate(lines.begin(), lines.end() - 1, lines.end());
    Line& line = lines.front();
    line.Left = ShownSeconds;
    // The style comes before the measuring below, because the width of the text depends on it.
    line.Text->Restyle(LocalizedText::ApplyLanguage);
    line.Text->SetText(text);
    line.Root->SetSizeDelta({Clamp(line.Text->PreferredSize().x + Air, Narrowest, Widest), Height});
    line.Waits = true;
    line.Fade->SetAlpha(0);
    line.Root->Object().SetActive(true);
    // Puts the line in its place at once, and shows it right away if nothing is in the way.
    Tick(0);
}

bool HudFeed::HasRoom(int number) const {
    for (int below = number + 1; below < Lines; ++below) {
        const Line& line = lines[static_cast<std::size_t>(below)];
        // Only the nearest visible line counts. For the top place it must be below -122 - 42 =
        // -164; its own goal is -172. Height must therefore stay smaller than Spacing, or the new
        // line would never appear.
        if (line.Left > 0 && !line.Waits) return line.Root->Position().y < PlaceOf(number) - Height;
    }
    return true;
}

void HudFeed::Clear() {
    for (Line& line : lines) {
        line.Left = 0;
        line.Root->Object().SetActive(false);
    }
}

void HudFeed::Tick(float dt) {
    for (int number = 0; number < Lines; ++number) {
        Line& line = lines[static_cast<std::size_t>(number)];
        if (line.Left <= 0) continue;
        // The time also runs while the line waits, so in a quick series some messages are seen for
        // less than ShownSeconds.
        line.Left -= dt;
        line.Root->Object().SetActive(line.Left > 0);
        if (line.Waits) {
            line.Root->SetPosition({line.Root->Position().x, PlaceOf(number)});
            line.Root->SetScale(1.2f);
            if (!HasRoom(number)) continue;
            line.Waits = false;
        }
        // Above 1 until the last half second, then fading: 0.25 s left gives an alpha of 0.5.
        line.Fade->SetAlpha(2 * line.Left);
        line.Root->SetScale(HudPieces::Settle(line.Root->Scale().x, 1, 14, dt));
        const Vec2 now = line.Root->Position();
        line.Root->SetPosition({now.x, HudPieces::Settle(now.y, PlaceOf(number), 18, dt)});
    }
}
