/*
 * Drives the name picker with taps and key strikes, first as a bare panel and then inside its
 * popup. The panel tests read the field, the status line and the name tag, and collect every
 * confirmed name in a list, so a name that was refused or sent twice would be noticed. The popup
 * test checks that the chosen name reaches the guest account and is announced only when it
 * differs.
 */
#include "game/social/account/NamePickerPanel.h"

#include "engine/app/Device.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/social/account/NamePickerPopup.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/social/AccountStage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

struct NamePicker : testing::Test {
    // The start name counts as generated, which is why a change of language may replace it later.
    NamePicker()
        : panel(NamePickerPanel::Create(UiStage::Page(), {984, 442}, "Merry Bubble",
                                        {.NoteKey = "name.guest_note", .IsGenerated = true, .WithConfirm = true})) {
        panel.Confirmed.Add([this](const std::string& name) { names.push_back(name); });
        stage.Run(0.1f);
    }
    std::string Status() const { return panel.Object().Find("Status")->Get<Label>()->Text(); }
    std::string Tag() const { return panel.Object().Find("NameTag/Label")->Get<Label>()->Text(); }
    // Focusing selects the whole text only when the focus is new, so it is taken away first. One
    // Backspace then empties the field, and the new text does not get appended to the old.
    void Write(std::string_view text) {
        panel.TextInput().Unfocus();
        panel.Focus(); // selects the whole old name
        stage.Frame();
        stage.Strike(Key::Backspace);
        stage.Type(text);
    }

    // Declared before the panel, which is built on the page of this stage.
    ScreenPlayer stage;
    NamePickerPanel& panel;
    std::vector<std::string> names;
};

TEST_F(NamePicker, ShowsErrorsOnlyForSubmittedNames) {
    const std::string hint = Loc::Format("name.hint", {3, 18});
    Write("");
    EXPECT_EQ(Tag(), "???");
    EXPECT_EQ(Status(), hint);
    // Two letters are below the minimum of 3, yet only the hint is shown until Enter submits them.
    Write("ab");
    EXPECT_EQ(Status(), hint);
    stage.Strike(Key::Enter);
    EXPECT_EQ(Status(), Loc::Format("name.error.short", {3, 18}));
    stage.Type("c"); // the field still has the focus
    EXPECT_EQ(panel.CurrentName(), "abc");
    // After a refused name, wrong characters are reported without another Enter.
    Write("...");
    EXPECT_EQ(Status(), Loc::Get("name.error.chars"));
    EXPECT_THAT(names, IsEmpty());
    // Outer spaces go, inner runs shrink to one space, and "<", ">" and "!" are dropped, but the
    // "b" between the brackets stays. That leaves "Dropb" as the last word.
    Write("  Ay\u015Fe   the Drop<b>!  ");
    EXPECT_EQ(Status(), Loc::Get("name.ok"));
    stage.Strike(Key::Enter);
    EXPECT_THAT(names, ElementsAre("Ay\u015Fe the Dropb"));
}

TEST_F(NamePicker, AcceptsAccentsAndEighteenLetters) {
    // Combining accents are kept as typed, even two on one letter. The alphabet below is cut after
    // "r", its 18th letter.
    Write("e\u0301\u0301e\u0301lan");
    EXPECT_EQ(panel.CurrentName(), "e\u0301\u0301e\u0301lan");
    Write("abcdefghijklmnopqrstuvwxyz");
    EXPECT_EQ(panel.CurrentName(), "abcdefghijklmnopqr");
}

TEST_F(NamePicker, UsesTheNameOnWhichTheDiceStop) {
    stage.Tap(panel.DiceButton().Object());
    stage.Run(0.2f);
    stage.Tap(panel.DiceButton().Object()); // ignored while the dice are rolling
    // Submitting during the roll settles the name at once: it is confirmed a single time, and the
    // field must still show it a second later.
    panel.TrySubmit();
    ASSERT_EQ(names.size(), 1u);
    EXPECT_NE(names[0], "Merry Bubble");
    EXPECT_EQ(panel.TextInput().Text(), names[0]);
    stage.Run(1);
    EXPECT_EQ(panel.CurrentName(), names[0]) << "nothing rolls on";
    EXPECT_TRUE(panel.IsGenerated());
}

TEST_F(NamePicker, TranslatesOnlySuggestedNames) {
    Loc::SetLanguage("tr", false);
    EXPECT_NE(panel.CurrentName(), "Merry Bubble");
    Write("Deniz");
    Loc::SetLanguage("en", false);
    EXPECT_EQ(panel.CurrentName(), "Deniz");
}

// The player is already called Wobbles, so the first round closes the popup without a change or a
// toast. Only Deniz counts, which makes one change for two confirmations.
TEST(NamePickerPopup, ReportsAChangeOnlyForAnotherName) {
    AccountStage stage(AccountStage::Place::Alone);
    int changes = 0;
    GuestAccount::Changed.Add([&] { ++changes; });
    for (const char* name : {"Wobbles", "Deniz"}) {
        NamePickerPopup::Open();
        stage.Run(0.6f);
        AccountStage::Find("NamePicker").Get<NamePickerPanel>()->SetName(name, false);
        stage.Touch("Button1");
        EXPECT_FALSE(UiPopups::AnyOpen());
        EXPECT_EQ(GuestAccount::DisplayName(), name);
    }
    EXPECT_EQ(changes, 1);
    EXPECT_THAT(Toasts(), ElementsAre(Loc::Format("toast.renamed", {std::string("Deniz")})));
}
} // namespace
