/*
 * Lets the player edit the limits of a room in a popup, working on the dialog's own copy of the
 * choice. Open rounds the given levels to selectable steps, Build creates the controls, and a
 * click on a card or step changes the copy and then calls Refresh, which redraws the selection and
 * the note from it. Nothing leaves the dialog until the confirm button hands the copy to the
 * callback, so cancelling needs no undo.
 */
#include "game/rooms/RoomCreateDialog.h"

#include "game/menu/MenuUi.h"
#include "game/online/rooms/RoomSession.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// The spacing leaves a gap of 12 between steps. Five of them span 4 * 182.4 + 170.4 = 900, as wide
// as the two cards centred at -230 and 230.
constexpr Vec2 PopupSize{1000, 664}, CardSize{440, 116}, StepSize{170.4f, 62};
constexpr float StepApart = 182.4f, FooterHeight = 90;

void AddLabel(RectTransform& body, std::string_view key, float top) {
    Ui::CreateLocLabel("Label", body, key, {UiTheme::HeadingOnCard(), 25, Ui::LeftOnCapitals, 0.6f},
                       {.Anchor = Ui::Top, .Pivot = Ui::TopLeft, .Position = {-446, top}, .Size = {700, 34}});
}
} // namespace

// Takes the last step that isn't above `value`, so `steps` must be in ascending order. With
// MinSteps, 17 gives 10 and 99 gives 30; a value below all steps gives 0.
int RoomCreateDialog::Snap(int value, std::span<const int> steps) {
    int snapped = 0;
    for (const int step : steps)
        if (step <= value) snapped = step;
    return snapped;
}

UiPopup& RoomCreateDialog::Open(bool settings, const Choice& choice, std::function<void(const Choice&)> done) {
    UiPopup& popup = UiPopup::Open("RoomCreate", settings ? "room.settings_title" : "room.create_title",
                                   UiArt::CardStyle, PopupSize, FooterHeight);
    RoomCreateDialog& dialog = popup.Object().Add<RoomCreateDialog>();
    // Refresh finds the selected steps by comparing for equality, so a level between two steps
    // would leave no button marked.
    dialog.choice = {choice.IsPublic, Snap(choice.LevelMin, MinSteps), Snap(choice.LevelMax, MaxSteps)};
    dialog.Build(popup.Body());
    popup.AddFooterButtons({{"common.cancel", UiArt::Grey, {}, true, UiIcon::Close},
                            {settings ? "room.settings_save" : "room.create", UiArt::Green,
                             [dialog = Ref(dialog), done = std::move(done)] {
                                 // The choice is read at the click, not when the popup opens.
                                 // `done` may be empty, as it is by default.
                                 if (dialog && done) done(dialog->choice);
                             },
                             true, settings ? UiIcon::Check : UiIcon::Door}});
    return popup;
}

void RoomCreateDialog::Build(RectTransform& body) {
    AddLabel(body, "room.vis_title", -4);
    closed = AddVisibility(body, false);
    open = AddVisibility(body, true);
    AddLabel(body, "room.level_title", -178);
    AddSteps(body, false);
    AddLabel(body, "room.level_max_title", -300);
    AddSteps(body, true);
    note = Ui::CreateLabel("Note", body, {}, {UiTheme::BodyOnDark(), 21, Ui::Centered, 0.7f},
                           Ui::AtTopEdge({0, -434}, {900, 32}));
    note->SetTint(Color::White.WithAlpha(0.85f));
    // Refresh dereferences the cards, the steps and the note, so it has to come after all of them
    // are created.
    Refresh();
}

UiButton& RoomCreateDialog::AddVisibility(RectTransform& body, bool isPublic) {
    const char* const title = isPublic ? "room.vis_public" : "room.vis_private";
    UiButton& card = Ui::CreateButton(std::string("Vis_") + title, body, {{}, UiArt::Glass},
                                      Ui::AtTopEdge({isPublic ? 230.0f : -230.0f, -102}, CardSize));
    card.Jelly->SetShape(KitShape::Bean);
    // The texts start at 114, so a width of 440 - 138 = 302 leaves 24 free at the right edge.
    const float lift = card.Jelly->FaceLift(), room = CardSize.x - 138;
    const auto at = [lift](float x, float y, Vec2 size) {
        return UiPlace{.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = {x, y + lift}, .Size = size};
    };
    Image& badge = Ui::CreateDisc("Badge", *card.Content, isPublic ? UiArt::Blue : UiArt::Navy,
                                  {.Anchor = Ui::Left, .Position = {64, lift}, .Size = Vec2(72)});
    Ui::CreateIcon("Icon", badge.Rect(), isPublic ? UiIcon::Globe : UiIcon::Lock,
                   {.Position = {0, 3}, .Size = Vec2(34)});
    Ui::CreateLocLabel("Title", *card.Content, title, {UiTheme::PillLook(), 30, Ui::LeftOnCapitals, 0.6f},
                       at(114, 18, {room, 38}));
    Ui::CreateLocLabel("Hint", *card.Content, isPublic ? "room.vis_public_hint" : "room.vis_private_hint",
                       {UiTheme::BodyOnDark(), 20, Ui::LeftOfCenter, 0.6f}, at(114, -18, {room, 30}));
    card.Clicked = [this, isPublic] {
        choice.IsPublic = isPublic;
        Refresh();
    };
    return card;
}

void RoomCreateDialog::AddSteps(RectTransform& body, bool isMax) {
    const std::span<const int> steps = isMax ? std::span(MaxSteps) : std::span(MinSteps);
    std::vector<Ref<UiButton>>& chips = isMax ? most : least;
    for (const int step : steps) {
        // The number of buttons added so far gives the column: the first of five is at -364.8, the
        // third at 0 and the fifth at 364.8.
        const float x = StepApart * (static_cast<float>(chips.size()) - 2);
        const UiIcon icon = step == 0 ? UiIcon::NoneSign : isMax ? UiIcon::ArrowDown : UiIcon::Star;
        UiButton& chip =
            Ui::CreateButton(fmt::format("{}{}", isMax ? "Max" : "Min", step), body, {{}, UiArt::Glass, icon},
                             Ui::AtTopEdge({x, isMax ? -372.0f : -250.0f}, StepSize));
        if (step == 0)
            chip.SetLabelKey("room.level_none_short");
        else
            LocalizedText::Bind(*chip.Label, [step, isMax] { return Loc::Culture().Show(step) + (isMax ? "" : "+"); });
        // Choosing a minimum of 30 while the maximum is 20 resets the maximum to 0. The opposite
        // case needs no handling here, because Refresh disables the maximum steps below the
        // minimum.
        chip.Clicked = [this, step, isMax] {
            (isMax ? choice.LevelMax : choice.LevelMin) = step;
            // Drop a maximum level below the new minimum: it would exclude everybody.
            if (!isMax && choice.LevelMax < step) choice.LevelMax = 0;
            Refresh();
        };
        chips.emplace_back(chip);
    }
}

void RoomCreateDialog::Refresh() {
    constexpr float CardCorner = 30, StepCorner = 31;
    closed->SetStyle(choice.IsPublic ? UiArt::Glass : UiArt::Purple, CardCorner);
    open->SetStyle(choice.IsPublic ? UiArt::Teal : UiArt::Glass, CardCorner);
    // One index serves both rows and their tables: AddSteps adds the buttons in table order, and
    // both tables have the same length.
    for (std::size_t step = 0; step < least.size(); ++step) {
        least[step]->SetStyle(MinSteps[step] == choice.LevelMin ? UiArt::Orange : UiArt::Glass, StepCorner);
        most[step]->SetStyle(MaxSteps[step] == choice.LevelMax ? UiArt::Orange : UiArt::Glass, StepCorner);
        // The step 0 stays selectable, as it means no limit. With a minimum of 20, the step 10 is
        // disabled while 20, 30 and 40 remain.
        most[step]->SetInteractable(MaxSteps[step] == 0 || MaxSteps[step] >= std::max(1, choice.LevelMin));
    }
    // The text function holds its own copy of the choice, so it doesn't depend on the dialog, but
    // each change needs a new binding.
    LocalizedText::Bind(*note, [choice = choice] {
        const std::string levels = RoomSession::LevelLabel(choice.LevelMin, choice.LevelMax);
        if (!levels.empty()) return Loc::Format("room.level_note", {levels});
        return Loc::Get(choice.IsPublic ? "room.level_note_none_public" : "room.level_note_none");
    });
}
