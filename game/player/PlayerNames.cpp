/*
 * Cleans, checks and invents player names. Clean() tidies raw text, and Validate() then reports
 * the first rule that a name breaks, which IssueKey() turns into a text key. Random names are put
 * together from localised word lists and go through the same Validate(). Calls without a generator
 * share one that is created on first use, while callers with their own seeded generator get a
 * repeatable sequence as long as the word lists are the same.
 */
#include "game/player/PlayerNames.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "game/online/NameFilter.h"
#include "game/ui/text/Loc.h"

#include <fmt/format.h>

namespace {
std::optional<SeededRandom> shared;

// Takes exactly one draw. The list must not be empty, which Random() checks before its first call.
const std::string& Pick(const std::vector<std::string>& words, SeededRandom& random) {
    return words[static_cast<std::size_t>(random.Next(static_cast<int>(words.size())))];
}

const Statics::Entry reset{&PlayerNames::ResetStatics};
} // namespace

void PlayerNames::ResetStatics() { shared.reset(); }

// Emoji and decorative alphabets lie above U+FFFF. They are refused: the fonts can't show them and the name filter
// can't read them.
bool PlayerNames::IsAllowedChar(char32_t character) {
    if (character == ' ' || character == '-' || character == '.' || character == '_') return true;
    return character <= 0xFFFF && (Unicode::IsLetter(character) || Unicode::IsDigit(character));
}

// Trims the ends, turns each run of white space into one space and drops control characters: "
// Ann \t Lee " becomes "Ann Lee". White space is tested first, so a tab separates words instead of
// vanishing.
std::string PlayerNames::Clean(std::string_view raw) {
    std::string name;
    for (const char32_t character : Unicode::Points(raw))
        if (Unicode::IsWhiteSpace(character)) {
            if (!name.empty() && !name.ends_with(' ')) name += ' ';
        } else if (!Unicode::IsControl(character)) {
            Unicode::Append(name, character);
        }
    // Runs are already collapsed, so at most one space can be left at the end.
    if (name.ends_with(' ')) name.pop_back();
    return name;
}

NameIssue PlayerNames::Validate(std::string_view name) {
    if (name.empty()) return NameIssue::Empty;
    if (name.size() > MaxBytes) return NameIssue::TooLong;
    // Counts visible characters, so a letter with combining accents has length 1.
    const auto length = static_cast<int>(Unicode::Characters(name).size());
    if (length < MinLength) return NameIssue::TooShort;
    if (length > MaxLength) return NameIssue::TooLong;
    bool canBeRead = false;
    for (const char32_t character : Unicode::Points(name)) {
        // Combining accents are no letters, so IsAllowedChar() alone would refuse them.
        const bool isAccent = character <= 0xFFFF && Unicode::IsNonSpacingMark(character);
        if (!IsAllowedChar(character) && !isAccent) return NameIssue::InvalidCharacters;
        canBeRead |= Unicode::IsLetter(character) || Unicode::IsDigit(character);
    }
    // Punctuation alone is no name: "..." is long enough and has only allowed characters, but ends
    // here.
    if (!canBeRead) return NameIssue::InvalidCharacters;
    return IsBlocked(name) ? NameIssue::Blocked : NameIssue::None;
}

std::string PlayerNames::IssueKey(NameIssue issue) {
    switch (issue) {
    case NameIssue::Empty:
        return "name.error.empty";
    case NameIssue::TooShort:
        return "name.error.short";
    case NameIssue::TooLong:
        return "name.error.long";
    case NameIssue::InvalidCharacters:
        return "name.error.chars";
    case NameIssue::Blocked:
        return "name.error.blocked";
    case NameIssue::None:
        break;
    }
    return "name.ok";
}

bool PlayerNames::IsBlocked(std::string_view name) { return NameFilter::IsBlocked(name); }

// Splits a localised text at "|" and skips empty parts: "red| big ||" gives "red" and "big". A
// missing text gives an empty list.
std::vector<std::string> PlayerNames::Words(std::string_view key) {
    std::vector<std::string> words;
    const std::string text = Loc::Has(key) ? Loc::Get(key) : std::string();
    if (text == key) return words; // Loc::Get returns the key itself if no language has a text for it
    for (std::size_t from = 0; from < text.size();) {
        // After the last "|", find() returns npos, which min() cuts to the text's end; the next
        // start then lies past the end and stops the loop.
        const std::size_t to = std::min(text.find('|', from), text.size());
        const std::string_view word = Unicode::Trim(std::string_view(text).substr(from, to - from));
        if (!word.empty()) words.emplace_back(word);
        from = to + 1;
    }
    return words;
}

std::string PlayerNames::Random() {
    if (!shared) shared.emplace(static_cast<int>(Clock::UtcMilliseconds()));
    return Random(*shared);
}

// Servers name their bots from a seed, so the random draws and their order must never change.
std::string PlayerNames::Random(SeededRandom& random) {
    constexpr int tries = 40;
    const std::vector<std::string> adjectives = Words("namegen.adjectives"), nouns = Words("namegen.nouns");
    if (adjectives.empty() || nouns.empty()) return fmt::format("Norble{}", random.Next(100, 1000));

    std::string longer; // first valid name longer than PreferredLength, used if no shorter one is found
    for (int attempt = 0; attempt < tries; ++attempt) {
        // The adjective, the noun and the number are drawn in separate steps, which fixes their
        // order. Drawing them all as arguments of one call would leave the order to the compiler.
        const std::string& adjective = Pick(adjectives, random);
        const std::string& noun = Pick(nouns, random);
        const std::string name = fmt::format("{} {}{}", adjective, noun, random.Next(10, 100));
        // A refused name has still used its three draws, so a change to the rules in Validate()
        // also changes which names a seed gives.
        if (Validate(name) != NameIssue::None) continue;
        if (Unicode::UnitCount(name) <= PreferredLength) return name;
        if (longer.empty()) longer = name;
    }
    if (!longer.empty()) return longer;
    // Reached only if none of the 40 attempts was valid.
    const std::string& noun = Pick(nouns, random);
    return fmt::format("{}{}", noun, random.Next(10, 100));
}

std::string PlayerNames::RandomOtherThan(std::string_view previous) {
    std::string name = Random();
    // Tries at most six more times, so a short word list can't loop forever; the previous name may
    // then come back.
    for (int again = 0; again < 6 && name == previous; ++again) name = Random();
    return name;
}
