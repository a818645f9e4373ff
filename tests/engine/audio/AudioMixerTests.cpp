/*
 * Plays many sources at once through AudioMixer and checks the mix, the choice of voices and the
 * passing of time with different devices. Some tests render by hand with Listen or Render; others
 * open a device, which then takes the sound itself or, when silent, lets the frames move playback
 * on. The last test has a second thread render while the main thread changes clips and sources,
 * and afterwards looks for voices that were not given back.
 */
#include "engine/audio/AudioDevice.h"
#include "engine/base/Log.h"
#include "tests/engine/audio/SoundBench.h"

#include <chrono>
#include <cstdlib>
#include <random>
#include <thread>

namespace {
struct AudioMixer_ : SoundBench {
    // The variable belongs to the whole process and would choose the driver for later tests too.
    ~AudioMixer_() override { unsetenv("SDL_AUDIODRIVER"); }
};

// Requests sound without a pause from its own thread, to provoke data races with the main thread.
struct HastyDevice final : AudioDevice {
    // Belongs to the test and must outlive the device. The mixing thread writes it without a lock,
    // so it may be read only after that thread has ended.
    bool& Sane;
    // A jthread asks its thread to stop and joins it when destroyed, so destroying the device ends
    // the rendering.
    std::jthread Thread;

    explicit HastyDevice(bool& sane) : Sane(sane) {
        Thread = std::jthread([this](const std::stop_token& stop) {
            std::array<float, 128> sound;
            while (!stop.stop_requested()) {
                AudioMixer::Render(sound.data(), 64);
                // A sample that is not a number fails this comparison too.
                for (const float sample : sound) Sane &= std::abs(sample) <= 1;
            }
        });
    }
    void SetPaused(bool) override {}
};
} // namespace

TEST_F(AudioMixer_, LimitsTwentyLoudVoicesWithoutClipping) {
    const std::vector<float> tone = Sine(500, 2, 1);
    AudioClip clip("tone", tone, 1, AudioMixer::Rate);
    // Each centred voice adds about 0.707 to a side, so together they reach about 14 times the
    // full level.
    for (int voice = 0; voice < 20; ++voice) Source(clip).Play();
    EXPECT_LE(Peak(Listen(0.5f).Left), 1);
    const std::vector<float> sum = Listen(0.5f).Left; // still a clean tone, without distortion
    const float peak = Peak(sum);
    EXPECT_GT(peak, 0.9f);
    float worst = 0;
    // The first half second held 250 whole waves, so this part starts in the same phase as the
    // tone and may differ from it only by the factor peak.
    for (std::size_t frame = 0; frame < sum.size(); ++frame)
        worst = std::max(worst, std::abs(sum[frame] - peak * tone[frame]));
    EXPECT_LT(worst, 0.02f);
}

TEST_F(AudioMixer_, StopsTheLeastImportantSoundsWhenThereAreTooMany) {
    AudioClip clip("tone", Sine(100, 3), 1, AudioMixer::Rate);
    AudioSource& music = Source(clip);
    music.Priority = 0;
    music.Play();
    std::vector<AudioSource*> effects;
    // 100 steps of 512 frames take about 1.07 seconds. The clip lasts 3, so no sound ends by
    // itself and those missing were stopped to make room.
    for (int count = 0; count < 100; ++count) {
        effects.push_back(&Source(clip));
        effects.back()->Play();
        Frame();
        std::array<float, 1024> sound;
        AudioMixer::Render(sound.data(), 512);
    }
    EXPECT_TRUE(music.IsPlaying());
    EXPECT_TRUE(effects.back()->IsPlaying());
    // With the music this makes 48 voices, the number that the last test of the file expects to be
    // free.
    EXPECT_EQ(std::count_if(effects.begin(), effects.end(), [](auto* effect) { return effect->IsPlaying(); }), 47);
}

TEST_F(AudioMixer_, IgnoresInvalidSamples) {
    std::vector<float> wave = Sine(100, 1);
    wave[1000] = NAN;
    wave[2000] = INFINITY;
    AudioClip clip("broken", std::move(wave), 1, AudioMixer::Rate);
    Source(clip).Play();
    // Both bad samples lie within these first 4800 frames. Afterwards the level must be the usual
    // 0.5 * 0.7071, with nothing left of them in the state of the mixer.
    Listen(0.1f);
    EXPECT_NEAR(Peak(Listen(0.2f).Left), 0.3535f, 1e-3f);
}

TEST_F(AudioMixer_, RendersTheSameNumbersForTheSameSteps) {
    AudioClip clip("tone", Sine(313, 0.3f), 1, AudioMixer::Rate);
    const auto play = [&] {
        // Both runs must start from the same mixer state, since the results are compared for exact
        // equality.
        AudioMixer::ResetStatics();
        AudioSource& source = Source(clip);
        source.Pitch = 1.13f;
        source.Loop = source.LowPass = true;
        source.Cutoff = 700;
        source.Play();
        const std::vector<float> heard = Listen(1).Left;
        source.Object().Destroy();
        return heard;
    };
    EXPECT_EQ(play(), play());
}

TEST_F(AudioMixer_, KeepsTimeWithoutALoudspeaker) {
    AudioMixer::Open(AudioDevice::Silent());
    AudioClip clip("tone", Sine(100, 0.5f), 1, AudioMixer::Rate);
    AudioSource& effect = Source(clip);
    AudioSource& music = Source(clip);
    music.Loop = true;
    effect.Play();
    music.Play();
    const auto pass = [](int frames) {
        while (frames-- > 0) Frame();
    };
    // 27 frames of 1/60 second are 0.45 seconds, just short of the clip's end at 0.5.
    pass(27);
    EXPECT_TRUE(effect.IsPlaying());
    AudioMixer::SetPaused(true); // as in the background: playback stands still
    pass(60);
    EXPECT_NEAR(music.Position(), 0.45f, 1e-3f);
    AudioMixer::SetPaused(false);
    // Six more frames lead to 0.55 seconds: the effect is over, and the looping music stands 0.05
    // seconds into its repetition.
    pass(6);
    EXPECT_FALSE(effect.IsPlaying());
    EXPECT_NEAR(music.Position(), 0.05f, 1e-3f);
}

TEST_F(AudioMixer_, SaysOnceThatThereIsNoLoudspeaker) {
    setenv("SDL_AUDIODRIVER", "none of these", 1);
    const Log::Recorder log;
    AudioMixer::Open();
    EXPECT_EQ(log.Count("[Audio]"), 1) << log.All();
    AudioClip clip("tone", Sine(100, 0.1f), 1, AudioMixer::Rate);
    AudioSource& source = Source(clip);
    source.Play();
    // Ten frames last longer than the clip of 0.1 seconds, so it must end although nobody hears
    // it.
    for (int frame = 0; frame < 10; ++frame) Frame();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioMixer_, PlaysThroughADeviceInRealTime) {
    setenv("SDL_AUDIODRIVER", "dummy", 1); // a silent device that takes samples at the speed of a real one
    AudioMixer::Open();
    AudioClip clip("tone", Sine(100, 0.15f), 1, AudioMixer::Rate);
    AudioSource& source = Source(clip);
    const auto start = std::chrono::steady_clock::now();
    source.Play();
    // The limit of five seconds keeps a device that takes no samples from hanging the test.
    while (source.IsPlaying() && std::chrono::steady_clock::now() - start < std::chrono::seconds(5)) {
        Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    const std::chrono::duration<float> passed = std::chrono::steady_clock::now() - start;
    // A little less than the clip's 0.15 seconds is allowed, but far less would mean that the
    // device did not keep real time.
    EXPECT_GT(passed.count(), 0.13f);
    EXPECT_LT(passed.count(), 2);
}

TEST_F(AudioMixer_, ChangesSoundsSafelyWhileAnotherThreadMixes) {
    bool sane = true;
    AudioMixer::Open(std::make_unique<HastyDevice>(sane));
    // The fixed seed repeats the same changes in each run; only their timing against the mixing
    // thread varies.
    std::minstd_rand chance(7);
    std::vector<AudioSource*> sources(30);
    std::vector<std::unique_ptr<AudioClip>> clips(5);
    for (int step = 0; step < 5000; ++step) {
        auto& clip = clips[chance() % clips.size()];
        // The old clip may still be playing in several sources when it is replaced, which is the
        // case to provoke here.
        if (!clip || chance() % 20 == 0)
            clip = std::make_unique<AudioClip>("tone", Sine(500, 0.01f * float(1 + chance() % 9)), 1, AudioMixer::Rate);
        AudioSource*& source = sources[chance() % sources.size()];
        if (!source) source = &SceneObject::Create("Source").Add<AudioSource>();
        source->SetClip(*clip);
        source->Pitch = 0.1f * float(1 + chance() % 40);
        source->Loop = chance() % 2;
        source->LowPass = chance() % 2;
        source->Play();
        if (chance() % 4 == 0) source->SetPosition(0.01f * float(chance() % 9));
        EXPECT_GE(source->Position(), 0);
        if (chance() % 9 == 0) {
            source->Object().Destroy();
            source = nullptr;
        }
        if (chance() % 8 == 0) Frame();
    }
    AudioMixer::Open(nullptr); // closes the device and stops its thread
    EXPECT_TRUE(sane);

    Scene::Clear();
    Listen(0.1f);
    EXPECT_EQ(Peak(Listen(0.1f).Left), 0);
    const auto plays = [&] {
        AudioSource& source = Source(*clips[0]);
        source.Play();
        return source.IsPlaying();
    };
    // If voice 45 is the first to fail, index 44, the message says that 4 were lost.
    for (int voice = 0; voice < 48; ++voice) EXPECT_TRUE(plays()) << "lost " << 48 - voice;
}
