#pragma once

#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

// Plays sounds without a device and measures the result.
struct SoundBench : testing::Test {
    static constexpr float FrameSeconds = 1 / 60.0f;

    ~SoundBench() override { Statics::ResetAll(); }

    static std::vector<float> Sine(float hertz, float seconds, float level = 0.5f, int rate = AudioMixer::Rate) {
        std::vector<float> wave(static_cast<std::size_t>(RoundToInt(seconds * static_cast<float>(rate))));
        for (std::size_t frame = 0; frame < wave.size(); ++frame)
            wave[frame] = level * static_cast<float>(std::sin(2 * 3.141592653589793 * hertz * double(frame) / rate));
        return wave;
    }
    static AudioSource& Source(AudioClip& clip, const char* name = "Source") {
        AudioSource& source = SceneObject::Create(name).Add<AudioSource>();
        source.SetClip(clip);
        return source;
    }
    static void Frame() {
        Clock::Advance(FrameSeconds);
        Scene::Step();
        AudioMixer::Step();
        Scene::EndFrame();
    }

    struct Heard {
        std::vector<float> Left, Right;
    };
    // Runs the game for some seconds and returns the sound it made.
    static Heard Listen(float seconds) {
        Heard heard;
        for (int frame = RoundToInt(seconds / FrameSeconds); frame > 0; --frame) {
            Frame();
            std::array<float, 1600> sound;
            AudioMixer::Render(sound.data(), 800);
            for (std::size_t sample = 0; sample < sound.size(); sample += 2) {
                heard.Left.push_back(sound[sample]);
                heard.Right.push_back(sound[sample + 1]);
            }
        }
        return heard;
    }
    static float Loudness(const std::vector<float>& wave) { // the root mean square of the samples
        double sum = 0;
        for (const float sample : wave) sum += double(sample) * sample;
        return static_cast<float>(std::sqrt(sum / double(wave.size())));
    }
    static float Peak(const std::vector<float>& wave) {
        float peak = 0;
        for (const float sample : wave) peak = std::max(peak, std::abs(sample));
        return peak;
    }
    static int Rises(const std::vector<float>& wave) { // counts the rises through zero, one for each wave
        int count = 0;
        for (std::size_t frame = 1; frame < wave.size(); ++frame) count += wave[frame - 1] < 0 && wave[frame] >= 0;
        return count;
    }
    // The largest jump of a sample away from the line through its neighbours. Clicks give high values.
    static float Corner(const std::vector<float>& wave) {
        float corner = 0;
        for (std::size_t frame = 2; frame < wave.size(); ++frame)
            corner = std::max(corner, std::abs(wave[frame] - 2 * wave[frame - 1] + wave[frame - 2]));
        return corner;
    }
};
