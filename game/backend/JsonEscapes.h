#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// How texts stand inside JSON's quotation marks.
namespace JsonEscapes {
std::string Write(std::string_view text);
} // namespace JsonEscapes

// Puts a text together from plain pieces and escapes. Two escapes may make one letter, as UTF-16 has it.
class UnescapedText {
public:
    void Add(std::string_view piece);
    void Add(char letter) { Add(std::string_view(&letter, 1)); }
    // The four digits after "\u" at this place. False when they are none.
    bool AddUnit(std::string_view text, std::size_t place);
    std::string Take();

private:
    void Flush();

    std::string text;
    char16_t firstHalf = 0;
};
