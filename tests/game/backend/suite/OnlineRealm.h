#pragma once

#include "tests/game/backend/suite/Realm.h"
#include "tools/apiserver/ApiServer.h"

// With the game's server. The test itself sends the requests of all other players.
class OnlineRealm final : public Realm {
public:
    struct Player {
        std::string Id, Token, Refresh;
    };

    OnlineRealm();
    ~OnlineRealm() override;

    ApiServer Server{{.ServerToken = "server token"}};
    Player NewPlayer(const std::string& name = "Pamuk");
    // Sends a request as this player. Fails the test when the server refuses it.
    JsonValue Ask(const Player& player, std::string_view verb, std::string_view path, JsonValue body = {});

    void Pass(float seconds) override;
    void TakeUsername(const std::string& username, const std::string& password) override;
    std::string FriendCode() override;
    void AnswerRequests() override;
    void AskForFriendship() override;
    std::string OpenRoom(bool forEverybody) override;
    void FillRoom() override;
    std::string Invitee(int seat, bool accepts) override;
    void AnswerInvites() override;
    void InvitePlayer() override;
    void Configure(const std::string& key, const std::string& value) override;

private:
    std::unique_ptr<IBackendProvider> MakeProvider() override;
    void Frame() override;
    Player OpenRoom(JsonValue options, JsonValue& room);

    std::vector<Player> asked;                    // players that received a friend request
    std::vector<std::pair<Player, bool>> invited; // players with an invite, and whether they will accept it
    double lastFrame = 0;                         // real time of the last frame, in seconds
};
