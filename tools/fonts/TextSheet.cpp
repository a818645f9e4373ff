// Paints a sheet of labels in all languages, to check the text rendering by eye:
//     text_sheet languages|oddities <picture.png> [<scale>]
#include "engine/text/TextLayout.h"

#include <png.h>

#include <cstdio>
#include <cstdlib>

namespace {
// Pass multiplies the dilations and Width by a quarter of the distance field's range. Label takes
// Drop and Softness as shares of 0.12 of the font size.
struct Look {
    Color Top{1, 1, 1}, Bottom{1, 1, 1};
    Color Stroke{0, 0, 0, 0}, Shadow{0, 0, 0, 0};
    float Dilate = 0, Width = 0, Drop = 0, ShadowDilate = 0, Softness = 0; // shader units
};

// An image in memory whose row 0 is at the bottom, as in the layouts' coordinates. Box takes
// pixels, while Label takes a corner in layout units and scales it itself.
class Picture {
public:
    Picture(int width, int height, Color back)
        : width(width), height(height), pixels(static_cast<std::size_t>(width) * height, back) {}

    void Box(Rect area, Color color) {
        // The far edges are excluded, so boxes that touch don't paint a pixel twice. Mix drops
        // whatever lies outside the picture.
        for (int row = RoundToInt(area.Y); row < RoundToInt(area.YMax()); ++row)
            for (int column = RoundToInt(area.X); column < RoundToInt(area.XMax()); ++column)
                Mix(column, row, color, 1);
    }

    // Shadows and outlines of the whole label are painted first, so that they don't cover neighbouring letters.
    void Label(const TextLayout& layout, const Look& look, Vec2 corner, float scale) {
        const float em = layout.Size() * scale;
        // The drop stays in layout units because Pass scales the corner, but the softness has to
        // be in pixels already, hence em. A drop of 0.4 at size 56 moves the shadow down by 0.4 *
        // 0.12 * 56 = 2.7 units.
        if (look.Shadow.A > 0)
            Pass(layout, corner - Vec2(0, look.Drop * 0.12f * layout.Size()), scale, look.ShadowDilate,
                 look.Softness * 0.12f * em, look.Shadow, look.Shadow);
        // The stroke is a wider copy of the letters, and the narrower face painted over it leaves
        // a band of Width on both sides of the dilated outline.
        if (look.Width > 0) Pass(layout, corner, scale, look.Dilate + look.Width, 0, look.Stroke, look.Stroke);
        Pass(layout, corner, scale, look.Dilate - look.Width, 0, look.Top, look.Bottom);
    }

    bool Save(const char* file) const {
        std::vector<std::uint8_t> bytes;
        // PNG files start with the top row, so the rows are written in reverse.
        for (int row = height - 1; row >= 0; --row)
            for (int column = 0; column < width; ++column) {
                const Color32 pixel(pixels[static_cast<std::size_t>(row) * width + column]);
                bytes.insert(bytes.end(), {pixel.R, pixel.G, pixel.B});
            }
        // libpng needs the unused fields to be zero, above all its opaque pointer.
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        image.width = static_cast<png_uint_32>(width);
        image.height = static_cast<png_uint_32>(height);
        image.format = PNG_FORMAT_RGB;
        // A row stride of 0 tells libpng that the rows follow each other without padding, as they
        // do in bytes.
        return png_image_write_to_file(&image, file, 0, bytes.data(), 0, nullptr) != 0;
    }

private:
    // Alpha only scales the share. The target colour is made opaque, so an opaque background stays
    // opaque.
    void Mix(int column, int row, Color color, float share) {
        if (column < 0 || row < 0 || column >= width || row >= height) return;
        Color& pixel = pixels[static_cast<std::size_t>(row) * width + column];
        pixel = Lerp(pixel, color.WithAlpha(1), share * color.A);
    }

    // Paints one layer of all glyphs from their distance fields. Grow is in shader units and moves
    // the outline outward if positive; softness is in pixels.
    void Pass(const TextLayout& layout, Vec2 corner, float scale, float grow, float softness, Color top, Color bottom) {
        for (const LaidGlyph& glyph : layout.Glyphs()) {
            const GlyphPicture& picture = Glyphs::Get(glyph.Picture);
            // Glyphs that aren't ready are left out silently, so callers run Glyphs::Finish before
            // Label. Pictures without width have nothing to paint.
            if (!picture.Ready || picture.Width == 0) continue;
            const Vec2 low = (corner + glyph.Quad.Min()) * scale, size = glyph.Quad.Size() * scale;
            const float reach = 0.48f * glyph.Size * scale; // pixels between the distance field's values 0 and 1
            for (int row = static_cast<int>(low.y); row <= static_cast<int>(low.y + size.y); ++row)
                for (int column = static_cast<int>(low.x); column <= static_cast<int>(low.x + size.x); ++column) {
                    // The pixel's centre as a fraction of the glyph's quad, 0 to 1 on both axes.
                    Vec2 place = (Vec2(column, row) + 0.5f - low) / size;
                    // Slants the letter by reading further left the higher the pixel is above the
                    // baseline. At 10 units up, the letter moves 2 units to the right; below the
                    // baseline it moves left. Dividing by the quad's width turns pixels into a
                    // fraction.
                    if (glyph.Slanted)
                        place.x -= ((static_cast<float>(row) + 0.5f) / scale - corner.y - glyph.Baseline) * 0.2f * scale
                                   / size.x;
                    // The loops include the pixels at both ends, whose centres may lie just
                    // outside the quad.
                    if (place.x < 0 || place.y < 0 || place.x > 1 || place.y > 1) continue;
                    // The signed distance to the moved outline in pixels, positive inside. At size
                    // 56 and scale 1 the reach is 26.9, so a grow of 0.5 adds 0.125 * 26.9 = 3.4
                    // pixels.
                    const float depth = (Sample(picture, place) - 0.5f + grow * 0.25f) * reach;
                    // The floor of 0.5 gives hard edges a ramp of one pixel, from depth -0.5 to
                    // 0.5, which smooths them. A softness of 1.6 spreads the ramp over 3.2 pixels.
                    const float share = Clamp01(0.5f + depth / (2 * std::max(0.5f, softness)));
                    // The height above the baseline relative to the glyph's size. The gradient
                    // starts with the bottom colour at 0 and reaches the top colour at 0.7, which
                    // is 39 units up at size 56.
                    const float up =
                        ((static_cast<float>(row) + 0.5f) / scale - corner.y - glyph.Baseline) / glyph.Size;
                    if (share > 0) Mix(column, row, Lerp(bottom, top, up / 0.7f) * glyph.Tint, share);
                }
        }
    }
    // Blends the four nearest texels. Values belong to texel centres, hence the shift by 0.5. The
    // upper limit leaves room for the neighbour: with a width of 32, x ends at 30.999, so column
    // 30 and its neighbour 31 are read.
    static float Sample(const GlyphPicture& picture, Vec2 place) {
        const Vec2 at = glm::clamp(place * Vec2(picture.Width, picture.Height) - 0.5f, Vec2(0),
                                   Vec2(picture.Width, picture.Height) - 1.001f);
        const int column = static_cast<int>(at.x), row = static_cast<int>(at.y);
        const std::uint8_t* texel = &picture.Distance[static_cast<std::size_t>(row) * picture.Width + column];
        const Vec2 share = at - Vec2(column, row);
        const float low = glm::mix(float(texel[0]), float(texel[1]), share.x);
        const float high = glm::mix(float(texel[picture.Width]), float(texel[picture.Width + 1]), share.x);
        return glm::mix(low, high, share.y) / 255.0f;
    }

    int width, height;
    std::vector<Color> pixels;
};

// Dilate and Width are equal, so the face is painted with a grow of 0 and the stroke with 0.5. The
// top colour stays white.
const Look Candy{.Bottom = {0.93f, 0.92f, 0.97f},
                 .Stroke = {0.04f, 0.04f, 0.16f},
                 .Shadow = {0.02f, 0.02f, 0.09f, 0.72f},
                 .Dilate = 0.25f,
                 .Width = 0.25f,
                 .Drop = 0.4f,
                 .ShadowDilate = 0.3625f,
                 .Softness = 0.24f};
// The clear shadow and the zero width make Label skip those two passes.
const Look Ink{.Top = {0.14f, 0.15f, 0.36f}, .Bottom = {0.14f, 0.15f, 0.36f}};

struct Sample {
    const char *Language, *Headline, *Button, *Sentence;
    bool RightToLeft = false;
};
// The order sets the place on the sheet, two languages to a row. DrawLanguages counts to 12 by
// itself, so a new entry needs a change there as well.
const Sample Samples[] = {
    {"en", "Final Round!", "Play again", "Push everyone off the island and be the last jelly standing."},
    {"tr", "Şampiyon! İğdır", "Değiştir", "Herkesi adadan aşağı it ve ayakta kalan son jöle sen ol."},
    {"de", "Große Überraschung", "Nochmal spielen", "Schubse alle von der Insel und bleib als Letzter stehen."},
    {"fr", "Manche décisive", "Rejouer", "Pousse tout le monde hors de l’île et reste la dernière gelée."},
    {"es", "¡Última ronda!", "Jugar otra vez", "Empuja a todos fuera de la isla y sé la última gelatina en pie."},
    {"pt-BR", "Opções de ação", "Jogar de novo", "Empurre todos para fora da ilha e seja a última geleia de pé."},
    {"it", "È il tuo turno", "Gioca ancora", "Spingi tutti giù dall’isola e resta l’ultima gelatina in piedi."},
    {"ru", "Финальный раунд", "Играть ещё", "Столкни всех с острова и останься последним желе на ногах."},
    {"ar", "الجولة الأخيرة!", "العب مجددًا", "ادفع الجميع من الجزيرة وكن آخر هلامي يبقى واقفًا.", true},
    {"zh", "最终回合！", "再玩一次", "把所有人推下岛屿，成为最后一个站着的果冻。"},
    {"ja", "ファイナル決戦！", "もう一度あそぶ", "みんなを島から落として、最後まで残るゼリーになろう。"},
    {"ko", "마지막 라운드!", "다시 하기", "모두를 섬 밖으로 밀어내고 마지막까지 남는 젤리가 되세요."},
};

void DrawLanguages(Picture& picture, float scale) {
    for (int index = 0; index < 12; ++index) {
        const Sample& sample = Samples[index];
        // Even entries go to the left column and odd ones to the right, from the top down. Entry 5
        // lands at 810, 454.
        const Vec2 corner(20 + 790 * (index % 2), 750 - 148 * (index / 2));
        const TextStyle own{.RightToLeft = sample.RightToLeft, .Language = sample.Language};
        // The style is a copy, so each label can get the sample's direction and language here
        // instead of repeating them in every call.
        const auto draw = [&](const char* text, TextStyle style, Rect box, const Look& look, Color back) {
            style.RightToLeft = own.RightToLeft;
            style.Language = own.Language;
            TextLayout layout;
            layout.Build(text, style, box.Size());
            // Has to come after Build and before Label, because Pass skips glyphs that aren't
            // ready.
            Glyphs::Finish();
            picture.Box({(corner.x + box.X) * scale, (corner.y + box.Y) * scale, box.Width * scale, box.Height * scale},
                        back);
            picture.Label(layout, look, corner + box.Min(), scale);
        };
        // Lines begin at the right in languages written from right to left.
        const TextAlign start = sample.RightToLeft ? TextAlign::Right : TextAlign::Left;
        draw(sample.Headline,
             {.Face = Font::Get(FontRole::Display),
              .AutoSize = true,
              .MaxSize = 56,
              .CharacterSpacing = 2.5f,
              .WordSpacing = 9.6f,
              .Align = start,
              .Anchor = TextAnchor::Capline},
             {0, 70, 480, 64}, Candy, {0.3f, 0.6f, 0.85f});
        draw(sample.Button,
             {.Face = Font::Get(FontRole::Display),
              .AutoSize = true,
              .MaxSize = 30,
              .CharacterSpacing = 2.5f,
              .WordSpacing = 9.6f,
              .Align = TextAlign::Center,
              .Anchor = TextAnchor::Capline},
             {500, 80, 150, 54}, Candy, {0.2f, 0.7f, 0.3f});
        // The size is fixed here, so this box shows how the sentence breaks into lines.
        draw(
            sample.Sentence,
            {.Face = Font::Get(FontRole::Body), .Size = 23, .Align = start, .Anchor = TextAnchor::Middle, .Wrap = true},
            {0, 0, 480, 62}, Ink, {0.95f, 0.95f, 1});
        // The same sentence without wrapping in a narrower box, to show where the ellipsis cuts
        // it.
        draw(sample.Sentence,
             {.Face = Font::Get(FontRole::Body),
              .Size = 21,
              .Align = start,
              .Anchor = TextAnchor::Geometry,
              .Overflow = TextOverflow::Ellipsis},
             {500, 40, 260, 30}, Ink, {0.85f, 0.9f, 1});
        // Wrapping and automatic size together: the sentence may shrink from 23 down to 8 to fit
        // the small box.
        draw(sample.Sentence,
             {.Face = Font::Get(FontRole::Body),
              .AutoSize = true,
              .MinSize = 8,
              .MaxSize = 23,
              .Align = TextAlign::Center,
              .Anchor = TextAnchor::Middle,
              .Wrap = true},
             {500, 0, 260, 36}, Ink, {0.9f, 0.85f, 1});
    }
}

void DrawOddities(Picture& picture, float scale) {
    // Markup is off unless a row asks for it, so one row shows its tags as plain text and another
    // applies them. One mixed row is laid out from right to left explicitly.
    const struct {
        const char* Text;
        bool Markup = false, RightToLeft = false;
    } texts[] = {
        {"Emoji 😀 family 👨‍👩‍👧‍👦 flag 🇹🇷 end"},
        {"Marks: é (e\u0301) ğ ñ x\u0301 Z\u0351a\u0310l\u0353go"},
        {"شمس Player محمد 123 won!"},
        {"محمد فاز على Quorbel 3-2!", false, true},
        {"<b>not bold</b> <color=#FF0000>shown as written"},
        {"<b>Bold</b> <i>slanted</i> <color=#FFD138>gold</color> <size=60%>small</size> <s>1,200</s> 900", true},
        {"한글 뷁쀍 뙤 漢字 龘 們 昇 喆 堃 Łukasz Żółć"},
        {"Tiếng Việt Ελληνικά שלום ไทย हिन्दी"},
        {"پویان ژاله گلناز ٹڑے ڕۆژ"},
        {"0:11  0:47  12,480  1.250.000 €  99+ x2 +120 %"},
        {"Za\u0335\u0302 \u202Eevil override\u202C after"},
        {"ОченьДлинноеИмяБезПробелов ЁЖИК Її Ґґ Ўў Їжак"},
    };
    // The limit has to match the number of texts above. Each is shown in both fonts, side by side.
    for (int index = 0; index < 12; ++index)
        for (const FontRole role : {FontRole::Display, FontRole::Body}) {
            // Rows are 72 units apart and boxes 60 tall, which leaves gaps of 12. The last row
            // starts at 820 - 792 = 28, still inside the picture.
            const float y = 820 - 72 * static_cast<float>(index), x = role == FontRole::Display ? 20 : 820;
            TextLayout layout;
            layout.Build(texts[index].Text,
                         {.Face = Font::Get(role),
                          .AutoSize = true,
                          .MaxSize = 40,
                          .CharacterSpacing = role == FontRole::Display ? 2.5f : 0.0f,
                          .Anchor = TextAnchor::Capline,
                          .Markup = texts[index].Markup,
                          .RightToLeft = texts[index].RightToLeft},
                         {760, 60});
            Glyphs::Finish();
            picture.Box({x * scale, y * scale, 760 * scale, 60 * scale}, {0.3f, 0.6f, 0.85f});
            picture.Label(layout, role == FontRole::Display ? Candy : Ink, {x, y}, scale);
        }
}
} // namespace

// Any first word other than "languages" draws the oddities. The exit code is 2 for missing
// arguments and 1 if the picture can't be saved.
int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("text_sheet languages|oddities <picture.png> [<scale>]\n", stderr);
        return 2;
    }
    const float scale = count > 3 ? static_cast<float>(std::atof(arguments[3])) : 1.0f;
    // The sheets are laid out on 1600 by 900 units. A scale of 2 gives 3200 by 1800 pixels with
    // the same layout, as only the painting is scaled.
    Picture picture(RoundToInt(1600 * scale), RoundToInt(900 * scale), {0.35f, 0.65f, 0.9f});
    (std::string_view(arguments[1]) == "languages" ? DrawLanguages : DrawOddities)(picture, scale);
    return picture.Save(arguments[2]) ? 0 : 1;
}
