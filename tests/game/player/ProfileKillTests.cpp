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
// The last save that the killed game had started, and the last one that was certainly on the disk.
struct Progress {
    std::atomic<int> Begun{0}, Safe{0};
    std::atomic<bool> IsPlaying{false};
};

// Writes the same number everywhere in the profile, so that a mix of two saves is noticed.
void Fill(PlayerProfile& profile, int number) {
    profile.Damla = profile.AdsWatched = number;
    profile.Stats.assign(200, {"dashes", number});
}

bool IsWhole(const PlayerProfile& profile) {
    return profile.AdsWatched == profile.Damla && profile.Stats.size() == 200
           && std::all_of(profile.Stats.begin(), profile.Stats.end(),
                          [&](const StatEntry& entry) { return entry.Value == profile.Damla; });
}

// One run of the game: loads the profile of the last run, then saves again and again until it is killed.
[[noreturn]] void Play(Progress& progress) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile || !IsWhole(*profile)) _exit(1);
    if (profile->Damla < progress.Safe || profile->Damla > progress.Begun) _exit(2);
    progress.IsPlaying = true;
    for (int number = progress.Begun + 1;; ++number) {
        Fill(*profile, number);
        progress.Begun = number;
        GuestAccount::Save();
        if (Random::Value() > 0.5f) continue; // several saves may be waiting for the disk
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

// The games are forked from a new process, because a fork does not copy the thread that writes files.
TEST(ProfileDeathTest, ProfileIsOldOrNewWheneverTheGameIsKilled) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto play = [] {
        const int result = KillManyTimes(200);
        // This process ends without the usual cleanup.
        std::filesystem::remove_all(Files::PersistentFolder().parent_path());
        _exit(result);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}
