/*
 * Takes the place of all outputs of a match and stores what arrives, so that tests can inspect it
 * afterwards. Lists grow in order of arrival, while single fields hold the latest value only.
 * Details such as colors and durations are dropped.
 */
#pragma once

#include "game/hud/HudView.h"
#include "game/scene/CameraRig.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Music.h"
#include "game/scene/sound/Sfx.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Records everything a match sends to the screen, the speakers, the vibration motor and the player's statistics.
class MatchRecorder final : public HudView,
                            public WorldLabels,
                            public CameraRig,
                            public Sfx::Output,
                            public Haptics::Output,
                            public Music::Output,
                            public ScreenFx::Output {
public:
    MatchRecorder();
    ~MatchRecorder() override;

    std::vector<std::string> Messages; // text keys, or texts like "3"
    std::vector<std::string> Feed, Pops;
    std::vector<SfxId> Sounds;
    std::vector<Haptics::Kind> Vibrations;
    std::vector<float> Shakes;
    std::vector<std::string> Effects; // names such as "punch" or "danger"
    std::vector<MusicTrack> Tracks;
    // Sums of the reported amounts: changes of 2 and 3 for one key give 5. The transparent
    // comparison lets Count search with a string_view without building a string.
    std::map<std::string, int, std::less<>> Counted;
    std::string Title, Objective, ResultTitle, ResultSubtitle;
    float Timer = 0;
    int Remaining = 0;
    bool TimerVisible = false, Spectating = false, Eliminated = false, ResultsShown = false;

    int Said(std::string_view message) const;
    int Heard(SfxId sound) const;
    int Count(std::string_view counter) const;
    void Forget(); // clears all records

    void SetTitleKey(std::string_view key) override { Title = key; }
    void ShowObjective(std::string_view key, UiIcon) override { Objective = key; }
    void SetTimerVisible(bool visible) override { TimerVisible = visible; }
    void SetTimer(float seconds, bool) override { Timer = seconds; }
    void SetRemaining(int alive, int) override { Remaining = alive; }
    void ShowMessageKey(std::string_view key, float, Color) override { Messages.emplace_back(key); }
    void ShowMessage(std::string_view text, float, Color) override { Messages.emplace_back(text); }
    void AddFeed(std::string_view line) override { Feed.emplace_back(line); }
    // Empties the list as the real feed would be, so Feed holds the lines since the last clearing.
    // Messages stay until Forget.
    void ClearFeed() override { Feed.clear(); }
    void ShowSpectate(bool shown) override { Spectating = shown; }
    void ShowEliminated() override { Eliminated = true; }
    void ShowResults(TextSource title, TextSource subtitle, bool) override;
    // Lowers the flag only. The result texts remain readable.
    void HideResults() override { ResultsShown = false; }
    // The recorder is its own label layer, so pops land in the same object.
    WorldLabels& Labels() override { return *this; }
    void Pop(Vec3, std::string_view text, Color, float) override { Pops.emplace_back(text); }

    void Shake(float amount) override { Shakes.push_back(amount); }

private:
    // The outputs below are private because they are called through their base classes; tests read
    // the lists instead.
    void Play(SfxId id, float, float) override { Sounds.push_back(id); }
    // Shares the list with Play, so Heard counts a sound with or without a place.
    void PlayAt(SfxId id, Vec3, float, float) override { Sounds.push_back(id); }
    void Play(Haptics::Kind kind) override { Vibrations.push_back(kind); }
    void Play(MusicTrack track, float) override { Tracks.push_back(track); }
    void Duck(float, float) override { Effects.emplace_back("duck"); }
    void SetMuffled(bool) override {}
    void Flash(Color, float, float) override { Effects.emplace_back("flash"); }
    void Pulse(Color, float, float) override { Effects.emplace_back("pulse"); }
    void SpeedLines(float, float) override { Effects.emplace_back("speed lines"); }
    // Adds an entry at every call, even when the level is unchanged, so repeated entries don't
    // mean that danger came and went.
    void SetDanger(float level) override { Effects.emplace_back(level > 0 ? "danger" : "no danger"); }
    void Punch(float) override { Effects.emplace_back("punch"); }
    // Keeps the recorded effects, so a test can still find them after the match has cleared the
    // screen.
    void ClearAll() override {}

    // The handle by which the destructor removes the statistics listener.
    int counting;
};
