#pragma once

#include "engine/base/Culture.h"
#include "engine/base/Event.h"

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// One language, which is a column of the string table.
struct LanguageInfo {
    std::string Code;       // code of the language, such as "en" or "pt-BR"
    std::string NativeName; // name of the language in the language menu
    bool RightToLeft = false;
    class Culture Culture; // how the language writes numbers; the invariant culture when the code is unknown
    int Column = 0;        // column in the string table, from 1
};

// A text key used as a format argument: the key's text is inserted.
struct LocKey {
    std::string Key;
    std::string ToString() const;
};

// A value for a placeholder such as {0}.
using LocArg = std::variant<std::monostate, int, long long, float, double, bool, std::string, LocKey>;

// Translations. Every text that players read is a key, looked up here when it is shown.
namespace Loc {
inline constexpr std::string_view TablePath = "Quorbel/Localization/Strings";
inline constexpr std::string_view FallbackLanguage = "en";
inline constexpr std::string_view SecondFallbackLanguage = "tr";
inline constexpr std::string_view PrefKey = "Quorbel.Language";

void EnsureLoaded();
const std::vector<LanguageInfo>& Languages();
const LanguageInfo* Current();
std::string CurrentCode();
const class Culture& Culture();
bool SetLanguage(std::string_view code, bool persist);
extern Event<> LanguageChanged;

bool Has(std::string_view key);
// A key that begins with "=" returns the rest of it unchanged, without a lookup.
std::string Get(std::string_view key);
std::string Format(std::string_view key, std::span<const LocArg> args);
inline std::string Format(std::string_view key, std::initializer_list<LocArg> args) {
    return Format(key, std::span<const LocArg>(args.begin(), args.size()));
}

std::string Plural(double number, std::span<const std::string> forms);
int PluralIndex(double number, std::string_view code);
bool TryNumber(const LocArg& argument, double& number);
std::string ToUpper(std::string_view text);
std::string Ordinal(int number);

// Steps of loading the table and formatting texts.
void LoadCsv(std::string_view csv);
std::vector<std::vector<std::string>> ParseCsv(std::string_view text);
std::string NormalizeCode(std::string_view raw);
std::string Unescape(std::string_view cell);
std::string ApplyPlurals(std::string_view pattern, std::span<const LocArg> args);
void ResetStatics();
} // namespace Loc
