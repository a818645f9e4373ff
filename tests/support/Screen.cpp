/*
 * Draws real frames for a test through a hidden window and examines their pixels. The constructor
 * opens the window, sets the resource folder and creates the renderer, and SetUp skips the test if
 * no renderer came of it. Look, Show and Paint fill the scene, with meshes, materials and textures
 * held in the fixture's vectors, and Draw captures it as a Picture for Find and Near.
 */
#include "tests/support/Screen.h"

#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/store/Resources.h"

#include "tests/support/BuiltResources.h"
#include <cstdlib>
#include <fmt/format.h>

ScreenTest::ScreenTest(int width, int height) {
    // The final 0 keeps a driver the environment already names. SDL reads the variable when its
    // video starts, so it is set before the window opens.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    window = Window::Open({.Title = "Test", .Width = width, .Height = height, .Hidden = true});
    if (!window) return;
    Resources::SetFolder(BuiltResources);
    renderer = Renderer::Create(*window);
}

ScreenTest::~ScreenTest() {
    // Statics are reset while the renderer, meshes and materials still exist. Without the explicit
    // reset below, the renderer would outlive the textures, materials and meshes, as members are
    // destroyed in reverse order of declaration.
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

Material& ScreenTest::Make(const char* shader) {
    materials.push_back(std::make_unique<Material>(shader, Shader::Load(shader)));
    return *materials.back();
}

MeshRenderer& ScreenTest::Show(std::unique_ptr<Mesh> mesh, Color color, const char* shader) {
    mesh->RecalculateBounds();
    meshes.push_back(std::move(mesh));
    Material& look = Make(shader);
    look.Set(Material::ColorId, color);
    // The component gets plain pointers. They stay valid when the vectors grow, because only the
    // unique_ptrs move.
    return SceneObject::Create("Shown").Add<MeshRenderer>(meshes.back().get(), &look);
}

Texture& ScreenTest::Paint(int width, int height, const std::function<Color32(int x, int y)>& paint,
                           TextureSettings settings) {
    textures.push_back(std::make_unique<Texture>("Painted", width, height, settings));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            textures.back()->Pixels()[static_cast<std::size_t>(y * width + x)] = paint(x, y);
    return *textures.back();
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
    mesh->RecalculateNormals();
    return mesh;
}

Spot Find(const Picture& picture, const std::function<bool(Color32)>& passes) {
    Spot spot;
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
            if (passes(picture.At(x, y))) {
                // Adding 0.5 counts pixel centres: a single match at (3, 5) gives (3.5, 5.5).
                spot.Center += Vec2(x, y) + 0.5f;
                ++spot.Pixels;
            }
    // Without a match the centre stays at zero instead of being divided by zero.
    if (spot.Pixels > 0) spot.Center /= static_cast<float>(spot.Pixels);
    return spot;
}

testing::AssertionResult Near(Color32 actual, Color32 wanted, int tolerance) {
    const auto tell = [](Color32 color) { return fmt::format("({}, {}, {})", color.R, color.G, color.B); };
    // The limit is inclusive, so 10 and 13 match at a tolerance of 3. Alpha is not compared.
    if (std::abs(actual.R - wanted.R) <= tolerance && std::abs(actual.G - wanted.G) <= tolerance
        && std::abs(actual.B - wanted.B) <= tolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << tell(actual) << " is not " << tell(wanted);
}
