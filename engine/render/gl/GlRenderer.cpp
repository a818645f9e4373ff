/*
 * Draws a frame in stages with OpenGL ES, then turns the scene into the output picture. Begin
 * stores the plan and sizes the targets, so it has to come first. Shadows go into `still`, are
 * copied to `thrown` and shrunk before the scene reads them. The scene is drawn into `sampled` or
 * `scene`, EndScene sends it through the effects to the output, and canvas batches are drawn on
 * top of that. For a draw call, Use picks the program, Bind and SetTextureSlot attach textures,
 * and Show draws unless `used` is null.
 */
#include "engine/app/Device.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasMesh.h"
#include "engine/render/DrawPlan.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"
#include "engine/render/gl/GlMeshes.h"
#include "engine/render/gl/GlPrograms.h"
#include "engine/render/gl/GlTarget.h"
#include "engine/render/gl/GlTextures.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// Each level is half the size of the one before, starting at a quarter of the scene: 1440 x 810
// gives 360 x 202, 180 x 101, 90 x 50, 45 x 25 and 22 x 12.
constexpr int GlowLevels = 5;

class GlRenderer final : public Renderer {
public:
    GlRenderer(Window& opened, const GlFunctions& functions) : window(opened), gl(functions) { Prepare(); }
    ~GlRenderer() override { Release(); }

    // Checks only the variant without any ProgramUse flags. Another variant of the same shader may
    // still fail to compile, which is why both Use methods test the name again.
    bool Supports(const Shader& shader) override { return programs->Get(shader, nullptr, nullptr, 0).Name != 0; }
    std::string DeviceName() const override {
        const GLubyte* name = gl.GetString(GL_RENDERER);
        return name ? reinterpret_cast<const char*>(name) : "unknown";
    }
    bool IsProcessor() const { return isProcessor; }

private:
    void MakeAnew() override;
    void Begin(const DrawPlan& drawn, int times) override;
    void BeginStillShadows() override;
    void BeginShadows() override;
    void BeginScene() override;
    void CopyPicture() override;
    void EndScene() override;
    void SkipScene() override;
    void BeginCanvas(const CanvasMesh& canvas) override;
    Picture End(bool read) override;
    void Use(const DrawCall& call, Stage stage) override;
    void Use(const CanvasBatch& batch, const CanvasClip* clip) override;
    void Bind(int slot, const Texture& texture, Stage stage) override;
    void SetTextureSlot(int number, int slot) override;
    void Show(const DrawCall& call) override;
    void Show(const CanvasBatch& batch) override;

    void Prepare();
    void Release();
    void ReleaseTargets();
    void SetDrawing(Blending blend, bool writesDepth, bool bothSides);
    void BindTarget(GLint unit, const GlTarget& target);
    // Draws a shader over the whole current target. Texture unit 0 holds the source.
    void Pass(const char* shader, const GlTarget& source, const MaterialValues& values = {});
    void MakeGlow(const PostProcessing& effects);
    const GlTarget& Resolved();
    void BeginOutput();
    // An sRGB target converts light to sRGB when written and back when read, so that eight bits
    // are enough for dark tones. Shadow maps hold data instead of colours and must not be
    // converted.
    GLenum LightFormat() const { return usesHalves ? GL_RGBA16F : GL_SRGB8_ALPHA8; }
    GLenum ShadowFormat() const { return usesHalves ? GL_RGBA16F : GL_RGBA8; }

    Window& window;
    // An own copy, because GlPrograms keeps a pointer to it. It must outlive the helpers below, so
    // it is declared before them.
    GlFunctions gl;
    std::unique_ptr<GlTextures> textures;
    std::unique_ptr<GlMeshes> meshes;
    std::unique_ptr<GlPrograms> programs;
    GLuint frameBlock = 0;
    // `canUseHalves` is what the device can do, `usesHalves` what the present programs and targets
    // were made for. Begin compares the two with the quality setting to notice a change.
    bool isProcessor = false, canUseHalves = false, usesHalves = false, synced = true, isFirst = true;
    GLint maxSamples = 1, maxSize = 2048;

    // The picture of the scene. With several samples per pixel it is drawn into `sampled` first and then merged into
    // `scene`. If its edges are smoothed, it also passes through `finished`.
    GlTarget scene, sampled, solid, still, thrown, shrunk, softened, finished, captured;
    std::array<GlTarget, GlowLevels> glow;
    MaterialValues passValues, finalValues;

    const DrawPlan* plan = nullptr;
    // Size in pixels of the window or the capture, which can differ from the size of `scene`.
    Int2 output{0};
    // 0 draws into the window. Otherwise it is the enlargement asked for, even if Begin had to
    // limit `output` to less.
    int captureTimes = 0;
    GlProgram* used = nullptr; // program of the current draw call; null if it doesn't compile
    bool startsEarly = false;  // true: flush once during the scene, so that a CPU renderer can begin early
    // The current state of the graphics library, to avoid setting it again.
    Blending blending = Blending::None;
    bool depthWritten = true, bothSidesDrawn = false;
};

// Runs in the constructor and again for each new context. The state set here and the fields that
// mirror it must agree, or SetDrawing would skip a change that is needed.
void GlRenderer::Prepare() {
    const std::string name = DeviceName();
    isProcessor = std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader"},
                                      [&](const char* known) { return name.find(known) != std::string::npos; });
    // Half floats can be drawn into only with one of these extensions. The quality setting can
    // still turn them off.
    canUseHalves = gl.HasExtension("GL_EXT_color_buffer_half_float") || gl.HasExtension("GL_EXT_color_buffer_float");
    usesHalves = canUseHalves && RenderQuality::Current().HalfFloats;
    gl.GetIntegerv(GL_MAX_SAMPLES, &maxSamples);
    gl.GetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &maxSize);
    textures = std::make_unique<GlTextures>(gl, !isProcessor);
    meshes = std::make_unique<GlMeshes>(gl);
    programs = std::make_unique<GlPrograms>(gl, usesHalves);
    gl.GenBuffers(1, &frameBlock);
    gl.Disable(GL_BLEND);
    gl.DepthMask(GL_TRUE);
    gl.Enable(GL_CULL_FACE);
    blending = Blending::None;
    depthWritten = true;
    bothSidesDrawn = false;
    gl.FrontFace(GL_CW); // front faces are clockwise, because the world is left-handed
    gl.CullFace(GL_BACK);
    gl.DepthFunc(GL_LEQUAL);
    // Rows are packed without padding. With the default alignment of 4, a one-byte texture 5
    // texels wide would be read as if each row took 8 bytes.
    gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl.Disable(GL_DITHER);
}

// Needs a living context, since it deletes OpenGL names.
void GlRenderer::Release() {
    textures->Release();
    meshes->Release();
    programs->Release();
    ReleaseTargets();
    gl.DeleteBuffers(1, &frameBlock);
}

void GlRenderer::ReleaseTargets() {
    for (GlTarget* target : {&scene, &sampled, &solid, &still, &thrown, &shrunk, &softened, &finished, &captured})
        target->Release(gl);
    for (GlTarget& level : glow) level.Release(gl);
}

void GlRenderer::MakeAnew() {
    // After a lost context the old OpenGL names are invalid, so they are dropped without deleting them.
    scene = sampled = solid = still = thrown = shrunk = softened = finished = captured = {};
    glow = {};
    Prepare();
}

// Changes only what differs from the mirrored state. Code that sets blending, the depth mask or
// culling directly must update the mirror too.
void GlRenderer::SetDrawing(Blending blend, bool writesDepth, bool bothSides) {
    if (blend != blending) {
        // Blending is switched only on the way to or from None. From Alpha to Add just the
        // function changes.
        if (blend == Blending::None) gl.Disable(GL_BLEND);
        if (blending == Blending::None) gl.Enable(GL_BLEND);
        // The alpha of the picture is blended apart from its colour: 0.5 drawn over 0.5 gives 0.5
        // + 0.5 * 0.5 = 0.75. Add and Multiply leave it as it was.
        if (blend == Blending::Alpha)
            gl.BlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        if (blend == Blending::Add) gl.BlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
        if (blend == Blending::Multiply) gl.BlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
        blending = blend;
    }
    if (writesDepth != depthWritten) gl.DepthMask(writesDepth ? GL_TRUE : GL_FALSE);
    depthWritten = writesDepth;
    if (bothSides != bothSidesDrawn) (bothSides ? gl.Disable : gl.Enable)(GL_CULL_FACE);
    bothSidesDrawn = bothSides;
}

void GlRenderer::BindTarget(GLint unit, const GlTarget& target) {
    gl.ActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    gl.BindTexture(GL_TEXTURE_2D, target.Texture);
}

// Draws into the target that the caller has begun, which must not be `source`: reading a texture
// while drawing into it is undefined. If the shader is missing or doesn't compile, the target
// keeps its contents. Afterwards depth testing and depth writing are off, so code that goes on to
// draw objects has to turn them on again.
void GlRenderer::Pass(const char* name, const GlTarget& source, const MaterialValues& values) {
    const Shader* shader = Shader::Find(name);
    if (!shader) return;
    GlProgram& program = programs->Get(*shader, nullptr, &values, 0);
    if (program.Name == 0) return;
    programs->Use(program, &values, nullptr, false);
    BindTarget(0, source);
    SetDrawing(shader->File().Blend, false, true);
    gl.Disable(GL_DEPTH_TEST);
    meshes->DrawScreen();
}

void GlRenderer::Begin(const DrawPlan& drawn, int times) {
    plan = &drawn;
    captureTimes = times;
    output = glm::max(Int2(window.Width(), window.Height()), Int2(1));
    // The enlargement stops where the longer side would exceed the device's limit. With a limit of
    // 4096, a window of 1920 x 1080 allows 4096 / 1920 = 2, so 3 times still gives 3840 x 2160.
    // For 0 the factor is 1.
    output *= std::clamp(times, 1, std::max(maxSize / std::max(output.x, output.y), 1));
    const RenderQuality& quality = RenderQuality::Current();
    if (isFirst || synced != quality.VerticalSync) window.SetVerticalSync(quality.VerticalSync);
    synced = quality.VerticalSync;
    isFirst = false;

    textures->Sweep();
    meshes->Sweep();
    // Target formats and programs both depend on half floats, so they are replaced together. The
    // map of still shadows is released as well and has to be drawn again.
    if (usesHalves != (canUseHalves && quality.HalfFloats)) {
        usesHalves = !usesHalves;
        ReleaseTargets();
        programs->Release();
        programs = std::make_unique<GlPrograms>(gl, usesHalves);
        ForgetStillShadows();
    }
    // At a scale of 0.75, an output of 1920 x 1080 gives a scene of 1440 x 810. The lower limit of
    // 1 keeps tiny windows from producing an empty target.
    const Int2 size = glm::max(Int2(glm::round(Vec2(output) * Clamp(quality.Scale, 0.1f, 2.0f))), Int2(1));
    // Large captures are smooth enough with one sample per pixel, and four would need too much memory.
    const bool isLarge = times > 2;
    const int samples = isLarge ? 1 : std::min(quality.Samples, static_cast<int>(maxSamples));
    // With several samples the depth buffer belongs to `sampled`, and `scene` only receives the
    // merged colours. Unused targets are released not just for memory: later steps take a Frame of
    // 0 in `sampled` or `finished` to mean that the step is off.
    scene.Make(gl, size, {LightFormat(), samples <= 1, 1});
    if (samples > 1)
        sampled.Make(gl, size, {LightFormat(), true, samples});
    else if (sampled.Frame)
        sampled.Release(gl);
    if (quality.SmoothsEdges && !isLarge)
        finished.Make(gl, output, {GL_RGBA8, false, 1});
    else if (finished.Frame)
        finished.Release(gl);

    FrameValues frame = drawn.Frame;
    // Holds the size and its inverse, such as 1440, 810, 1/1440 and 1/810. It is set on a copy,
    // because the plan is constant and doesn't know the scaled size.
    frame.PictureSize = Vec4(size, 1.0f / Vec2(size));
    gl.BindBuffer(GL_UNIFORM_BUFFER, frameBlock);
    // New storage for each frame spares the driver from waiting until the previous frame has
    // finished reading the old values.
    gl.BufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
    gl.BindBufferBase(GL_UNIFORM_BUFFER, 0, frameBlock);
    if (!drawn.Places.empty()) meshes->SetPlaces(drawn.Places);
}

void GlRenderer::BeginStillShadows() {
    // Requires ShadowTexels above 0, as a texture can't have an empty size.
    still.Make(gl, Int2(plan->ShadowTexels), {ShadowFormat(), true, 1});
    still.Begin(gl);
    SetDrawing(Blending::None, true, true);
    gl.Enable(GL_DEPTH_TEST);
    // Where no object throws a shadow, the shadow map holds a height of -1, below the ground.
    if (usesHalves)
        gl.ClearColor(-1.0f, 1.0f, 0.0f, 0.0f);
    else
        gl.ClearColor(1.0f / 6.0f, 1.0f / 16.0f, 0.5f, 0.5f);
    // The clear obeys the depth mask, so SetDrawing has to turn depth writing on first. The two
    // colours differ because an RGBA8 map stores only 0 to 1 and can't hold -1 directly.
    gl.Clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

// Starts from a copy of the still shadows, so that only the other objects need drawing. The depth
// is copied too, which lets them be tested against the still ones. `still` itself stays unchanged
// for later frames.
void GlRenderer::BeginShadows() {
    thrown.Make(gl, still.Size, {ShadowFormat(), true, 1});
    still.CopyInto(gl, thrown, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    thrown.Begin(gl);
    SetDrawing(Blending::None, true, true);
    gl.Enable(GL_DEPTH_TEST);
}

void GlRenderer::BeginScene() {
    if (plan->ShadowTexels > 0) {
        // Even the map of hard shadows is shrunk once: close up, the edges of its texels would look like stairs.
        static const PropertyId Reach("Reach");
        const GlTarget* shadows = &thrown;
        // The first round shrinks `thrown` to half its size. Soft shadows add a second round,
        // which reads `shrunk` with a wider reach and writes `softened` at the same size.
        // `shadows` ends up at the last map written.
        for (const auto& [reach, target] : {std::pair(1.0f, &shrunk), {1.6f, &softened}}) {
            target->Make(gl, thrown.Size / 2, {ShadowFormat(), false, 1});
            target->Begin(gl);
            passValues.Set(Reach, reach);
            Pass("Engine/Shrink", *shadows, passValues);
            shadows = target;
            if (!plan->SoftShadows) break;
        }
        passValues.Set(Reach, 1.0f);
        BindTarget(ShadowUnit, *shadows);
    }
    startsEarly = isProcessor;
    (sampled.Frame ? sampled : scene).Begin(gl);
    // The shadow passes above turn depth writing off, and without it the clear below would leave
    // old depths in place.
    SetDrawing(Blending::None, true, false);
    gl.Enable(GL_DEPTH_TEST);
    const Vec4& color = plan->Background;
    gl.ClearColor(color.x, color.y, color.z, 1.0f);
    gl.Clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

// Merges the samples so that the picture can be read as a texture. With one sample per pixel
// `scene` already holds it. The copy changes the bound framebuffers, so callers must begin a
// target before they draw.
const GlTarget& GlRenderer::Resolved() {
    if (sampled.Frame) sampled.CopyInto(gl, scene, GL_COLOR_BUFFER_BIT);
    return scene;
}

// Runs in the middle of the scene. A surface can't read the target that it is drawn into, so it
// gets a copy at half size.
void GlRenderer::CopyPicture() {
    const GlTarget& drawn = Resolved();
    // Odd sizes are rounded up: 1441 texels become 721, and 1 stays 1 instead of becoming 0.
    solid.Make(gl, (drawn.Size + 1) / 2, {LightFormat(), false, 1});
    solid.Begin(gl);
    Pass("Engine/Copy", drawn);
    BindTarget(SolidUnit, solid);
    (sampled.Frame ? sampled : scene).Begin(gl);
    // The pass turned depth testing off. The target is begun again without a clear, so the
    // remaining objects are still hidden by the solid ones.
    gl.Enable(GL_DEPTH_TEST);
}

// Goes down through the levels, from the bright parts of the scene to ever smaller pictures, and
// then back up, so that the result ends in `glow[0]`.
void GlRenderer::MakeGlow(const PostProcessing& effects) {
    static const PropertyId Threshold("Threshold"), Scatter("Scatter");
    Int2 size = scene.Size / 4;
    for (int level = 0; level < GlowLevels; ++level) {
        GlTarget& target = glow[static_cast<std::size_t>(level)];
        // In a small window the halved size can reach 0, which no texture may have.
        target.Make(gl, glm::max(size, Int2(1)), {LightFormat(), false, 1});
        target.Begin(gl);
        if (level == 0) {
            passValues.Set(Threshold, effects.Bloom.Threshold);
            Pass("Engine/Bright", scene, passValues);
        } else {
            Pass("Engine/Shrink", glow[static_cast<std::size_t>(level) - 1]);
        }
        size /= 2;
    }
    passValues.Set(Scatter, effects.Bloom.Scatter);
    // Draws each level into the next larger one, from 4 into 3 down to 1 into 0. The targets
    // aren't cleared, so the blending of the shader decides what remains of their own contents.
    for (std::size_t level = GlowLevels - 1; level > 0; --level) {
        glow[level - 1].Begin(gl);
        Pass("Engine/Spread", glow[level], passValues);
    }
}

// Leaves the output bound. The canvas is drawn into it and End reads from it, without binding it
// again.
void GlRenderer::BeginOutput() {
    if (captureTimes > 0) {
        captured.Make(gl, output, {GL_RGBA8, false, 1});
        captured.Begin(gl);
    } else {
        gl.BindFramebuffer(GL_FRAMEBUFFER, 0);
        gl.Viewport(0, 0, output.x, output.y);
    }
}

void GlRenderer::EndScene() {
    static const PropertyId IsSameSize("IsSameSize"), IsSmoothed("IsSmoothed"), HasGlow("HasGlow"),
        GlowIntensity("GlowIntensity"), HasCurve("HasCurve"), HasGrading("HasGrading"), Filter("Filter"),
        Grading("Grading"), HasAberration("HasAberration"), Aberration("Aberration"), HasVignette("HasVignette"),
        Vignette("Vignette"), VignetteSmoothness("VignetteSmoothness");
    Resolved();
    const Camera* camera = Camera::Main();
    // Effects need a main camera that wants them and a quality setting that allows them. Otherwise
    // `effects` is null and the final pass runs with the switches off.
    const bool wanted = camera && camera->PostProcessing && RenderQuality::Current().PostProcessing;
    const PostProcessing* effects = wanted ? PostProcessing::Current() : nullptr;
    const bool glows = effects && effects->Bloom.Active && effects->Bloom.Intensity > 0.0f;
    if (glows) MakeGlow(*effects);

    // These values are kept between frames. The switches are therefore set every time, while old
    // numbers may stay behind when there are no effects.
    MaterialValues& values = finalValues;
    values.Set(IsSameSize, scene.Size == output);
    values.Set(IsSmoothed, finished.Frame != 0);
    values.Set(HasGlow, glows);
    values.Set(HasCurve, effects && effects->ToneCurve.Active);
    values.Set(HasGrading, effects && effects->Grading.Active);
    values.Set(HasAberration, effects && effects->Aberration.Active);
    values.Set(HasVignette, effects && effects->Vignette.Active);
    if (effects) {
        values.Set(GlowIntensity, effects->Bloom.Intensity);
        // Exposure counts in powers of two: 1 doubles the light and -1 halves it.
        values.Set(Filter, ToLight(effects->Grading.Filter) * std::exp2(effects->Grading.Exposure));
        // Percentages become factors: a contrast of 20 gives 1.2 and a saturation of -100 gives 0.
        values.Set(Grading,
                   Vec4(1.0f + effects->Grading.Contrast / 100.0f, 1.0f + effects->Grading.Saturation / 100.0f, 0, 0));
        values.Set(Aberration, effects->Aberration.Intensity);
        values.Set(Vignette, Vec4(Vec3(ToLight(effects->Vignette.Tint)), effects->Vignette.Intensity));
        values.Set(VignetteSmoothness, effects->Vignette.Smoothness);
    }
    if (finished.Frame)
        finished.Begin(gl);
    else
        BeginOutput();
    // Unit 1 is free for this, because Pass binds only unit 0 and materials start at
    // MaterialUnits.
    if (glows) BindTarget(1, glow[0]);
    Pass("Engine/Final", scene, values);
    if (!finished.Frame) return;
    // Smoothing reads the finished colours, so it needs a pass of its own after the final one.
    BeginOutput();
    Pass("Engine/Smooth", finished);
}

void GlRenderer::SkipScene() {
    BeginOutput();
    gl.ClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    gl.Clear(GL_COLOR_BUFFER_BIT);
}

void GlRenderer::BeginCanvas(const CanvasMesh& canvas) { meshes->BeginCanvas(canvas); }

// Reading has to happen while the output is still bound. OpenGL delivers the bottom row first.
Picture GlRenderer::End(bool read) {
    Picture picture;
    if (read) {
        picture.Width = output.x;
        picture.Height = output.y;
        picture.Pixels.resize(static_cast<std::size_t>(output.x) * static_cast<std::size_t>(output.y));
        gl.ReadPixels(0, 0, output.x, output.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
        // Blending may have left other alpha values in the output, but the picture is meant to be
        // opaque.
        for (Color32& pixel : picture.Pixels) pixel.A = 255;
        // Enlarged captures take much memory, so their target is freed at once. One at the normal
        // size is kept for the next capture.
        if (captureTimes > 1) captured.Release(gl);
    }
    if (const GLenum error = gl.GetError())
        Log::Error(fmt::format("[Render] the graphics library reports {:#x}", error));
    return picture;
}

// The call must have a look with a shader, as neither is tested here.
void GlRenderer::Use(const DrawCall& call, Stage stage) {
    const Shader& shader = *call.Look->Program();
    const ShaderFile& file = shader.File();
    // Fires at the first scene call that comes after the ground in the queue, and once per scene,
    // because only BeginScene sets the flag.
    if (startsEarly && stage == Stage::Scene && file.Queue > DrawQueue::Ground) {
        gl.Flush();
        startsEarly = false;
    }
    unsigned use = stage == Stage::Shadows ? IntoShadows : 0;
    if (stage == Stage::Scene && call.ReceivesShadows) use |= ReceivesShadows;
    if (stage == Stage::Scene && file.ReadsPicture && plan->ShowsPicture) use |= SeesPicture;
    GlProgram& program = programs->Get(shader, call.Look, call.Overrides, use);
    used = program.Name != 0 ? &program : nullptr;
    if (!used) return;
    programs->Use(program, call.Look, call.Overrides, true);
    // In the shadow stages the state from BeginStillShadows or BeginShadows stays: no blending,
    // depth written, both sides drawn.
    if (stage == Stage::Scene)
        SetDrawing(file.Blend, call.Look->WritesDepth.value_or(file.WritesDepth), file.BothSides);
}

void GlRenderer::Use(const CanvasBatch& batch, const CanvasClip* clip) {
    const Material* look = batch.Look.Get();
    const Shader* shader = look ? look->Program() : nullptr;
    // A material made for something other than a canvas falls back to the standard shader. Its
    // values are dropped with it, since they belong to the other shader.
    if (!shader || shader->File().Queue != DrawQueue::Canvas) {
        shader = Shader::Find("Engine/Ui");
        look = nullptr;
    }
    const bool masked = clip && clip->Mask;
    used = nullptr;
    // `used` is already null here, so a batch whose mask is gone isn't drawn at all, instead of
    // appearing without its mask.
    if (!shader || (clip && clip->Mask.Lost())) return;
    const unsigned use = (clip ? Clipped : 0u) | (masked ? Masked : 0u) | (batch.HasLargeFields ? LargeFields : 0u);
    GlProgram& program = programs->Get(*shader, look, nullptr, use);
    if (program.Name == 0) return;
    used = &program;
    programs->Use(program, look, nullptr, false);
    SetDrawing(shader->File().Blend, false, true);
    gl.Disable(GL_DEPTH_TEST);
    // This is the window's size even in an enlarged capture. The viewport does the enlarging, so
    // the layout stays the same.
    gl.Uniform2f(program.CanvasSize, static_cast<float>(window.Width()), static_cast<float>(window.Height()));
    if (clip) {
        const Vec4 area(clip->Area.Min(), clip->Area.Max());
        gl.Uniform4fv(program.ClipArea, 1, &area.x);
        gl.Uniform2fv(program.ClipSoftness, 1, &clip->Softness.x);
    }
    if (masked) {
        // Sorts four points by axis to fit two vectors: (1, 2), (3, 4), (5, 6), (7, 8) become (1,
        // 3, 5, 7) and (2, 4, 6, 8).
        const auto byAxis = [](const Vec2(&places)[4]) {
            return std::array{Vec4(places[0].x, places[1].x, places[2].x, places[3].x),
                              Vec4(places[0].y, places[1].y, places[2].y, places[3].y)};
        };
        const auto cuts = byAxis(clip->Cuts), texels = byAxis(clip->Texels);
        gl.UniformMatrix3x2fv(program.ToMask, 1, GL_FALSE, &clip->ToMask[0].x);
        gl.Uniform4fv(program.Cuts, 2, &cuts[0].x);
        gl.Uniform4fv(program.Texels, 2, &texels[0].x);
    }
}

void GlRenderer::Bind(int slot, const Texture& texture, Stage stage) {
    // GlTextures binds to whichever unit is active, so the unit must be chosen first.
    gl.ActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(MaterialUnits + slot));
    textures->Bind(texture, stage != Stage::Canvas);
}

// Must follow Use, because the uniform goes to the active program. `number` is an index into the
// program's samplers.
void GlRenderer::SetTextureSlot(int number, int slot) {
    if (!used) return;
    GlProgram::Sampler& sampler = used->Samplers[static_cast<std::size_t>(number)];
    const GLint unit = MaterialUnits + slot;
    // A program keeps its uniforms while others are active, so the remembered unit stays valid
    // between draw calls.
    if (sampler.Unit != unit) gl.Uniform1i(sampler.Location, unit);
    sampler.Unit = unit;
}

void GlRenderer::Show(const DrawCall& call) {
    if (used) meshes->Draw(call);
}

void GlRenderer::Show(const CanvasBatch& batch) {
    if (used) meshes->Draw(batch);
}
} // namespace

// Returns null if the OpenGL functions can't be loaded. The version can be asked for only after
// that.
std::unique_ptr<Renderer> Renderer::Create(Window& window) {
    GlFunctions gl;
    if (!gl.Load(window)) return nullptr;
    auto renderer = std::make_unique<GlRenderer>(window, gl);
    GLint major = 0, minor = 0;
    gl.GetIntegerv(GL_MAJOR_VERSION, &major);
    gl.GetIntegerv(GL_MINOR_VERSION, &minor);
    // Compute shaders came with OpenGL ES 3.1, so 3.0 gives false, and 3.1 or 4.0 gives true.
    Device::SetGraphics({.Name = renderer->DeviceName(),
                         .Api = "OpenGL ES",
                         .HasComputeShaders = major > 3 || (major == 3 && minor >= 1),
                         .IsProcessor = renderer->IsProcessor()});
    return renderer;
}
