/*
 * Writes numbers the way a language does and fills them into patterns. Format finds the
 * placeholders and calls Try for each. Try has ReadFormat interpret the number format, rounds the
 * number as a row of decimal digits in Decimal, and then adds the culture's separators and sign.
 * Show takes the same path, but falls back to the plain number where Format would fail. Cultures
 * are created from ICU's data on first use and then shared.
 */
#include "engine/base/Culture.h"

#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <map>
#include <memory>
#include <mutex>

#include <unicode/dcfmtsym.h>
#include <unicode/decimfmt.h>

namespace {
// Formats with a letter, such as "N0", and patterns, such as "#,0", both end up in these fields,
// so Try applies them in one way.
struct NumberFormat {
    std::size_t Digits = 1;                 // minimum number of digits before the decimal point
    std::size_t Places = 0, MostPlaces = 0; // minimum and maximum number of digits after the decimal point
    bool Grouped = false;
    bool WholeOnly = false;
};

// The text must not be empty, because its first character is read at once; Try handles the empty
// format before calling this.
std::optional<NumberFormat> ReadFormat(std::string_view text) {
    NumberFormat format;
    const char kind = text[0];
    if (kind == 'N' || kind == 'D') {
        const int count = Parse::Int(text.substr(1)).value_or(-1);
        // A count that can't be read has become -1 and is refused here too. The upper limit bounds
        // how many zeros a format can add.
        if (count < 0 || count > 99) return std::nullopt;
        // "N2" sets both limits to 2, so 1.5 reads "1.50". "D0" counts as "D1", so that zero still
        // shows a digit.
        if (kind == 'N')
            format.Places = format.MostPlaces = static_cast<std::size_t>(count), format.Grouped = true;
        else
            format.Digits = static_cast<std::size_t>(std::max(count, 1)), format.WholeOnly = true;
        return format;
    }
    const std::size_t point = std::min(text.find('.'), text.size());
    const std::string_view before = text.substr(0, point);
    const std::string_view behind = point < text.size() ? text.substr(point + 1) : std::string_view();
    // A second point ends up in the part behind the first, where it is refused, as is a comma.
    if (before.find_first_not_of("#0,") != std::string_view::npos
        || behind.find_first_not_of("#0") != std::string_view::npos)
        return std::nullopt;
    // A zero stands for a digit that must appear, "#" for one that may: "#,0.0#" gives Digits 1,
    // Places 1 and MostPlaces 2. The position of the comma doesn't matter, since the culture sets
    // the size of the groups.
    format.Digits = static_cast<std::size_t>(std::count(before.begin(), before.end(), '0'));
    format.Grouped = before.find(',') != std::string_view::npos;
    format.Places = static_cast<std::size_t>(std::count(behind.begin(), behind.end(), '0'));
    format.MostPlaces = behind.size();
    return format;
}

// A number, split into its decimal digits before and after the point.
struct Decimal {
    std::string Whole, Fraction;

    // Whole numbers don't pass through double, which can't hold every integer beyond 2^53.
    explicit Decimal(std::uint64_t number) : Whole(fmt::format("{}", number)) {}
    // Converts a number, but keeps only this many significant digits. The rest is binary noise, which would round 2.675
    // down.
    Decimal(double number, int significant) {
        // Scientific notation, such as "2.250000e+00".
        const std::string written = fmt::format("{:.{}e}", number, significant - 1);
        const std::size_t exponentAt = written.find('e');
        const int exponent = *Parse::Int(std::string_view(written).substr(exponentAt + 1));
        // Drops the point: "2.250000e+00" becomes "2250000". This relies on at least two
        // significant digits, as there is no point otherwise.
        std::string digits = written.substr(0, 1) + written.substr(2, exponentAt - 2);
        // 0.025 has the exponent -2 and gets two zeros in front: "0025...". The first is the whole
        // part, the rest the fraction.
        if (exponent < 0) digits.insert(0, static_cast<std::size_t>(-exponent), '0');
        const std::size_t wholeDigits = exponent < 0 ? 1 : static_cast<std::size_t>(exponent) + 1;
        // A large number can have more places than digits: 1e20 has 21 places before the point,
        // but only 15 digits are kept, so zeros fill the rest.
        digits.resize(std::max(digits.size(), wholeDigits), '0');
        Whole = digits.substr(0, wholeDigits);
        Fraction = digits.substr(wholeDigits);
    }

    // Rounds to this many decimals, halves away from zero.
    void Round(std::size_t places) {
        if (Fraction.size() <= places) return;
        const bool up = Fraction[places] >= '5';
        Fraction.resize(places);
        if (!up) return;
        // Carries the one from the last digit to the left: 9.96 with one place becomes "9" and
        // "9", both turn to zero, and the added 1 gives 10.0.
        for (std::string* part : {&Fraction, &Whole})
            for (auto digit = part->rbegin(); digit != part->rend(); ++digit) {
                if (*digit != '9') {
                    ++*digit;
                    return;
                }
                *digit = '0';
            }
        // Gets here only if every remaining digit was a nine.
        Whole.insert(0, 1, '1');
    }
    bool IsZero() const { return (Whole + Fraction).find_first_not_of('0') == std::string::npos; }
};

// ICU also accepts well-formed tags of languages for which it has no data. Only the language is
// compared, so an unknown region doesn't rule out a known language.
bool IsKnown(const icu::Locale& wanted) {
    int count = 0;
    const icu::Locale* locales = icu::Locale::getAvailableLocales(count);
    return std::any_of(locales, locales + count, [&](const icu::Locale& locale) {
        return std::string_view(locale.getLanguage()) == wanted.getLanguage();
    });
}
} // namespace

// Large integers can lose their last digits here. Try therefore uses this value only for the sign
// of an integer and takes its digits from the original.
std::optional<double> FormatArgument::Number() const {
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return static_cast<double>(*whole);
    if (const auto* single = std::get_if<float>(&value)) return *single;
    if (const auto* number = std::get_if<double>(&value)) return *number;
    return std::nullopt;
}

const std::string* FormatArgument::Text() const { return std::get_if<std::string>(&value); }

// If ICU has no decimal format to offer, the default symbols and groups of three stay in place.
Culture::Culture(std::string known) : code(std::move(known)) {
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale locale = icu::Locale::forLanguageTag(code, status);
    locale.setKeywordValue("numbers", "latn", status); // always write numbers with the digits 0 to 9
    const std::unique_ptr<icu::NumberFormat> numbers(icu::NumberFormat::createInstance(locale, status));
    const auto* decimal = U_SUCCESS(status) ? dynamic_cast<const icu::DecimalFormat*>(numbers.get()) : nullptr;
    if (!decimal) return;
    const icu::DecimalFormatSymbols& symbols = *decimal->getDecimalFormatSymbols();
    const auto symbol = [&](icu::DecimalFormatSymbols::ENumberFormatSymbol which, std::string& into) {
        // toUTF8String appends, so the default symbol has to go first.
        into.clear();
        symbols.getConstSymbol(which).toUTF8String(into);
    };
    symbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol, point);
    symbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol, separator);
    symbol(icu::DecimalFormatSymbols::kMinusSignSymbol, minus);
    group = decimal->getGroupingSize();
    // Some languages group differently further left: Hindi writes 12,34,567. Where ICU names no
    // second size, the first applies throughout.
    farGroup = decimal->getSecondaryGroupingSize() > 0 ? decimal->getSecondaryGroupingSize() : group;
}

const Culture& Culture::Invariant() {
    static const Culture invariant;
    return invariant;
}

const Culture& Culture::Of(std::string_view code) {
    static std::mutex lock;
    // The map never moves its entries, so the returned references stay valid when other cultures
    // are added.
    static std::map<std::string, Culture, std::less<>> known;
    const std::lock_guard guard(lock);
    if (const auto found = known.find(code); found != known.end()) return found->second;
    UErrorCode status = U_ZERO_ERROR;
    const icu::Locale locale = icu::Locale::forLanguageTag({code.data(), static_cast<int>(code.size())}, status);
    // Unknown codes aren't stored, so each call with one repeats this search.
    if (U_FAILURE(status) || !*locale.getLanguage() || !IsKnown(locale)) return Invariant();
    return known.emplace(code, Culture(std::string(code))).first->second;
}

Result<std::string> Culture::Try(const FormatArgument& value, std::string_view format) const {
    const std::optional<double> number = value.Number();
    if (!number) return value.Text() ? *value.Text() : std::string();
    if (std::isnan(*number)) return std::string("NaN");
    // signbit also finds the sign of -0.0, so the plain format shows "-0".
    const std::string sign = std::signbit(*number) ? minus : std::string();
    if (std::isinf(*number)) return sign + "∞";

    const auto* whole = std::get_if<std::int64_t>(&value.value);
    const auto* single = std::get_if<float>(&value.value);
    // Negating as an unsigned number also works for the lowest 64-bit integer, whose positive
    // counterpart doesn't fit into the signed type.
    const std::uint64_t size = whole && *whole < 0 ? 0 - static_cast<std::uint64_t>(*whole) : whole ? *whole : 0;
    if (format.empty()) {
        if (whole) return fmt::format("{}{}", sign, size);
        // A float is written as a float, because the shortest text for 0.1f is "0.1", but as a
        // double it would show the digits of its inexact value.
        std::string text = single ? fmt::format("{}", std::abs(*single)) : fmt::format("{}", std::abs(*number));
        if (const std::size_t at = text.find('.'); at != std::string::npos) text.replace(at, 1, point);
        return sign + text;
    }

    const std::optional<NumberFormat> known = ReadFormat(format);
    if (!known) return Failure{fmt::format("unknown number format \"{}\"", format)};
    if (known->WholeOnly && !whole) return Failure{fmt::format("\"{}\" is for whole numbers", format)};
    // 2.675 is stored slightly too small, but its first 15 digits are 2.67500000000000, which
    // "0.00" rounds to 2.68.
    Decimal decimal = whole ? Decimal(size) : Decimal(std::abs(*number), single ? 7 : 15);
    // After rounding, surplus zeros are removed and missing ones added: with "0.0#", 2.5 goes from
    // "50" to "5", and the integer 3 gets a "0".
    decimal.Round(known->MostPlaces);
    while (decimal.Fraction.size() > known->Places && decimal.Fraction.back() == '0') decimal.Fraction.pop_back();
    if (decimal.Fraction.size() < known->Places) decimal.Fraction.resize(known->Places, '0');
    // Checked after rounding, so that -0.04 with "0.0" reads "0.0" and not "-0.0".
    const bool isZero = decimal.IsZero();
    // A lone zero is removed so that the format decides about it: 0.5 reads ".5" with "#.0", but
    // "0.5" with "0.0".
    if (decimal.Whole == "0") decimal.Whole.clear();
    if (decimal.Whole.size() < known->Digits) decimal.Whole.insert(0, known->Digits - decimal.Whole.size(), '0');

    // Works from right to left, so that inserted separators don't shift the places still to come.
    // With groups of three, 1234567 is split at 4 and then at 1; with 2 as the second size, at 4
    // and 2.
    if (known->Grouped && group > 0)
        for (int at = static_cast<int>(decimal.Whole.size()) - group; at > 0; at -= farGroup)
            decimal.Whole.insert(static_cast<std::size_t>(at), separator);
    std::string text = isZero ? std::string() : sign;
    text += decimal.Whole;
    if (!decimal.Fraction.empty()) text += point + decimal.Fraction;
    return text;
}

std::string Culture::Show(const FormatArgument& value, std::string_view format) const {
    const Result<std::string> shown = Try(value, format);
    // Without a format, Try returns a text on every path, so its result can be used unchecked.
    return shown ? *shown : *Try(value, {});
}

Result<std::string> Culture::Format(std::string_view pattern, std::span<const FormatArgument> arguments) const {
    std::string text;
    for (std::size_t place = 0; place < pattern.size(); ++place) {
        const char letter = pattern[place];
        if (letter != '{' && letter != '}') {
            text += letter;
            continue;
        }
        // Doubled braces must be recognised first, or "{{" would be taken for the start of a
        // placeholder.
        if (place + 1 < pattern.size() && pattern[place + 1] == letter) {
            text += letter;
            ++place;
            continue;
        }
        const std::size_t end = pattern.find('}', place);
        if (letter == '}' || end == std::string_view::npos)
            return Failure{fmt::format("a brace without its partner at {}", place)};
        const std::string_view inside = pattern.substr(place + 1, end - place - 1);
        // In "{1:N0}", the part before the colon is the index 1 and the rest is the format "N0".
        // Without a colon, the format is empty.
        const std::size_t colon = std::min(inside.find(':'), inside.size());
        const std::optional<int> index = Parse::Int(inside.substr(0, colon));
        if (!index || *index < 0) return Failure{fmt::format("\"{{{}}}\" is no placeholder", inside)};
        if (static_cast<std::size_t>(*index) >= arguments.size())
            return Failure{fmt::format("there is no argument {}", *index)};
        const auto format = colon < inside.size() ? inside.substr(colon + 1) : std::string_view();
        const Result<std::string> shown = Try(arguments[static_cast<std::size_t>(*index)], format);
        if (!shown) return shown;
        text += *shown;
        // Continues at the closing brace, which the loop then steps over.
        place = end;
    }
    return text;
}

// The language matters here: the capital of "i" is "İ" in Turkish.
std::string Culture::ToUpper(std::string_view text) const { return Unicode::ToUpper(text, code.c_str()); }
std::string Culture::ToLower(std::string_view text) const { return Unicode::ToLower(text, code.c_str()); }
