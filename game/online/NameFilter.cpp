/*
 * Decides whether a name contains a blocked term. Load reads the rules into `rules` on first use.
 * WordsOf then folds the name, swaps look-alike signs for letters and splits it into words, and
 * Build makes two forms of these, with letter runs cut to one and to two. BlockedTerm tests a rule
 * against the form that suits its term, both word by word and on the joined letters. Mask reads
 * `rules`, so Load has to come before Build.
 */
#include "game/online/NameFilter.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/store/Resources.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
using Letters = std::u32string;

// Where a blocked term must match: anywhere, at the start of a word, or a whole word.
enum class Kind { Any, Start, Word };

// ParseLine stores Term folded, non-empty and made of term letters alone, so it can be compared
// directly with the text of a Form.
struct Rule {
    Letters Term;
    ::Kind Kind;
    bool Doubles; // whether the blocked term has a double letter
};

struct Rules {
    // Kept in file order, which decides the term BlockedTerm returns when several match.
    std::vector<Rule> Blocked;
    std::vector<Letters> Allowed;
};

// A name split into words, and the same words joined without spaces.
struct Form {
    std::vector<Letters> Words;
    Letters Squashed;
};

std::optional<Rules> rules;

const Statics::Entry reset{&NameFilter::ResetStatics};

constexpr std::string_view MustBlock[] = {"FUCK",         "f.u.c.k", "fuuuuck",       "Fück",     "$h1t",   "sh!t",
                                          "b1tch",        "A55hole", "a s s h o l e", "n1gg3r",   "wh0re",  "P0rn",
                                          "OROSPU",       "0r0spu",  "o.r.o.s.p.u",   "orospuuu", "SİKTİR", "sıktır",
                                          "siktirrr git", "y4rr4k",  "Pezevenk",      "amcık"};
constexpr std::string_view MustAllow[] = {"Scunthorpe", "Shiitake", "Peacock",    "Cocktail", "Dickens", "Analiz",
                                          "Kanal 7",    "Nazif",    "Nazik",      "Naz İpek", "Şık",     "Sıkı Dost",
                                          "Duyarak",    "Grape",    "Habib Nemo", "Class 5",  "İpek",    "Sussex",
                                          "Essex 7",    "Got Milk", "Amina",      "Pico",     "Titanik"};

// Expects folded letters: ё lies outside а to я and passes because Fold has turned it into е.
bool IsTermLetter(char32_t letter) { return (letter >= U'a' && letter <= U'z') || (letter >= U'а' && letter <= U'я'); }

// Lower-cases the text and removes accents and the dot of the Turkish i.
Letters Fold(std::string_view text) {
    std::string plain;
    // İ would lower-case to i plus a combining dot and ı has no decomposition, so both become a
    // plain i before lower-casing.
    for (const char32_t letter : Unicode::Points(text))
        Unicode::Append(plain, letter == U'I' || letter == U'İ' || letter == U'ı' ? U'i' : letter);
    // Decomposition splits ü into u and a combining mark, which the loop drops. The letters with
    // their own cases below do not decompose.
    const std::string bare = Unicode::Nfd(Unicode::ToLower(plain));
    Letters folded;
    for (const char32_t letter : Unicode::Points(bare)) {
        if (letter >= 0x300 && letter <= 0x36F) continue; // skip combining accents
        if (letter == U'ø')
            folded += U'o';
        else if (letter == U'œ')
            folded += U"oe";
        else if (letter == U'ß')
            folded += U"ss";
        else if (letter == U'æ')
            folded += U"ae";
        else
            folded += letter;
    }
    return folded;
}

// Replaces a digit or symbol by the letter it imitates ("leet speak").
char32_t Leet(char32_t sign) {
    // Both strings are read by position, so a sign and its letter need the same index: 3 is at
    // index 9, where the letters hold e.
    constexpr std::u32string_view signs = U"!|¡1$5@4€3+7089", letters = U"iiiissaaeettobg";
    static_assert(signs.size() == letters.size());
    const std::size_t place = signs.find(sign);
    return place == signs.npos ? sign : letters[place];
}

// Shortens runs of the same letter to `most` letters.
Letters Collapse(const Letters& text, std::size_t most) {
    Letters kept;
    // The limit is the length before the current run plus `most`. For "naaz" and 1, the second a
    // finds "na" with a limit of 2 and is dropped, giving "naz". If the whole text is one run,
    // npos + 1 wraps to 0.
    for (const char32_t letter : text)
        if (kept.size() < kept.find_last_not_of(letter) + 1 + most) kept += letter;
    return kept;
}

// Replaces allowed words by '#', so that no blocked term is found inside them.
Letters Mask(Letters text, std::size_t most) {
    // Order matters: once a word is masked, a later allowed word that overlaps it is no longer
    // found.
    for (const Letters& allowed : rules->Allowed) {
        // The allowed word is shortened like the text, or "class" would not be found in a name
        // already cut to "clas".
        const Letters harmless = Collapse(allowed, most);
        // A word shortened to one letter would mask that letter throughout the name.
        if (harmless.size() < 2) continue;
        for (std::size_t at = 0; (at = text.find(harmless, at)) != text.npos; at += harmless.size())
            text.replace(at, harmless.size(), harmless.size(), U'#');
    }
    return text;
}

Form Build(const std::vector<Letters>& words, std::size_t most) {
    Form form;
    Letters joined;
    for (const Letters& word : words) {
        form.Words.push_back(Mask(Collapse(word, most), most));
        // The unshortened word is joined, so runs across a gap are cut too: "Class 5" gives class
        // and s, joined classs, then class or clas.
        joined += word;
    }
    form.Squashed = Mask(Collapse(joined, most), most);
    return form;
}

std::vector<Letters> WordsOf(std::string_view name) {
    std::vector<Letters> words;
    bool isInWord = false;
    // A sign that is no term letter even after Leet ends the word. "Kanal 7" gives kanal and t,
    // and dotted letters become one-letter words that meet again in Squashed.
    for (const char32_t folded : Fold(name)) {
        const char32_t letter = Leet(folded);
        const bool belongs = IsTermLetter(letter);
        if (belongs && !isInWord) words.emplace_back();
        if (belongs) words.back() += letter;
        isInWord = belongs;
    }
    return words;
}

bool Matches(const Rule& rule, const Letters& text) {
    switch (rule.Kind) {
    case Kind::Any:
        return text.find(rule.Term) != text.npos;
    case Kind::Start:
        return text.starts_with(rule.Term);
    case Kind::Word:
        return text == rule.Term;
    }
    return false;
}

void ParseLine(std::string_view line) {
    if (line.empty() || line.front() == '#') return;
    const char mark = line.front();
    // Leet is not applied here, so a leading ! is erased with the other signs instead of becoming
    // i. Digits and spaces are erased as well.
    Letters term = Fold(line);
    std::erase_if(term, [](char32_t letter) { return !IsTermLetter(letter); });
    if (term.empty()) return;
    if (mark == '!') return rules->Allowed.push_back(std::move(term));
    const Kind kind = mark == '^' ? Kind::Start : mark == '=' ? Kind::Word : Kind::Any;
    const bool doubles = std::ranges::adjacent_find(term) != term.end();
    rules->Blocked.push_back({std::move(term), kind, doubles});
}

void Load() {
    if (rules) return;
    // Set before reading, so a missing file leaves an empty rule set and is not looked for again
    // until ResetStatics.
    rules.emplace();
    const std::optional<std::string> text = Resources::Text(NameFilter::ResourcePath);
    if (!text)
        return Log::Warning(
            fmt::format("[Quorbel] İsim filtresi kural dosyası yok: Resources/{}", NameFilter::ResourcePath));
    for (std::size_t from = 0; from < text->size();) {
        // A last line without a line break ends at the text's size, and to + 1 then ends the loop.
        const std::size_t to = std::min(text->find('\n', from), text->size());
        ParseLine(Unicode::Trim(std::string_view(*text).substr(from, to - from)));
        from = to + 1;
    }
}
} // namespace

std::optional<std::string> NameFilter::BlockedTerm(std::string_view name) {
    if (name.empty()) return std::nullopt;
    Load();
    const std::vector<Letters> words = WordsOf(name);
    const Form single = Build(words, 1), doubled = Build(words, 2);
    for (const Rule& rule : rules->Blocked) {
        // A term with a pair such as ss cannot occur in the single form. The other terms use that
        // form, so stretched spellings still match.
        const Form& form = rule.Doubles ? doubled : single;
        const auto matches = [&](const Letters& text) { return Matches(rule, text); };
        // The words are tested as well, because a Start or Word rule may fit a later word of the
        // name.
        if (!matches(form.Squashed) && std::ranges::none_of(form.Words, matches)) continue;
        std::string term;
        // The result is the rule's folded term, not the spelling used in the name.
        for (const char32_t letter : rule.Term) Unicode::Append(term, letter);
        return term;
    }
    return std::nullopt;
}

bool NameFilter::IsBlocked(std::string_view name) { return BlockedTerm(name).has_value(); }

std::vector<std::string> NameFilter::SelfTest() {
    std::vector<std::string> failures;
    for (const std::string_view name : MustBlock)
        if (!IsBlocked(name)) failures.push_back(fmt::format("not blocked: {}", name));
    for (const std::string_view name : MustAllow)
        if (const std::optional<std::string> term = BlockedTerm(name))
            failures.push_back(fmt::format("blocked: {} ({})", name, *term));
    return failures;
}

void NameFilter::ResetStatics() { rules.reset(); }
