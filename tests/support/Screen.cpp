#include "tests/support/Screen.h"

#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/store/Resources.h"

#include <cstdlib>

ScreenTest::ScreenTest(int width, int height) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    window = Window::Open({.Title = "Test", .Width = width, .Height = height, .Hidden = true});
    if (!window) return;
    Resources::SetFolder(QUORBEL_RESOURCES);
    renderer = Renderer::Create(*window);
}

ScreenTest::~ScreenTest() {
    Statics::ResetAll();
    renderer.reset();
}

void ScreenTest::SetUp() {
    if (!renderer) GTEST_SKIP() << "there is no OpenGL ES 3 here to draw with";
}

Camera& ScreenTest::Look(Vec3 from, Vec3 direction) {
    SceneObject& object = SceneObject::Create("Camera");
    object.SetPosition(from);
    object.SetRotation(LookRotation(direction));
    Camera& camera = object.Add<Camera>();
    camera.Background = Color::Black;
    return camera;
}

MeshRenderer& ScreenTest::Show(std::unique_ptr<Mesh> mesh, Color color, const char* shader) {
    mesh->RecalculateBounds();
    meshes.push_back(std::move(mesh));
    materials.push_back(std::make_unique<Material>("Flat", Shader::Load(shader)));
    materials.back()->Set(Material::ColorId, color);
    return SceneObject::Create("Shown").Add<MeshRenderer>(meshes.back().get(), materials.back().get());
}

Picture ScreenTest::Draw(std::span<const CanvasMesh* const> canvases, int times) {
    return renderer->Capture(canvases, times);
}

std::unique_ptr<Mesh> Square() {
    auto mesh = std::make_unique<Mesh>("Square");
    mesh->SetPositions(
        std::array{Vec3(-0.5f, -0.5f, 0), Vec3(-0.5f, 0.5f, 0), Vec3(0.5f, 0.5f, 0), Vec3(0.5f, -0.5f, 0)});
    mesh->SetUvs(std::array{Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)});
    mesh->SetTriangles(std::array{0u, 1u, 2u, 0u, 2u, 3u});
    return mesh;
}

Spot Find(const Picture& picture, const std::function<bool(Color32)>& passes) {
    Spot spot;
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
            if (passes(picture.At(x, y))) {
                spot.Center += Vec2(x, y) + 0.5f;
                ++spot.Pixels;
            }
    if (spot.Pixels > 0) spot.Center /= static_cast<float>(spot.Pixels);
    return spot;
}
