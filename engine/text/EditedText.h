#pragma once

#include <functional>
#include <string>
#include <string_view>

// A line of text that is being edited, with a caret and a selection between the caret and its anchor. Positions are
// byte offsets between characters as readers see them; any other offset moves on to the next such position.
class EditedText {
public:
    // Decides about each added character. Returns the character to insert in its place, or 0 for none. The index is its
    // byte offset.
    using Filter = std::function<char32_t(const std::string& text, int index, char32_t added)>;
    enum class Step { Character, Word, Line };

    const std::string& Text() const { return text; }
    void SetText(std::string_view value, int limit = 0); // replaces the text and moves the caret to the end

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
    void SelectWord(int position); // selects a word, or the gap between two words

    int After(int position, Step step) const;
    int Before(int position, Step step) const;

    // Replaces the selection. Skips invalid bytes, control characters and whatever the filter refuses. Stops where the
    // text would get more characters than the limit (0: practically none).
    void Insert(std::string_view added, int limit = 0, const Filter& filter = {});
    // Deletes the selection, or without one the text between the caret and this position.
    void Erase(int upTo);

    // Text direction of the first letter that has one, or `otherwise` when there is none.
    bool IsRightToLeft(bool otherwise) const;

    static int CountCharacters(std::string_view text);

private:
    std::string text;
    int caret = 0, anchor = 0;
};
