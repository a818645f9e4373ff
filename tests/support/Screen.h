#pragma once

#include "engine/app/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Renderer.h"

#include <functional>
#include <gtest/gtest.h>

// A test that draws real pictures in memory. It is skipped on machines without a graphics library.
class ScreenTest : public testing::Test {
protected:
    explicit ScreenTest(int width = 320, int height = 180);
    ~ScreenTest() override;
    void SetUp() override;

    // Creates a camera with a black background that looks from a point in a direction.
    static Camera& Look(Vec3 from, Vec3 direction);
    // Shows a mesh in one colour. The fixture owns mesh and material.
    MeshRenderer& Show(std::unique_ptr<Mesh> mesh, Color color, const char* shader = "Quorbel/Unlit");
    Material& Make(const char* shader);
    Texture& Paint(int width, int height, const std::function<Color32(int x, int y)>& paint,
                   TextureSettings settings = {});
    Picture Draw(std::span<const CanvasMesh* const> canvases = {}, int times = 1);

    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    std::vector<std::unique_ptr<Mesh>> meshes;
    std::vector<std::unique_ptr<Material>> materials;
    std::vector<std::unique_ptr<Texture>> textures;
};

// A square of side 1 around the origin, facing a camera that looks along +z.
std::unique_ptr<Mesh> Square();

// The mean position and the number of the pixels that pass a check.
struct Spot {
    Vec2 Center{0.0f};
    int Pixels = 0;
};
Spot Find(const Picture& picture, const std::function<bool(Color32)>& passes);

// Whether no channel of the two colours differs by more than the tolerance.
testing::AssertionResult Near(Color32 actual, Color32 wanted, int tolerance);
