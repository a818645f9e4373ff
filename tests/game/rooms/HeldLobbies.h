/*
 * Lets a test decide when room requests end, and how. Most requests are noted as text in Asked,
 * and their tasks stay open in a list until Answer completes them or Refuse makes them fail;
 * RefreshAsync and GetInvitesAsync finish at once and leave no note. Results are read from Room
 * and Rooms only after the answer, so a test must fill these fields before it calls Answer.
 * HeldServer puts such rooms into a backend whose other services come from MockBackend.
 */
#pragma once

#include "game/backend/BackendError.h"
#include "game/backend/ILobbyService.h"
#include "game/offline/MockBackend.h"

#include <memory>
#include <string>
#include <vector>

// Simulates the rooms of a server. Requests wait until the test answers or refuses them.
class HeldLobbies final : public ILobbyService, public Tasks::Host {
public:
    // Must hold a value when a request to create, join, start or accept is answered, because Enter
    // dereferences it without a check.
    std::optional<LobbyInfo> Room; // the room that the player enters
    PublicRoomList Rooms;
    std::vector<std::string> Asked; // all requests so far, such as "kick p1"

    void Answer() {
        // The list is emptied before the loop, so a request that is made meanwhile waits for the
        // next call and doesn't change the list being walked. The elements are const here, hence
        // the copy.
        for (const TaskSource<>& request : std::exchange(waiting, {})) TaskSource<>(request).Complete();
    }
    void Refuse(BackendErrorCode code) {
        // All waiting requests fail with the same code. Tests can look for the text "refused" in
        // the log.
        for (const TaskSource<>& request : std::exchange(waiting, {}))
            TaskSource<>(request).Fail(std::make_exception_ptr(BackendException(code, "refused")));
    }

    std::optional<LobbyInfo> Current() const override { return Room; }
    bool InLobby() const override { return Room.has_value(); }
    Task<LobbyInfo> CreateAsync(std::string, int, bool, TextMap, TextMap, std::optional<RoomCreateOptions>) override {
        return Enter("create");
    }
    Task<LobbyInfo> JoinByCodeAsync(std::string code, TextMap) override { return Enter("join " + code); }
    Task<> LeaveAsync() override { return Wait("leave"); }
    Task<> UpdateLobbyDataAsync(TextMap data) override { return Wait("room " + data.Get("mode")); }
    Task<> UpdateMemberDataAsync(TextMap data) override { return Wait("ready " + data.Get("ready")); }
    Task<> KickAsync(std::string playerId) override { return Wait("kick " + playerId); }
    Task<std::optional<LobbyInfo>> RefreshAsync() override { return Finished(Room); }
    Task<LobbyInfo> StartAsync(std::string) override { return Enter("start"); }
    Task<> SetSeatAsync(int index, std::string state) override {
        return Wait("seat " + std::to_string(index) + " " + state);
    }
    Task<> SetSettingsAsync(bool, int, int) override { return Wait("settings"); }
    Task<> InviteAsync(std::string playerId, int) override { return Wait("invite " + playerId); }
    Task<PublicRoomList> ListPublicAsync() override { return List(); }
    Task<std::vector<RoomInvite>> GetInvitesAsync() override { return Finished(std::vector<RoomInvite>()); }
    Task<LobbyInfo> AcceptInviteAsync(std::string, TextMap) override { return Enter("accept"); }
    Task<> DeclineInviteAsync(std::string) override { return Wait("decline"); }

private:
    Task<> Wait(std::string what) {
        Asked.push_back(std::move(what));
        // The source stays in the list, while the caller gets the task that belongs to it.
        return waiting.emplace_back().Answer();
    }
    Task<LobbyInfo> Enter(std::string what) {
        // After a refusal this line throws, so Room is not read.
        co_await Wait(std::move(what));
        co_return *Room;
    }
    Task<PublicRoomList> List() {
        co_await Wait("list");
        co_return Rooms;
    }

    std::vector<TaskSource<>> waiting;
};

// A server with HeldLobbies for its rooms. Everything else is simulated on this device.
class HeldServer final : public IBackendProvider {
public:
    // The test keeps a pointer to the same rooms to answer their requests. It must not be null,
    // because Lobbies dereferences it.
    explicit HeldServer(std::shared_ptr<HeldLobbies> lobbies) : lobbies(std::move(lobbies)) {}

    std::string Name() const override { return "held"; }
    BackendMode Mode() const override { return BackendMode::Online; }
    IAuthService& Auth() override { return rest.Auth(); }
    ICloudSaveService& CloudSave() override { return rest.CloudSave(); }
    ILeaderboardService& Leaderboards() override { return rest.Leaderboards(); }
    IFriendsService& Friends() override { return rest.Friends(); }
    ILobbyService& Lobbies() override { return *lobbies; }
    IRemoteConfigService& Config() override { return rest.Config(); }
    Task<bool> InitializeAsync(BackendOptions options) override { return rest.InitializeAsync(std::move(options)); }
    void Tick(float seconds) override { rest.Tick(seconds); }
    void Shutdown() override {}

private:
    MockBackend rest;
    std::shared_ptr<HeldLobbies> lobbies;
};
