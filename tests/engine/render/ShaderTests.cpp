/*
 * Tests the shader files from their text to the drawn pixel: parsing, error messages, compiling
 * with keywords and choices, and which value of a property wins. The ShaderFiles tests need no
 * screen. The Shaders fixture gives a test its own resource folder, where Write stores and loads a
 * shader and DrawWith shows a material on a wall that fills the picture. The last test turns to
 * the built resources and compiles the shaders found there.
 */
#include "engine/base/Log.h"
#include "engine/render/CanvasMesh.h"
#include "engine/render/ShaderFile.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/Resources.h"
#include "tests/support/BuiltResources.h"
#include "tests/support/Screen.h"

#include <filesystem>
#include <fmt/format.h>
#include <fstream>

namespace fs = std::filesystem;

namespace {
// Tests that write their own shader files, next to a copy of the engine's.
struct Shaders : ScreenTest {
    // The process id keeps test programs that run at the same time out of each other's folders.
    fs::path Folder = fs::temp_directory_path() / fmt::format("shaders-{}", ::getpid());

    Shaders() : ScreenTest(32, 32) {
        fs::create_directories(Folder);
        fs::copy(fs::path(BuiltResources) / "Engine", Folder / "Engine", fs::copy_options::recursive);
        // The copy has to be complete before this switch, because shaders are looked up in the new
        // folder from now on.
        Resources::SetFolder(Folder);
    }
    ~Shaders() override { fs::remove_all(Folder); }

    Shader* Write(const std::string& name, std::string_view text) {
        // The stream is a temporary that closes at the end of this statement, so the text is on
        // disk before Load reads it.
        std::ofstream(Folder / (name + ".shader")) << text;
        return Shader::Load(name);
    }
    Color32 DrawWith(Material& look) {
        // The first call builds the camera and the wall, and later calls only exchange the
        // material. The renderer gets the material's address, so the material must stay alive
        // while it is drawn.
        if (!Camera::Main()) {
            Look({0, 0, -0.3f}, Forward);
            meshes.push_back(Square());
            meshes[0]->RecalculateBounds();
            shown = SceneObject::Create("Wall").Add<MeshRenderer>(meshes[0].get());
        }
        shown->SetLook(&look);
        return Draw().At(16, 16);
    }
    Ref<MeshRenderer> shown;
};
} // namespace

TEST(ShaderFiles, DefineQueueBlendingAndProperties) {
    const auto file = ShaderFile::Parse("Game/Glass", R"(// Panes.
Shader Game/Glass
Queue Blended
Blend Add       // light only
Faces Both
Color _Color 1 0.5 0 1
Texture _MainTex White

Fragment
vec4 Shade() { return _Color; } // Vertex
)");
    ASSERT_TRUE(file);
    EXPECT_EQ(file->Name, "Game/Glass");
    EXPECT_EQ(file->Queue, DrawQueue::Blended);
    EXPECT_EQ(file->Blend, Blending::Add);
    EXPECT_TRUE(file->BothSides);
    EXPECT_FALSE(file->WritesDepth); // blended materials write no depth
    ASSERT_EQ(file->Properties.size(), 2u);
    EXPECT_EQ(file->Properties[0].Default, Vec4(1, 0.5f, 0, 1));
    EXPECT_EQ(file->Fragment.Line, 10);
    // The word Vertex in the comment behind the code must not open a vertex section.
    EXPECT_TRUE(file->Vertex.Text.empty());
}

TEST(ShaderFiles, ReportTheLineOfAMistake) {
    // Pairs of a faulty text and a part of the expected message. The third has a blank line before
    // its mistake, which has to be counted, and the last two lack a whole section or the name, so
    // no line is expected.
    const std::pair<const char*, const char*> cases[] = {{"Shader A\nQueue Sideways\nFragment\nx", "Game/A:2:"},
                                                         {"Shader A\nColor _Tint 1 1 1\nFragment\nx", "Game/A:2:"},
                                                         {"Shader A\n\nColour _Tint\nFragment\nx", "Game/A:3:"},
                                                         {"Shader A\nBlend None None\nFragment\nx", "Game/A:2:"},
                                                         {"Shader A\nBlend None", "fragment section"},
                                                         {"Fragment\nx", "needs a name"}};
    for (const auto& [text, complaint] : cases) {
        const Log::Recorder log;
        EXPECT_FALSE(ShaderFile::Parse("Game/A", text)) << text;
        // Exactly one message: a mistake must not lead to further complaints about the same text.
        EXPECT_EQ(log.Count(complaint), 1) << log.All();
    }
}

TEST_F(Shaders, ReportCompileErrorsByFileAndLine) {
    std::ofstream(Folder / "Helpers.glsl") << "float Half() { return 0.5; }\nfloat Broken() { return vec2(1.0); }\n";
    Shader* own = Write("OwnFault", "Shader OwnFault\n\nFragment\n\nvec4 Shade() { return Nonsense; }\n");
    Shader* included =
        Write("OtherFault", "Shader OtherFault\nFragment\n#include \"Helpers\"\nvec4 Shade() { return vec4(1); }\n");
    // The recorder starts after both shaders were loaded, so the messages counted below come from
    // the calls to IsSupported.
    const Log::Recorder log;
    EXPECT_FALSE(own->IsSupported());
    // A graphics driver may report several errors for one mistake, hence at least one.
    EXPECT_GE(log.Count("OwnFault:5"), 1) << log.All();
    EXPECT_FALSE(included->IsSupported());
    EXPECT_GE(log.Count("Helpers:2"), 1) << log.All();
    // Objects with a broken shader are not drawn.
    Material broken("Broken", own);
    EXPECT_TRUE(Near(DrawWith(broken), Color32(0, 0, 0), 0));
    EXPECT_EQ(Shader::Load("NoSuchFile"), nullptr);

    // With the helper gone, the include in the next shader leads nowhere, which must be reported
    // once and make the shader unsupported.
    fs::remove(Folder / "Helpers.glsl");
    Shader* alone = Write("Alone", "Shader Alone\nFragment\n#include \"Helpers\"\nvec4 Shade() { return vec4(1); }\n");
    EXPECT_FALSE(alone->IsSupported());
    EXPECT_EQ(log.Count("Alone"), 1) << log.All();
}

TEST(ShaderFiles, AreReportedOnceWhenMissing) {
    const Log::Recorder log;
    for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(Shader::Find("Engine/Lost"), nullptr);
    EXPECT_EQ(log.Count("Engine/Lost"), 1);
    // This test has no fixture to clean up after it, so it resets the shader statics itself and
    // leaves nothing for later tests.
    Shader::ResetStatics();
}

TEST_F(Shaders, AreCompiledForKeywordsAndChoices) {
    Shader* shader = Write("Many", R"(Shader Many
Choice _Pattern 0
Number _Level 1
Fragment
vec4 Shade() {
    vec3 color = vec3(0.0);
#if _Pattern == 2
    color.g = _Level;
#endif
#ifdef WARM
    color.r = _Level;
#endif
    return vec4(color, 1.0);
}
)");
    Material look("Look", shader);
    // Pattern 0 and no keyword leave out both blocks, so the color stays black.
    EXPECT_TRUE(Near(DrawWith(look), Color32(0, 0, 0), 0));
    // The choice is set as a number, but the shader tests it with #if, so a new value needs
    // another compiled variant. The keyword below works the same way through #ifdef.
    look.Set(PropertyId("_Pattern"), 2.0f);
    EXPECT_TRUE(Near(DrawWith(look), Color32(0, 255, 0), 0));
    look.SetKeyword("WARM", true);
    EXPECT_TRUE(Near(DrawWith(look), Color32(255, 255, 0), 0));
    // A material's value overrides the global one, and an object's own value overrides both.
    ShaderGlobals().Set(PropertyId("_Level"), 0.0f);
    // The global 0 wins over the default of 1 in the file. Both channels use _Level, so yellow
    // turns to black.
    EXPECT_TRUE(Near(DrawWith(look), Color32(0, 0, 0), 0));
    look.Set(PropertyId("_Level"), 1.0f);
    EXPECT_TRUE(Near(DrawWith(look), Color32(255, 255, 0), 0));
    shown->Overrides.Set(PropertyId("_Pattern"), 0.0f);
    // The object's own pattern 0 removes the green block, while the keyword and the level of the
    // material remain: yellow turns to red.
    EXPECT_TRUE(Near(DrawWith(look), Color32(255, 0, 0), 0));
}

TEST_F(Shaders, CanDrawCanvases) {
    Shader* shader = Write("Hole", R"(Shader Hole
Queue Canvas
Blend Alpha
Color _Color 0 0 0 1
Number _Radius 0
Fragment
vec4 Shade() { return vec4(_Color.rgb, step(_Radius, length(Pixel - 16.0))) * Painted(); }
)");
    Material look("Look", shader);
    look.Set(Material::ColorId, Color(0.5f, 0.25f, 1.0f));
    look.Set(PropertyId("_Radius"), 8.0f);
    CanvasMesh canvas;
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 32), Vec2(32, 32), Vec2(32, 0)})
        canvas.Vertices.push_back({.Position = corner});
    // Two triangles that share the diagonal from corner 0 to corner 2 cover the whole picture of
    // 32 by 32.
    canvas.Indices = {0, 1, 2, 0, 2, 3};
    canvas.Batches = {{.IndexCount = 6, .Look = &look}};
    const CanvasMesh* canvases[] = {&canvas};
    const Picture picture = Draw(canvases);
    // The middle is less than 8 pixels from (16, 16), so step gives alpha 0 and the black
    // background shows. Pixel (2, 2) is about 19 away and gets alpha 1.
    EXPECT_TRUE(Near(picture.At(16, 16), Color32(0, 0, 0), 0));
    EXPECT_TRUE(Near(picture.At(2, 2), Color32(128, 64, 255), 0)); // display colours reach the screen unchanged
}

TEST_F(Shaders, OfTheGameAllCompile) {
    const Log::Recorder log;
    // Replaces the folder of the fixture, so the built files are tested and not the copy.
    Resources::SetFolder(BuiltResources);
    int count = 0;
    for (const char* folder : {"Engine", "Quorbel"})
        for (const std::string& path : Resources::List(folder)) {
            const auto file = Resources::File(path);
            if (!file || file->extension() != ".shader") continue;
            Shader* shader = Shader::Load(path);
            // Stops the test here, since the next lines use the pointer.
            ASSERT_TRUE(shader) << path;
            EXPECT_EQ(shader->Name(), path);
            EXPECT_TRUE(shader->IsSupported()) << path << "\n" << log.All();
            ++count;
        }
    // Without a minimum, an empty or misplaced folder would pass with nothing compiled.
    EXPECT_GE(count, 8);
}
