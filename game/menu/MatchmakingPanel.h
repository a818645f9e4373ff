#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/core/BotRoster.h"
#include "game/ui/effects/UiAnim.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CanvasGroup;
class Label;
class NorbleAvatar;
class UiButton;
struct MatchSeat;
struct ModeDef;

// The card that shows the seats of a match filling up: the player first, then one bot after the other. Online, other
// players take seats as they reach the game server, and bots fill the rest once the match is found.
class MatchmakingPanel final : public Component {
public:
    // Opens the card. For an online match, the caller then starts the search.
    static MatchmakingPanel& Create(RectTransform& parent, const ModeDef& mode, bool online);
    void Close();

    // True while searching for other players; false once that fails and bots take over.
    bool Online() const { return online; }

    std::function<void()> Cancelled; // called by the cancel button, which works until the match is found
    std::function<void()> Ready;     // called when all seats of the match are taken
    // Called a moment after all seats are taken, to start the match with bots. Not called online, where the server
    // starts the match.
    std::function<void()> Finished;

    void Update() override;

private:
    struct Seat {
        Ref<RectTransform> Root, Empty, Spinner, Tag;
        Ref<Label> Name;
        Ref<NorbleAvatar> Avatar; // picture of the creature in this seat; null while the seat is free
        Ref<UiButton> Safety;
        std::string PlayerId; // id of the other online player in this seat; empty for bots and the player
        std::string TagKey;
        UiSpring Pop{1};
    };
    void AddSeat(Vec2 place);
    void Welcome(Seat& seat);
    void SeatPlayer();
    void SeatBot(std::size_t index);
    void SeatOther(Seat& seat, const MatchSeat& other);
    void Leave(Seat& seat);
    void ShowTag(Seat& seat, std::string_view key);
    void CountTaken();

    void ShowSearching();
    void FollowMatchmaker();
    void FollowSeats();
    void PlayWithBots();
    void FillNext(float dt);
    void BecomeReady();
    void Advance(float dt);

    Ref<RectTransform> card;
    Ref<CanvasGroup> group;
    Ref<Label> title, counter, note;
    Ref<UiButton> cancel;
    std::vector<Seat> seats; // seats on the card, the player's own first
    std::vector<BotProfile> lineup;
    // Seconds since the card opened, until the next bot takes a seat, since Ready, and since Close.
    float time = 0, nextFill = 0.5f, readyTime = 0, closeTime = 0;
    std::optional<float> giveUpIn; // seconds until bots take over after a failed search
    bool online = false, found = false, ready = false, finished = false, closing = false;
};
