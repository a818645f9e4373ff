/*
 * Plays sine tones through one AudioSource at a time, or two on a shared clip, and measures what
 * Listen returns: peak, loudness, number of waves and the sharpest bend in the curve. This covers
 * volume, panning, pitch, the low-pass filter, looping, pausing and the ends of sounds. Playback
 * moves on only as sound is rendered, so a Listen whose result is dropped lets a fade or a change
 * finish before the next measurement.
 */
#include "tests/engine/audio/SoundBench.h"

namespace {
// The share of a centred mono sound on each side: the square root of one half, so that the power
// of both sides adds up to one.
constexpr float Root = 0.70710678f;

using AudioSource_ = SoundBench;
} // namespace

TEST_F(AudioSource_, IsAsLoudAsItsVolumeItsGroupAndTheListenerSay) {
    struct Case {
        float Volume, Decibels, Listener, Expected;
    };
    // The expected factor is the volume times 10 to the power of decibels / 20 times the
    // listener's volume. The fourth case gives 0.5 * 0.1 * 0.5 = 0.025. A volume that is not a
    // number counts as silence.
    for (const auto& [volume, decibels, listener, expected] : {
             Case{1, 0, 1, 1},
             Case{0.5f, 0, 1, 0.5f},
             Case{1, -6.0206f, 1, 0.5f},
             Case{0.5f, -20, 0.5f, 0.025f},
             Case{1, -80, 1, 0},
             Case{1, 0, 0, 0},
             Case{NAN, 0, 1, 0},
         }) {
        AudioClip clip("tone", Sine(480, 1), 1, AudioMixer::Rate);
        AudioSource& source = Source(clip);
        // The group has to match the parameter UiVolume set below, or the decibels would not reach
        // this source.
        source.Group = AudioGroup::Ui;
        source.Volume = volume;
        EXPECT_TRUE(AudioMixer::SetParameter("UiVolume", decibels));
        AudioMixer::SetListenerVolume(listener);
        source.Play();
        EXPECT_NEAR(Peak(Listen(0.2f).Left), 0.5f * Root * expected, 1e-4f)
            << volume << " " << decibels << " " << listener;
        source.Object().Destroy();
        Listen(0.1f);
    }
    EXPECT_FALSE(AudioMixer::SetParameter("EchoVolume", 0));
}

TEST_F(AudioSource_, PansMonoWithConstantPowerAndStereoByBalance) {
    struct Case {
        int Channels;
        float Pan, Left, Right;
    };
    // Mono at 0.5 stands at 67.5 degrees of a quarter circle, whose cosine and sine are 0.3827 and
    // 0.9239. Stereo keeps the nearer side at 1 and lowers the other to 1 - 0.5.
    for (const auto& [channels, pan, left, right] : {
             Case{1, 0, Root, Root},
             Case{1, -1, 1, 0},
             Case{1, 0.5f, 0.3827f, 0.9239f},
             Case{2, 0, 1, 1},
             Case{2, 0.5f, 0.5f, 1},
             Case{2, -1, 1, 0},
         }) {
        // For stereo the wave is made at twice the rate. Each channel takes every second sample
        // and so again holds 480 Hz at the mixer's rate.
        AudioClip clip("tone", Sine(480, 1.0f * float(channels), 0.5f, AudioMixer::Rate * channels), channels,
                       AudioMixer::Rate);
        AudioSource& source = Source(clip);
        source.Pan = pan;
        source.Play();
        const Heard heard = Listen(0.2f);
        EXPECT_NEAR(Peak(heard.Left), 0.5f * left, 1e-3f) << channels << " " << pan;
        EXPECT_NEAR(Peak(heard.Right), 0.5f * right, 1e-3f) << channels << " " << pan;
        source.Object().Destroy();
        Listen(0.1f);
    }
}

TEST_F(AudioSource_, SoundsHigherAndEndsSoonerWithPitch) {
    AudioClip clip("tone", Sine(300, 1), 1, AudioMixer::Rate);
    AudioSource& source = Source(clip);
    for (const float pitch : {1.0f, 2.0f, 0.5f, 3.7f}) {
        source.Pitch = pitch;
        source.Play();
        // 300 Hz rise 60 times in 0.2 seconds, at pitch 2 therefore 120 times. The tolerance
        // allows for a wave cut off at either end.
        EXPECT_NEAR(Rises(Listen(0.2f).Left), 60 * pitch, 1.01f);
        // Stops 0.05 seconds before the end: at pitch 2 the clip lasts 0.5 seconds, and 0.2 + 0.25
        // have been heard.
        Listen(1 / pitch - 0.2f - 0.05f);
        EXPECT_TRUE(source.IsPlaying()) << pitch;
        Listen(0.1f);
        EXPECT_FALSE(source.IsPlaying()) << pitch;
        EXPECT_EQ(source.Position(), 0);
    }
}

TEST_F(AudioSource_, DampsFrequenciesAboveTheCutoff) {
    struct Case {
        float Hertz, Decibels, Tolerance;
    };
    // The filter loses 3 dB at the cutoff and about 12 more per octave above it. 3600 Hz lies two
    // octaves above 900, hence -24.
    for (const auto& [hertz, decibels, tolerance] :
         {Case{100, 0, 0.1f}, Case{900, -3, 0.2f}, Case{3600, -24, 1}, Case{9000, -42, 2}}) {
        AudioClip clip("tone", Sine(hertz, 1), 1, AudioMixer::Rate);
        AudioSource& source = Source(clip);
        source.Loop = true;
        source.Cutoff = 900;
        source.Play();
        // The cutoff is set but the filter is still off, so this is the level to which the others
        // are compared.
        const float open = Loudness(Listen(0.5f).Left);
        source.LowPass = true;
        EXPECT_LT(Corner(Listen(0.1f).Left), Corner(Sine(hertz, 0.1f)) + 0.002f) << "switching clicks";
        EXPECT_NEAR(20 * std::log10(Loudness(Listen(0.5f).Left) / open), decibels, tolerance) << hertz;
        source.LowPass = false;
        Listen(0.1f);
        EXPECT_NEAR(Loudness(Listen(0.5f).Left), open, 1e-4f);
        source.Object().Destroy();
        Listen(0.1f);
    }
}

TEST_F(AudioSource_, LoopsWithoutASeam) {
    AudioClip clip("tone", Sine(440, 0.05f), 1, AudioMixer::Rate); // exactly 22 waves, so that the end fits the start
    AudioSource& source = Source(clip);
    source.Loop = true;
    for (const float pitch : {1.0f, 1.37f, 4.0f}) {
        source.Pitch = pitch;
        source.Play();
        Listen(0.1f);
        // The loop may bend no more sharply than an endless sine of the same pitch and level, with
        // 2 % to spare. At pitch 1 the seam is passed ten times.
        EXPECT_LT(Corner(Listen(0.5f).Left), 1.02f * Root * Corner(Sine(440 * pitch, 0.5f))) << pitch;
        EXPECT_TRUE(source.IsPlaying());
        source.Stop();
        Listen(0.1f);
    }
}

TEST_F(AudioSource_, GoesOnWhereItWasPaused) {
    AudioClip clip("tone", Sine(100, 2), 1, AudioMixer::Rate);
    AudioSource& source = Source(clip);
    source.Resume(); // nothing was paused, so nothing starts
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    Listen(0.5f);
    source.Pause();
    EXPECT_FALSE(source.IsPlaying());
    Listen(0.1f);
    EXPECT_EQ(Peak(Listen(0.5f).Left), 0);
    // The time spent fading out and waiting does not move the position.
    EXPECT_NEAR(source.Position(), 0.5f, 1e-3f);
    source.Resume();
    Listen(0.25f);
    EXPECT_NEAR(source.Position(), 0.75f, 1e-3f);
    source.SetPosition(1.9f);
    // From 1.9 this leads to 1.95 of 2 seconds, and the next 0.1 pass the end.
    Listen(0.05f);
    EXPECT_TRUE(source.IsPlaying());
    Listen(0.1f);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioSource_, NeverClicksWhenItIsChangedStoppedOrStartedAgain) {
    AudioClip clip("tone", Sine(100, 2), 1, AudioMixer::Rate);
    AudioSource& source = Source(clip);
    source.Play();
    Listen(0.1f);
    // The order matters, as the changes act on one source: the group and the volume are restored
    // before the later steps, and resume needs the pause before it.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"volume", [&] { source.Volume = 0.2f; }},
        {"group", [&] { AudioMixer::SetParameter("SfxVolume", -80); }},
        {"group back", [&] { AudioMixer::SetParameter("SfxVolume", 0); }},
        {"louder", [&] { source.Volume = 1; }},
        {"pan", [&] { source.Pan = -1; }},
        {"place", [&] { source.SetPosition(0.3025f); }},
        {"again", [&] { source.Play(); }},
        {"pause", [&] { source.Pause(); }},
        {"resume", [&] { source.Resume(); }},
        {"stop", [&] { source.Stop(); }},
    };
    for (const auto& [name, change] : changes) {
        const float quarter = 0.0525f; // the change comes at a crest of the wave, where clicks are loudest
        Listen(0.05f);
        std::array<float, 240> rest;
        // 120 frames are a quarter of a 100 Hz wave. The first change thus comes after 10 + 5 +
        // 0.25 waves.
        AudioMixer::Render(rest.data(), 120);
        change();
        EXPECT_LT(Corner(Listen(quarter).Left), 0.004f) << name;
    }
}

TEST_F(AudioSource_, StopsWhenItsObjectOrItsClipIsDestroyed) {
    auto clip = std::make_unique<AudioClip>("tone", Sine(100, 2), 1, AudioMixer::Rate);
    AudioSource& orphan = Source(*clip);
    orphan.Play();
    Source(*clip).Play();
    Listen(0.1f);
    // The source made last has the last root object, so this ends the second sound and leaves the
    // orphan's.
    Scene::Roots().back()->Destroy();
    Listen(0.1f);
    EXPECT_NEAR(Peak(Listen(0.2f).Left), 0.5f * Root, 1e-3f);
    clip.reset();
    EXPECT_FALSE(orphan.IsPlaying());
    // The voice must still fade out smoothly although its clip is gone.
    EXPECT_LT(Corner(Listen(0.1f).Left), 0.004f);
    EXPECT_EQ(Peak(Listen(0.1f).Left), 0);
    orphan.Play(); // its clip is gone, so nothing plays
    EXPECT_FALSE(orphan.IsPlaying());
}
