/*
 * Puts a player on the account screens with an account service that the test controls.
 * AccountStage registers PatientServer as the online backend, which answers account requests
 * through the stage's PatientAuth and leaves the rest to a MockBackend. A test taps through the
 * popups, reads in Asked what was requested, and can hold a request to look at the screen while it
 * waits, then answer or refuse it. The stage owns the account service and shuts the backend down
 * before that service is destroyed.
 */
#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/IAuthService.h"
#include "game/backend/NativeSignIn.h"
#include "game/backend/rest/ApiClient.h"
#include "game/offline/MockBackend.h"
#include "game/online/OnlineServices.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <memory>
#include <string>
#include <vector>

// An account service whose answers are set and delayed by the test.
struct PatientAuth final : IAuthService {
    AccountInfo Me{.PlayerId = "p_31415926535", .Linked = {AuthProvider::Guest}, .IsDeviceAccount = true};
    // The progress of any other account that signs in.
    AccountSummary Others{.Xp = 4000, .Wins = 12, .Matches = 40, .HasSave = true};
    // Makes the next Google link report that the Google account already belongs to another player.
    bool HasConflict = false;

    // Short names of the requests in the order they were made, including those that are held or
    // refused later.
    std::vector<std::string> Asked;
    bool IsHeld = false; // requests wait until Answer or Refuse
    // Works on a copy of the source, because the code that now continues may make another request,
    // which assigns `waiting` anew. IsHeld stays as it is, so that next request waits as well.
    void Answer() { TaskSource(waiting).Complete(); }
    // The exception comes out of the co_await in the waiting method, so the lines after it are
    // skipped and the account stays unchanged.
    void Refuse(BackendErrorCode code) {
        TaskSource(waiting).Fail(std::make_exception_ptr(BackendException(code, "as the test wants")));
    }

    bool IsSignedIn() const override { return true; }
    const AccountInfo* Account() const override { return &Me; }
    bool GoogleAvailable() const override { return true; }
    std::string AccessToken() const override { return "token"; }
    // This and the next three finish at once. They are neither recorded nor held.
    Task<> SignInAnonymouslyAsync() override { return Finished(); }
    Task<> UpdatePlayerNameAsync(std::string) override { return Finished(); }
    Task<AccountSummary> GetSummaryAsync() override { return Finished(AccountSummary()); }
    Task<std::string> GetMatchTicketAsync(std::string) override { return Finished(std::string()); }

    Task<> LinkUsernamePasswordAsync(std::string username, std::string) override {
        // The account changes after the answer, so a held request leaves the screen with the old
        // one.
        co_await Ask("link");
        Me.Username = username;
        Me.Linked.push_back(AuthProvider::Username);
        Changed();
    }
    // Describes the account without signing in: for `bo` the id is `p_bo`, with the progress in
    // Others. Me stays the same until CommitSignInAsync takes over the pending account.
    Task<PendingSignIn> PrepareSignInAsync(std::string username, std::string) override {
        co_await Ask("prepare");
        co_return PendingSignIn{
            {.PlayerId = "p_" + username, .Username = username, .Linked = {AuthProvider::Username}}, Others, username};
    }
    Task<> CommitSignInAsync(PendingSignIn pending) override {
        co_await Ask("commit");
        Me = pending.Account;
        Changed();
    }
    // Recorded like the others but never held, so cancelling needs no answer from the test.
    Task<> CancelSignInAsync(PendingSignIn) override {
        Asked.emplace_back("cancel");
        return Finished();
    }
    Task<> SignOutAsync() override {
        co_await Ask("sign out");
        // A new PatientAuth supplies the guest account that a stage begins with.
        Me = PatientAuth().Me;
        Changed();
    }
    Task<GoogleLinkResult> LinkGoogleAsync(std::string) override {
        co_await Ask("google");
        // The link succeeds exactly when there is no conflict. Me is not touched in either case.
        co_return GoogleLinkResult{!HasConflict, HasConflict, {}, Others, "token of the conflict"};
    }
    Task<> ResolveGoogleConflictAsync(std::string, bool switchAccount) override {
        // Records which way the player chose and changes no account.
        return Ask(switchAccount ? "switch" : "stay");
    }
    Task<> DeleteAccountAsync(std::vector<std::string>) override { return Ask("delete"); }

private:
    // Each request is recorded before it waits. There is one source for all of them, so a second
    // held request would replace the first, which could then no longer be answered: hold one at a
    // time.
    Task<> Ask(std::string what) {
        Asked.push_back(std::move(what));
        if (!IsHeld) return Finished();
        return (waiting = TaskSource()).Answer();
    }
    TaskSource<> waiting;
};

// A server with this account service. Everything else works as offline.
struct PatientServer final : IBackendProvider {
    // Keeps a reference, so the account service must live longer than this server.
    explicit PatientServer(PatientAuth& desk) : auth(desk) {}
    std::string Name() const override { return "patient"; }
    BackendMode Mode() const override { return BackendMode::Online; }
    IAuthService& Auth() override { return auth; }
    ICloudSaveService& CloudSave() override { return rest.CloudSave(); }
    ILeaderboardService& Leaderboards() override { return rest.Leaderboards(); }
    IFriendsService& Friends() override { return rest.Friends(); }
    ILobbyService& Lobbies() override { return rest.Lobbies(); }
    IRemoteConfigService& Config() override { return rest.Config(); }
    Task<bool> InitializeAsync(BackendOptions options) override {
        // The mock plays the part of the online world here, whatever the caller's options say.
        options.SimulateWorld = true;
        return rest.InitializeAsync(std::move(options));
    }
    void Tick(float seconds) override { rest.Tick(seconds); }
    void Shutdown() override { rest.Shutdown(); }

    PatientAuth& auth;
    MockBackend rest;
};

// The texts of all messages on the screen.
inline std::vector<std::string> Toasts() {
    // Goes through the layer's children in order. Each must contain a label called `Text`.
    std::vector<std::string> texts;
    const SceneObject& layer = UiRoot::ToastLayer().Object();
    for (int child = 0; child < layer.ChildCount(); ++child)
        texts.push_back(layer.Child(child).FindDeep("Text")->Get<Label>()->Text());
    return texts;
}

// A player on the account screens.
class AccountStage : public ScreenPlayer {
public:
    enum class Place { Server, PretendedWorld, Alone };
    explicit AccountStage(Place place = Place::Server, Int2 pixels = {1600, 900}, std::string_view language = "en")
        : ScreenPlayer(pixels, language) {
        // The settings and the provider must be in place before StartAsync, which makes use of
        // them. Without a registered provider, the other two places run on what OnlineServices
        // picks by itself.
        ApiClient::Configure("", true);
        OnlineServices::SimulateWorld = place == Place::PretendedWorld;
        if (place == Place::Server)
            Backend::RegisterOnlineProvider([this] { return std::make_unique<PatientServer>(Auth); });
        OnlineServices::StartAsync().Detach();
        Frame(place == Place::Alone ? 5 : 60, 0.1f); // until the progress is saved and the message about it is gone
    }
    // Runs before the members are destroyed, so the server is gone while Auth still exists.
    ~AccountStage() { Backend::Shutdown(); }

    // Searches popups alone. When two popups contain the same name, the upper one wins, as it
    // would for a finger. A missing name throws, which fails the test with that name.
    static SceneObject& Find(std::string_view name) {
        for (int child = UiRoot::PopupLayer().Object().ChildCount() - 1; child >= 0; --child) // topmost first
            if (SceneObject* found = UiRoot::PopupLayer().Object().Child(child).FindDeep(name)) return *found;
        throw std::runtime_error("nothing is called " + std::string(name));
    }
    // Resets the screen and the account for another check.
    void Clear() {
        // The flag is cleared before the answer, so requests that follow from it finish at once.
        // The account is reset last, after some frames, because an answered request may still
        // change it.
        if (std::exchange(Auth.IsHeld, false)) Auth.Answer();
        UiPopups::CloseAll();
        Frame(8, 0.05f);
        Auth.Me = PatientAuth().Me;
        Auth.HasConflict = false;
        NativeSignIn::ResetStatics();
        GuestAccount::Current()->Name = "Wobbles";
    }
    // Half a second passes after the tap, so that the popup it opens or closes has time to do so.
    void Touch(std::string_view name) {
        Tap(Find(name));
        Run(0.5f);
    }
    void Fill(std::string_view page, std::string_view username, std::string_view password) {
        // Looks inside the given page, so fields of the same name in another popup are not filled
        // by mistake.
        Tap(*Find(page).FindDeep("Name"));
        Type(username);
        Tap(*Find(page).FindDeep("Pass"));
        Type(password);
    }

    PatientAuth Auth; // must outlive the server, which uses it
};
