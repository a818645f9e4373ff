#pragma once

#include "engine/render/Picture.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

class DrawPlan;
class Shader;
class Texture;
class Window;
struct CanvasBatch;
struct CanvasClip;
struct CanvasMesh;
struct DrawCall;

// Statistics of the latest frame. They leave out passes over the whole picture, such as bloom.
struct RenderCounters {
    int DrawCalls = 0;
    int TextureChanges = 0;
    int Triangles = 0;
    std::int64_t HeapAllocations = 0; // memory allocations since the previous frame, see HeapCounter
};

// Draws the scene as the main camera sees it, and the canvases on top.
class Renderer {
public:
    // Draws into the window. Returns null and logs an error if the graphics driver lacks a function that is needed.
    static std::unique_ptr<Renderer> Create(Window& window);
    // Creates a renderer that draws nothing, but still counts draw calls and triangles.
    static std::unique_ptr<Renderer> CreateNull();
    // The renderer that exists at the moment, or null.
    static Renderer* Current();
    virtual ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // Draws one frame, the lowest canvas first. Window::Present shows it.
    void Draw(std::span<const CanvasMesh* const> canvases);
    // Draws the same frame into memory, at a multiple of the window's size.
    Picture Capture(std::span<const CanvasMesh* const> canvases, int times = 1);

    const RenderCounters& Counters() const { return counters; }
    virtual bool Supports(const Shader& shader) = 0;
    virtual std::string DeviceName() const = 0;
    // Call this when the graphics card has lost all its data, which happens when a phone takes the screen away. The
    // data is then copied there again as it is needed.
    void ContextLost();
    // A number that changes with every new renderer and after every ContextLost. Textures with the setting InParts must
    // then be written again.
    static std::uint32_t Contexts();

protected:
    Renderer();
    void ForgetStillShadows() { stillShadows = 0; } // makes the next frame draw still shadows again

    virtual void MakeAnew() = 0;
    // Called in this order for each frame. `times` is the scale of a capture, or 0 for the window.
    virtual void Begin(const DrawPlan& plan, int times) = 0;
    virtual void BeginStillShadows() = 0; // begins the shadows of unmoving objects; skipped if unchanged
    virtual void BeginShadows() = 0;      // begins the moving shadows, on top of the still ones
    virtual void BeginScene() = 0;
    virtual void CopyPicture() = 0; // copies the solid objects, for materials that show what is behind them
    virtual void EndScene() = 0;    // applies post-processing and converts light to display colours
    virtual void SkipScene() = 0;   // shows black, because there is no camera
    virtual void BeginCanvas(const CanvasMesh& canvas) = 0;
    virtual Picture End(bool read) = 0;

    enum class Stage { Shadows, Scene, Canvas };
    // The steps of a draw call: select the program and its values, then bind its textures, then draw the triangles.
    virtual void Use(const DrawCall& call, Stage stage) = 0;
    virtual void Use(const CanvasBatch& batch, const CanvasClip* clip) = 0;
    // Binds a texture to a slot, where later draw calls of the frame find it. Read tells a program which slot to use.
    virtual void Bind(int slot, const Texture& texture, Stage stage) = 0;
    virtual void SetTextureSlot(int number,
                                int slot) = 0; // lets a program read its texture of this number from the slot
    virtual void Show(const DrawCall& call) = 0;
    virtual void Show(const CanvasBatch& batch) = 0;

private:
    void DrawScene();
    void DrawFrame(std::span<const CanvasMesh* const> canvases, int times);
    void DrawAll(std::span<const DrawCall> calls, Stage stage);
    void DrawAll(const CanvasMesh& canvas);
    void Hand(int number, const Texture& texture, Stage stage);

    std::unique_ptr<DrawPlan> plan;
    RenderCounters counters;
    std::int64_t heapBefore = 0;
    std::uint32_t stillShadows = 0; // version of the still shadows that were drawn last

    struct Slot {
        const Texture* Holds = nullptr;
        int LastUse = 0;
    };
    std::array<Slot, 12> slots;
    int uses = 0;
};
