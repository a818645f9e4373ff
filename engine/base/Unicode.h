#pragma once

#include <concepts>
#include <cstddef>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

// Functions for text, which is always UTF-8. Invalid bytes read as U+FFFD.
namespace Unicode {
bool IsValid(std::string_view text);
std::string Repaired(std::string_view text);

// Returns the code point at this place and moves the place past it.
char32_t Next(std::string_view text, std::size_t& place);
void Append(std::string& text, char32_t point);

// The code points of a text: for (const char32_t point : Unicode::Points(name))
class Points {
public:
    explicit Points(std::string_view walked) : text(walked) {}
    // Refuses temporary texts, which would be destroyed too early.
    template <std::same_as<std::string> Text> explicit Points(Text&& passing) = delete;

    class Iterator {
    public:
        explicit Iterator(std::string_view walked) : text(walked) { ++*this; }
        char32_t operator*() const { return point; }
        Iterator& operator++() {
            atEnd = place == text.size();
            if (!atEnd) point = Next(text, place);
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return atEnd; }

    private:
        std::string_view text;
        std::size_t place = 0;
        char32_t point = 0;
        bool atEnd = false;
    };
    Iterator begin() const { return Iterator(text); }
    std::default_sentinel_t end() const { return {}; }

private:
    std::string_view text;
};

// Walks through a text as UTF-16 units, for lengths and hashes that are defined in them. A code point above U+FFFF
// counts as two.
// for (const char16_t unit : Unicode::Units(id)) hash = hash * 31 + unit;
class Units {
public:
    explicit Units(std::string_view walked) : text(walked) {}
    // Refuses temporary texts, which would be destroyed too early.
    template <std::same_as<std::string> Text> explicit Units(Text&& passing) = delete;

    class Iterator {
    public:
        explicit Iterator(std::string_view walked) : points(walked) {}
        char16_t operator*() const;
        Iterator& operator++() {
            inPair = !inPair && *points > 0xFFFF;
            if (!inPair) ++points;
            return *this;
        }
        bool operator==(std::default_sentinel_t end) const { return points == end; }

    private:
        Points::Iterator points;
        bool inPair = false;
    };
    Iterator begin() const { return Iterator(text); }
    std::default_sentinel_t end() const { return {}; }

private:
    std::string_view text;
};
int UnitCount(std::string_view text);
// The beginning of a text, at most this many UTF-16 units long. It never splits a code point.
std::string_view FirstUnits(std::string_view text, int count);

// Splits a text into characters as readers see them: a letter with its accents is one, and so is a flag.
std::vector<std::string_view> Characters(std::string_view text);

// Tests for kinds of characters, such as letters. They work for all scripts.
bool IsLetter(char32_t point);
bool IsDigit(char32_t point); // true for decimal digits
bool IsWhiteSpace(char32_t point);
bool IsControl(char32_t point);
bool IsNonSpacingMark(char32_t point);

std::string_view Trim(std::string_view text); // removes white space at both ends

std::string Nfc(std::string_view text);
std::string Nfd(std::string_view text);
std::string Nfkc(std::string_view text);
// Removes accents: "Şişli" becomes "Sisli". The dotless i is a letter of its own and stays.
std::string WithoutDiacritics(std::string_view text);

// Conversion to upper and lower case. Without a language, the rules suit names, codes and keys. With one, its own rules
// apply: in "tr", i becomes İ.
std::string ToUpper(std::string_view text, const char* language = "");
std::string ToLower(std::string_view text, const char* language = "");
bool EqualsIgnoringCase(std::string_view one, std::string_view other);
} // namespace Unicode
