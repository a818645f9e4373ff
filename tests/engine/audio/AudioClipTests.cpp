/*
 * Writes sound files into a folder of its own, loads them as AudioClip objects and compares the
 * samples that the mixer renders with those that went in. It covers the bytes of WAV files,
 * loading before and during playback, looping, streaming of long music, conversion of sample rates
 * and failures. The fixture builds on SoundBench, whose Source makes a source for a clip and whose
 * Listen renders a stretch of sound. Time passes for a source as sound is rendered, so the order
 * of Play, Listen and the checks matters.
 */
#include "engine/audio/WavFile.h"
#include "engine/base/Log.h"
#include "tests/engine/audio/SoundBench.h"

#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <malloc.h>
#include <random>
#include <sndfile.h>
#include <unistd.h>

namespace {
struct AudioClip_ : SoundBench {
    // The process id keeps test runs at the same time from deleting each other's files.
    std::filesystem::path Folder =
        std::filesystem::path(testing::TempDir()) / fmt::format("quorbel-clips-{}", getpid());

    AudioClip_() { std::filesystem::create_directories(Folder); }
    ~AudioClip_() override { std::filesystem::remove_all(Folder); }

    static std::string Bytes(const std::filesystem::path& file) {
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    // The wave holds the channels interleaved. sf_write_float counts single samples, not frames,
    // so the size must be a multiple of the channels.
    static void WriteOgg(const std::filesystem::path& file, std::vector<float> wave, int channels = 1) {
        SF_INFO info{.samplerate = 48000, .channels = channels, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
        SNDFILE* opened = sf_open(file.c_str(), SFM_WRITE, &info);
        sf_write_float(opened, wave.data(), static_cast<sf_count_t>(wave.size()));
        sf_close(opened);
    }
};
} // namespace

TEST_F(AudioClip_, WritesValidWavFiles) {
    std::vector<float> wave(1000);
    wave[0] = 1;
    wave[1] = -1;
    wave[2] = -1.5f;
    wave[3] = 1.5f;
    wave[4] = 0.5f / 32767; // exactly between two sample values: rounds to the even one
    wave[5] = 1.5f / 32767;
    WavFile::Write(Folder / "a.wav", wave, 1, 44100);
    const std::string bytes = Bytes(Folder / "a.wav");
    using namespace std::string_view_literals;
    // The 56 bytes are the header of 44 and the six samples set above, two bytes each. The suffix
    // sv keeps the zero bytes, at which a plain literal would end.
    EXPECT_EQ(bytes.substr(0, 56),
              "RIFF\xF4\x07\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x44\xAC\0\0\x88\x58\x01\0\x02\0\x10\0"
              "data\xD0\x07\0\0\xFF\x7F\x01\x80\0\x80\xFF\x7F\0\0\x02\0"sv);
    EXPECT_EQ(bytes.size(), 2044u);
    EXPECT_THROW(WavFile::Write(Folder / "missing" / "a.wav", wave, 1, 44100), std::system_error);
}

TEST_F(AudioClip_, LoadsOnAnotherThreadAndPlaysOnceLoaded) {
    // One second of samples for one channel is written as two interleaved channels, which makes
    // 24000 frames or half a second.
    WavFile::Write(Folder / "tone.wav", Sine(480, 1), 2, 48000);
    AudioClip clip("tone", Folder / "tone.wav");
    EXPECT_EQ(clip.LoadState(), AudioClip::State::Unloaded);
    EXPECT_TRUE(clip.Samples().empty());
    AudioSource& source = Source(clip);
    // Playing before the samples are there counts as playing at once; the sound follows when they
    // have arrived.
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    ASSERT_TRUE(clip.LoadNow());
    EXPECT_EQ(clip.Channels(), 2);
    EXPECT_EQ(clip.Frames(), 24000);
    EXPECT_FLOAT_EQ(clip.Seconds(), 0.5f);
    EXPECT_NEAR(clip.Samples()[25], Sine(480, 1)[25], 1e-4f);
    EXPECT_NEAR(Peak(Listen(0.1f).Left), 0.5f, 2e-3f);
}

TEST_F(AudioClip_, LoopsCompressedMusicWithoutAGap) {
    WriteOgg(Folder / "tone.ogg", Sine(300, 2));
    AudioClip clip("tone", Folder / "tone.ogg");
    ASSERT_TRUE(clip.LoadNow());
    EXPECT_EQ(clip.Frames(), 96000);
    AudioSource& source = Source(clip);
    source.Loop = true;
    source.Play();
    // Five seconds pass the end of the two-second clip twice. 300 Hz fills it with 600 whole
    // waves, so a bend in the curve can come only from the seam or the compression.
    EXPECT_LT(Corner(Listen(5).Left), 0.01f);
}

TEST_F(AudioClip_, DecodesLongMusicWhilePlayingAndLoopsItSampleForSample) {
    constexpr int Seconds = 11;
    // Noise shows an error of a single frame, where a tone could match again one wave later. The
    // fixed seed repeats the same noise in each run.
    std::minstd_rand chance(3);
    std::vector<float> noise(std::size_t{2} * Seconds * AudioMixer::Rate);
    for (float& sample : noise) sample = static_cast<float>(chance() % 1000) / 2000 - 0.25f;
    WriteOgg(Folder / "music.ogg", std::move(noise), 2);
    // Large blocks are mapped apart from the ordinary heap and counted in hblkhd, so both numbers
    // are needed.
    const auto heap = [] { return static_cast<std::int64_t>(mallinfo2().uordblks + mallinfo2().hblkhd); };

    const std::int64_t before = heap();
    AudioClip clip("music", Folder / "music.ogg");
    ASSERT_TRUE(clip.LoadNow());
    EXPECT_EQ(clip.Frames(), Seconds * AudioMixer::Rate);
    AudioSource& source = Source(clip);
    source.Loop = true;
    source.Play();
    Listen(0.1f);
    EXPECT_LT(heap() - before, 1'000'000) << "bytes; decoded it takes two million";

    // This holds the whole clip decoded, so it has to come after the memory has been measured.
    const std::vector<float> decoded = clip.Samples();
    for (const float start : {0.0f, 0.3f, 7.7f}) {
        source.Stop();
        // The stopped sound needs time to fade out, or its rest would mix into the samples
        // compared below.
        Listen(0.1f);
        source.SetPosition(start);
        source.Play();
        std::vector<float> heard(decoded.size() + std::size_t{2} * AudioMixer::Rate); // one second into the repetition
        AudioMixer::Render(heard.data(), static_cast<int>(heard.size() / 2));
        // Two samples make a frame: second 0.3 is frame 14400 and therefore index 28800.
        const std::size_t first = std::size_t{2} * static_cast<std::size_t>(RoundToInt(start * AudioMixer::Rate));
        std::size_t wrong = 0;
        for (std::size_t at = 500; at < heard.size(); ++at) // it fades in when it begins in the middle
            wrong += heard[at] != decoded[(first + at) % decoded.size()];
        EXPECT_EQ(wrong, 0u) << "from second " << start;
    }

    source.Stop();
    Listen(0.1f);
    source.Play();
    std::vector<float> beginning(std::size_t{2} * AudioMixer::Rate / 4);
    AudioMixer::RenderLive(beginning.data(), AudioMixer::Rate / 4); // starts at once, without decoding
    EXPECT_TRUE(std::ranges::equal(beginning, std::span(decoded).first(beginning.size())));
}

TEST_F(AudioClip_, PlaysAtTheRightPitchWhateverItsSampleRate) {
    for (const int rate : {44100, 22050, 96000}) {
        AudioClip clip("tone", Sine(1000, 1, 0.5f, rate), 1, rate);
        EXPECT_EQ(clip.Rate(), rate);
        EXPECT_EQ(clip.Frames(), rate);
        AudioSource& source = Source(clip);
        // Fully to the left, a mono clip keeps its full level there, so the samples can be
        // compared without a factor.
        source.Pan = -1;
        source.Play();
        Listen(0.1f);
        const std::vector<float> heard = Listen(0.5f).Left, wanted = Sine(1000, 0.5f);
        float worst = 0; // 0.1 s are whole waves, so both tones start in the same phase
        for (std::size_t frame = 0; frame < heard.size(); ++frame)
            worst = std::max(worst, std::abs(heard[frame] - wanted[frame]));
        EXPECT_LT(worst, 1e-3f) << rate;
        source.Object().Destroy();
        Listen(0.1f);
    }
}

TEST_F(AudioClip_, LogsOnceWhyLoadingFailed) {
    WavFile::Write(Folder / "six.wav", std::vector<float>(600), 6, 48000);
    WavFile::Write(Folder / "empty.wav", {}, 1, 48000);
    std::ofstream(Folder / "noise.ogg") << "OggS\0\x02 and then nothing of the kind";
    WriteOgg(Folder / "half.ogg", Sine(300, 2));
    std::filesystem::resize_file(Folder / "half.ogg", std::filesystem::file_size(Folder / "half.ogg") / 2);
    for (const char* file : {"missing.ogg", "half.ogg", "six.wav", "empty.wav", "noise.ogg"}) {
        const Log::Recorder log;
        AudioClip clip(file, Folder / file);
        AudioSource& source = Source(clip);
        source.Play();
        EXPECT_FALSE(clip.LoadNow());
        // A second request must neither try the file again with another message nor leave the
        // failed state.
        clip.Load();
        EXPECT_EQ(clip.LoadState(), AudioClip::State::Failed);
        // The source learns of the failure in the frame update, so the check has to wait for one.
        Frame();
        EXPECT_FALSE(source.IsPlaying());
        source.Play();
        EXPECT_FALSE(source.IsPlaying());
        EXPECT_EQ(log.Count(file), 1) << log.All();
    }
}
