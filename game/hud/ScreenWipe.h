#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class BootMascot;
class Image;
class Material;

// The transition between menu and match: a round hole closes until the screen is covered, the player's creature hops
// while the work is done, and the hole opens again.
//     ScreenWipe::Play(Object(), [this] { BuildMatch(); });
class ScreenWipe final : public Component {
public:
    static constexpr float CloseTime = 0.42f, OpenTime = 0.62f; // seconds

    // Calls `work` while the screen is covered, and `done` when it is open again. Both may be null. Exceptions are
    // logged; `done` is called even if `work` throws. Without a renderer, both are called immediately.
    // If a wipe is already running, it also does the new work, after its own work and its own `done`.
    // The hole closes around focusPixel, or around the middle of the screen.
    static void Play(SceneObject& parent, std::function<void()> work, std::function<void()> done = {},
                     std::optional<Vec2> focusPixel = {});
    static bool Running(); // already false when `done` is called

    ScreenWipe();
    ~ScreenWipe() override;
    static void ResetStatics();

private:
    Task<> Run();
    Task<> Close();
    Task<> Hold(float seconds);
    Task<> Open();
    void DressMascot();
    float LargestRadius() const; // hole radius that leaves the whole screen visible
    void Show(float holeRadius);

    std::unique_ptr<Material> look; // null if the shader is missing; the backdrop then fades
    Ref<Image> backdrop;
    Ref<BootMascot> mascot;
    std::vector<std::function<void()>> work; // still to do, in this order
    std::function<void()> done;
    Vec2 center{0.5f}; // centre of the hole, as fractions of the screen
    float radius = 0;  // of the hole, in screen heights
    float clock = 0;   // animation time of the backdrop, in seconds
    bool running = false;
};
