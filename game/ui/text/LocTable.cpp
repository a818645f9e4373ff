// Reads the CSV format of the string table.

#include "engine/base/Unicode.h"
#include "game/ui/text/Loc.h"

// Quoted cells may hold commas and line breaks, and a doubled quote in them stands for one.
// Carriage returns outside quotes are dropped, so Windows and Unix line endings both work.
std::vector<std::vector<std::string>> Loc::ParseCsv(std::string_view text) {
    constexpr std::string_view byteOrderMark = "\uFEFF";
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());

    std::vector<std::vector<std::string>> rows;
    std::vector<std::string> row;
    std::string cell;
    bool isQuoted = false, hasContent = false;
    const auto endRow = [&] {
        // Blank lines leave no row, but a lone comma counts as content and gives two empty cells.
        if (hasContent) {
            row.push_back(std::move(cell));
            rows.push_back(std::move(row));
        }
        row.clear();
        cell.clear();
        hasContent = false;
    };
    for (std::size_t place = 0; place < text.size(); ++place) {
        const char letter = text[place];
        if (isQuoted) {
            if (letter != '"')
                cell += letter;
            else if (text.substr(place + 1).starts_with('"'))
                cell += text[++place];
            else
                isQuoted = false;
        } else if (letter == '\n') {
            endRow();
        } else if (letter != '\r') {
            hasContent = true;
            if (letter == '"') {
                isQuoted = true;
            } else if (letter == ',') {
                row.push_back(std::move(cell));
                cell.clear();
            } else {
                cell += letter;
            }
        }
    }
    // The last line may lack a line break; after a final break this adds nothing.
    endRow();
    return rows;
}

// "pt_br" becomes "pt-BR". Without a dash the second part is empty, and the whole code is
// lowercase.
std::string Loc::NormalizeCode(std::string_view raw) {
    std::string code(Unicode::Trim(raw));
    std::replace(code.begin(), code.end(), '_', '-');
    const std::size_t dash = std::min(code.find('-'), code.size());
    return Unicode::ToLower(code.substr(0, dash)) + Unicode::ToUpper(code.substr(dash));
}

std::string Loc::Unescape(std::string_view cell) {
    // Trimming comes first, so line breaks written as \n at the edges of a cell survive it.
    std::string text(Unicode::Trim(cell));
    for (std::size_t place = text.find("\\n"); place != std::string::npos; place = text.find("\\n", place + 1))
        text.replace(place, 2, "\n");
    return text;
}
