// Measures all sounds of the game and draws their spectrograms, with time to the right and pitch upward.
//     sound_report <folder for the pictures>
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "game/scene/sound/AudioKit.h"
#include "tools/sound/Loudness.h"
#include "tools/sound/Spectrum.h"

#include <cmath>
#include <fmt/format.h>
#include <fstream>

namespace {
constexpr int Height = 220;
constexpr double Lowest = 60, Octaves = 7.8, Quietest = -80; // Lowest in hertz; Quietest in decibels, drawn black

Wave OneSide(const AudioClip& clip) {
    const Wave all = clip.Samples();
    if (clip.Channels() == 1) return all;
    Wave middle(all.size() / 2);
    for (std::size_t at = 0; at < middle.size(); ++at) middle[at] = (all[2 * at] + all[2 * at + 1]) / 2;
    return middle;
}

Color32 Heat(double share) {
    const auto part = [&](double from, double to) {
        return static_cast<std::uint8_t>(255 * std::clamp((share - from) / (to - from), 0.0, 1.0));
    };
    return Color32(part(0.2, 0.65), part(0.5, 1), static_cast<std::uint8_t>(part(0, 0.4) / 2 + part(0.8, 1) / 2));
}

// Draws the spectrogram of a part of a wave into the picture.
void Draw(Picture& picture, int left, int bottom, int width, const Wave& wave, std::ptrdiff_t first, double frames) {
    Spectrum spectrum(2048);
    for (int x = 0; x < width; ++x) {
        const auto middle = first + static_cast<std::ptrdiff_t>(frames * (x + 0.5) / width);
        const std::vector<float>& strengths = spectrum.Of(wave, middle - 1024);
        for (int y = 0; y < Height; ++y) {
            const double hertz = Lowest * std::exp2(Octaves * y / Height), bin = hertz * 2048 / Rate;
            const auto near = static_cast<std::size_t>(bin);
            const double strength = std::lerp(strengths[near], strengths[near + 1], bin - static_cast<double>(near));
            picture.At(left + x, bottom + y) = Heat(1 - 20 * std::log10(strength + 1e-9) / Quietest);
        }
    }
}

void Write(const std::filesystem::path& file, const Picture& picture) {
    const std::vector<std::uint8_t> bytes = ImageFile::EncodePng(picture);
    std::ofstream(file, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
}

Picture Sheet(int width, int height) {
    return {width, height, std::vector<Color32>(static_cast<std::size_t>(width * height), Color32(90, 90, 90))};
}

double Decibels(float volume) { return 20 * std::log10(static_cast<double>(volume)); }
} // namespace

int main(int count, char** arguments) {
    const std::unique_ptr<AudioBank> bank = AudioBank::Load();
    if (count != 2 || !bank) {
        fmt::print(stderr, "sound_report <folder>\n");
        return 1;
    }
    const std::filesystem::path folder = arguments[1];
    std::filesystem::create_directories(folder);

    fmt::print("{:20}{:>8}{:>7}{:>9}{:>10}{:>9}\n", "effect", "seconds", "peak", "300-5k", "loudest", "in game");
    for (const AudioBank::SfxEntry& entry : bank->Sfx) {
        constexpr int Width = 260, Gap = 6;
        const int clips = static_cast<int>(entry.Clips.size());
        Picture picture = Sheet(clips * (Width + Gap) - Gap, Height);
        std::string name;
        for (int number = 0; number < clips; ++number) {
            AudioClip& clip = *entry.Clips[static_cast<std::size_t>(number)];
            if (!clip.LoadNow()) return 1;
            const Wave wave = OneSide(clip);
            const double loudest = Loudness::Loudest(wave, 1, 100);
            fmt::print("{:20}{:8.2f}{:7.2f}{:8.0f}%{:10.1f}{:9.1f}\n", clip.Name(), clip.Seconds(), Peak(wave),
                       100 * ShareBetween(wave, 300, 5000), loudest,
                       loudest + Decibels(entry.Volume * AudioKit::SfxVolume));
            Draw(picture, number * (Width + Gap), 0, Width, wave, 0, std::max(wave.size(), std::size_t(Rate / 4)));
            if (number == 0) name = clip.Name();
        }
        Write(folder / (name + ".png"), picture);
    }

    fmt::print("\n{:20}{:>8}{:>7}{:>9}{:>10}{:>9}\n", "music", "seconds", "peak", "300-5k", "loudness", "in game");
    for (const AudioBank::MusicEntry& entry : bank->Music) {
        constexpr int Width = 1500, Gap = 10;
        if (!entry.Clip->LoadNow()) return 1;
        const Wave all = entry.Clip->Samples(), wave = OneSide(*entry.Clip);
        const double loudness = Loudness::Whole(all, 2);
        fmt::print("{:20}{:8.2f}{:7.2f}{:8.0f}%{:10.1f}{:9.1f}\n", entry.Clip->Name(), entry.Clip->Seconds(), Peak(all),
                   100 * ShareBetween(wave, 300, 5000), loudness,
                   loudness + Decibels(entry.Volume * AudioKit::MusicVolume));
        // The whole piece, and below it the loop point: the last second followed by the first.
        Picture picture = Sheet(Width, 2 * Height + Gap);
        Draw(picture, 0, Height + Gap, Width, wave, 0, static_cast<double>(wave.size()));
        Wave seam(wave.end() - Rate, wave.end());
        seam.insert(seam.end(), wave.begin(), wave.begin() + Rate);
        Draw(picture, 0, 0, Width, seam, 0, static_cast<double>(seam.size()));
        Write(folder / (entry.Clip->Name() + ".png"), picture);
    }
}
