#include "engine/store/Resources.h"

#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(Resources, AreFoundByPathWithoutEnding) {
    const TemporaryFolder folder;
    folder.Put("secret.txt", "outside");
    folder.Put("resources/Quorbel/Strings.csv", "key,en");
    folder.Put("resources/Quorbel/Icons/Play.png", "picture");
    folder.Put("resources/Quorbel/Icons/Play.json", "facts");
    folder.Put("resources/Quorbel/Icons/Play.2.png", "other");
    Resources::SetFolder(folder / "resources");

    EXPECT_EQ(Resources::Text("Quorbel/Strings"), "key,en");
    EXPECT_EQ(Resources::Bytes("Quorbel/Icons/Play.png")->size(), 7u);
    EXPECT_EQ(Resources::Text("Quorbel/Icons/Play.2"), "other");
    for (const std::string& path :
         {std::string("Quorbel/String"), std::string("Quorbel/Icons"), std::string(""), std::string("../secret"),
          std::string("Quorbel/../../secret.txt"), (folder / "secret.txt").string()})
        EXPECT_FALSE(Resources::Exists(path)) << path;
    EXPECT_EQ(Resources::List("Quorbel"),
              (std::vector<std::string>{"Quorbel/Icons/Play", "Quorbel/Icons/Play.2", "Quorbel/Strings"}));
    EXPECT_TRUE(Resources::List("..").empty());
    Resources::ResetStatics();
}
