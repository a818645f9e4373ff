/*
 * Checks the built resources themselves instead of the code that shows them. The tests walk
 * through the catalogues of cosmetics, skins, norble classes, eggs and modes, and look up the
 * pictures and models named there. A new catalogue entry is thus covered without a change here,
 * while the shop pictures listed by hand need one.
 */
#include "engine/base/Statics.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Mesh.h"
#include "engine/store/Resources.h"
#include "game/player/ModeCatalog.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "tests/support/BuiltResources.h"

#include <gtest/gtest.h>

namespace {
struct Shipped : testing::Test {
    Shipped() {
        Statics::ResetAll();
        Resources::SetFolder(BuiltResources);
    }
    ~Shipped() override { Statics::ResetAll(); }

    // Gives 0 by 0 both for a missing file and for one that can't be decoded, so callers need just
    // one check.
    static Vec2 SizeOf(const std::string& path) {
        const auto bytes = Resources::Bytes(path);
        const auto picture = bytes ? ImageFile::Decode(*bytes, path) : std::nullopt;
        return picture ? Vec2(picture->Width, picture->Height) : Vec2(0.0f);
    }
};
} // namespace

TEST_F(Shipped, HasEveryPictureOfTheCatalogues) {
    std::vector<std::string> paths{"Quorbel/Shop/Gift", "Quorbel/Shop/Pass", "Quorbel/Shop/Drops_S",
                                   "Quorbel/Shop/Drops_M", "Quorbel/Shop/Drops_L"};
    for (const CosmeticDef& item : CosmeticCatalog::All()) {
        paths.push_back(item.Icon);
        paths.push_back(item.Worn);
    }
    for (const ColorDef& color : SkinCatalog::Colors()) paths.push_back(color.Portrait);
    for (const NorbleClassDef& def : NorbleClasses::All()) {
        paths.push_back(def.Portrait);
        paths.push_back(def.VariantPortrait);
    }
    for (const EggDef& egg : NorbleClassDefaults::CreateEggs()) {
        for (const std::string& path : {egg.Art, egg.ShellTop, egg.ShellBottom}) paths.push_back(path);
        // Two missing pictures would also be equal in size, at 0 by 0. The three paths were added
        // to the list above, so the loop at the end reports that case.
        EXPECT_EQ(SizeOf(egg.ShellTop), SizeOf(egg.Art)) << egg.Art << "'s shells lie over it";
        EXPECT_EQ(SizeOf(egg.ShellBottom), SizeOf(egg.Art));
    }
    for (const ModeDef& mode : ModeCatalog::Modes())
        for (const std::string& path : {mode.Thumbnail, mode.Art}) paths.push_back(path);
    for (const std::string& path : paths)
        if (!path.empty() && path[0] != '@') EXPECT_GT(SizeOf(path).x, 0) << path;
}

TEST_F(Shipped, HasASmallModelOfEveryHatAndAccessory) {
    for (const CosmeticDef& item : CosmeticCatalog::All())
        for (const std::string& name : {item.Model, item.Part}) {
            if (name.empty()) continue;
            const Mesh* mesh = CosmeticCatalog::MeshOf(name);
            // Ends the whole test at the first missing model, since the mesh is used right below.
            ASSERT_TRUE(mesh) << name;
            // Triangles() holds three indices for a triangle, so the limit is 1500 triangles or
            // 4500 indices.
            EXPECT_LE(mesh->Triangles().size(), 3 * 1500u) << name;
            EXPECT_EQ(mesh->SubmeshCount(), 1) << name << " would cost two draw calls";
        }
}
