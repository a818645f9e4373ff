#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/base/Statics.h"
#include "engine/render/CanvasMesh.h"
#include "engine/render/Environment.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "engine/store/Resources.h"
#include "tests/support/BuiltResources.h"
#include "tests/support/Screen.h"

namespace {
// Uses a renderer without graphics, which only counts what a frame would draw.
struct Planning : testing::Test {
    std::unique_ptr<Renderer> Null = Renderer::CreateNull();
    std::vector<std::unique_ptr<Mesh>> Meshes;
    std::vector<std::unique_ptr<Material>> Materials;

    Planning() {
        Resources::SetFolder(BuiltResources);
        RenderQuality::Current().Shadows = ShadowKind::None;
        Camera& camera = SceneObject::Create("Camera").Add<Camera>();
        camera.Object().SetPosition({0, 0, -10});
        Meshes.push_back(Square());
        Meshes.back()->RecalculateBounds();
    }
    ~Planning() override { Statics::ResetAll(); }

    Material& Make(const char* shader = "Quorbel/Unlit") {
        Materials.push_back(std::make_unique<Material>(shader, Shader::Load(shader)));
        return *Materials.back();
    }
    MeshRenderer& Show(Material& look, Vec3 place = Vec3(0.0f)) {
        SceneObject& object = SceneObject::Create("Shown");
        object.SetPosition(place);
        return object.Add<MeshRenderer>(Meshes[0].get(), &look);
    }
    const RenderCounters& Draw(std::span<const CanvasMesh* const> canvases = {}) {
        Null->Draw(canvases);
        return Null->Counters();
    }
};
} // namespace

TEST_F(Planning, LeavesOutWhatTheCameraCannotSee) {
    Material& look = Make("Quorbel/LitVertex");
    MeshRenderer& shown = Show(look);
    EXPECT_EQ(Draw().Triangles, 2);
    for (const Vec3 place : {Vec3(0, 0, -12), Vec3(30, 0, 0), Vec3(0, -30, 0), Vec3(0, 0, 2000)}) {
        shown.Object().SetPosition(place);
        EXPECT_EQ(Draw().Triangles, 0) << place.x << " " << place.y << " " << place.z;
    }
    shown.Object().SetPosition({9.7f, 0, 0}); // only its left edge is still visible
    EXPECT_EQ(Draw().Triangles, 2);
    shown.Object().SetActive(false);
    EXPECT_EQ(Draw().Triangles, 0);
}

TEST_F(Planning, DrawsObjectsWithTheSameMaterialInOneCall) {
    Material &first = Make(), &second = Make();
    for (int number = 0; number < 10; ++number) Show(first, {0, 0, static_cast<float>(number)});
    EXPECT_EQ(Draw().DrawCalls, 1);
    EXPECT_EQ(Draw().Triangles, 20);
    // An object with its own values needs its own draw call. Transparent objects keep their order, so the others are
    // drawn in two calls, before and after it.
    MeshRenderer& special = Show(first, {0, 0, 4.5f});
    special.Overrides.Set(Material::ColorId, Color(1, 0, 0));
    EXPECT_EQ(Draw().DrawCalls, 3);
    special.Overrides.ClearValues();
    EXPECT_EQ(Draw().DrawCalls, 1);
    special.SetLook(&second);
    special.SortingOrder = 5;
    EXPECT_EQ(Draw().DrawCalls, 2);
}

TEST_F(Planning, DrawsNothingForMeshesAndMaterialsThatAreGone) {
    MeshRenderer& shown = Show(Make());
    Make();
    EXPECT_EQ(Draw().DrawCalls, 1);
    Materials.erase(Materials.begin());
    EXPECT_EQ(Draw().DrawCalls, 0);
    shown.SetLook(Materials[0].get());
    EXPECT_EQ(Draw().DrawCalls, 1);
    Meshes.clear();
    EXPECT_EQ(Draw().DrawCalls, 0);
}

TEST_F(Planning, BindsEachTextureOnceAFrame) {
    Texture first("First", 4, 4), second("Second", 4, 4);
    CanvasMesh canvas;
    canvas.Vertices.resize(3);
    canvas.Indices = {0, 1, 2};
    for (Texture* page : {&first, &first, &second, &first})
        canvas.Batches.push_back({.IndexCount = 3, .Picture = page});
    const CanvasMesh* canvases[] = {&canvas};
    EXPECT_EQ(Draw(canvases).TextureChanges, 2);
    EXPECT_EQ(Draw(canvases).DrawCalls, 4);
}

TEST_F(Planning, TakesNoMemoryInASteadyFrame) {
    SceneObject::Create("Sun").Add<DirectionalLight>().Object().SetRotation(LookRotation({0.3f, -1, 0.2f}));
    RenderQuality::Current().Shadows = ShadowKind::Soft;
    Material& look = Make("Quorbel/LitVertex");
    std::vector<MeshRenderer*> shown;
    for (int number = 0; number < 40; ++number) shown.push_back(&Show(look, {number * 0.1f, 0, 0}));
    const auto frame = [&](int number) {
        for (MeshRenderer* each : shown) each->Object().SetPosition({0.01f * static_cast<float>(number), 0, 0});
        Meshes[0]->PositionsChanged();
        return Draw().HeapAllocations;
    };
    for (int number = 0; number < 3; ++number) frame(number);
    EXPECT_EQ(frame(4), 0);
    const std::int64_t before = HeapCounter::Total();
    ::operator delete(::operator new(1));
    EXPECT_GT(HeapCounter::Total(), before) << "allocations are not counted";
}

TEST_F(Planning, RedrawsShadowsOnlyOfMovingObjects) {
    SceneObject::Create("Sun").Add<DirectionalLight>().Object().SetRotation(LookRotation({0.3f, -1, 0.2f}));
    RenderQuality::Current().Shadows = ShadowKind::Soft;
    Material &still = Make("Quorbel/LitVertex"), &moving = Make("Quorbel/LitVertex");
    SceneObject& rock = Show(still).Object();
    SceneObject& ball = Show(moving, {1, 0, 0}).Object();
    const auto frame = [&](int number) {
        ball.SetPosition({1 + 0.001f * static_cast<float>(number), 0, 0});
        return Draw().DrawCalls;
    };
    EXPECT_EQ(frame(0), 4); // two objects and their two shadows
    for (int number = 1; number < 40; ++number) frame(number);
    EXPECT_EQ(frame(40), 3);
    rock.SetPosition({0, 0.1f, 0});
    EXPECT_EQ(frame(41), 4);
}
