#pragma once

#include "engine/audio/AudioSamples.h"

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>

class AudioFile;

// A long sound that stays packed in its file. Only its beginning is kept decoded, so that it plays at once.
struct PackedAudio {
    static constexpr int Shortest = 10; // seconds; shorter sounds are kept decoded

    std::string Name;
    std::filesystem::path File;
    std::int64_t Frames = 0;
    AudioSamples Head;
};

// Decodes a packed sound for one voice, about a second ahead, on a thread that all streams share. After the last frame
// comes the first one again.
class AudioStream {
public:
    // Starts decoding at a frame of the sound.
    static std::shared_ptr<AudioStream> Open(std::shared_ptr<const PackedAudio> sound, std::int64_t first);
    AudioStream(std::shared_ptr<const PackedAudio> sound, std::int64_t first);
    ~AudioStream();

    int Channels() const { return sound->Head.Channels; }
    std::int64_t Frames() const { return sound->Frames; }

    // For the mixing thread, which neither waits nor takes a lock. It moves on from frame to frame; what lies behind
    // the latest one is forgotten.
    void MoveTo(std::int64_t frame);
    bool Has(int count) const; // frames from there on
    // One channel. Frames that are forgotten or not yet decoded are silent.
    void Read(int channel, std::int64_t first, int count, float* into) const;

    // Decodes until the buffer is full. Callable from any thread but the one that feeds the loudspeaker.
    void Fill();

    static void ResetStatics();

private:
    static constexpr std::int64_t Room = 1 << 16; // frames
    static constexpr std::int64_t Kept = 4;       // frames behind the latest one, for pitches that lie between samples

    // Streams count their frames from where they began, on and on through every repetition.
    std::int64_t CountOf(std::int64_t frame) const;
    void Decode(std::span<std::int16_t> into);

    std::shared_ptr<const PackedAudio> sound;
    std::vector<std::int16_t> ring;
    std::atomic<std::int64_t> decoded{0}, heard{0}; // counts
    std::int64_t place; // the frame of the sound that belongs to `heard`; the mixing thread's own

    std::mutex filling; // guards what follows
    std::unique_ptr<AudioFile> file;
    std::int64_t next; // frame of the sound to decode
    bool isBroken = false;
};

// What a voice plays: a sound that lies decoded in memory, or one that is decoded meanwhile.
struct AudioFeed {
    std::shared_ptr<const AudioSamples> Whole;
    std::shared_ptr<AudioStream> Stream;

    explicit operator bool() const { return Whole || Stream; }
    int Channels() const { return Stream ? Stream->Channels() : Whole->Channels; }
    std::int64_t Frames() const { return Stream ? Stream->Frames() : Whole->Frames(); }
    void Read(int channel, std::int64_t first, int count, float* into) const {
        Stream ? Stream->Read(channel, first, count, into) : Whole->Read(channel, first, count, into);
    }
};
