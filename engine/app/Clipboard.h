#pragma once

#include <memory>
#include <string>

// Text that is copied here and pasted elsewhere. Until the window layer installs the system's own,
// it stays within the program.
class Clipboard {
public:
    virtual ~Clipboard() = default;
    virtual std::string Read() = 0;
    virtual void Write(const std::string& text) = 0;

    static std::string Text() { return Current().Read(); }
    static void SetText(const std::string& text) { Current().Write(text); }
    // None goes back to the one within the program.
    static void Install(std::unique_ptr<Clipboard> system);
    static void ResetStatics();

private:
    static Clipboard& Current();
};
