#include "game/social/settings/SettingsPopup.h"

#include "engine/base/Statics.h"
#include "game/player/GameSettings.h"
#include "game/ui/Ui.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToggle.h"

namespace {
Ref<UiPopup> open;
const Statics::Entry reset{&SettingsPopup::ResetStatics};

void AddRow(const char* name, UiIcon icon, const char* key, int line, bool on, void (*set)(bool)) {
    constexpr float Width = 600, Spacing = 94;
    UiToggle::CreateRow(name, open->Body(), icon, key, on,
                        Ui::At(Ui::Top, {0, -Spacing * static_cast<float>(line)}, {Width, 0}), set);
}
} // namespace

UiPopup& SettingsPopup::Open() {
    if (IsOpen()) return *open;
    open = UiPopup::Open("Settings", "settings.title", UiArt::CardStyle, {680, 480}, 92);
    AddRow("Music", UiIcon::Music, "settings.music", 0, GameSettings::Music(), &GameSettings::SetMusic);
    AddRow("Sfx", UiIcon::Speaker, "settings.sfx", 1, GameSettings::SoundEffects(), &GameSettings::SetSoundEffects);
    AddRow("Haptics", UiIcon::Vibrate, "settings.haptics", 2, GameSettings::Haptics(), &GameSettings::SetHaptics);
    open->AddFooterButtons({{"common.ok", UiArt::Green, {}, true, UiIcon::Check}});
    return *open;
}

bool SettingsPopup::IsOpen() { return open && !open->IsClosing(); }
void SettingsPopup::ResetStatics() { open = nullptr; }
