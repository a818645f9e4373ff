#pragma once

#include "engine/scene/Component.h"

#include <memory>

class MainMenu;
struct MatchReward;

// What the last match has brought flies home.
class RewardShow final : public Component {
public:
    static RewardShow& Begin(MainMenu& menu, std::shared_ptr<MatchReward> reward);
    void End(); // at once, with all that is still in the air
    bool IsRunning() const { return running; }

private:
    bool running = false;
};
