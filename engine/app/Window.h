#pragma once

#include <memory>
#include <string>

// A window, or a picture in memory, with a graphics context of its own.
struct WindowSettings {
    std::string Title = "Quorbel";
    int Width = 1600, Height = 900;
    bool FitsScreen = false; // smaller, in the same shape, where the screen has no room for this size
    bool Fullscreen = false;
    bool Hidden = false; // for pictures that nobody watches; needs no screen
};

class Window {
public:
    virtual ~Window() = default;

    // None, with a line in the log, where there is no screen or no graphics.
    static std::unique_ptr<Window> Open(const WindowSettings& settings);

    // Reads events into Input, Display and Lifecycle. False once the player closed the window.
    virtual bool PollEvents() = 0;
    virtual void Present() = 0; // shows what was drawn
    virtual void SetVerticalSync(bool on) = 0;
    virtual bool IsHidden() const { return false; } // nobody watches: only captures are drawn
    virtual bool IsFullscreen() const = 0;
    virtual void SetFullscreen(bool on) = 0;
    // A function of the graphics library by name, none when it lacks it.
    virtual void* GraphicsFunction(const char* name) const = 0;
    virtual int Width() const = 0; // pixels
    virtual int Height() const = 0;
};
