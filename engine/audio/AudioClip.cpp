/*
 * Loads a clip's sound once and hands it out for playing. The sound sits in a Content that the
 * clip shares with a background thread, and its atomic Stage is the gate: the reading side fills
 * the pointers first and sets Stage last, and the methods that use them check for Loaded before
 * they touch them. Load queues the reading for that thread, while LoadNow does it on the spot or
 * waits for it.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/AudioFile.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioStream.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"

#include <atomic>
#include <cassert>
#include <condition_variable>
#include <deque>
#include <fmt/format.h>
#include <mutex>
#include <thread>

struct AudioClip::Content {
    std::string Name;
    std::filesystem::path File;
    std::atomic<State> Stage{State::Unloaded};
    // The decoded sound, as in the file and at the mixer's rate. Written before Stage becomes Loaded, and only read
    // afterwards.
    std::shared_ptr<const AudioSamples> Samples, Playable;
    std::shared_ptr<const PackedAudio> Packed; // sound of a long file, used instead of Samples and Playable

    void Take(AudioSamples samples) {
        Samples = std::make_shared<const AudioSamples>(std::move(samples));
        const bool fits = Samples->Rate == AudioMixer::Rate;
        // At the mixer's rate both pointers share one copy. A file at 44100 with a mixer at 48000
        // keeps two: the original for Samples() and the converted one for playing.
        Playable = fits ? Samples : std::make_shared<const AudioSamples>(Samples->AtRate(AudioMixer::Rate));
        Stage = State::Loaded;
    }
    // Turns exceptions into State::Failed, since one that left the loader's thread would end the
    // program. The notification at the end wakes a waiting LoadNow after success and failure
    // alike.
    void Read() {
        try {
            AudioFile file(File);
            // Only files at the mixer's rate are streamed; any other is decoded and converted
            // whole, however long it is. Shortest counts seconds: 10 at a rate of 48000 means
            // 480000 frames.
            if (file.Rate() == AudioMixer::Rate && file.Frames() >= std::int64_t{PackedAudio::Shortest} * file.Rate()) {
                constexpr std::int64_t HeadFrames = AudioMixer::Rate / 2;
                Packed = std::make_shared<const PackedAudio>(Name, File, file.Frames(),
                                                             AudioSamples::FromFile(file, HeadFrames));
                Stage = State::Loaded;
            } else {
                Take(AudioSamples::FromFile(file, file.Frames()));
            }
        } catch (const std::exception& error) {
            Log::Error(fmt::format("[Audio] {} can't be played: {}", Name, error.what()));
            Stage = State::Failed;
        }
        Stage.notify_all();
    }
};

namespace {
// Loads clips one after the other, in the order of the requests.
class Loader {
public:
    void Add(std::function<void()> work) {
        const std::lock_guard guard(lock);
        waiting.push_back(std::move(work));
        added.notify_one();
    }

private:
    void Run(const std::stop_token& stop) {
        std::unique_lock guard(lock);
        // After a request to stop, the loader still finishes its queue.
        while (added.wait(guard, stop, [this] { return !waiting.empty(); })) {
            const auto work = std::move(waiting.front());
            waiting.pop_front();
            // Unlocked while a file is decoded, so that Add doesn't hold up its caller meanwhile.
            guard.unlock();
            work();
            guard.lock();
        }
    }

    std::mutex lock;
    std::condition_variable_any added;
    std::deque<std::function<void()>> waiting;
    // Must be the last member, because the thread uses the others.
    std::jthread thread{[this](const std::stop_token& stop) { Run(stop); }};
};
std::unique_ptr<Loader> loader;

const Statics::Entry reset{&AudioClip::ResetStatics};
} // namespace

AudioClip::AudioClip(std::string givenName, std::filesystem::path file)
    : name(std::move(givenName)), content(std::make_shared<Content>()) {
    content->Name = name;
    content->File = std::move(file);
}

AudioClip::AudioClip(std::string givenName, std::vector<float> samples, int channels, int rate)
    : AudioClip(std::move(givenName), std::filesystem::path()) {
    assert((channels == 1 || channels == 2) && rate > 0 && samples.size() % static_cast<std::size_t>(channels) == 0);
    content->Take({.Channels = channels, .Rate = rate, .Values = std::move(samples)});
}

AudioClip::~AudioClip() = default;

AudioClip::State AudioClip::LoadState() const { return content->Stage; }

void AudioClip::Load() {
    if (content->Stage != State::Unloaded) return;
    content->Stage = State::Loading;
    if (!loader) loader = std::make_unique<Loader>();
    // The weak pointer lets a clip that is destroyed before its turn be skipped. Once reading
    // starts, wanted keeps the content alive to the end.
    loader->Add([kept = std::weak_ptr(content)] {
        if (const auto wanted = kept.lock()) wanted->Read();
    });
}

bool AudioClip::LoadNow() {
    if (content->Stage == State::Unloaded) content->Read();
    // Passes at once unless the clip is with the loader, where it waits behind earlier requests.
    content->Stage.wait(State::Loading);
    return content->Stage == State::Loaded;
}

AudioFeed AudioClip::Playable(double frame) const {
    if (LoadState() != State::Loaded) return {};
    // A stream starts at the frame, cut to a whole number. A whole sound is handed over without
    // it, so the caller has to keep the position.
    if (content->Packed) return {.Stream = AudioStream::Open(content->Packed, static_cast<std::int64_t>(frame))};
    return {.Whole = content->Playable};
}

int AudioClip::Channels() const {
    if (LoadState() != State::Loaded) return 0;
    return content->Packed ? content->Packed->Head.Channels : content->Samples->Channels;
}
int AudioClip::Rate() const {
    if (LoadState() != State::Loaded) return 0;
    return content->Packed ? content->Packed->Head.Rate : content->Samples->Rate;
}
std::int64_t AudioClip::Frames() const {
    if (LoadState() != State::Loaded) return 0;
    return content->Packed ? content->Packed->Frames : content->Samples->Frames();
}
float AudioClip::Seconds() const {
    return LoadState() == State::Loaded ? static_cast<float>(Frames()) / static_cast<float>(Rate()) : 0.0f;
}
std::vector<float> AudioClip::Samples() const {
    if (LoadState() != State::Loaded) return {};
    if (!content->Packed) return content->Samples->Interleaved();
    // A streamed clip holds no full copy, so the file is decoded again on the calling thread, and
    // an error in it is thrown to the caller.
    AudioFile file(content->File);
    return AudioSamples::FromFile(file, file.Frames()).Interleaved();
}

// Joins the loader's thread, so it returns only after the queued clips are read or skipped.
void AudioClip::ResetStatics() { loader.reset(); }
