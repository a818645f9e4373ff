// Paints the letters of the game's own texts at build time, so that they are ready when the game starts:
//     bake_glyphs <glyph file> [<string table>]
// Letters that players type are painted while the game runs.
#include "engine/text/GlyphStore.h"
#include "engine/text/TextLayout.h"

#include <cstdio>
#include <fstream>
#include <iterator>

namespace {
const char* const Basics =
    " !\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~"
    "¡¿«»“”„‘’…–—·•©®™°ºª€£¥₺±×÷"
    "ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÑÒÓÔÕÖØŒÙÚÛÜÝŸßàáâãäåæçèéêëìíîïñòóôõöøœùúûüýÿ"
    "ĞğİıŞşĄąĆćĘęŁłŃńŚśŹźŻżČčŘřŠšŽžŐőŰű"
    "АБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгдеёжзийклмнопрстуфхцчшщъыьэюя№";

void Show(std::string_view text, const std::string& language) {
    for (const FontRole role : {FontRole::Display, FontRole::Body}) {
        TextLayout layout;
        layout.Build(text, {.Face = Font::Get(role), .Markup = true, .Language = language}, {1000, 100});
    }
}

// Reads a CSV table row by row. Quoted cells may contain commas, line breaks and doubled quotes.
class Table {
public:
    explicit Table(const std::string& content) : text(content) {}

    bool NextRow(std::vector<std::string>& cells) {
        if (place >= text.size()) return false;
        cells.assign(1, {});
        bool quoted = false;
        for (; place < text.size(); ++place) {
            const char letter = text[place];
            if (letter == '"') {
                if (quoted && place + 1 < text.size() && text[place + 1] == '"')
                    cells.back() += text[++place];
                else
                    quoted = !quoted;
            } else if (letter == ',' && !quoted) {
                cells.emplace_back();
            } else if (letter == '\n' && !quoted) {
                ++place;
                return true;
            } else if (letter != '\r') {
                cells.back() += letter;
            }
        }
        return true;
    }

private:
    const std::string& text;
    std::size_t place = 0;
};
} // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::fputs("bake_glyphs <glyph file> [<string table>]\n", stderr);
        return 2;
    }
    Show(Basics, {});
    if (count > 2) {
        std::ifstream file(arguments[2], std::ios::binary);
        if (!file) {
            std::fprintf(stderr, "%s can't be read\n", arguments[2]);
            return 1;
        }
        const std::string content(std::istreambuf_iterator<char>(file), {});
        Table table(content);
        std::vector<std::string> languages, cells;
        table.NextRow(languages);
        while (table.NextRow(cells))
            for (std::size_t column = 1; column < std::min(cells.size(), languages.size()); ++column)
                Show(cells[column], languages[column]);
    }
    Glyphs::Finish();
    if (GlyphStore::Save(arguments[1])) return 0;
    std::fprintf(stderr, "%s can't be written\n", arguments[1]);
    return 1;
}
