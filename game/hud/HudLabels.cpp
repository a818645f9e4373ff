/*
 * Draws short texts over points of the scene with a pool of reused labels. Pop() and Tag() take a
 * label, style it and place it at once. Tick() ages the texts and switches off those that are
 * over, and Follow() projects the points of the rest again with the current camera. Tick() also
 * advances the frame counter that shows when the calls of Tag() have stopped.
 */
#include "game/hud/HudLabels.h"

#include "engine/render/Camera.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>

namespace {
constexpr float PopSeconds = 0.95f, FadeSeconds = 0.3f, PopInSeconds = 0.22f, TagInSeconds = 0.25f;
constexpr float Rise = 70, FontSize = 44; // layout units: how far texts rise, and their size
constexpr float Headline = 118;           // layout units at the top that clock and player count cover
} // namespace

HudLabels::HudLabels(RectTransform& root) : layer(&Ui::CreateRect("WorldLabels", root, {})) { Ui::Stretch(*layer); }

// Prefers an inactive text, then a new label while the pool is below PoolSize, then the oldest
// rising text. With 24 active tags it adds a label rather than drop one. The reference holds until
// the next call, which may grow the vector.
HudLabels::Text& HudLabels::Take() {
    const auto free = std::ranges::find(texts, false, &Text::Active);
    if (free != texts.end()) return *free;
    if (texts.size() >= PoolSize) {
        Text* oldest = nullptr;
        for (Text& text : texts)
            if (text.Tag == 0 && (!oldest || text.Age > oldest->Age)) oldest = &text;
        if (oldest) return *oldest;
    }
    Label& label = Ui::CreateLabel("Label", *layer, {}, {UiTheme::TitleLook(), FontSize}, {.Size = {320, 90}});
    return texts.emplace_back(Text{.Shown = &label});
}

void HudLabels::Dress(Text& text, std::string_view words, Color color) {
    if (color != text.Tone) UiFonts::Apply(*text.Shown, HudPieces::Shout(color, {0.3f, 0.22f, 0.3f}, 0.55f));
    text.Tone = color;
    if (words == text.Shown->Text()) return;
    text.Shown->Restyle(LocalizedText::ApplyLanguage);
    text.Shown->SetText(words);
}

void HudLabels::Pop(Vec3 point, std::string_view words, Color color, float size) {
    Text& text = Take();
    // Tone is kept with the label because it describes the style the label still has. Dress()
    // would otherwise apply the same style again.
    text = {.Shown = text.Shown, .Point = point, .Size = size, .Active = true, .Tone = text.Tone};
    Dress(text, words, color);
    text.Shown->Object().SetActive(true);
    Place(text);
}

// The id must not be 0, which marks rising texts.
void HudLabels::Tag(int id, Vec3 point, std::string_view words, Color color, float size) {
    const auto known = std::ranges::find_if(texts, [id](const Text& text) { return text.Active && text.Tag == id; });
    const bool isNew = known == texts.end();
    Text& text = isNew ? Take() : *known;
    if (isNew) text = {.Shown = text.Shown, .Tag = id, .Active = true, .Tone = text.Tone};
    Dress(text, words, color);
    text.Point = point;
    text.Size = size;
    text.LastTold = frame;
    text.Shown->Object().SetActive(true);
    Place(text);
}

void HudLabels::Clear() {
    for (Text& text : texts) {
        text.Active = false;
        text.Shown->Object().SetActive(false);
    }
}

void HudLabels::Tick(float dt) {
    for (Text& text : texts) {
        if (!text.Active) continue;
        text.Age += dt;
        // A tag outlives one Tick() without a new call: told in frame 5, it stays in ticks 5 and 6
        // and goes in tick 7, where the difference is 2.
        text.Active = text.Tag == 0 ? text.Age < PopSeconds : frame - text.LastTold <= 1;
        text.Shown->Object().SetActive(text.Active);
    }
    ++frame;
}

void HudLabels::Follow() {
    for (Text& text : texts)
        if (text.Active) Place(text);
}

void HudLabels::Place(Text& text) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    RectTransform& rect = text.Shown->Rect();
    const Vec3 pixel = camera->ToScreen(text.Point);
    if (pixel.z <= 0) return rect.SetScale(0); // hides a text whose point is behind the camera
    const bool rises = text.Tag == 0;
    // The rise slows down: at half of PopSeconds, left is 0.5 and the text is 70 * (1 - 0.25) =
    // 52.5 units up.
    const float left = rises ? 1 - Clamp01(text.Age / PopSeconds) : 1;
    Vec2 place = layer->FromScreen(Vec2(pixel)) + Vec2(0, Rise * (1 - left * left));
    // Tags stay below the clock, so that players can always read them.
    if (!rises) place.y = std::min(place.y, (layer->Size().y - FontSize) / 2 - Headline);
    rect.SetPosition(place);
    rect.SetScale(text.Size
                  * (rises ? UiAnim::EaseOutBack(text.Age / PopInSeconds, 2.4f)
                           : UiAnim::EaseOutBack(text.Age / TagInSeconds, 1.9f)));
    text.Shown->SetTint(text.Shown->Tint().WithAlpha(rises ? Clamp01((PopSeconds - text.Age) / FadeSeconds) : 1));
}
