#include "engine/base/Random.h"
#include "engine/store/Files.h"
#include "tests/game/player/PlayerTest.h"

#include <atomic>
#include <csignal>
#include <new>

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// What the killed game had begun to save, and what it knew to be on the disk.
struct Progress {
    std::atomic<int> Begun{0}, Safe{0};
    std::atomic<bool> IsPlaying{false};
};

// Everything in the profile tells the same number, so half of one and half of another shows.
void Fill(PlayerProfile& profile, int number) {
    profile.Damla = profile.AdsWatched = number;
    profile.Stats.assign(200, {"dashes", number});
}

bool IsWhole(const PlayerProfile& profile) {
    return profile.AdsWatched == profile.Damla && profile.Stats.size() == 200
           && std::all_of(profile.Stats.begin(), profile.Stats.end(),
                          [&](const StatEntry& entry) { return entry.Value == profile.Damla; });
}

// One run of the game: it loads what the last one left, and saves until it is killed.
[[noreturn]] void Play(Progress& progress) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile || !IsWhole(*profile)) _exit(1);
    if (profile->Damla < progress.Safe || profile->Damla > progress.Begun) _exit(2);
    progress.IsPlaying = true;
    for (int number = progress.Begun + 1;; ++number) {
        Fill(*profile, number);
        progress.Begun = number;
        GuestAccount::Save();
        if (Random::Value() > 0.5f) continue; // several saves may wait for the disk
        Files::Flush();
        progress.Safe = number;
    }
}

int KillManyTimes(int times) {
    const TemporaryFolder folder;
    void* shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Progress& progress = *new (shared) Progress;
    for (int time = 0; time <= times; ++time) {
        const pid_t game = fork();
        if (game == 0) {
            if (time == 0) {
                Fill(GuestAccount::Create("Deniz"), 0);
                GuestAccount::Save();
                Files::Flush();
                _exit(0);
            }
            Random::Seed(static_cast<std::uint32_t>(time));
            Play(progress);
        }
        int status = 0;
        if (time > 0) {
            while (!progress.IsPlaying && waitpid(game, &status, WNOHANG) == 0) usleep(100);
            if (!progress.IsPlaying) return WIFEXITED(status) ? WEXITSTATUS(status) : 3;
            usleep(static_cast<useconds_t>(Random::Range(0, 6000)));
            kill(game, SIGKILL);
            progress.IsPlaying = false;
        }
        waitpid(game, &status, 0);
    }
    return progress.Begun > times ? 0 : 4;
}
} // namespace

// The games are forked from a fresh process: a thread that writes files would not come along.
TEST(ProfileDeathTest, IsOldOrNewWheneverTheGameIsKilled) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto play = [] {
        const int result = KillManyTimes(200);
        std::filesystem::remove_all(Files::PersistentFolder().parent_path()); // no test environment ends here
        _exit(result);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}
