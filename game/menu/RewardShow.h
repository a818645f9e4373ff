#pragma once

#include "engine/base/Task.h"
#include "engine/scene/Component.h"

#include <functional>
#include <memory>

class HomeScreen;
class MainMenu;
class RewardBanner;
class Sprite;
class UiPopup;
struct MatchReward;

// Shows the last match's reward: it flies from a banner into the counters, then popups show the levels gained. The
// object exists only while this runs.
class RewardShow final : public Component {
public:
    static RewardShow& Begin(MainMenu& menu, std::shared_ptr<MatchReward> reward);
    void End(); // stops at once and removes what still flies; the menu shows the reward again later

private:
    Task<> Run();
    void FlyDamla();
    void FlyKristal();
    void FlyXp();
    void FlySeasonPoints();
    void TellOfChallenges() const;
    Task<> ShowLevels();
    HomeScreen& Home() const;

    Ref<MainMenu> menu;
    std::shared_ptr<MatchReward> reward;
    Ref<RewardBanner> banner;
    Ref<UiPopup> popup;
};
