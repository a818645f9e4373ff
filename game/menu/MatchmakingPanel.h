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

// The card on which the seats of a match fill: the player's first, then one bot after the other. Online others take
// their seats as they reach the game server, and bots what is left once the match is found.
class MatchmakingPanel final : public Component {
public:
    // Online the caller begins the search right afterwards.
    static MatchmakingPanel& Create(RectTransform& parent, const ModeDef& mode, bool online);
    void Close();

    bool Online() const { return online; } // until it gave up on that

    std::function<void()> Cancelled; // by its button, which works until the match is found
    std::function<void()> Ready;     // every seat is taken
    std::function<void()> Finished;  // a moment later: the match with bots can begin; a server begins its own

    void Update() override;

private:
    struct Seat {
        Ref<RectTransform> Root, Empty, Spinner, Tag;
        Ref<Label> Name;
        Ref<NorbleAvatar> Avatar; // none while it is free
        Ref<UiButton> Safety;
        std::string PlayerId; // of another person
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
    std::optional<float> giveUpIn;                                 // seconds after a search that failed
    bool online = false, found = false, ready = false, finished = false, closing = false;
};
