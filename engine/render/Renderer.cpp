/*
 * Runs each frame as a fixed series of steps that a derived renderer carries out. Draw and Capture
 * share DrawFrame, which makes the plan from the main camera, draws shadows, solid and blended
 * objects, and then puts the canvases on top. Within a draw call, Use selects the program, Hand
 * supplies the textures and Show draws. Hand spreads the textures over a small table of slots that
 * lasts for part of a frame, so a texture that is still in a slot is not bound again. The null
 * renderer goes through the same steps, which keeps its counters meaningful.
 */
#include "engine/render/Renderer.h"

#include "engine/app/Display.h"
#include "engine/base/HeapCounter.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasMesh.h"
#include "engine/render/DrawPlan.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Mesh.h"
#include "engine/render/ShaderFile.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
Renderer* current = nullptr;
std::uint32_t contexts = 0;

// A texture with a single pixel, for texture properties that were never set.
const Texture& PlainTexture(Vec4 color) {
    // Pointers keep the textures at the same address while the list grows. Callers hold references
    // to them, and Hand recognises textures by address.
    static std::vector<std::unique_ptr<Texture>> made;
    // Colours are compared after conversion to Color32, so defaults that become equal there share
    // one texture.
    const Color32 wanted(Color(color.x, color.y, color.z, color.w));
    for (const auto& texture : made)
        if (texture->Pixels()[0] == wanted) return *texture;
    made.push_back(std::make_unique<Texture>("Plain", 1, 1, TextureSettings{.IsData = true}));
    made.back()->Pixels()[0] = wanted;
    return *made.back();
}

// The default picture that a shader file names. It is loaded once.
const Texture& ShippedTexture(const ShaderProperty& property) {
    static std::vector<std::unique_ptr<Texture>> read;
    for (const auto& texture : read)
        if (texture->Name() == property.Picture) return *texture;
    auto texture = ImageFile::Load(property.Picture, {.IsData = property.IsData, .Mips = true, .Repeat = true});
    if (!texture) {
        Log::Error(fmt::format("[Render] no picture {}", property.Picture));
        // The replacement is stored under the picture's name like a loaded one, so later calls
        // find it and neither read the file nor log the error again.
        texture = std::make_unique<Texture>(property.Picture, 1, 1);
    }
    return *read.emplace_back(std::move(texture));
}

const Texture& TextureFor(const ShaderProperty& property, const Material& look, const MaterialValues* overrides) {
    const MaterialValues& globals = ShaderGlobals();
    // The first texture found wins: overrides of the draw call, then the material, then the
    // globals. Overrides may be null, as they are for canvases. The cast gives the list a single
    // type.
    for (const MaterialValues* values : {overrides, static_cast<const MaterialValues*>(&look), &globals})
        if (const Texture* texture = values ? values->TextureOf(property.Id) : nullptr) return *texture;
    return property.Picture.empty() ? PlainTexture(property.Default) : ShippedTexture(property);
}

// A renderer that draws nothing. The base class still counts draw calls and triangles.
class NullRenderer final : public Renderer {
public:
    bool Supports(const Shader&) override { return true; }
    std::string DeviceName() const override { return "none"; }

private:
    void MakeAnew() override {}
    void Begin(const DrawPlan&, int times) override { size = times; }
    void BeginStillShadows() override {}
    void BeginShadows() override {}
    void BeginScene() override {}
    void CopyPicture() override {}
    void EndScene() override {}
    void SkipScene() override {}
    void BeginCanvas(const CanvasMesh&) override {}
    Picture End(bool read) override {
        if (!read) return {};
        // Only Capture asks for the picture, and it passes a scale of at least 1, so size is not
        // the 0 of a window frame here. A window of 800 by 600 at scale 2 gives 1600 by 1200
        // pixels.
        Picture black{Display::Width() * size, Display::Height() * size, {}};
        black.Pixels.resize(static_cast<std::size_t>(black.Width) * static_cast<std::size_t>(black.Height),
                            Color32(Color::Black));
        return black;
    }
    void Use(const DrawCall&, Stage) override {}
    void Use(const CanvasBatch&, const CanvasClip*) override {}
    void Bind(int, const Texture& texture, Stage) override { texture.RendererCopy().Parts.clear(); }
    void SetTextureSlot(int, int) override {}
    void Show(const DrawCall&) override {}
    void Show(const CanvasBatch&) override {}

    int size = 0;
};
} // namespace

std::unique_ptr<Renderer> Renderer::CreateNull() { return std::make_unique<NullRenderer>(); }
Renderer* Renderer::Current() { return current; }

std::uint32_t Renderer::Contexts() { return contexts; }

Renderer::Renderer() : plan(std::make_unique<DrawPlan>()) {
    current = this;
    ++contexts;
}
Renderer::~Renderer() {
    // If a newer renderer was created before this one is destroyed, current already points to the
    // newer one and must stay.
    if (current == this) current = nullptr;
}

void Renderer::Draw(std::span<const CanvasMesh* const> canvases) {
    DrawFrame(canvases, 0);
    End(false);
    // Counts from the end of the previous Draw, so allocations made between frames, including
    // those of a Capture, are part of it. The first frame counts from zero.
    counters.HeapAllocations = HeapCounter::Total() - heapBefore;
    heapBefore = HeapCounter::Total();
}

Picture Renderer::Capture(std::span<const CanvasMesh* const> canvases, int times) {
    // DrawFrame resets and fills the counters. Restoring them keeps Counters on the last frame
    // drawn by Draw.
    const RenderCounters shown = counters;
    // A scale of 0 would mean the window, so it is raised to 1; 20 is lowered to 8.
    DrawFrame(canvases, std::clamp(times, 1, 8));
    counters = shown;
    return End(true);
}

void Renderer::ContextLost() {
    ++contexts;
    // The still shadows were lost with the other data, so their remembered version must not let
    // DrawScene skip them.
    ForgetStillShadows();
    MakeAnew();
}

void Renderer::DrawFrame(std::span<const CanvasMesh* const> canvases, int times) {
    counters = {};
    plan->Make(Camera::Main());
    Begin(*plan, times);
    // The table knows textures by address. Between frames a texture can be destroyed and another
    // created at the same address, which an old entry would mistake for the first.
    slots = {};
    uses = 0;
    if (Camera::Main())
        DrawScene();
    else
        SkipScene();
    slots = {}; // canvases need other copies of the textures, in display colours
    for (const CanvasMesh* canvas : canvases) DrawAll(*canvas);
}

void Renderer::DrawScene() {
    if (plan->ShadowTexels > 0) {
        // Unmoving casters are drawn again only when the plan's version differs from the one drawn
        // last. The moving casters follow in every frame with shadows.
        if (stillShadows != plan->StillShadows) {
            BeginStillShadows();
            DrawAll(plan->StillCasters, Stage::Shadows);
            stillShadows = plan->StillShadows;
        }
        BeginShadows();
        DrawAll(plan->Casters, Stage::Shadows);
    }
    BeginScene();
    DrawAll(plan->Solid, Stage::Scene);
    // The copy is taken between the two lists, so it holds all solid objects but none of the
    // blended ones that may read it.
    if (plan->ShowsPicture) CopyPicture();
    DrawAll(plan->Blended, Stage::Scene);
    EndScene();
}

void Renderer::DrawAll(std::span<const DrawCall> calls, Stage stage) {
    for (const DrawCall& call : calls) {
        const ShaderFile& file = call.Look->Program()->File();
        Use(call, stage);
        // In the shadow pass, textures are handed over only if the shader file has shadow code of
        // its own.
        if (stage == Stage::Scene || !file.Shadow.Text.empty()) {
            for (const ShaderProperty& property : file.Properties)
                if (property.Is == ShaderProperty::Kind::Texture)
                    Hand(property.TextureIndex, TextureFor(property, *call.Look, call.Overrides), stage);
        }
        Show(call);
        const std::size_t corners = call.Shape->Triangles(call.Submesh).size();
        // A submesh with 36 corners drawn at 10 places counts as 120 triangles but as one draw
        // call.
        counters.Triangles += static_cast<int>(corners / 3 * call.PlaceCount);
        ++counters.DrawCalls;
    }
}

void Renderer::DrawAll(const CanvasMesh& canvas) {
    if (canvas.Batches.empty()) return;
    BeginCanvas(canvas);
    for (const CanvasBatch& batch : canvas.Batches) {
        // A lost picture skips the batch, whereas a batch that has no picture is drawn with a
        // plain white texture below.
        if (batch.IndexCount == 0 || batch.Picture.Lost()) continue;
        const CanvasClip* clip = batch.Clip >= 0 ? &canvas.Clips[static_cast<std::size_t>(batch.Clip)] : nullptr;
        Use(batch, clip);
        const Texture* picture = batch.Picture.Get();
        // Number 0 is the batch's picture and number 1 the mask of its clip; a material's own
        // textures use the numbers from its shader file.
        Hand(0, picture ? *picture : PlainTexture(Vec4(1.0f)), Stage::Canvas);
        if (const Texture* mask = clip ? clip->Mask.Get() : nullptr) Hand(1, *mask, Stage::Canvas);
        const Material* look = batch.Look.Get();
        // A material whose shader belongs to another queue supplies no textures here.
        if (look && look->Program() && look->Program()->File().Queue == DrawQueue::Canvas) {
            for (const ShaderProperty& property : look->Program()->File().Properties)
                if (property.Is == ShaderProperty::Kind::Texture)
                    Hand(property.TextureIndex, TextureFor(property, *look, nullptr), Stage::Canvas);
        }
        Show(batch);
        counters.Triangles += static_cast<int>(batch.IndexCount / 3);
        ++counters.DrawCalls;
    }
}

void Renderer::Hand(int number, const Texture& texture, Stage stage) {
    auto slot = std::find_if(slots.begin(), slots.end(), [&](const Slot& known) { return known.Holds == &texture; });
    if (slot == slots.end()) {
        // Replaces the texture that has gone unused the longest. Empty slots have a LastUse of 0
        // and are taken first; with uses of 5, 2 and 9, the slot with 2 goes.
        slot = std::min_element(slots.begin(), slots.end(),
                                [](const Slot& a, const Slot& b) { return a.LastUse < b.LastUse; });
        slot->Holds = &texture;
        Bind(static_cast<int>(slot - slots.begin()), texture, stage);
        ++counters.TextureChanges;
    }
    // Marking the slot as the newest keeps it from being replaced by the next textures of the same
    // draw call, as long as the call needs no more textures than there are slots.
    slot->LastUse = ++uses;
    SetTextureSlot(number, static_cast<int>(slot - slots.begin()));
}
