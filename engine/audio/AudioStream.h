#pragma once

#include "engine/audio/AudioSamples.h"

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>

class AudioFile;

// A long sound that stays compressed in its file. Only the beginning is kept decoded, so that it can start at once.
struct PackedAudio {
    static constexpr int Shortest = 10; // shortest streamed sound in seconds; shorter ones are decoded completely

    std::string Name;
    std::filesystem::path File;
    std::int64_t Frames = 0;
    AudioSamples Head;
};

// Decodes a long sound for one voice, about a second ahead of playback, on a thread shared by all streams. After the
// last frame it continues with the first one.
class AudioStream {
public:
    // Starts decoding at this frame of the sound.
    static std::shared_ptr<AudioStream> Open(std::shared_ptr<const PackedAudio> sound, std::int64_t first);
    AudioStream(std::shared_ptr<const PackedAudio> sound, std::int64_t first);
    ~AudioStream();

    int Channels() const { return sound->Head.Channels; }
    std::int64_t Frames() const { return sound->Frames; }

    // Called by the mixing thread, so it neither waits nor locks. Sets the frame that is heard now. Frames before it
    // are dropped from the buffer.
    void MoveTo(std::int64_t frame);
    bool Has(int count) const; // whether this many frames from the current one on are decoded
    // Reads one channel. Frames that are dropped or not yet decoded read as silence.
    void Read(int channel, std::int64_t first, int count, float* into) const;

    // Whether to decode ahead. Usually false until the voice is first mixed: without a loudspeaker, many never are.
    bool IsWanted() const;
    // Decodes until the buffer is full. May be called on any thread except the one that feeds the loudspeaker.
    void Fill();

    static void ResetStatics();

private:
    static constexpr std::int64_t Room = 1 << 16; // size of the buffer in frames
    static constexpr std::int64_t Kept = 4;       // frames kept before the current one, for interpolation

    // Converts a frame of the sound to its number since the start of the stream, which counts on through all
    // repetitions.
    std::int64_t CountOf(std::int64_t frame) const;
    void Decode(std::span<std::int16_t> into);

    std::shared_ptr<const PackedAudio> sound;
    const std::int64_t start, ready; // first frame of the stream, and how many frames from there PackedAudio::Head has
    std::vector<std::int16_t> ring;  // ring buffer with the decoded frames after Head
    std::atomic<std::int64_t> decoded, heard{0}; // how far the stream is decoded and played, in frames since its start
    std::atomic<bool> isHeard{false};
    std::int64_t place; // frame of the sound that `heard` refers to; used by the mixing thread only

    std::mutex filling; // guards the members below
    std::unique_ptr<AudioFile> file;
    std::int64_t next; // next frame of the sound to decode
    bool isBroken = false;
};

// The sound that a voice plays: either decoded completely, or streamed.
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
