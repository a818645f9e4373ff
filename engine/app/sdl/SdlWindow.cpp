#include "engine/app/Display.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"

#include <SDL.h>
#include <fmt/format.h>

namespace {
class SdlWindow final : public Window {
public:
    SdlWindow(SDL_Window* opened, SDL_GLContext made) : window(opened), context(made) { Measure(); }
    ~SdlWindow() override {
        SDL_GL_DeleteContext(context);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    SdlWindow(const SdlWindow&) = delete;
    SdlWindow& operator=(const SdlWindow&) = delete;

    bool PollEvents() override {
        bool open = true;
        for (SDL_Event event; SDL_PollEvent(&event);)
            if (event.type == SDL_QUIT) open = false;
        Measure();
        return open;
    }
    void Present() override { SDL_GL_SwapWindow(window); }
    void SetVerticalSync(bool on) override { SDL_GL_SetSwapInterval(on ? 1 : 0); }
    void* GraphicsFunction(const char* name) const override { return SDL_GL_GetProcAddress(name); }
    int Width() const override { return width; }
    int Height() const override { return height; }

private:
    void Measure() {
        SDL_GL_GetDrawableSize(window, &width, &height);
        if (width != Display::Width() || height != Display::Height()) Display::SetSize(width, height);
    }

    SDL_Window* window;
    SDL_GLContext context;
    int width = 0, height = 0;
};
} // namespace

std::unique_ptr<Window> Window::Open(const WindowSettings& settings) {
    const auto refuse = [](const char* what) {
        Log::Warning(fmt::format("[Window] {}: {}", what, SDL_GetError()));
        return nullptr;
    };
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return refuse("no screen");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE;
    if (settings.Fullscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (settings.Hidden) flags |= SDL_WINDOW_HIDDEN;
    SDL_Window* window = SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                          settings.Width, settings.Height, flags);
    if (!window) return refuse("no window");
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    if (!context) {
        SDL_DestroyWindow(window);
        return refuse("no OpenGL ES 3");
    }
    return std::make_unique<SdlWindow>(window, context);
}
