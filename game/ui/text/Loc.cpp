/*
 * Looks up translated texts in a table read from CSV, and keeps track of the chosen language.
 * Public queries call EnsureLoaded, which loads the table on first use and picks a language. The
 * header row defines the languages and their columns; each later row holds a key and its texts.
 * Get walks from the current language through two fallbacks to the key itself, and Format fills
 * plurals and placeholders into what Get returns.
 */
#include "game/ui/text/Loc.h"

#include "engine/base/DeviceLocale.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/store/Resources.h"
#include "engine/store/SettingsStore.h"

#include <fmt/format.h>
#include <unordered_map>
#include <unordered_set>

Event<> Loc::LanguageChanged;

namespace {
// The transparent hash, together with std::equal_to<>, allows lookups by string_view without
// building a string.
struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};
using Cells = std::vector<std::string>; // a key's texts by language column; column 0 is unused

std::vector<LanguageInfo> languages;
std::unordered_map<std::string, Cells, TextHash, std::equal_to<>> table;
std::unordered_set<std::string, TextHash, std::equal_to<>> reportedMissing;
// Points into the languages vector, so it must be cleared or found again whenever that vector
// changes.
const LanguageInfo* current = nullptr;
int fallbackColumn = -1, secondFallbackColumn = -1;
bool isLoaded = false;

const LanguageInfo* Find(std::string_view code) {
    const auto found = std::find_if(languages.begin(), languages.end(), [code](const LanguageInfo& language) {
        return Unicode::EqualsIgnoringCase(language.Code, code);
    });
    return found == languages.end() ? nullptr : &*found;
}

const LanguageInfo* FindOrFirst(std::string_view code) {
    // The result is null only when there are no languages at all.
    const LanguageInfo* language = Find(code);
    return language || languages.empty() ? language : &languages.front();
}

void AddLanguage(const std::string& code, std::string nativeName, int column) {
    languages.push_back(
        {.Code = code, .NativeName = std::move(nativeName), .Culture = Culture::Of(code), .Column = column});
}

std::string_view DeviceLanguage() {
    constexpr std::pair<std::string_view, std::string_view> known[] = {
        {"ar", "ar"}, {"de", "de"},    {"es", "es"}, {"fr", "fr"}, {"it", "it"},      {"ja", "ja"},
        {"ko", "ko"}, {"pt", "pt-BR"}, {"ru", "ru"}, {"tr", "tr"}, {"zh-Hans", "zh"},
    };
    const std::string device = DeviceLocale::Language();
    // The system's name must match exactly: "pt" gives "pt-BR", while a language not in the list
    // gives the fallback.
    for (const auto& [system, code] : known)
        if (device == system) return code;
    return Loc::FallbackLanguage;
}

void ReadRow(const Cells& row, std::size_t width) {
    const std::string_view key = row.empty() ? std::string_view() : Unicode::Trim(row[0]);
    if (key.empty() || key.starts_with('#')) return;
    // Each row is made as wide as the header, so a language's column is a valid index even if the
    // row is short. Missing cells stay empty and surplus ones are dropped.
    Cells cells(width);
    for (std::size_t column = 1; column < std::min(width, row.size()); ++column)
        cells[column] = Loc::Unescape(row[column]);

    // These rows describe the languages themselves and do not enter the table. An empty name cell
    // keeps the code as the name.
    if (key == "@name" || key == "@rtl") {
        for (LanguageInfo& language : languages) {
            const std::string& cell = cells[static_cast<std::size_t>(language.Column)];
            if (key == "@rtl")
                language.RightToLeft = cell == "1";
            else if (!cell.empty())
                language.NativeName = cell;
        }
        return;
    }
    // The last definition of a key wins. The key is a view into the row, not into the moved cells,
    // so the warning can still use it.
    const auto [place, isNew] = table.insert_or_assign(std::string(key), std::move(cells));
    if (!isNew) Log::Warning(fmt::format("[Quorbel] Yerelleştirme anahtarı iki kez tanımlı: {}", key));
}

const Statics::Entry reset{&Loc::ResetStatics};
} // namespace

std::string LocKey::ToString() const { return Loc::Get(Key); }

void Loc::ResetStatics() {
    languages.clear();
    table.clear();
    reportedMissing.clear();
    current = nullptr;
    fallbackColumn = secondFallbackColumn = -1;
    isLoaded = false;
    LanguageChanged.Clear();
}

void Loc::EnsureLoaded() {
    // The flag is set before loading, so a missing table is not searched for and reported again on
    // every query.
    if (std::exchange(isLoaded, true)) return;
    if (const std::optional<std::string> csv = Resources::Text(TablePath)) {
        LoadCsv(*csv);
    } else {
        Log::Error(fmt::format("[Quorbel] Yerelleştirme tablosu bulunamadı: Resources/{}.csv", TablePath));
        AddLanguage(std::string(FallbackLanguage), "English", 1);
    }
    // The saved choice comes first, then the device's language, then the fallback or, without it,
    // the first language of the table.
    current = Find(SettingsStore::Text(PrefKey));
    if (!current) current = Find(DeviceLanguage());
    if (!current) current = FindOrFirst(FallbackLanguage);
}

void Loc::LoadCsv(std::string_view csv) {
    // The code is copied, because clearing the languages destroys the entry that current points
    // to.
    const std::string code = current ? current->Code : std::string();
    current = nullptr;
    languages.clear();
    table.clear();
    const std::vector<Cells> rows = ParseCsv(csv);
    if (rows.empty()) return;

    const Cells& header = rows.front();
    // A header cell without a usable code is skipped, but later languages keep their real column
    // numbers.
    for (std::size_t column = 1; column < header.size(); ++column)
        if (const std::string found = NormalizeCode(header[column]); !found.empty())
            AddLanguage(found, found, static_cast<int>(column));
    for (std::size_t row = 1; row < rows.size(); ++row) ReadRow(rows[row], header.size());

    const auto columnOf = [](std::string_view wanted) {
        const LanguageInfo* language = Find(wanted);
        return language ? language->Column : -1;
    };
    fallbackColumn = columnOf(FallbackLanguage);
    secondFallbackColumn = columnOf(SecondFallbackLanguage);
    // A reload keeps the previous language if the new table still has it. On the first load there
    // is none, and EnsureLoaded chooses.
    if (!code.empty()) current = FindOrFirst(code);
}

const std::vector<LanguageInfo>& Loc::Languages() {
    EnsureLoaded();
    return languages;
}

const LanguageInfo* Loc::Current() {
    EnsureLoaded();
    return current;
}

std::string Loc::CurrentCode() { return Current() ? current->Code : std::string(FallbackLanguage); }
const class Culture& Loc::Culture() { return Current() ? current->Culture : Culture::Invariant(); }

bool Loc::SetLanguage(std::string_view code, bool persist) {
    EnsureLoaded();
    const LanguageInfo* language = Find(code);
    if (!language) return false;
    if (persist) {
        SettingsStore::SetText(PrefKey, language->Code);
        SettingsStore::Save();
    }
    // The language is exchanged before the event fires, so listeners already read the new texts.
    // Choosing the current language again fires nothing.
    if (std::exchange(current, language) != language) LanguageChanged();
    return true;
}

bool Loc::Has(std::string_view key) {
    EnsureLoaded();
    return table.contains(key);
}

std::string Loc::Get(std::string_view key) {
    if (key.empty()) return {};
    // A leading equals sign marks literal text: "=Level 5" returns "Level 5" without a lookup.
    if (key.starts_with('=')) return std::string(key.substr(1));
    EnsureLoaded();
    const auto row = table.find(key);
    if (row == table.end()) {
        // The set lets each missing key be logged once, however often it is requested.
        if (reportedMissing.emplace(key).second)
            Log::Warning(fmt::format("[Quorbel] Yerelleştirme anahtarı yok: {}", key));
        return std::string(key);
    }
    // An empty cell counts as untranslated and passes on to the next column. Missing languages
    // have column -1 and are skipped.
    for (const int column : {current ? current->Column : -1, fallbackColumn, secondFallbackColumn})
        if (column > 0 && !row->second[static_cast<std::size_t>(column)].empty())
            return row->second[static_cast<std::size_t>(column)];
    return std::string(key);
}

std::string Loc::Format(std::string_view key, std::span<const LocArg> args) {
    const std::string pattern = Get(key);
    // Without arguments the pattern is returned as it stands, with its plurals and placeholders
    // unprocessed.
    if (args.empty()) return pattern;
    std::vector<FormatArgument> values;
    for (const LocArg& argument : args)
        values.push_back(std::visit(
            [](const auto& value) {
                // The lambda takes a const reference, so decltype yields a reference type and the
                // comparison has to name one too.
                if constexpr (std::is_same_v<decltype(value), const std::monostate&>)
                    return FormatArgument();
                else
                    return FormatArgument(value);
            },
            argument));
    // Plurals are resolved first, so the placeholders are filled in the resulting text. If filling
    // fails, that text is returned with its placeholders.
    const std::string text = ApplyPlurals(pattern, args);
    const Result<std::string> filled = Culture().Format(text, values);
    if (filled) return *filled;
    Log::Warning(fmt::format("[Quorbel] Hatalı yer tutucu: {} = {}", key, text));
    return text;
}

std::string Loc::ToUpper(std::string_view text) { return Culture().ToUpper(text); }
