#pragma once

#include "engine/app/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Renderer.h"

#include <gtest/gtest.h>

// A test that draws real pictures into memory; it skips itself where there is no graphics library.
class ScreenTest : public testing::Test {
protected:
    ScreenTest(int width = 320, int height = 180);
    ~ScreenTest() override;
    void SetUp() override;

    // A camera at a place, looking along the direction.
    static Camera& Look(Vec3 from, Vec3 direction);
    // An unlit mesh of one colour; the fixture keeps it.
    MeshRenderer& Show(std::unique_ptr<Mesh> mesh, Color color, const char* shader = "Quorbel/Unlit");
    Picture Draw(std::span<const CanvasMesh* const> canvases = {}, int times = 1);

    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    std::vector<std::unique_ptr<Mesh>> meshes;
    std::vector<std::unique_ptr<Material>> materials;
};

// A square of side 1 around the origin that faces the viewer of an unrotated camera.
std::unique_ptr<Mesh> Square();
// The mean place of the pixels that pass, in pixels; and how many there are.
struct Spot {
    Vec2 Center{0.0f};
    int Pixels = 0;
};
Spot Find(const Picture& picture, const std::function<bool(Color32)>& passes);
