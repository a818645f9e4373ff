/*
 * Opens a popup around a name picker and stores the name that the player confirms. The footer's
 * save button only asks the panel to submit; a valid name comes back through the panel's Confirmed
 * event, whose handler renames or creates the account and then closes the popup.
 */
#include "game/social/account/NamePickerPopup.h"

#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerNames.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"

namespace {
void Accept(const std::string& name) {
    if (GuestAccount::HasProfile() && GuestAccount::Current()->Name == name) return; // the player kept the old name
    if (GuestAccount::HasProfile())
        GuestAccount::Rename(name);
    else
        GuestAccount::Create(name);
    UiToasts::ShowKey("toast.renamed", ToastKind::Success, {name});
}
} // namespace

UiPopup& NamePickerPopup::Open() {
    constexpr Vec2 PanelSize{912, 304};
    UiPopup& popup = UiPopup::Open("Rename", "name.rename.title", UiArt::CardStyle, {980, 520}, 92);
    // A profile with an empty name is treated like a missing one: the field starts with a random
    // name, marked as generated.
    const bool hasName = GuestAccount::HasProfile() && !GuestAccount::Current()->Name.empty();
    const std::string name = hasName ? GuestAccount::Current()->Name : PlayerNames::Random();
    NamePickerPanel& panel = NamePickerPanel::Create(popup.Body(), PanelSize, name,
                                                     {.NoteKey = "name.rename_note", .IsGenerated = !hasName});
    panel.Avatar().SetBody(PlayerLook::Portrait(), PlayerLook::Accent());
    // Does nothing once the popup is gone or closing, so a second confirmation can't store a name
    // again. Confirming an unchanged name still closes it.
    panel.Confirmed.Add([popup = Ref(popup)](const std::string& chosen) {
        if (!popup || popup->IsClosing()) return;
        Accept(chosen);
        popup->Close();
    });
    popup.AddFooterButtons(
        {{"common.cancel", UiArt::White},
         {"name.save", UiArt::Green, [panel = Ref(panel)] { panel->TrySubmit(); }, false, UiIcon::Check}});
    return popup;
}
