#pragma once

#include <memory>
#include <string>

// The clipboard for copying and pasting text. Until the window layer installs the system's clipboard, the text stays
// within the program.
class Clipboard {
public:
    virtual ~Clipboard() = default;
    virtual std::string Read() = 0;
    virtual void Write(const std::string& text) = 0;

    static std::string Text() { return Current().Read(); }
    static void SetText(const std::string& text) { Current().Write(text); }
    // Sets the system's clipboard. Null restores the clipboard within the program.
    static void Install(std::unique_ptr<Clipboard> system);
    static void ResetStatics();

private:
    static Clipboard& Current();
};
