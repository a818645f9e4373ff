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

// Covers every change between menu and match: a hole closes over the screen, the player's own creature hops in front
// of it while the work is done, and the hole opens again.
//     ScreenWipe::Play(Object(), [this] { BuildMatch(); });
class ScreenWipe final : public Component {
public:
    static constexpr float CloseTime = 0.42f, OpenTime = 0.62f; // seconds

    // Both actions may be none. Done is called once the screen is open again, also after work that threw: that is
    // logged. Whoever begins while another wipe runs takes over, from where its hole is: what that one still had to do
    // is done before the new work. In a program that draws nothing, all is done at once.
    // Without a focus the hole closes on the middle of the screen.
    static void Play(SceneObject& parent, std::function<void()> work, std::function<void()> done = {},
                     std::optional<Vec2> focusPixel = {});
    static bool Running(); // until just before done is called

    ScreenWipe();
    ~ScreenWipe() override;
    static void ResetStatics();

private:
    Task<> Run();
    Task<> Close();
    Task<> Hold(float seconds);
    Task<> Open();
    void DressMascot();
    float LargestRadius() const; // of a hole that leaves the whole screen free
    void Show(float holeRadius);

    std::unique_ptr<Material> look; // none: the backdrop fades
    Ref<Image> backdrop;
    Ref<BootMascot> mascot;
    std::vector<std::function<void()>> work; // in order, until it is done
    std::function<void()> done;
    Vec2 center{0.5f}; // of the hole, as shares of the screen
    float radius = 0;  // screen heights
    float clock = 0;   // seconds that the backdrop has moved
    bool running = false;
};
