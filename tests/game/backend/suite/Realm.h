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

// A player with their own device, and the other players they meet. Those are accounts on the game's server, or they are
// simulated by the device.
class Realm {
public:
    static constexpr int PlayerLevel = 3;

    static std::unique_ptr<Realm> Online();
    static std::unique_ptr<Realm> Offline();
    virtual ~Realm() = default;

    IBackendProvider& Backend() { return *provider; }
    void Start(); // starts or restarts the game

    // Runs frames until the condition holds. Returns false when that takes too long.
    bool Until(const std::function<bool()>& condition);
    template <class T> T Get(Task<T> task) {
        if (!Until([&] { return task.Done(); })) throw std::runtime_error("the task does not end");
        return task.Result();
    }
    virtual void Pass(float seconds) = 0; // time passes for all players

    // Actions of other players.
    virtual void TakeUsername(const std::string& username, const std::string& password) = 0;
    virtual std::string FriendCode() = 0;                    // the code of a new player
    virtual void AnswerRequests() = 0;                       // accepts all friend requests of the player
    virtual void AskForFriendship() = 0;                     // sends the player a request from a stranger
    virtual std::string OpenRoom(bool forEverybody) = 0;     // returns its code; false: only for higher levels
    virtual void FillRoom() = 0;                             // a guest who is ready joins the player's room
    virtual std::string Invitee(int seat, bool accepts) = 0; // a player who will accept or decline this seat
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
