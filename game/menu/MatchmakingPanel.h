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
    // For an online match, the caller starts the search right afterwards.
    static MatchmakingPanel& Create(RectTransform& parent, const ModeDef& mode, bool online);
    void Close();

    bool Online() const { return online; } // becomes false when the search fails and bots take over

    std::function<void()> Cancelled; // called by the cancel button, which works until the match is found
    std::function<void()> Ready;     // called when every seat is taken
    // Called a moment after Ready, to start the match with bots. Not called online, where the server starts the match.
    std::function<void()> Finished;

    void Update() override;

private:
    struct Seat {
        Ref<RectTransform> Root, Empty, Spinner, Tag;
        Ref<Label> Name;
        Ref<NorbleAvatar> Avatar; // null while the seat is free
        Ref<UiButton> Safety;
        std::string PlayerId; // set for other online players only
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
    void Play(float dt);

    Ref<RectTransform> card;
    Ref<CanvasGroup> group;
    Ref<Label> title, counter, note;
    Ref<UiButton> cancel;
    std::vector<Seat> seats; // the player's own first
    std::vector<BotProfile> lineup;
    float time = 0, nextFill = 0.5f, readyTime = 0, closeTime = 0; // seconds
    std::optional<float> giveUpIn;                                 // seconds until bots take over after a failed search
    bool online = false, found = false, ready = false, finished = false, closing = false;
};
