/*
 * Decodes long sounds ahead of playback, with one background thread for all streams and a ring
 * buffer in each. Positions are counted in frames since the start of the stream: decoding advances
 * one counter, mixing the other, and each side reads the other's counter to learn which part of
 * the ring it may touch. The first frames come from the sound's decoded head, later ones from the
 * ring. The thread refers to streams weakly, so a stream ends when its last user lets go.
 */
#include "engine/audio/AudioStream.h"

#include "engine/audio/AudioFile.h"
#include "engine/audio/AudioMixer.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <fmt/format.h>
#include <thread>

namespace {
// The thread that keeps the buffers of all streams full.
class Decoder {
public:
    void Add(const std::shared_ptr<AudioStream>& stream) {
        const std::lock_guard guard(lock);
        streams.push_back(stream);
        isNew = true;
        added.notify_one();
    }

private:
    void Run(const std::stop_token& stop) {
        constexpr std::chrono::milliseconds Pause(100);   // much shorter than what a buffer holds
        std::vector<std::shared_ptr<AudioStream>> living; // keeps its memory from round to round
        while (!stop.stop_requested()) {
            // These strong references keep the streams alive during Fill, which runs without the
            // list's lock, so Add need not wait for decoding.
            FindLiving(living);
            for (const auto& stream : living)
                if (stream->IsWanted()) stream->Fill();
            // Without this, the thread would keep abandoned streams alive while it sleeps.
            living.clear();
            std::unique_lock guard(lock);
            // The flag remembers a stream added while the thread was busy and not waiting for the
            // notification.
            const auto wakes = [this] { return std::exchange(isNew, false); };
            if (streams.empty())
                added.wait(guard, stop, wakes);
            else
                added.wait_for(guard, stop, Pause, wakes);
        }
    }
    void FindLiving(std::vector<std::shared_ptr<AudioStream>>& living) {
        const std::lock_guard guard(lock);
        std::erase_if(streams, [&](const std::weak_ptr<AudioStream>& stream) {
            if (auto held = stream.lock()) living.push_back(std::move(held));
            return stream.expired();
        });
    }

    std::mutex lock;
    std::condition_variable_any added;
    std::vector<std::weak_ptr<AudioStream>> streams;
    bool isNew = false;
    std::jthread thread{[this](const std::stop_token& stop) { Run(stop); }}; // last, because it uses the other members
};
std::unique_ptr<Decoder> decoder;

const Statics::Entry reset{&AudioStream::ResetStatics};
} // namespace

std::shared_ptr<AudioStream> AudioStream::Open(std::shared_ptr<const PackedAudio> sound, std::int64_t first) {
    auto stream = std::make_shared<AudioStream>(std::move(sound), first);
    if (!decoder) decoder = std::make_unique<Decoder>();
    decoder->Add(stream);
    return stream;
}

// What the head holds from the start on counts as decoded already. With a head of 96000 frames and
// a start at 24000, ready is 72000 and decoding begins at frame 96000. A start beyond the head
// gives ready 0, and decoding begins at the start itself.
AudioStream::AudioStream(std::shared_ptr<const PackedAudio> packed, std::int64_t first)
    : sound(std::move(packed)),
      start(first % sound->Frames),
      ready(std::max<std::int64_t>(sound->Head.Frames() - start, 0)),
      decoded(ready),
      place(start),
      next(start + ready) {}

// Defined here because destroying the file needs the complete type, which the header only
// declares.
AudioStream::~AudioStream() = default;

std::int64_t AudioStream::CountOf(std::int64_t frame) const {
    // In a sound of 480000 frames, with place 479900, frame 50 is -479850 away, which becomes 150
    // ahead, just after the repetition.
    std::int64_t away = (frame - place) % Frames(); // the sound repeats: take the nearest such frame, before or after
    if (away > Frames() / 2) away -= Frames();
    if (away < -Frames() / 2) away += Frames();
    return heard.load(std::memory_order_relaxed) + away;
}

// A stream with less than a quarter of a second in the head is decoded before it is heard, since
// the head would run out too soon.
bool AudioStream::IsWanted() const { return isHeard.load(std::memory_order_relaxed) || ready < AudioMixer::Rate / 4; }

void AudioStream::MoveTo(std::int64_t frame) {
    isHeard.store(true, std::memory_order_relaxed);
    // CountOf works from the old place, so place changes only afterwards. The release order makes
    // sure that earlier reads of the ring are finished before Fill reuses the frames given up
    // here.
    heard.store(CountOf(frame), std::memory_order_release);
    place = frame;
}

bool AudioStream::Has(int count) const {
    return heard.load(std::memory_order_relaxed) + count <= decoded.load(std::memory_order_acquire);
}

void AudioStream::Read(int channel, std::int64_t first, int count, float* into) const {
    const std::int64_t begin = CountOf(first), end = decoded.load(std::memory_order_acquire);
    const std::int64_t oldest = std::max<std::int64_t>(heard.load(std::memory_order_relaxed) - Kept, 0);
    const std::vector<std::int16_t>& head = std::get<std::vector<std::int16_t>>(sound->Head.Values);
    for (std::int64_t at = begin; at < begin + count; ++at) {
        const bool isThere = at >= oldest && at < end;
        // The ring is indexed by the count since the start, not by the frame of the sound. It is
        // empty until the first Fill, so it is only accessed for frames known to be there.
        const std::int64_t frame = at < ready ? start + at : at % Room;
        const auto sample = static_cast<std::size_t>(frame * Channels() + channel);
        *into++ = isThere ? static_cast<float>((at < ready ? head : ring)[sample]) / 32768.0f : 0.0f;
    }
}

void AudioStream::Fill() {
    constexpr std::int64_t Bite = 4096; // frames decoded at a time, then released to the mixing thread
    // The decoder's thread and a waiting Render may both fill the same stream.
    const std::lock_guard guard(filling);
    ring.resize(static_cast<std::size_t>(Room * Channels())); // the first time
    while (true) {
        const std::int64_t count = decoded.load(std::memory_order_relaxed);
        if (heard.load(std::memory_order_acquire) - Kept + Room - count < Bite) return; // the buffer is full
        // Stops at the end of the ring and at the end of the sound, so that each piece is
        // contiguous in both. At count 65000, only 536 frames are left before the ring wraps.
        const std::int64_t frames = std::min({Bite, Room - count % Room, Frames() - next});
        Decode(std::span(ring).subspan(static_cast<std::size_t>(count % Room * Channels()),
                                       static_cast<std::size_t>(frames * Channels())));
        next = (next + frames) % Frames();
        // Published only after the samples are written; the acquiring loads in Has and Read then
        // see them complete.
        decoded.store(count + frames, std::memory_order_release);
    }
}

void AudioStream::Decode(std::span<std::int16_t> into) {
    std::size_t done = 0;
    try {
        // The file is opened at the first decoding, at the stream's own position. Later pieces
        // follow on from there, except that frame 0 needs a jump back. After an error the file is
        // not opened again.
        if (!file && !isBroken) {
            file = std::make_unique<AudioFile>(sound->File);
            file->GoTo(next);
        } else if (file && next == 0) {
            file->GoTo(0);
        }
        if (file) done = file->Read(into);
    } catch (const std::exception& error) {
        Log::Error(fmt::format("[Audio] {} falls silent: {}", sound->Name, error.what()));
        file.reset();
        isBroken = true;
    }
    // Whatever was not read becomes silence, so the stream keeps advancing even when the file ends
    // early or fails.
    std::fill(into.begin() + static_cast<std::ptrdiff_t>(done), into.end(), std::int16_t{0});
}

// Destroying the decoder asks its thread to stop and waits for the current round to finish. The
// next Open creates a new one.
void AudioStream::ResetStatics() { decoder.reset(); }
