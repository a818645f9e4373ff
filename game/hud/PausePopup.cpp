#include "game/hud/PausePopup.h"

#include "engine/base/Statics.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"

#include <utility>

namespace {
Ref<UiPopup> open;
const Statics::Entry reset{&PausePopup::ResetStatics};

UiButton& AddButton(const char* name, const UiButtonFace& face, float down, float height) {
    constexpr float Width = 380;
    return Ui::CreateButton(name, open->Body(), face, Ui::At(Ui::Top, {0, -down}, {Width, height}));
}
} // namespace

UiPopup& PausePopup::Open(std::function<void()> leave, bool rewardsAtStake) {
    if (IsOpen()) return *open;
    open = UiPopup::Open("Pause", "pause.title", UiArt::CardStyle, {560, 420});
    const auto leaveNow = [popup = open, leave = std::move(leave)] {
        if (popup) popup->Close();
        if (leave) leave();
    };
    AddButton("Resume", {"pause.resume", UiArt::Green, UiIcon::Play}, 8, 84).Clicked = [popup = open] {
        if (popup) popup->Close();
    };
    AddButton("Settings", {"settings.title", UiArt::Purple, UiIcon::Gear}, 124, 68).Clicked = [] {
        SettingsPopup::Open();
    };
    AddButton("Home", {"pause.leave", UiArt::Red, UiIcon::Home}, 220, 68).Clicked = [leaveNow, rewardsAtStake] {
        if (!rewardsAtStake) return leaveNow();
        UiPopups::Confirm("pause.leave_title", "pause.leave_message", {}, "pause.leave_confirm", leaveNow);
    };
    return *open;
}

bool PausePopup::IsOpen() { return open && !open->IsClosing(); }
void PausePopup::ResetStatics() { open = nullptr; }
