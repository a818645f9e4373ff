/*
 * Keeps a list of refresh functions and runs them all when a timer runs out. Game events just set
 * the timer to 0, so the work waits for the owner's next Tick. A direct Refresh also starts the
 * five seconds again.
 */
#include "game/menu/home/HomeBadges.h"

#include "game/online/FriendsHub.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/SeasonPass.h"
#include "game/ui/UiBadge.h"

HomeBadges::HomeBadges() {
    for (Event<>* changed :
         {&DailyRewards::Changed, &FriendsHub::Changed, &NorbleCollection::Changed, &PlayerCosmetics::Changed,
          &Challenges::Changed, &SeasonPass::Changed, &Achievements::Changed, &RoomSession::Changed})
        changed->Add(this, [this] { timer = 0; }); // several events in one frame cause only one update
}

void HomeBadges::Add(UiBadge& badge, std::function<int()> count, Shows shows) {
    all.push_back([badge = Ref(badge), count = std::move(count), shows] {
        // The mark is set after the count, because it takes the place of the number. At 0 there is
        // no mark.
        const int now = count();
        badge->SetCount(now);
        if (shows == Shows::Mark && now > 0) badge->SetMark("!");
    });
}

void HomeBadges::Add(std::function<void()> refresh) { all.push_back(std::move(refresh)); }

void HomeBadges::Refresh() {
    constexpr float Interval = 5;
    timer = Interval;
    for (const std::function<void()>& refresh : all) refresh();
}

void HomeBadges::Tick(float dt) {
    // An expired timer counts even with a dt of 0.
    if ((timer -= dt) <= 0) Refresh();
}
