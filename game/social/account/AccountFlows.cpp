/*
 * Runs the account actions as coroutines that catch their exceptions and turn them into error
 * toasts. A public action returns at once if isBusy is set; otherwise a Work object holds that
 * flag until the coroutine ends, which also greys out the popup's buttons. Moving to another
 * account takes two steps. SignInAsync prepares a session and AskToSwitch shows a question, and
 * then CommitAsync uses the session or Prepared gives it back. A Google account that is already in
 * use takes a similar way through AskWhichAccount and ResolveGoogleAsync, with a link token
 * instead of a session.
 */
#include "game/social/account/AccountFlows.h"

#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/ui/InputField.h"
#include "game/backend/AccountRules.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/backend/NativeSignIn.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/social/account/AccountPopup.h"
#include "game/social/account/AccountView.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"

#include <memory>
#include <optional>

namespace {
// AccountView reads this through Busy when it refreshes, so a change becomes visible only after
// AccountPopup::Refresh.
bool isBusy = false;
const Statics::Entry reset{&AccountFlows::ResetStatics};

// Disables the buttons of the account popup as long as the object exists.
class Work {
public:
    // The flag is a plain bool and not a counter. If two Work objects overlapped, the first to end
    // would enable the buttons while the other still runs, so the public actions test isBusy
    // before they create one.
    Work() { Set(true); }
    ~Work() { Set(false); }
    Work(const Work&) = delete;
    Work& operator=(const Work&) = delete;

private:
    static void Set(bool on) {
        // Set before the refresh, because the view reads Busy to decide which buttons can be
        // pressed.
        isBusy = on;
        AccountPopup::Refresh();
    }
};

// Owns a session on the server that was prepared for a sign-in. If the player doesn't sign in, GiveBack cancels it.
class Prepared {
public:
    explicit Prepared(PendingSignIn&& pending) : session(std::move(pending)) {}

    // Needs a session to be present. It empties the holder, so a session is either committed or
    // cancelled, and a GiveBack after Take does nothing.
    PendingSignIn Take() { return *std::exchange(session, std::nullopt); }
    // Can be called repeatedly, and after Take. Only the first call that still finds a session
    // cancels it. The cancellation runs detached, so the caller doesn't wait for it.
    void GiveBack() {
        if (session) Cancel(Take()).Detach();
    }

private:
    // Takes the session by value, because the coroutine goes on after GiveBack has returned. A
    // failure is only logged, since the player has nothing to decide here.
    static Task<> Cancel(PendingSignIn pending) {
        try {
            co_await Backend::Auth().CancelSignInAsync(std::move(pending));
        } catch (...) {
            Backend::Log("prepared sign-in was not cancelled: " + OnlineServices::Message(std::current_exception()));
        }
    }
    std::optional<PendingSignIn> session;
};

// The parameters are values and not references: the coroutine is detached from the button's
// callback and must own what it uses after its first co_await.
Task<> CommitAsync(std::shared_ptr<Prepared> prepared, std::string username) {
    const Work work;
    try {
        // Signing in replaces the progress on this device, so the latest changes are uploaded first.
        co_await CloudSync::FlushNowAsync();
        // If the upload above throws, this line is skipped and the session stays in prepared. Once
        // Take has run, the session belongs to the commit, even if the commit fails.
        co_await Backend::Auth().CommitSignInAsync(prepared->Take());
        UiToasts::ShowKey("account.signed_in_toast", ToastKind::Success, {username});
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
    // Cancels the session if the upload failed before Take. After a commit was tried, the holder
    // is empty and this does nothing.
    prepared->GiveBack();
}

void AskToSwitch(PendingSignIn pending, const std::string& username) {
    // Both texts are built before pending is moved into the shared holder below.
    const std::string there = AccountPopup::SummaryLine(pending.Summary),
                      here = AccountPopup::SummaryLine(AccountPopup::LocalSummary());
    // Shared by the accept callback and the Closed callback, so the session lives until both are
    // gone, whichever of them runs last.
    const auto prepared = std::make_shared<Prepared>(std::move(pending));
    // Tells the two callbacks apart. CommitAsync may still be uploading when the question closes,
    // with the session not yet taken. Without this flag, Closed would then cancel the session that
    // is about to be committed.
    const auto isAccepted = std::make_shared<bool>(false);
    UiPopup& question = UiPopups::Confirm("account.signin_confirm_title", "account.signin_confirm",
                                          {username, there, here}, "account.switch", [prepared, isAccepted, username] {
                                              *isAccepted = true;
                                              CommitAsync(prepared, username).Detach();
                                          });
    question.Closed = [prepared, isAccepted] {
        if (!*isAccepted) prepared->GiveBack(); // also if the player closed the question without an answer
    };
}

Task<> ResolveGoogleAsync(std::string linkToken, bool switchAccount) {
    const Work work;
    try {
        // Only a switch needs the upload. If the upload throws, the conflict is not resolved and
        // the player sees the error.
        if (switchAccount) co_await CloudSync::FlushNowAsync();
        co_await Backend::Auth().ResolveGoogleConflictAsync(std::move(linkToken), switchAccount);
        if (switchAccount) UiToasts::ShowKey("account.switched_toast", ToastKind::Success, {LocKey{"account.google"}});
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
}

void AskWhichAccount(const GoogleLinkResult& result) {
    // Builds one callback for each of the two buttons. The token is copied into it, because the
    // result that this function gets by reference is gone when the player answers.
    const auto answer = [token = result.LinkToken](bool switchAccount) {
        return [token, switchAccount] { ResolveGoogleAsync(token, switchAccount).Detach(); };
    };
    UiPopups::Confirm("account.google_conflict_title", "account.google_conflict",
                      {AccountPopup::SummaryLine(result.Other), AccountPopup::SummaryLine(result.Current)},
                      "account.switch", answer(true), answer(false));
}

void Refuse(std::string_view key) { UiToasts::ShowKey(key, ToastKind::Error); }
} // namespace

bool AccountFlows::Busy() { return isBusy; }
void AccountFlows::ResetStatics() { isBusy = false; }

Task<> AccountFlows::LinkGoogleAsync() {
    // These tests come before Work, so a refused call doesn't touch the flag of an action that is
    // still running.
    if (isBusy || !OnlineServices::IsOnline() || !NativeSignIn::GoogleSupported()) co_return;
    const Work work;
    try {
        std::string code = co_await NativeSignIn::GoogleServerAuthCode();
        // An empty code is treated as a cancelled Google dialog, so it gives a warning and not an
        // error.
        if (code.empty()) {
            UiToasts::ShowKey("account.cancelled", ToastKind::Warning);
            co_return;
        }
        const GoogleLinkResult result = co_await Backend::Auth().LinkGoogleAsync(std::move(code));
        if (result.Linked) {
            UiToasts::ShowKey("account.linked_toast", ToastKind::Success, {LocKey{"account.google"}});
            // Starts an upload without waiting for it, so the buttons are free again before it has
            // finished.
            CloudSync::PushAsync().Detach();
        } else if (result.Conflict && AccountPopup::IsOpen()) {
            // The question is shown while this coroutine's Work still exists. The flag is cleared
            // when the coroutine ends, and ResolveGoogleAsync sets it again after the answer.
            AskWhichAccount(result);
        }
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
}

Task<> AccountFlows::LinkUsernameAsync(Ref<AccountView> view) {
    if (isBusy || !view || !OnlineServices::HasOtherPlayers()) co_return;
    // Both texts are copied before the first co_await, because the view may be gone afterwards.
    // Spaces around the name are removed, but the password is used exactly as typed.
    const std::string username{Unicode::Trim(view->LinkName().Text())}, password = view->LinkPass().Text();
    if (!AccountRules::UsernameOk(username)) co_return Refuse("account.bad_username");
    if (!AccountRules::PasswordOk(password)) co_return Refuse("account.bad_password");
    const Work work;
    try {
        co_await Backend::Auth().LinkUsernamePasswordAsync(username, password);
        // Tested again, because the popup may have been closed during the request. The password is
        // cleared only on success, so after an error the player needn't type it again.
        if (view) view->LinkPass().SetText("");
        UiToasts::ShowKey("account.linked_toast", ToastKind::Success, {LocKey{"account.username_title"}});
        CloudSync::PushAsync().Detach();
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
}

Task<> AccountFlows::SignInAsync(Ref<AccountView> view) {
    if (isBusy || !view || !OnlineServices::HasOtherPlayers()) co_return;
    const std::string username{Unicode::Trim(view->SignName().Text())}, password = view->SignPass().Text();
    // Tests only for empty input and not the rules for new accounts; the server decides whether
    // the pair is right.
    if (username.empty() || password.empty()) co_return Refuse("account.bad_username");
    const Work work;
    try {
        PendingSignIn pending = co_await Backend::Auth().PrepareSignInAsync(username, password);
        if (view) view->SignPass().SetText("");
        // The server has accepted the name and password at this point, but this device still uses
        // its old account. If the ids are equal, there is nothing to switch.
        const bool isSame = pending.Account.PlayerId == Backend::PlayerId();
        if (!isSame && AccountPopup::IsOpen()) {
            AskToSwitch(std::move(pending), username);
            co_return;
        }
        Prepared(std::move(pending)).GiveBack(); // no question while the popup is closed: the player stays signed in
        if (isSame) UiToasts::ShowKey("account.already_toast");
    } catch (const BackendException& refusal) {
        // Without this, the player would see the general message for forbidden requests.
        if (refusal.Reason == "invalid_credentials") co_return Refuse("account.bad_username");
        OnlineServices::ToastError(std::current_exception());
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
}

Task<> AccountFlows::SignOutAsync() {
    if (isBusy) co_return;
    const Work work;
    try {
        // Uploads the latest progress while the old account is still signed in. If this throws,
        // the sign-out is skipped.
        co_await CloudSync::FlushNowAsync();
        co_await Backend::Auth().SignOutAsync();
        UiToasts::ShowKey("account.signed_out_toast");
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
}
