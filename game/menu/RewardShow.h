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

// What the last match has brought flies out of its banner into the counters; then come the levels that it made. It is
// there while it runs.
class RewardShow final : public Component {
public:
    static RewardShow& Begin(MainMenu& menu, std::shared_ptr<MatchReward> reward);
    void End(); // at once, with all that is still in the air; the menu shows it another time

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
