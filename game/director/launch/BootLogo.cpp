/*
 * Builds two lines of text out of separate letters and animates each one falling into place. Build
 * writes the title and then the tagline, giving each letter a home position and a start time on
 * the screen's clock. Each frame, Update passes the letters through Drop, reports once when they
 * have all landed, and then moves, scales and fades the whole logo by launch stage. WriteTagline
 * can run again later; isComplete stays set, so the new letters land without sound or a second
 * report.
 */
#include "game/director/launch/BootLogo.h"

#include "engine/base/Unicode.h"
#include "engine/ui/CanvasGroup.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr std::string_view Title = "FIZZET";
constexpr Color TitleColors[] = {{1, 0.38f, 0.68f},     {1, 0.56f, 0.16f}, {1, 0.82f, 0.16f},
                                 {0.42f, 0.86f, 0.26f}, {0.3f, 0.74f, 1},  {0.66f, 0.46f, 1}};
// Duration of a letter's pop. Its fall ends earlier, after 80 percent of this time, about 0.34 s.
constexpr float FlySeconds = 0.42f;
constexpr float TaglineStart = 1.48f; // seconds until the tagline's first letter appears
constexpr float WidestLine = 1240;    // width to which a longer line is shrunk, in layout units
// Overlap of two letters and width of a space, relative to the font size.
constexpr float Overlap = -0.012f, Space = 0.32f;

TextLook BackLook() {
    TextLook look = TextLook::Plain(UiFont::Display, UiTheme::PurpleDeep);
    look.Dilate = 0.34f;
    look.Shadow = {0.11f, 0.03f, 0.33f}; // an opaque shadow, because the letters overlap
    look.ShadowOffset = {0, -0.8f};
    look.ShadowDilate = 0.493f;
    look.ShadowSoftness = 0.04f;
    return look;
}

TextLook TitleLook(Color color) {
    TextLook look = TextLook::Plain(UiFont::Display, Color::White);
    look.Dilate = look.OutlineWidth = 0.1f;
    look.Outline = {1, 1, 1, 0.95f};
    return look.WithGradient(Lerp(color, Color::White, 0.45f), color);
}

TextLook TaglineLook() {
    return TextLook::Plain(UiFont::Display, Color::White).WithGradient(Color::White, {0.8f, 0.84f, 1});
}

// Looks at the first character alone. That is enough because a piece is either one character or a
// run from Words that holds one kind.
bool IsSpace(std::string_view piece) {
    std::size_t place = 0;
    return Unicode::IsWhiteSpace(Unicode::Next(piece, place));
}

// Splits a text into words and the spaces between them.
std::vector<std::string_view> Words(std::string_view text) {
    // The views point into `text`, which must outlive them. A run grows by lengthening its last
    // view, which works because the characters follow each other in memory. "ab  c" gives "ab",
    // two spaces as one piece, and "c".
    std::vector<std::string_view> words;
    for (const std::string_view letter : Unicode::Characters(text))
        if (!words.empty() && IsSpace(words.back()) == IsSpace(letter))
            words.back() = {words.back().data(), words.back().size() + letter.size()};
        else
            words.push_back(letter);
    return words;
}

struct LogoPlace {
    float Y, Scale, Alpha;
};
// Gives the logo's resting height, scale and alpha for a stage. Each stage up to the reveal begins
// where the one before it ends, so that the logo doesn't jump.
LogoPlace PlaceAt(const BootMoment& moment) {
    constexpr float Middle = 150, OverCard = 332, SmallScale = 0.48f;
    const float time = moment.StageTime, settled = UiAnim::EaseOutCubic(2 * time);
    switch (moment.Stage) {
    case BootStage::Splash:
        return {110, 1, 1};
    case BootStage::Loading:
        // Starts at 110, the height used during the splash, and rises to 150.
        return {Middle - 40 * (1 - settled), 1, 1};
    case BootStage::NamePick:
        return {Lerp(Middle, OverCard, settled), Lerp(1.0f, SmallScale, settled), 1};
    case BootStage::Revealing:
        // HasCard tells whether the logo had moved up above the name card, and so from which place
        // and size it swells by 8 percent and fades out.
        return {moment.HasCard ? OverCard : Middle,
                (moment.HasCard ? SmallScale : 1) * (1 + 0.08f * UiAnim::EaseOutCubic(time / 0.3f)),
                1 - Clamp01(time / 0.28f)};
    default:
        return {Middle, 1, 1};
    }
}
} // namespace

void BootLogo::Build(RectTransform& content) {
    logo = Ui::CreateRect("Logo", content, {.Position = {0, 110}});
    group = logo->Object().Add<CanvasGroup>();
    group->SetCatchesPointers(false);
    // Backs and faces lie in separate layers, so that a letter's wide dark back doesn't cover the
    // face of its overlapping neighbour.
    back = Ui::CreateRect("Back", *logo, {});
    front = Ui::CreateRect("Front", *logo, {});
    title = Write(Unicode::Characters(Title),
                  {.Size = 236,
                   .Y = 84,
                   .Wave = 9,
                   .Height = 190,
                   .Start = 0.98f,
                   .Step = 0.075f,
                   .FirstNumber = 0,
                   .IsTitle = true},
                  false);
    // Comes after the title, because the tagline's numbering continues from the title's letter
    // count.
    WriteTagline(TaglineStart);
}

void BootLogo::WriteTagline(float start) {
    for (const Letter& letter : tagline)
        for (const auto& part : {letter.Front, letter.Back}) part->Object().Destroy();
    const LanguageInfo* language = Loc::Current();
    const bool rightToLeft = language && language->RightToLeft;
    const std::string text = Loc::Get("brand.tagline");
    // Right-to-left text is split into words, as single letters would lose their joined forms.
    // There are fewer pieces then, so the step between them is longer.
    tagline = Write(rightToLeft ? Words(text) : Unicode::Characters(text),
                    {.Size = 92,
                     .Y = -78,
                     .Wave = 0,
                     .Height = 60, // the tagline's letters start below the title, so that they don't fall through it
                     .Start = start,
                     .Step = rightToLeft ? 0.16f : 0.045f,
                     .FirstNumber = static_cast<int>(title.size()),
                     .IsTitle = false},
                    rightToLeft);
}

// Works in two passes: the first creates the letters at full size and measures the line, the
// second shrinks the line if needed and centres it. Spaces widen the line and use up a time step,
// but get no Letter, so `middles` runs parallel to `letters` and not to `pieces`.
std::vector<BootLogo::Letter> BootLogo::Write(const std::vector<std::string_view>& pieces, const Line& line,
                                              bool rightToLeft) {
    std::vector<Letter> letters;
    std::vector<float> middles; // each letter's centre, measured from the start of the line
    const float overlap = Overlap * line.Size;
    // Cancels the overlap added before the first piece, so that the line starts at 0.
    float end = -overlap;
    for (std::size_t index = 0; index < pieces.size(); ++index) {
        float width = Space * line.Size;
        if (!IsSpace(pieces[index])) {
            letters.push_back(AddLetter(pieces[index], static_cast<int>(index), line));
            width = letters.back().Front->Object().Get<Label>()->PreferredSize().x;
            middles.push_back(end + overlap + width / 2);
        }
        end += overlap + width;
    }
    const float fit = std::min(1.0f, WidestLine / std::max(end, 1.0f));
    for (std::size_t index = 0; index < letters.size(); ++index) {
        Letter& letter = letters[index];
        letter.Home.x = (rightToLeft ? -fit : fit) * (middles[index] - end / 2);
        for (const auto& part : {letter.Front, letter.Back})
            Ui::SetFontSize(*part->Object().Get<Label>(), fit * line.Size, 1);
    }
    return letters;
}

BootLogo::Letter BootLogo::AddLetter(std::string_view piece, int place, const Line& line) {
    const auto add = [&](RectTransform& layer, const TextLook& look) {
        Label& label = Ui::CreateLabel(std::string(piece), layer, piece, {look, line.Size}, {});
        // Must come before the label is measured, since the language's style can change its size.
        if (!line.IsTitle) label.Restyle(LocalizedText::ApplyLanguage);
        label.Rect().SetSizeDelta(label.PreferredSize() + 0.2f * line.Size);
        // Hides the letter until its start time, because Drop leaves it untouched before then.
        label.Rect().SetScale(0);
        return Ref(label.Rect());
    };
    const int number = line.FirstNumber + place;
    Letter letter;
    letter.Front = add(*front, line.IsTitle ? TitleLook(TitleColors[place % 6]) : TaglineLook());
    letter.Back = add(*back, BackLook());
    letter.Home.y = line.Y + (place % 2 ? -line.Wave : line.Wave);
    letter.Start = line.Start + static_cast<float>(place) * line.Step;
    letter.Height = line.Height;
    letter.Sink = 0.36f * line.Size;
    // The remainder varies the angle between 14 and 25 degrees and the number's parity flips its
    // direction: the title's first four letters get -14, 21, -16 and 23.
    letter.Spin = (number % 2 ? 1.0f : -1.0f) * static_cast<float>(14 + 7 * place % 12);
    letter.Number = number;
    return letter;
}

void BootLogo::Update(const BootMoment& moment) {
    bool landed = true;
    for (std::vector<Letter>* line : {&title, &tagline})
        for (Letter& letter : *line) {
            Drop(letter, moment);
            landed &= letter.Landed;
        }
    const LogoPlace place = PlaceAt(moment);
    // Runs a single time, after the letters have been moved for this frame. The flag is set before
    // the callback runs.
    if (landed && !isComplete) {
        isComplete = true;
        Punch(3.2f);
        if (Completed) Completed({0, place.Y + 20});
    }
    punch.Step(1, 260, 9, moment.Step);
    logo->SetPosition(Vec2(0, place.Y) + moment.Shake);
    logo->SetScale(place.Scale * punch.Value);
    group->SetAlpha(place.Alpha);
}

void BootLogo::Drop(Letter& letter, const BootMoment& moment) {
    // Not clamped: values above 1 go on to drive the idle sway.
    const float flown = (moment.Time - letter.Start) / FlySeconds;
    if (flown <= 0) return;
    const float fall = UiAnim::EaseOutCubic(1.25f * flown), aloft = 1 - fall;
    if (1.25f * flown >= 1 && !letter.Landed) {
        letter.Landed = true;
        letter.Squash.Velocity -= 7;
        // Play a sound for each letter that lands, but not when the tagline is written again after a language change.
        if (!isComplete) Sfx::Play(SfxId::LogoLand, 0.7f, 0.95f + 0.05f * static_cast<float>(letter.Number));
    }
    const float pop = 0.35f + 0.65f * UiAnim::EaseOutBack(flown, 2.4f);
    // The lower limit keeps the letter from flipping over and the square root below from reaching
    // zero.
    const float squash = std::max(0.5f, letter.Squash.Step(1, 380, 10, moment.Step));
    // The idle motion grows from nothing at the end of the pop to full strength one FlySeconds
    // later, so it doesn't start with a jerk.
    const float sway = Clamp01(flown - 1), number = static_cast<float>(letter.Number);
    // Each letter lags 0.55 radians behind the one before, so the bobbing runs along the line as a
    // wave.
    const float bob = 6 * sway * std::sin(2.3f * moment.Time - 0.55f * number);
    for (const auto& part : {letter.Front, letter.Back}) {
        // A flattened letter also widens: a squash of 0.64 gives 0.64 of the height and 1.25 times
        // the width.
        part->SetScale({pop / std::sqrt(squash), pop * squash});
        // Lowers the letter's centre as it flattens, so that it seems to be pressed down from
        // above. For the title, a squash of 0.64 lowers it by about 31 units.
        part->SetPosition(letter.Home + Vec2(0, aloft * letter.Height + bob - (1 - squash) * letter.Sink));
        part->SetRotation(2.2f * sway * std::sin(1.7f * moment.Time + 1.1f * number) + aloft * letter.Spin);
    }
}
