#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "game/core/RoundManager.h"
#include "game/devtools/tours/StoreMatch.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"

#include <filesystem>
#include <fmt/format.h>
#include <vector>

namespace {
constexpr float VideoRate = 30; // frames of the video per second
constexpr int MostRetries = 4;

// A video, saved as numbered pictures without gaps: 00000.jpg, 00001.jpg and so on.
struct Film {
    std::string Folder;
    int Frames = 0;
    bool IsSmooth = true; // whether no game frame was skipped between two pictures
    std::vector<Task<bool>> Saved{};
    ContactSheet Sheet{}; // overview with one picture per second of video
    static constexpr int SheetStep = static_cast<int>(VideoRate);

    std::string PathOf(int frame) const { return fmt::format("{}/{:05}.jpg", Folder, frame); }
    // Adds a frame to the video. Saves it in the background, because waiting for the disk would skip game frames.
    void Add(const Picture& picture) {
        constexpr int MostWaiting = 24; // most pictures that wait in memory to be saved
        Saved.push_back(ImageFile::Save(PathOf(Frames), picture));
        if (Tour::WantsSheet() && Frames % SheetStep == 0) Sheet.Add(picture);
        if (++Frames % MostWaiting == 0) ImageFile::FinishSaving();
    }
    void CutFrom(int first) {
        ImageFile::FinishSaving();
        while (Frames > first) std::filesystem::remove(PathOf(--Frames));
        Sheet.Shorten(static_cast<std::size_t>((first + SheetStep - 1) / SheetStep));
    }
};

// While an object of this class exists, every frame counts as 1/30 second of game time, however long it takes to draw.
class FixedStep {
public:
    FixedStep() : before(Clock::CaptureRate()) { Clock::SetCaptureRate(VideoRate); }
    ~FixedStep() { Clock::SetCaptureRate(before); }
    FixedStep(const FixedStep&) = delete;
    FixedStep& operator=(const FixedStep&) = delete;

private:
    float before;
};

// Records a clip of this many frames. If the player's norble falls, deletes the clip and returns false, unless `keep`
// is set.
Task<bool> Record(Film& film, int frames, bool keep) {
    const int first = film.Frames;
    const StoreMatch::PlayerDownWatch watch(Tour::Director().Round());
    const FixedStep step;
    const std::int64_t begin = Clock::Frame();
    for (int frame = 0; frame < frames && (keep || !watch.Down()); ++frame) {
        co_await NextFrame();
        Glyphs::Finish();
        film.Add(co_await Application::Capture());
    }
    if (keep || !watch.Down()) {
        film.IsSmooth &= Clock::Frame() - begin == film.Frames - first;
        co_return true;
    }
    film.CutFrom(first);
    co_return false;
}

// Records a clip that begins `wait` seconds after the countdown; a negative `wait` begins before its end.
Task<> RecordMatch(Film& film, std::string mode, float wait, int frames) {
    for (int retries = 0; retries <= MostRetries; ++retries) {
        const bool isLast = retries == MostRetries;
        co_await StoreMatch::Start(mode, wait >= 0);
        if (wait < 0)
            co_await Tour::WaitFor("the countdown", [&] {
                const RoundManager* round = Tour::Director().Round();
                return !round || round->Phase() != RoundPhase::Countdown
                       || round->PhaseTime() >= round->CountdownTime + wait;
            });
        else
            co_await RealSeconds(wait);
        if (!isLast && StoreMatch::IsPlayerOut()) continue;
        if (co_await Record(film, frames, isLast)) co_return;
        Log::Info(fmt::format("[Quorbel] Video: {} clip dropped (your norble fell), try {}", mode, retries + 2));
    }
}
} // namespace

// Records the trailer: four matches and the podium, 24 seconds in all at 30 frames per second.
Task<> Tours::StoreVideo(Tour tour) {
    Film film{tour.Folder()};
    co_await RealSeconds(3);
    StoreMatch::ClearScreen();
    co_await RecordMatch(film, "sumo", -0.6f, 165);
    co_await RecordMatch(film, "hexfall", 11, 150);
    co_await RecordMatch(film, "soccer", 0.4f, 150);
    co_await RecordMatch(film, "drops", 7, 120);
    StoreMatch::ShowPodium();
    co_await RealSeconds(1.2f);
    co_await Record(film, 135, true);
    StoreMatch::End();
    Log::Info(fmt::format("[Quorbel] Video frames: {} in {}", film.Frames, film.Folder));
    if (Tour::WantsSheet())
        film.Saved.push_back(
            ImageFile::Save(fmt::format("{}/sheet_{}.png", film.Folder, tour.Name()), film.Sheet.Make()));
    co_await RealSeconds(0.5f);
    if (!film.IsSmooth) Log::Error("[Quorbel] Video: moments are missing between its frames");
    bool good = film.IsSmooth;
    for (const Task<bool>& frame : film.Saved) good &= co_await frame;
    Application::Quit(good ? 0 : 1);
}
