#pragma once

#include "engine/audio/AudioStream.h"

#include <array>
#include <atomic>
#include <memory>

// A value that glides to a new one within a few milliseconds, so that no change clicks.
class Glide {
public:
    explicit Glide(float value = 0) : target(value) {}
    void To(float value);
    float Now() const { return target + step * static_cast<float>(left); }
    bool IsSilent() const { return target == 0 && left == 0; }
    // Adds the wave, as loud as this is.
    void Mix(const float* wave, float* into, int frames);

private:
    float target, step = 0;
    int left = 0; // frames
};

// Two poles without a bump. Its cutoff glides too; at the top it lets everything through.
class LowPassFilter {
public:
    static constexpr float Open = 22000; // hertz

    explicit LowPassFilter(float hertz = Open) : cutoff(hertz) {}
    void Apply(std::array<float*, 2> waves, int channels, int frames, float hertz);

private:
    float cutoff;
    std::array<std::array<float, 2>, 2> memory{}; // for each channel
};

// One sounding clip. The main thread fills a free voice and starts it; from then on it belongs to the
// thread that mixes, which reads the wishes and says in the end that it is done.
struct AudioVoice {
    enum class Stage { Free, Playing, Done };
    static constexpr int MostFrames = 256; // mixed at a time
    static constexpr int HighestPitch = 4;

    struct Wishes {
        std::atomic<float> Left{0}, Right{0}; // how loud
        std::atomic<float> Pitch{1};
        std::atomic<float> Cutoff{LowPassFilter::Open};
        std::atomic<bool> Loop{false};
        std::atomic<bool> Leave{false}; // fade out and be done
    };

    std::atomic<Stage> Now{Stage::Free};
    Wishes Wish;
    std::atomic<double> Heard{0}; // frames into the clip

    // The main thread's own.
    const void* Owner = nullptr; // none once it was told to leave
    int Priority = 0;

    // Main thread: with the wishes set, from a frame of the clip on.
    void Start(AudioFeed clip, double frame);
    // Main thread: fades out, and its owner has nothing more to do with it.
    void Leave();
    // Main thread: frees what a voice that is done has played.
    void Tidy();
    // Mixing thread: adds up to MostFrames to both sides. A clip that is not decoded that far is waited for, or else
    // goes on as soon as it is.
    void Mix(float* left, float* right, int frames, bool mayWait);

private:
    bool IsDecoded(int frames, double pitch, bool mayWait);
    void Fetch(std::int64_t first, int count, bool loop);
    std::array<float*, 2> Stretch(int frames, double pitch, bool loop);

    AudioFeed sound; // freed by the main thread
    double position = 0;
    Glide leftGain, rightGain;
    LowPassFilter lowPass;
};
