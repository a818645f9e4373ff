#include "engine/app/Browser.h"
#include "engine/app/Clipboard.h"
#include "engine/app/Display.h"
#include "engine/app/Lifecycle.h"
#include "engine/app/Window.h"
#include "engine/app/sdl/SdlEvents.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"

#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>
#include <thread>

namespace {
// What an event means for the whole program, or null.
using Notice = void (*)();
Notice NoticeOf(const SDL_Event& event) {
    switch (event.type) {
    case SDL_APP_WILLENTERBACKGROUND:
        return Lifecycle::Pause;
    case SDL_APP_DIDENTERFOREGROUND:
        return Lifecycle::Resume;
    case SDL_APP_TERMINATING:
        return Lifecycle::Quit;
    case SDL_APP_LOWMEMORY:
        return [] { Lifecycle::LowMemory(); };
    default:
        return nullptr;
    }
}

// Called by SDL as soon as an event occurs. A phone may stop the program right after these events, so they can't wait
// until the next frame reads them. Only those that the system sends from a thread of its own wait for the main thread.
int SDLCALL HearAtOnce(void* mainThread, SDL_Event* event) {
    const Notice notice = NoticeOf(*event);
    if (!notice) return 0;
    if (std::this_thread::get_id() == *static_cast<const std::thread::id*>(mainThread))
        notice();
    else
        MainThread::Post(notice);
    return 0;
}

// Touchpads report fingers too, but those don't touch the screen.
bool IsOnTouchpad(const SDL_Event& event) {
    if (event.type < SDL_FINGERDOWN || event.type > SDL_FINGERMOTION) return false;
    return SDL_GetTouchDeviceType(event.tfinger.touchId) > SDL_TOUCH_DEVICE_DIRECT;
}

class SdlClipboard final : public Clipboard {
public:
    std::string Read() override {
        const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
        return text ? text.get() : "";
    }
    void Write(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }
};

// Selects SDL's video driver where no display server runs. By default SDL would draw into memory, and the player would
// wait for a window forever.
void ChooseDriver([[maybe_unused]] bool hidden) {
#if defined(__linux__) && !defined(__ANDROID__)
    if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || SDL_GetHint(SDL_HINT_VIDEODRIVER)) return;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, hidden ? "offscreen" : "KMSDRM"); // a text console may have a screen too
#endif
}

// Shrinks a window that is too large for the screen, because the player could not reach the parts outside.
Int2 FitScreen(Int2 size) {
    constexpr int TitleBar = 40; // points
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return size;
    const float scale =
        std::min({1.0f, float(room.w) / float(size.x), float(std::max(room.h - TitleBar, 1)) / float(size.y)});
    return Int2(Vec2(size) * scale);
}

class SdlWindow final : public Window {
public:
    explicit SdlWindow(SDL_Window* opened) : window(opened) {
        SDL_AddEventWatch(HearAtOnce, &mainThread);
        Browser::OpenWith([](const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; });
        Clipboard::Install(std::make_unique<SdlClipboard>());
        SDL_DisableScreenSaver();
        SDL_StopTextInput(); // SDL starts with text input on, and an input method would swallow the movement keys
        Measure();
    }
    ~SdlWindow() override {
        SDL_DelEventWatch(HearAtOnce, &mainThread);
        Browser::OpenWith(nullptr);
        Clipboard::Install(nullptr);
        SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    SdlWindow(const SdlWindow&) = delete;
    SdlWindow& operator=(const SdlWindow&) = delete;

    bool PollEvents() override {
        FollowTyping();
        for (SDL_Event event; SDL_PollEvent(&event);) {
            if (!IsOnTouchpad(event)) events.Take(event);
            if (event.type == SDL_RENDER_DEVICE_RESET && Renderer::Current()) Renderer::Current()->ContextLost();
            if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) Measure();
            if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat)
                SetFullscreen(!IsFullscreen());
        }
        return !events.AskedToQuit();
    }
    void Present() override { SDL_GL_SwapWindow(window); }
    void SetVerticalSync(bool on) override {
        if (on == waitsForDisplay) return;
        waitsForDisplay = on;
        SDL_GL_SetSwapInterval(on ? 1 : 0);
    }
    bool IsHidden() const override { return (SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) != 0; }
    bool IsFullscreen() const override { return (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0; }
    void SetFullscreen(bool on) override { SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0); }
    void* GraphicsFunction(const char* name) const override { return SDL_GL_GetProcAddress(name); }
    int Width() const override { return pixels.x; }
    int Height() const override { return pixels.y; }

private:
    void Measure() {
        Int2 points;
        SDL_GetWindowSize(window, &points.x, &points.y);
        SDL_GL_GetDrawableSize(window, &pixels.x, &pixels.y);
        events.SetSize(points, pixels);
        Display::SetSize(pixels.x, pixels.y);
    }

    // Opens and closes the on-screen keyboard and input methods along with the text field that needs them.
    void FollowTyping() {
        if (typing && !SDL_IsTextInputActive()) Input::StopTyping(); // the player closed the on-screen keyboard
        if (Input::IsTyping()) {
            const SDL_Rect area = events.ToPoints(Input::TypingArea());
            if (!SDL_RectEquals(&area, &typingArea)) SDL_SetTextInputRect(&area);
            typingArea = area;
        }
        if (Input::IsTyping() == typing) return;
        typing = !typing;
        typing ? SDL_StartTextInput() : SDL_StopTextInput();
    }

    std::thread::id mainThread = std::this_thread::get_id();
    SDL_Window* window;
    SdlEvents events;
    Int2 pixels{0};
    SDL_Rect typingArea{};
    bool typing = false, waitsForDisplay = false;
};
} // namespace

std::unique_ptr<Window> Window::Open(const WindowSettings& settings) {
    const auto refuse = [](const char* what, const char* why = SDL_GetError()) {
        Log::Warning(fmt::format("[Window] {}: {}", what, why));
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    };
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // the frame loop has its own signal handlers

    ChooseDriver(settings.Hidden);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return refuse("no screen");

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE;
    if (settings.Fullscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (settings.Hidden) flags |= SDL_WINDOW_HIDDEN;
    const Int2 asked(settings.Width, settings.Height), size = settings.FitsScreen ? FitScreen(asked) : asked;
    SDL_Window* window =
        SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
    if (!window) return refuse("no window");
    if (!SDL_GL_CreateContext(window)) {
        const std::string why = SDL_GetError();
        SDL_DestroyWindow(window);
        return refuse("no OpenGL ES 3", why.c_str());
    }
    return std::make_unique<SdlWindow>(window);
}
