// Plurals and ordinals, which every language forms differently.

#include "engine/base/Parse.h"
#include "game/ui/text/Loc.h"

#include <cmath>
#include <fmt/format.h>

namespace {
// Needs from to be at most text.size(), or the subtraction wraps around. The calls in ReadSelector
// start right after an existing brace, so this holds.
std::size_t CountDigits(std::string_view text, std::size_t from) {
    return std::min(text.find_first_not_of("0123456789", from), text.size()) - from;
}

// A plural choice like "{0:p:egg|{0} eggs}": the argument whose number decides, and the forms to choose from.
struct PluralSelector {
    std::string_view Argument, Forms;
    std::size_t Length = 0; // length of the whole choice in the text
};

// Expects text to start at the opening brace. For "{0:p:egg|{0} eggs}" the forms begin at index 5,
// the inner {0} is stepped over, and the brace at index 17 ends the choice, so Length is 18. The
// views point into text and live only as long as it does.
std::optional<PluralSelector> ReadSelector(std::string_view text) {
    constexpr std::string_view mark = ":p:";
    const std::size_t digits = CountDigits(text, 1);
    if (digits == 0 || !text.substr(1 + digits).starts_with(mark)) return std::nullopt;
    const std::size_t forms = 1 + digits + mark.size();
    for (std::size_t place = forms; place < text.size(); ++place) {
        if (text[place] == '}')
            return PluralSelector{text.substr(1, digits), text.substr(forms, place - forms), place + 1};
        if (text[place] != '{') continue;
        // Plural forms may only contain simple placeholders like {0}.
        const std::size_t index = CountDigits(text, place + 1);
        place += 1 + index;
        // place now stands where the inner placeholder must close. Anything else, such as {0:N2},
        // rejects the whole choice, and ApplyPlurals then copies its opening brace as ordinary
        // text.
        if (index == 0 || !text.substr(place).starts_with('}')) return std::nullopt;
    }
    return std::nullopt;
}

// Yields at least one part, even for empty text, because the loop also runs with from at the end.
// ApplyPlurals relies on this when it takes the last form. "a|" gives "a" and an empty part.
std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (std::size_t from = 0; from <= text.size();) {
        const std::size_t to = std::min(text.find(separator, from), text.size());
        parts.emplace_back(text.substr(from, to - from));
        from = to + 1;
    }
    return parts;
}

std::string_view EnglishEnding(int number) {
    if (number % 100 >= 11 && number % 100 <= 13) return "th";
    switch (number % 10) {
    case 1:
        return "st";
    case 2:
        return "nd";
    case 3:
        return "rd";
    default:
        return "th";
    }
}
} // namespace

// The region of the code and the number's sign play no part. Russian 21 gives 0, 22 gives 1, and
// 25 or 11 give 2; French 1.5 gives 0, where English gives 1.
int Loc::PluralIndex(double number, std::string_view code) {
    std::string language = NormalizeCode(code);
    language.resize(std::min(language.find('-'), language.size()));
    const double size = std::abs(number), whole = std::floor(size);
    const bool isWhole = size - whole < 1e-9;

    if (language == "ja" || language == "ko" || language == "zh") return 0;
    if (language == "fr") return whole >= 2 ? 1 : 0;
    if (language == "ru" || language == "uk" || language == "be") {
        if (!isWhole) return 1;
        const double ones = std::fmod(whole, 10), tens = std::fmod(whole, 100);
        if (ones == 1 && tens != 11) return 0;
        return ones >= 2 && ones <= 4 && (tens < 12 || tens > 14) ? 1 : 2;
    }
    return isWhole && whole == 1 ? 0 : 1;
}

std::string Loc::Plural(double number, std::span<const std::string> forms) {
    if (forms.empty()) return {};
    // A text may have fewer forms than its language uses: index 2 with two forms picks the last
    // one.
    return forms[std::min(static_cast<std::size_t>(PluralIndex(number, CurrentCode())), forms.size() - 1)];
}

bool Loc::TryNumber(const LocArg& argument, double& number) {
    number = 0;
    if (const auto* text = std::get_if<std::string>(&argument)) {
        // The text may be a number that is already formatted: "1.250" counts as 1250.
        bool hasDigits = false;
        for (const char letter : *text) {
            if (letter < '0' || letter > '9') continue;
            hasDigits = true;
            number = number * 10 + (letter - '0');
            if (number > 1e12) break;
        }
        return hasDigits;
    }
    return std::visit(
        [&number](const auto& value) {
            using Kind = std::remove_cvref_t<decltype(value)>;
            // bool counts as arithmetic in C++, so it has to be excluded by name.
            if constexpr (std::is_arithmetic_v<Kind> && !std::is_same_v<Kind, bool>) {
                number = static_cast<double>(value);
                return true;
            }
            return false;
        },
        argument);
}

// Resolves only the plural choices and leaves other placeholders in the text: with 3 in English,
// "{0:p:egg|{0} eggs}" becomes "{0} eggs", whose {0} still needs its argument.
std::string Loc::ApplyPlurals(std::string_view pattern, std::span<const LocArg> args) {
    if (pattern.find(":p:") == std::string_view::npos) return std::string(pattern);
    std::string text;
    for (std::size_t place = 0; place < pattern.size();) {
        const auto selector = pattern[place] == '{' ? ReadSelector(pattern.substr(place)) : std::nullopt;
        if (!selector) {
            text += pattern[place++];
            continue;
        }
        const std::vector<std::string> forms = Split(selector->Forms, '|');
        // An unreadable index becomes -1 and, as an unsigned value, a huge one, so the range check
        // below fails and the last form is used.
        const auto argument = static_cast<std::size_t>(Parse::Int(selector->Argument).value_or(-1));
        double number = 0;
        text += argument < args.size() && TryNumber(args[argument], number) ? Plural(number, forms) : forms.back();
        place += selector->Length;
    }
    return text;
}

// Compares the full code, unlike PluralIndex, so a regional variant needs its own mention, as
// pt-BR has. Codes without a case get a dot, such as "3.".
std::string Loc::Ordinal(int number) {
    const std::string code = CurrentCode();
    if (code == "en") return fmt::format("{}{}", number, EnglishEnding(number));
    if (code == "fr") return fmt::format("{}{}", number, number == 1 ? "er" : "e");
    if (code == "es" || code == "it" || code == "pt" || code == "pt-BR") return fmt::format("{}º", number);
    if (code == "ja" || code == "zh") return fmt::format("{}位", number);
    if (code == "ko") return fmt::format("{}위", number);
    if (code == "ru" || code == "ar") return Culture().Show(number);
    return fmt::format("{}.", number);
}
