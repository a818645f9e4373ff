/*
 * Checks which shaders and materials RenderKit chooses when a device refuses some of them, and how
 * it lays a square on the ground. The fixture points the resources at the built shaders and clears
 * the scene and all static state afterwards, so that no choice is carried over to the next test.
 */
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/store/Resources.h"
#include "game/scene/RenderKit.h"

#include "tests/support/BuiltResources.h"
#include <gtest/gtest.h>

namespace {
struct Kit : testing::Test {
    Kit() { Resources::SetFolder(BuiltResources); }
    ~Kit() override {
        Scene::Clear();
        Statics::ResetAll();
    }

    // Simulates a device that cannot run these shaders.
    static void Refuse(std::initializer_list<std::string_view> names) {
        // The names are copied into a vector, because the array behind an initializer list ends
        // with the call while the judge is used later. The judge returns true for every shader
        // that is not in the list.
        Shader::JudgeSupport([refused = std::vector(names)](const Shader& shader) {
            return std::find(refused.begin(), refused.end(), shader.Name()) == refused.end();
        });
    }
};
} // namespace

TEST_F(Kit, FallsBackToSimplerShadersAndSaysSoOnce) {
    Refuse({"Quorbel/NorbleBody", "Quorbel/Cosmetic", "Quorbel/Sky"});
    Log::Recorder log;
    // The second round must give the same answers without logging again, which the counts below
    // check.
    for (int time = 0; time < 2; ++time) {
        EXPECT_FALSE(RenderKit::HasCustomBodyShader());
        EXPECT_EQ(RenderKit::CreateBodyMaterial()->Program()->Name(), "Quorbel/Unlit");
        EXPECT_EQ(RenderKit::CosmeticMaterial().Program()->Name(), "Quorbel/LitVertex");
        ASSERT_TRUE(RenderKit::SkyShader()); // it has no simpler version, so callers must check whether it is supported
        EXPECT_FALSE(RenderKit::SkyShader()->IsSupported());
    }
    EXPECT_EQ(log.Count("Norble gövde shader"), 1);
    EXPECT_EQ(log.Count("'Quorbel/Cosmetic' kullanılamadı, yedek shader: Quorbel/LitVertex"), 1);
    // The reset drops both the refusal and the choice made because of it. The folder is set again
    // before a shader is loaded, and then the custom shader is available.
    Statics::ResetAll();
    Resources::SetFolder(BuiltResources);
    EXPECT_TRUE(RenderKit::HasCustomBodyShader());
}

TEST_F(Kit, LaysSquaresFlatOnTheGround) {
    SceneObject& parent = SceneObject::Create("Parent");
    parent.SetPosition({3, 0, 2});
    const MeshRenderer& square = RenderKit::CreateGroundQuad("Mark", &parent, RenderKit::SharedUnlit(), -3900);
    EXPECT_EQ(square.SortingOrder, -3900);
    EXPECT_FALSE(square.CastsShadows || square.ReceivesShadows);
    // The parent is moved away from the origin to show that the square follows it. A size of (1,
    // 0, 1) means one unit along the ground in both directions and no height.
    const Bounds bounds = square.WorldBounds();
    EXPECT_LT(glm::distance(bounds.Center, Vec3(3, 0, 2)), 1e-5f);
    EXPECT_LT(glm::distance(bounds.Size(), Vec3(1, 0, 1)), 1e-5f);
}
