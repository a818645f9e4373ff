#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/core/BotRoster.h"
#include "game/ui/UiAnim.h"

#include <functional>
#include <vector>

class CanvasGroup;
class Label;
class NorbleAvatar;
class UiButton;
struct ModeDef;

// The card on which the seats of a match fill: the player's first, then one bot after the other.
class MatchmakingPanel final : public Component {
public:
    static MatchmakingPanel& Create(RectTransform& parent, const ModeDef& mode);
    void Close();

    std::function<void()> Cancelled; // by its button, which works until every seat is taken
    std::function<void()> Ready;     // every seat is taken
    std::function<void()> Finished;  // a moment later: the match can begin

    void Update() override;

private:
    struct Seat {
        Ref<RectTransform> Root, Empty, Spinner;
        Ref<Label> Name;
        Ref<NorbleAvatar> Avatar; // none while it is free
        UiSpring Pop{1};
    };
    void AddSeat(Vec2 place);
    void Fill(Seat& seat, const BotProfile* bot); // none: the player
    void FillNext(float dt);
    void BecomeReady();

    Ref<RectTransform> card;
    Ref<CanvasGroup> group;
    Ref<Label> title, counter;
    Ref<UiButton> cancel;
    std::vector<Seat> seats;
    std::vector<BotProfile> lineup;
    std::size_t taken = 0;
    float time = 0, nextFill = 0.5f, readyTime = 0, closeTime = 0; // seconds
    bool ready = false, finished = false, closing = false;
};
