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

// What the latest frame took. The passes that every picture has (copy, bloom, colour) are not counted.
struct RenderCounters {
    int DrawCalls = 0;
    int TextureChanges = 0;
    int Triangles = 0;
    std::int64_t HeapAllocations = 0; // since the frame before, see HeapCounter
};

// Draws what the scene holds, seen from the main camera, and the canvases over it.
class Renderer {
public:
    // Draws into the window. None, with a line in the log, when its graphics can't.
    static std::unique_ptr<Renderer> Create(Window& window);
    // Draws nothing, and counts what it would have drawn.
    static std::unique_ptr<Renderer> CreateNull();
    // The one that lives; none before.
    static Renderer* Current();
    virtual ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // One frame, the lowest canvas first. Window::Present shows it.
    void Draw(std::span<const CanvasMesh* const> canvases);
    // The same frame drawn into memory, at so many times the size of the window's picture.
    Picture Capture(std::span<const CanvasMesh* const> canvases, int times = 1);

    const RenderCounters& Counters() const { return counters; }
    virtual bool Supports(const Shader& shader) = 0;
    virtual std::string DeviceName() const = 0;
    // The graphics card has forgotten everything, as when a phone takes the screen away.
    // The next frame makes it anew.
    void ContextLost();
    // Changes when textures in parts must be written again: with every new renderer and every lost context.
    static std::uint32_t Contexts();

protected:
    Renderer();
    void ForgetStillShadows() { stillShadows = 0; } // the next frame draws them again

    virtual void MakeAnew() = 0;
    // The stages of a frame, in this order. Times is 0 for the window, else the size of a capture.
    virtual void Begin(const DrawPlan& plan, int times) = 0;
    virtual void BeginStillShadows() = 0; // only when they changed
    virtual void BeginShadows() = 0;      // over the still ones
    virtual void BeginScene() = 0;
    virtual void CopyPicture() = 0; // of what stands there so far
    virtual void EndScene() = 0;    // its light becomes display colours
    virtual void SkipScene() = 0;   // black, when there is no camera
    virtual void BeginCanvas(const CanvasMesh& canvas) = 0;
    virtual Picture End(bool read) = 0;

    enum class Stage { Shadows, Scene, Canvas };
    // A drawing: its program and numbers, then its textures, then its triangles.
    virtual void Use(const DrawCall& call, Stage stage) = 0;
    virtual void Use(const CanvasBatch& batch, const CanvasClip* clip) = 0;
    // A texture stays in the slot where the frame first needed it, and the programs are told to read it there.
    virtual void Bind(int slot, const Texture& texture, Stage stage) = 0;
    virtual void Read(int number, int slot) = 0; // which of the program's textures, and where it is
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
    std::uint32_t stillShadows = 0; // that were drawn last

    struct Slot {
        const Texture* Holds = nullptr;
        int LastUse = 0;
    };
    std::array<Slot, 12> slots;
    int uses = 0;
};
