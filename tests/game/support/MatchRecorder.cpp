/*
 * Connects the recorder to the global sound, vibration, music, screen effect and statistics
 * outputs for as long as it lives, and answers questions about what arrived. The destructor undoes
 * every connection, since they all lead to this object.
 */
#include "tests/game/support/MatchRecorder.h"

#include "game/player/progress/PlayerStats.h"

#include <algorithm>

MatchRecorder::MatchRecorder()
    : counting(PlayerStats::Changed.Add(
          [this](std::string_view key, int amount, int) { Counted[std::string(key)] += amount; })) {
    Sfx::Attach(this);
    Haptics::Attach(this);
    Music::Attach(this);
    ScreenFx::Attach(this);
}

MatchRecorder::~MatchRecorder() {
    PlayerStats::Changed.Remove(counting);
    Sfx::Attach(nullptr);
    Haptics::Attach(nullptr);
    Music::Attach(nullptr);
    ScreenFx::Attach(nullptr);
}

int MatchRecorder::Said(std::string_view message) const {
    return static_cast<int>(std::count(Messages.begin(), Messages.end(), message));
}
int MatchRecorder::Heard(SfxId sound) const {
    return static_cast<int>(std::count(Sounds.begin(), Sounds.end(), sound));
}
int MatchRecorder::Count(std::string_view counter) const {
    const auto found = Counted.find(counter);
    return found != Counted.end() ? found->second : 0;
}

// Title, Objective, the result texts, Timer, TimerVisible and Remaining keep their latest values.
void MatchRecorder::Forget() {
    Messages.clear();
    Feed.clear();
    Pops.clear();
    Sounds.clear();
    Vibrations.clear();
    Shakes.clear();
    Effects.clear();
    Tracks.clear();
    Counted.clear();
    Spectating = Eliminated = ResultsShown = false;
}

void MatchRecorder::ShowResults(TextSource title, TextSource subtitle, bool) {
    ResultsShown = true;
    // The sources are evaluated at once, so the stored text is the one valid at this moment, even
    // if the language changes later.
    ResultTitle = title();
    ResultSubtitle = subtitle();
}
