#include "game/director/PrivacyFlow.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/director/MatchFlow.h"
#include "game/menu/MainMenu.h"
#include "game/online/OnlineServices.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerNames.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/MatchRewards.h"
#include "game/social/account/NamePickerPopup.h"
#include "game/social/account/PrivacyConsentPopup.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiArt.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
bool ShouldAskConsent() {
    if (Privacy::ConsentAsked() || Stage::IsDedicatedServer()) return false;
    constexpr const char *Runs[] = {"-norbleshot", "-modeshots", "-netjoin", "-roomtest"},
                         *Switches[] = {"-quickplay", "-noconsent", "-nethost"};
    return std::ranges::none_of(Runs, [](const char* name) { return CommandLine::Value(name).has_value(); })
           && std::ranges::none_of(Switches, &CommandLine::Has);
}

UiPopup& ShowDeleting() {
    UiPopup& popup = UiPopup::Open("Deleting", "privacy.deleting_title", UiArt::CardStyle, {620, 300});
    popup.Dismissable = false;
    popup.CloseButton().SetVisible(false);
    popup.AddMessage("privacy.deleting");
    return popup;
}

std::string_view WhyItFailed(const Privacy::DeleteOutcome& outcome) {
    // Return a text that only says that the connection failed: the data may or may not be deleted.
    if (outcome.IsUncertain) return "online.error.offline";
    return outcome.FailedAt == Privacy::DeleteStage::Offline ? "privacy.delete_offline"
                                                             : "privacy.delete_failed_server";
}

Task<> SignInAnew() {
    if (!OnlineServices::IsReady() || Backend::Auth().IsSignedIn()) co_return;
    std::string how = "tamam";
    try {
        co_await Backend::Auth().SignInAnonymouslyAsync();
    } catch (...) {
        how = OnlineServices::Message(std::current_exception());
    }
    Log::Info(fmt::format("[Quorbel] Silme sonrası yeni oturum: {}", how));
}
} // namespace

void PrivacyFlow::AskForConsent() {
    if (!isAsking && ShouldAskConsent()) ConsentRoutine().Detach();
}

Task<> PrivacyFlow::ConsentRoutine() {
    isAsking = true;
    co_await RealSeconds(1.6f);
    const auto isFree = [this] {
        const MainMenu* menu = MainMenu::Instance();
        return stage.InMenu() && !UiPopups::AnyOpen() && (!menu || menu->IsOpen());
    };
    while (!isFree()) co_await NextFrame();
    isAsking = false;
    PrivacyConsentPopup::Open();
}

void PrivacyFlow::WipeAndRestart() {
    if (!isWiping) WipeRoutine().Detach();
}

Task<> PrivacyFlow::WipeRoutine() {
    isWiping = true;
    UiPopups::CloseAll();
    while (!stage.InMenu()) { // leave the match first: its reward belongs to the old profile
        matches.ReturnToMenu();
        co_await NextFrame();
    }
    if (MainMenu* menu = MainMenu::Instance()) menu->ClosePage();
    const Ref<UiPopup> progress = ShowDeleting();
    // No timeout is needed here: the deletion has its own.
    const Privacy::DeleteOutcome outcome = co_await Privacy::DeleteAllDataAsync();
    if (progress) progress->Close();
    isWiping = false;
    if (outcome.Ok) {
        co_await BeginAnew();
        co_return;
    }
    if (!outcome.IsUncertain) UiToasts::ShowKey("privacy.delete_failed_toast", ToastKind::Error);
    co_await RealSeconds(0.3f);
    UiPopups::Confirm("privacy.delete_failed_title", WhyItFailed(outcome), {outcome.Reason}, "privacy.delete_retry",
                      [this] { WipeAndRestart(); });
}

Task<> PrivacyFlow::BeginAnew() {
    GuestAccount::Create(PlayerNames::Random());
    GuestAccount::BeginSession();
    MatchRewards::Unshown = nullptr; // forget the deleted player's reward and completed challenges
    Challenges::TakeCompleted();
    PlayerLook::NotifyChanged();
    SignInAnew().Detach();
    UiToasts::ShowKey("privacy.deleted", ToastKind::Success);
    co_await RealSeconds(0.6f);
    NamePickerPopup::Open();
    AskForConsent();
}
