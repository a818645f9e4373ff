#pragma once

#include "engine/audio/AudioStream.h"

#include <array>
#include <atomic>
#include <memory>

// A value that moves to a new target within a few milliseconds, because sudden changes of volume click.
class Glide {
public:
    explicit Glide(float value = 0) : target(value) {}
    void To(float value);
    float Now() const { return target + step * static_cast<float>(left); }
    bool IsSilent() const { return target == 0 && left == 0; }
    // Adds a piece of sound to the output, scaled by this value.
    void Mix(const float* wave, float* into, int frames);

private:
    float target, step = 0;
    int left = 0; // frames until the value reaches its target
};

// Second-order low-pass filter without resonance. Its cutoff changes smoothly. At the highest cutoff it lets everything
// through.
class LowPassFilter {
public:
    static constexpr float Open = 22000; // cutoff in hertz that turns the filter off

    explicit LowPassFilter(float hertz = Open) : cutoff(hertz) {}
    void Apply(std::array<float*, 2> waves, int channels, int frames, float hertz);

private:
    float cutoff;
    std::array<std::array<float, 2>, 2> memory{}; // filter state of each channel
};

// A voice of the mixer, which plays one clip at a time. The main thread sets up a free voice and starts it. From then
// on the mixing thread owns the voice, reads its wishes and marks it as done at the end.
struct AudioVoice {
    enum class Stage { Free, Playing, Done };
    static constexpr int MostFrames = 256; // maximum number of frames per call of Mix
    static constexpr int HighestPitch = 4;

    struct Wishes {
        std::atomic<float> Left{0}, Right{0}; // volumes of the left and the right side
        std::atomic<float> Pitch{1};
        std::atomic<float> Cutoff{LowPassFilter::Open};
        std::atomic<bool> Loop{false};
        std::atomic<bool> Leave{false}; // set to true to make the voice fade out and end
    };

    std::atomic<Stage> Now{Stage::Free};
    Wishes Wish;
    std::atomic<double> Heard{0}; // playback position, in frames of the clip

    // Owner and Priority are used by the main thread only.
    const void* Owner = nullptr; // the AudioSource that uses this voice; null after Leave
    int Priority = 0;

    // Main thread: starts the clip at this frame. Set the wishes first.
    void Start(AudioFeed clip, double frame);
    // Main thread: fades the voice out. It no longer belongs to its owner.
    void Leave();
    // Main thread: frees the clip of a voice that is done, so that the voice can be used again.
    void Tidy();
    // Mixing thread: adds up to MostFrames frames to both sides. If a streamed clip is not decoded far enough, this
    // waits for it if allowed, and otherwise pauses the clip.
    void Mix(float* left, float* right, int frames, bool mayWait);

private:
    bool IsDecoded(int frames, double pitch, bool mayWait);
    void Fetch(std::int64_t first, int count, bool loop);
    std::array<float*, 2> Stretch(int frames, double pitch, bool loop);

    AudioFeed sound; // the clip being played; freed by the main thread, in Tidy
    double position = 0;
    Glide leftGain, rightGain;
    LowPassFilter lowPass;
};
