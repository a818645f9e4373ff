/*
 * Splits marked-up text into the plain text to show and a list of spans, each giving the style
 * from one position on. ReadMarkup finds the tags and hands them to a Reader, which keeps the open
 * styles and describes the current one as a span. A tag that Reader refuses stays visible as text.
 */
#include "engine/text/Markup.h"

#include <charconv>

namespace {
std::optional<unsigned> Hex(std::string_view digits) {
    unsigned value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // Digits left unread mean that the text was no pure hex number, as in "12G4".
    if (error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
    return value;
}

float Channel(unsigned value, int shift) { return static_cast<float>(value >> shift & 0xFF) / 255.0f; }

std::optional<Color> ReadColor(std::string_view text) {
    if (text.size() != 7 && text.size() != 9) return std::nullopt;
    const auto value = text[0] == '#' ? Hex(text.substr(1)) : std::nullopt;
    if (!value) return std::nullopt;
    // "#FF8000" gives red 1, green 128 / 255 = 0.502 and blue 0. With nine characters the last two
    // digits are the opacity.
    if (text.size() == 7) return Color(Channel(*value, 16), Channel(*value, 8), Channel(*value, 0));
    return Color(Channel(*value, 24), Channel(*value, 16), Channel(*value, 8), Channel(*value, 0));
}

class Reader {
public:
    // Applies a markup tag to the style. Returns false when it is not one of the known tags.
    bool Obey(std::string_view tag) {
        const std::size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        const std::string_view value = equals == std::string_view::npos ? std::string_view() : tag.substr(equals + 1);
        if (tag == "b" || tag == "/b") return Count(bold, tag);
        if (tag == "i" || tag == "/i") return Count(slanted, tag);
        if (tag == "s" || tag == "/s") return Count(struck, tag);
        if (tag == "/color") return End(colors);
        if (tag == "/size") return End(sizes);
        if (name == "color") {
            const auto color = ReadColor(value);
            if (color) colors.push_back(*color);
            return color.has_value();
        }
        if (name == "alpha") {
            const auto read = value.size() == 3 && value[0] == '#' ? Hex(value.substr(1)) : std::nullopt;
            // Alpha is a single value without a closing tag: it holds until the next alpha tag and
            // multiplies the opacity of whatever color is open.
            if (read) alpha = Channel(*read, 0);
            return read.has_value();
        }
        if (name == "size" && value.ends_with('%')) {
            int percent = 0;
            // The end leaves out the percent sign. "150%" gives 1.5, while "150.5%" is refused
            // because ".5" stays unread.
            const char* end = value.data() + value.size() - 1;
            if (std::from_chars(value.data(), end, percent).ptr != end || percent < 1 || percent > 1000) return false;
            sizes.push_back(static_cast<float>(percent) / 100.0f);
            return true;
        }
        return false;
    }
    TextSpan Span(std::size_t first) const {
        const Color tint = colors.empty() ? Color::White : colors.back();
        return {static_cast<int>(first),
                tint.WithAlpha(tint.A * alpha),
                sizes.empty() ? 1.0f : sizes.back(),
                bold > 0,
                slanted > 0,
                struck > 0};
    }

private:
    static bool Count(int& depth, std::string_view tag) {
        // Stopping at 0 keeps a stray closing tag from cancelling a later opening one.
        depth = std::max(0, depth + (tag[0] == '/' ? -1 : 1));
        return true;
    }
    template <class Value> static bool End(std::vector<Value>& values) {
        if (!values.empty()) values.pop_back();
        return true;
    }

    std::vector<Color> colors;
    std::vector<float> sizes;
    float alpha = 1;
    int bold = 0, slanted = 0, struck = 0;
};
} // namespace

void ReadMarkup(std::string_view text, std::string& shown, std::vector<TextSpan>& spans) {
    Reader reader;
    shown.clear();
    // There is at least one span from here on, which back() below relies on.
    spans.assign(1, {});
    while (!text.empty()) {
        const std::size_t open = text.find('<');
        shown += text.substr(0, open);
        if (open == std::string_view::npos) return;
        text.remove_prefix(open);
        const std::size_t close = text.find('>');
        const std::string_view tag = close == std::string_view::npos ? std::string_view() : text.substr(1, close - 1);
        if (tag == "br") {
            shown += '\n';
        } else if (!tag.empty() && reader.Obey(tag)) {
            // Tags in a row would leave spans without letters: in "<b><i>x" the second span
            // replaces the first, as both start at 0.
            if (spans.back().First == static_cast<int>(shown.size())) spans.pop_back();
            spans.push_back(reader.Span(shown.size()));
        } else {
            // Only the bracket is consumed, so a tag further on still counts: "a<3<b>" shows "a<3"
            // and then turns bold.
            shown += '<';
            text.remove_prefix(1);
            continue;
        }
        text.remove_prefix(close + 1);
    }
}
