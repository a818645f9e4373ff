#pragma once

#include "game/backend/BackendError.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/IAuthService.h"
#include "game/backend/IBackendProvider.h"
#include "game/backend/ICloudSaveService.h"
#include "game/backend/IFriendsService.h"
#include "game/backend/ILeaderboardService.h"
#include "game/backend/ILobbyService.h"
#include "game/backend/IRemoteConfigService.h"
#include "tests/game/GameFolder.h"

#include <functional>
#include <memory>
#include <stdexcept>

// A player with a device of his own, and other people for him to meet: at the game's server, or made up by the device.
class Realm {
public:
    static constexpr int PlayerLevel = 3;

    static std::unique_ptr<Realm> Online();
    static std::unique_ptr<Realm> Offline();
    virtual ~Realm() = default;

    IBackendProvider& Backend() { return *provider; }
    void Start(); // the game, anew if it runs

    // Frames until the condition holds; false when that takes too long.
    bool Until(const std::function<bool()>& condition);
    template <class T> T Get(Task<T> task) {
        if (!Until([&] { return task.Done(); })) throw std::runtime_error("the task does not end");
        return task.Result();
    }
    virtual void Pass(float seconds) = 0; // for everybody

    // What other people do.
    virtual void TakeUsername(const std::string& username, const std::string& password) = 0;
    virtual std::string FriendCode() = 0;                    // of somebody new
    virtual void AnswerRequests() = 0;                       // whoever was asked becomes a friend
    virtual void AskForFriendship() = 0;                     // somebody does who is no friend yet
    virtual std::string OpenRoom(bool forEverybody) = 0;     // its code; else it is for higher levels
    virtual void FillRoom() = 0;                             // the player's own gets a guest who is ready
    virtual std::string Invitee(int seat, bool accepts) = 0; // who will answer so when he is invited to that seat
    virtual void AnswerInvites() = 0;
    virtual void InvitePlayer() = 0;
    virtual void Configure(const std::string& key, const std::string& value) = 0;

protected:
    virtual std::unique_ptr<IBackendProvider> MakeProvider() = 0;
    virtual BackendOptions Options();
    virtual void Frame() = 0;
    void Frame(float seconds);

    GameFolder folder;
    std::unique_ptr<IBackendProvider> provider;
};
