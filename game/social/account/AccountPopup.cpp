/*
 * Opens the account popup, keeps track of the one that is open, and words the account texts that
 * the popup and its questions share. Open adds an AccountView to the popup and lets it refresh
 * when the online state or the cloud sync changes. Other code calls Refresh after changes that
 * those two events don't report, such as the busy flag of AccountFlows.
 */
#include "game/social/account/AccountPopup.h"

#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/backend/NativeSignIn.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/social/TallPopup.h"
#include "game/social/account/AccountView.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"

#include <algorithm>

namespace {
// May still refer to a popup that is closing. IsOpen is false then, but Refresh still updates it.
Ref<UiPopup> open;
const Statics::Entry reset{&AccountPopup::ResetStatics};

std::string_view MethodKey(AuthProvider provider) {
    switch (provider) {
    case AuthProvider::Google:
        return "account.google";
    case AuthProvider::Username:
        return "account.method_username";
    // Providers without a case of their own are shown as the device method.
    default:
        return "account.method_device";
    }
}
} // namespace

UiPopup& AccountPopup::Open() {
    // A popup that is closing doesn't count as open, so a new one is made and takes its place in
    // this variable.
    if (IsOpen()) return *open;
    open = UiPopup::Open("Account", "account.title", UiArt::CardStyle, {880, TallPopup::Height}, 92);
    open->Card().SetPosition({0, TallPopup::Rise});
    AccountView& view = open->Object().Add<AccountView>();
    view.Build(open->Body());
    // The view is passed as the owner of the callback, which uses it by reference. Both events
    // call the same full refresh.
    OnlineServices::Changed.Add(&view, [&view] { view.Refresh(); });
    CloudSync::Changed.Add(&view, [&view] { view.Refresh(); });
    open->AddFooterButtons({{"account.manage_web", UiArt::Purple, &Privacy::OpenKivvyId, false, UiIcon::Globe},
                            {"common.close", UiArt::White, {}, true, UiIcon::Close}});
    return *open;
}

bool AccountPopup::IsOpen() { return open && !open->IsClosing(); }

bool AccountPopup::GoogleOffered() {
    // The backend is asked last, after the platform and the connection have been tested.
    return NativeSignIn::GoogleSupported() && OnlineServices::IsOnline() && Backend::Auth().GoogleAvailable();
}

void AccountPopup::Refresh() {
    if (open) open->Object().Get<AccountView>()->Refresh();
}

std::string AccountPopup::MethodsLine(const AccountInfo* account) {
    if (!account) return Loc::Get("account.methods_none");
    std::string names;
    for (const AuthProvider provider : account->Linked) {
        // The separator goes before each name except the first, so two methods give one dot
        // between them and a single method gives none.
        if (!names.empty()) names += " · ";
        names += Loc::Get(MethodKey(provider));
    }
    return Loc::Format("account.methods", {names});
}

std::string AccountPopup::SummaryLine(const AccountSummary& summary) {
    if (!summary.HasSave) return Loc::Get("account.summary_empty");
    // Clamped while still 64 bits wide, so that the cast to int can't change the value. For
    // example, -5 becomes 0, and a value above MaxXp becomes MaxXp.
    const auto xp = static_cast<int>(std::clamp<std::int64_t>(summary.Xp, 0, PlayerLevel::MaxXp));
    return Loc::Format("account.summary", {PlayerLevel::LevelOf(xp), summary.Wins, summary.Matches});
}

AccountSummary AccountPopup::LocalSummary() {
    const PlayerProfile* profile = GuestAccount::Current();
    // Without a profile, the default summary is returned. SummaryLine words a summary as empty
    // when HasSave is false.
    if (!profile) return {};
    return {.Xp = profile->Xp, .Wins = profile->Wins, .Matches = profile->Matches, .HasSave = true};
}

void AccountPopup::ResetStatics() { open = nullptr; }
