#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Escapes text for JSON strings.
namespace JsonEscapes {
std::string Write(std::string_view text);
} // namespace JsonEscapes

// Builds a text from plain pieces and \u escapes. Two escapes may form one character (a UTF-16 surrogate pair).
class UnescapedText {
public:
    void Add(std::string_view piece);
    void Add(char letter) { Add(std::string_view(&letter, 1)); }
    // Adds the character whose four hexadecimal digits begin at this position. Returns false if they are not such
    // digits.
    bool AddUnit(std::string_view text, std::size_t place);
    std::string Take();

private:
    void Flush();

    std::string text;
    char16_t firstHalf = 0;
};
