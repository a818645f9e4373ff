#pragma once

#include "engine/base/DeviceLocale.h"
#include "engine/base/Statics.h"
#include "engine/store/Files.h"
#include "engine/store/Resources.h"
#include "tests/support/TemporaryFolder.h"

// An English device with a new player and empty folders for saves and resources; tests add the resources they need with
// Ship. All static state of the game is reset at the end.
class GameFolder {
public:
    GameFolder() {
        Statics::ResetAll();
        Files::SetPersistentFolder(folder / "saves");
        Resources::SetFolder(folder / "resources");
        DeviceLocale::Set("en");
    }
    explicit GameFolder(std::string_view strings) : GameFolder() { Ship("Quorbel/Localization/Strings.csv", strings); }
    ~GameFolder() { Statics::ResetAll(); }

    void Ship(const std::string& path, std::string_view text) const { folder.Put("resources/" + path, text); }

private:
    TemporaryFolder folder;
};
