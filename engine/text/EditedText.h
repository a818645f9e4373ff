#pragma once

#include <functional>
#include <string>
#include <string_view>

// A line of text that is being written: with a caret, and a selection between it and its anchor.
// Positions are bytes between user-perceived characters; what lies elsewhere moves to the next such place.
class EditedText {
public:
    // What to insert in place of a character, 0 for nothing. The index is the byte where it would go.
    using Filter = std::function<char32_t(const std::string& text, int index, char32_t added)>;
    enum class Step { Character, Word, Line };

    const std::string& Text() const { return text; }
    void SetText(std::string_view value, int limit = 0); // the caret goes to its end

    int Caret() const { return caret; }
    int Anchor() const { return anchor; }
    int First() const { return caret < anchor ? caret : anchor; }
    int End() const { return caret < anchor ? anchor : caret; }
    bool HasSelection() const { return caret != anchor; }
    std::string Selected() const {
        return text.substr(static_cast<std::size_t>(First()), static_cast<std::size_t>(End() - First()));
    }

    void Place(int position, bool selecting = false);
    void Select(int from, int to);
    void SelectAll() { Select(0, static_cast<int>(text.size())); }
    void SelectWord(int position); // or the gap between two words

    int After(int position, Step step) const;
    int Before(int position, Step step) const;

    // Replaces the selection. Broken bytes and control characters are left out, and so is what the filter
    // refuses; it ends where the text would get more characters than the limit (0: none to speak of).
    void Insert(std::string_view added, int limit = 0, const Filter& filter = {});
    // Takes the selection away, or else what lies between the caret and that place.
    void Erase(int upTo);

    // Of the first letter that has a direction.
    bool IsRightToLeft(bool otherwise) const;

    static int CountCharacters(std::string_view text);

private:
    std::string text;
    int caret = 0, anchor = 0;
};
