/*
 * Translates SDL's events into calls on Input and Lifecycle, one event for each call of Take.
 * SetSize has to run first and after each change of size, because positions are converted with the
 * size and scale it stores. Between events the object remembers which Key a pressed position
 * counted as and which finger holds which touch id, so that a release matches its press. A request
 * to quit is only noted until the caller asks.
 */
#include "engine/app/sdl/SdlEvents.h"

#include "engine/app/Lifecycle.h"

#include <algorithm>
#include <iterator>

namespace {
constexpr Vec2 NoMouse{-1e6f, -1e6f};

constexpr struct {
    SDL_Keycode Code;
    Key Is;
} Keys[] = {
    {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right},
    {SDLK_UP, Key::Up},
    {SDLK_DOWN, Key::Down},
    {SDLK_SPACE, Key::Space},
    {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::KeypadEnter},
    {SDLK_ESCAPE, Key::Escape},
    {SDLK_TAB, Key::Tab},
    {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},
    {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},
    {SDLK_LSHIFT, Key::LeftShift},
    {SDLK_RSHIFT, Key::RightShift},
    {SDLK_LCTRL, Key::LeftControl},
    {SDLK_RCTRL, Key::RightControl},
    {SDLK_LALT, Key::LeftAlt},
    {SDLK_RALT, Key::RightAlt},
    {SDLK_LGUI, Key::LeftCommand},
    {SDLK_RGUI, Key::RightCommand},
    {SDLK_AC_BACK, Key::Escape}, // a phone's back button counts as Escape
};

// Walks through Key by number, so Key must list its letters, digits and function keys without
// gaps. Two steps from Key::A give the third letter.
constexpr Key Count(Key first, int steps) { return static_cast<Key>(static_cast<int>(first) + steps); }

Key KeyOf(SDL_Keycode code) {
    if (code >= SDLK_a && code <= SDLK_z) return Count(Key::A, code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return Count(Key::Digit0, code - SDLK_0);
    if (code >= SDLK_F1 && code <= SDLK_F12) return Count(Key::F1, code - SDLK_F1);
    const auto* found =
        std::find_if(std::begin(Keys), std::end(Keys), [code](const auto& key) { return key.Code == code; });
    return found == std::end(Keys) ? Key::None : found->Is;
}

// Letter and digit keys by position, named as on an English keyboard.
Key KeyAt(SDL_Scancode place) {
    if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) return Count(Key::A, place - SDL_SCANCODE_A);
    if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9) return Count(Key::Digit1, place - SDL_SCANCODE_1);
    return place == SDL_SCANCODE_0 ? Key::Digit0 : Key::None;
}
} // namespace

void SdlEvents::SetSize(Int2 sizeInPoints, Int2 sizeInPixels) {
    pixels = sizeInPixels;
    // A window 1280 points and 2560 pixels wide gets scale 2, which then serves both axes. The
    // test keeps a width of 0 from being a divisor.
    scale = sizeInPoints.x > 0 ? pixels.x / static_cast<float>(sizeInPoints.x) : 1.0f;
}

// Converts a window point to pixels. Uses the middle of the point, so that points at the window's edges lie within the
// picture.
Vec2 SdlEvents::ToPixels(int x, int y) const {
    // With scale 2 and a height of 1440 pixels, the top left point (0, 0) becomes (1, 1439), and y
    // 719 in the last row becomes 1.
    return {(static_cast<float>(x) + 0.5f) * scale, pixels.y - (static_cast<float>(y) + 0.5f) * scale};
}

SDL_Rect SdlEvents::ToPoints(const Rect& area) const {
    // SDL wants the upper left corner, measured down from the top edge, hence YMax: at height 1440
    // and scale 2, a YMax of 1400 gives y 20.
    const Vec2 corner = Vec2(area.X, pixels.y - area.YMax()) / scale, size = area.Size() / scale;
    return {RoundToInt(corner.x), RoundToInt(corner.y), RoundToInt(size.x), RoundToInt(size.y)};
}

void SdlEvents::Take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return TakeKey(event.key);
    case SDL_TEXTINPUT:
        return Input::FeedText(event.text.text);
    case SDL_TEXTEDITING:
        return Input::FeedComposing(event.edit.text);
    case SDL_TEXTEDITING_EXT:
        Input::FeedComposing(event.editExt.text);
        // SDL allocates this longer text for the receiver, so it is freed here, once Input has had
        // it.
        return SDL_free(event.editExt.text);
    case SDL_MOUSEMOTION:
        return Input::FeedMouse(ToPixels(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        // The position goes first, so that the press counts where the click happened even without
        // a motion event before it.
        Input::FeedMouse(ToPixels(event.button.x, event.button.y));
        const bool held = event.type == SDL_MOUSEBUTTONDOWN;
        if (event.button.button == SDL_BUTTON_LEFT) Input::FeedMouse(MouseButton::Left, held);
        if (event.button.button == SDL_BUTTON_RIGHT) Input::FeedMouse(MouseButton::Right, held);
        if (event.button.button == SDL_BUTTON_MIDDLE) Input::FeedMouse(MouseButton::Middle, held);
        return;
    }
    case SDL_MOUSEWHEEL:
        return Input::FeedWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return TakeFinger(event.tfinger);
    case SDL_WINDOWEVENT:
        return TakeWindow(event.window);
    case SDL_QUIT:
        quit = true;
        return;
    default:
        return;
    }
}

void SdlEvents::TakeKey(const SDL_KeyboardEvent& event) {
    Key& key = keys[event.keysym.scancode];
    if (event.state == SDL_PRESSED && event.repeat == 0) {
        // Letters count by their position, so that the movement keys lie together on French or Russian keyboards, too.
        // Shortcuts such as Ctrl+Z go by the letter on the key.
        const Key named = KeyOf(event.keysym.sym), placed = KeyAt(event.keysym.scancode);
        const bool isShortcut = (event.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0;
        // On a Russian keyboard the key in the place of Z has no name in KeyOf, so Ctrl with it
        // still gives Key::Z. On a German one that key types y: alone it counts as Z, with Ctrl as
        // Y. Repeats and the release keep the stored value, even if Ctrl was let go in between.
        key = placed == Key::None || (isShortcut && named != Key::None) ? named : placed;
    }
    Input::FeedKey(key, event.state == SDL_PRESSED, event.repeat != 0);
}

void SdlEvents::TakeFinger(const SDL_TouchFingerEvent& event) {
    // SDL may number a finger 0, which marks a free id here, so names are shifted by one.
    const SDL_FingerID name = event.fingerId + 1;
    auto place = std::find(fingers.begin(), fingers.end(), name);
    if (place == fingers.end()) {
        if (event.type != SDL_FINGERDOWN) return; // the finger was already released when the window lost the focus
        place = std::find(fingers.begin(), fingers.end(), SDL_FingerID{0});
        // A lifted finger leaves its slot behind, because erasing it would shift the ids of the
        // others. If touches 0 and 1 are down and 0 lifts, the next finger gets 0 again.
        if (place == fingers.end()) place = fingers.insert(place, 0);
        *place = name;
    }
    // SDL gives positions as fractions of the window and includes its far edges, which are outside the picture.
    const Vec2 inside = glm::clamp(Vec2(event.x, 1.0f - event.y) * pixels, Vec2(0.5f), pixels - 0.5f);
    Input::FeedTouch(static_cast<int>(place - fingers.begin()), inside, event.type != SDL_FINGERUP);
    if (event.type == SDL_FINGERUP) *place = 0;
}

void SdlEvents::TakeWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_FOCUS_LOST:
        fingers.clear();
        return Input::ReleaseAll();
    case SDL_WINDOWEVENT_LEAVE:
        // While a button is held, a drag may go on outside the window, so the last position stays.
        if (SDL_GetMouseState(nullptr, nullptr) == 0) Input::FeedMouse(NoMouse);
        return;
    case SDL_WINDOWEVENT_MINIMIZED:
        return Lifecycle::Pause();
    case SDL_WINDOWEVENT_RESTORED:
        return Lifecycle::Resume();
    default:
        return;
    }
}
