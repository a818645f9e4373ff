/*
 * Checks how secrets are kept on the device. Masked text must come back only with the same key and
 * without any change, and text written in the stored format must stay readable. The token store
 * must keep one device secret and one session for each slot.
 */
#include "game/backend/rest/TokenStore.h"

#include "game/backend/rest/MaskedText.h"
#include "game/player/GuestAccount.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

TEST(MaskedText, ReadsBackOnlyUnchangedText) {
    for (const std::string& text : {std::string(), std::string("jelly"), std::string(100, 'x') + "ç"}) {
        const std::string masked = MaskedText::Mask(text, "key");
        EXPECT_EQ(MaskedText::Unmask(masked, "key"), text);
        EXPECT_EQ(MaskedText::Unmask(masked, "other key"), std::nullopt);
        EXPECT_NE(MaskedText::Mask(text, "key"), masked); // every masked text is different, even for the same input
        for (std::size_t place = 0; place < masked.size(); ++place) {
            std::string changed = masked;
            // An 'A' becomes 'B', so the character really differs at every place.
            changed[place] = changed[place] == 'A' ? 'B' : 'A';
            EXPECT_EQ(MaskedText::Unmask(changed, "key"), std::nullopt) << place;
        }
    }
    for (const char* broken : {"", "v1:", "v1:AAAA", "v1:?", "v2:AAAA"})
        EXPECT_EQ(MaskedText::Unmask(broken, "key"), std::nullopt) << broken;
}

TEST(MaskedText, StaysReadableForLaterVersions) {
    // A fixed text instead of a fresh one: a changed format would still read its own output but
    // fail here.
    const std::string written = "v1:AAECAwQFBgcICQoLDA0OD/jAbIfdq6Hoiqqnvhw=";
    EXPECT_EQ(MaskedText::Unmask(written, "key"), "jelly");
}

TEST(TokenStore, KeepsTheDevicesSecretAndEachSlotsSignIn) {
    const GameFolder game;
    const std::string secret = TokenStore::DeviceSecret();
    EXPECT_EQ(secret.size(), 43);
    EXPECT_EQ(secret.find_first_of("+/="), std::string::npos);
    TokenStore::WriteSession({"me", "refresh"});
    EXPECT_EQ(TokenStore::DeviceSecret(), secret);
    EXPECT_EQ(TokenStore::ReadSession()->RefreshToken, "refresh");

    // Another slot starts without a session and with its own secret; going back finds the first
    // secret again.
    GuestAccount::UseSlot("b");
    EXPECT_EQ(TokenStore::ReadSession(), std::nullopt);
    EXPECT_NE(TokenStore::DeviceSecret(), secret);
    GuestAccount::UseSlot("");
    EXPECT_EQ(TokenStore::DeviceSecret(), secret);

    EXPECT_NE(TokenStore::RotateDeviceSecret(), secret);
    // Writing an empty refresh token counts as having no session.
    TokenStore::WriteSession({"me", ""});
    EXPECT_EQ(TokenStore::ReadSession(), std::nullopt);
}
