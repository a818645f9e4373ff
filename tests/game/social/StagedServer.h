/*
 * Replaces the online backend by one whose friends and leaderboards are plain data that a test
 * writes directly. StagedServer hands out these two services and passes sign-in, cloud saves,
 * lobbies and configuration on to the offline mock. Requests that go through Answers can be
 * counted, held back or refused, and they change the data only once they are answered.
 * OnlinePlayer registers the server when it is built, so a test can fill it before calling
 * GoOnline. A test that changes the data later has to tell the game itself, for example with
 * Changed.
 */
#pragma once

#include "engine/ui/Canvas.h"
#include "game/backend/Backend.h"
#include "game/backend/FlatJson.h"
#include "game/backend/FriendCodes.h"
#include "game/backend/IFriendsService.h"
#include "game/backend/ILeaderboardService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/offline/MockBackend.h"
#include "game/online/OnlineServices.h"
#include "game/online/PublicLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <optional>

// Lets a test delay or refuse the server's answers.
struct Answers {
    bool Held = false;                       // true: all answers wait
    std::optional<BackendErrorCode> Refusal; // all requests fail with this error
    int Asked = 0;                           // requests by the player, without refreshes of the list

    // The refusal is looked at after the wait, so a test can hold a request, decide on an error
    // while it is pending and then let it fail. Held and refused requests are counted as well.
    Task<> Answer() {
        ++Asked;
        while (Held) co_await NextFrame();
        if (Refusal) throw BackendException(*Refusal, "no");
    }
};

class StagedFriends final : public IFriendsService {
public:
    std::vector<FriendInfo> List;
    Answers Server;
    // Separate from Server, because a refresh isn't counted and can't be refused. It can merely be
    // delayed.
    bool RefreshHeld = false;

    // Adds somebody whose look follows from the place in the list. The reference is valid until
    // the list grows or shrinks. Changed isn't raised, so a page that is already open doesn't
    // learn of it from here.
    FriendInfo& Know(std::string name, FriendState state, ::Presence presence = ::Presence::Offline,
                     std::string_view mode = "menu") {
        // The size before adding, so the first person is player0. Ids stay distinct as long as
        // nobody is removed in between.
        const std::size_t number = List.size();
        const auto& classes = NorbleClasses::All();
        const auto& colors = SkinCatalog::Colors();
        const auto hats = CosmeticCatalog::OfSlot(CosmeticSlot::Hat);
        TextMap look;
        // Classes, colors and hats repeat when their lists end. The third value runs from 1 to 40:
        // number 5 gives 35 % 40 + 1 = 36, and number 6 gives 42 % 40 + 1 = 3.
        PublicLook{classes[number % classes.size()].Id,
                   colors[number % colors.size()].Id,
                   static_cast<int>(7 * number % 40) + 1,
                   {.Hat = hats[number % hats.size()]->Id}}
            .Write(look);
        // Look and mode share one map and are written as one text, so clearing Activity removes
        // both.
        look.Set("mode", std::string(mode));
        // SinceUtc falls by one with each person, 1000, 999, 998, which gives everybody a
        // different time.
        FriendInfo info{.PlayerId = fmt::format("player{}", number),
                        .Name = std::move(name),
                        .State = state,
                        .Presence = presence,
                        .Activity = FlatJson::Write(look),
                        .SinceUtc = 1000 - static_cast<int>(number)};
        info.Code = FriendCodes::FromPlayerId(info.PlayerId);
        return List.emplace_back(std::move(info));
    }
    // The id must be in the list, since the result is dereferenced without a check.
    FriendInfo& Find(std::string_view playerId) { return *std::ranges::find(List, playerId, &FriendInfo::PlayerId); }

    const std::vector<FriendInfo>& All() const override { return List; }
    Task<> RefreshAsync() override {
        while (RefreshHeld) co_await NextFrame();
        Changed();
    }
    // The code isn't looked at. Whatever is typed, Pamuk is added.
    Task<FriendInfo> AddByCodeAsync(std::string) override { return Add("Pamuk"); }
    Task<FriendInfo> AddByNameAsync(std::string name) override { return Add(std::move(name)); }
    // The id given becomes the name of the new entry, whose own id comes from Know.
    Task<FriendInfo> AddByIdAsync(std::string name) override { return Add(std::move(name)); }
    // The parameter is a copy because the coroutine may wait for many frames. The state changes
    // after the answer, so a refused request leaves the list as it was.
    Task<> AcceptAsync(std::string playerId) override {
        co_await Server.Answer();
        Find(playerId).State = FriendState::Friend;
    }
    Task<> RemoveAsync(std::string playerId) override {
        co_await Server.Answer();
        std::erase_if(List, [&](const FriendInfo& info) { return info.PlayerId == playerId; });
    }
    Task<> SetPresenceAsync(::Presence, std::string) override { return Finished(); }
    Task<std::vector<PlayerSearchResult>> SearchPlayersAsync(std::string) override {
        co_return std::vector<PlayerSearchResult>();
    }
    Task<> SyncBlocksAsync(std::vector<PlayerBlock>) override { return Finished(); }

private:
    Task<FriendInfo> Add(std::string name) {
        co_await Server.Answer();
        co_return Know(std::move(name), FriendState::OutgoingRequest);
    }
};

class StagedBoards final : public ILeaderboardService {
public:
    // The one page that is returned for any board and scope. Wanted tells which ones were asked
    // for.
    LeaderboardPageData Page;
    Answers Server;
    std::vector<std::pair<std::string, LeaderboardScope>> Wanted;

    // Rows keep the order of the calls and aren't sorted by rank. For the player's own row, Me
    // becomes a copy, so later changes of the row don't reach it.
    void Rank(std::string name, int rank, double score, bool isMe = false) {
        const std::size_t number = Page.Rows.size();
        TextMap look;
        const auto& classes = NorbleClasses::All();
        PublicLook{classes[number % classes.size()].Id, SkinCatalog::Colors()[number % 5].Id, 3, {}}.Write(look);
        Page.Rows.push_back(
            {rank, fmt::format("player{}", number), std::move(name), score, FlatJson::Write(look), isMe});
        if (!isMe) return;
        Page.HasMe = true;
        Page.Me = Page.Rows.back();
    }

    Task<LeaderboardPageData> GetPageAsync(std::string boardId, int, LeaderboardScope scope) override {
        // Noted before the wait, so requests that are held or refused appear here too.
        Wanted.emplace_back(boardId, scope);
        LeaderboardPageData page = Page; // copied now, because the test may change it before the answer
        co_await Server.Answer();
        co_return page;
    }
    Task<SoloMatchResult> ReportSoloMatchAsync(SoloMatchReport) override { co_return SoloMatchResult(); }
};

// A server whose friends and leaderboards are set by the test. Everything else works as offline.
class StagedServer final : public IBackendProvider {
public:
    StagedFriends People;
    StagedBoards Ranks;

    std::string Name() const override { return "staged"; }
    BackendMode Mode() const override { return BackendMode::Online; }
    IAuthService& Auth() override { return rest.Auth(); }
    ICloudSaveService& CloudSave() override { return rest.CloudSave(); }
    ILeaderboardService& Leaderboards() override { return Ranks; }
    IFriendsService& Friends() override { return People; }
    ILobbyService& Lobbies() override { return rest.Lobbies(); }
    IRemoteConfigService& Config() override { return rest.Config(); }
    Task<bool> InitializeAsync(BackendOptions options) override { return rest.InitializeAsync(std::move(options)); }
    void Tick(float) override {}
    void Shutdown() override {}

private:
    MockBackend rest;
};

// A player who can go online on that server, with the game's screens.
class OnlinePlayer : public ScreenPlayer {
public:
    explicit OnlinePlayer(Int2 pixels = {1600, 900}, std::string_view language = "en")
        : ScreenPlayer(pixels, language) {
        ApiClient::Configure("", true);
        auto made = std::make_unique<StagedServer>();
        // Taken before the pointer is moved away. The server belongs to the registered function at
        // first and to whoever called it afterwards, so this pointer merely observes.
        Server = made.get();
        // A lambda that holds a unique_ptr can't be copied, but one with a shared_ptr around it
        // can. The server can be handed out once, and a second call would return null.
        Backend::RegisterOnlineProvider([made = std::make_shared<std::unique_ptr<StagedServer>>(std::move(made))] {
            return std::unique_ptr<IBackendProvider>(std::move(*made));
        });
    }
    void GoOnline() {
        OnlineServices::StartAsync().Detach();
        // The start runs detached, so frames have to pass until it is done. The half second after
        // that leaves time for the requests that follow going online.
        ASSERT_TRUE(Until(&OnlineServices::IsOnline));
        Run(0.5f);
    }

    StagedServer* Server = nullptr;
};
