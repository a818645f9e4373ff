#pragma once

#include "engine/base/Ref.h"
#include "engine/store/Resources.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct AudioFeed;

// A sound to be played, from a file (Ogg Vorbis or WAV, mono or stereo) or made by the program. Files of ten seconds
// and more are decoded while they play. Ship files at 48000 frames a second: others are converted when they load, and
// take twice the memory.
class AudioClip final : public Referable {
public:
    enum class State { Unloaded, Loading, Loaded, Failed };

    // Nothing is read before Load.
    AudioClip(std::string name, std::filesystem::path file);
    // From what ships, by its path there: "Quorbel/Audio/Plop". Its name is the last part.
    explicit AudioClip(std::string_view resource)
        : AudioClip(std::string(resource.substr(resource.rfind('/') + 1)),
                    Resources::File(resource).value_or(resource)) {}
    // Loaded from the start. One sample per channel and frame, -1..1.
    AudioClip(std::string name, std::vector<float> samples, int channels, int rate);
    ~AudioClip();

    const std::string& Name() const { return name; }
    State LoadState() const;
    // Starts reading on another thread; does nothing once that has begun. A failure is logged and stays.
    void Load();
    // Comes back when the clip is loaded (true) or has failed.
    bool LoadNow();

    // Of the loaded clip, zero before.
    int Channels() const;
    int Rate() const; // frames a second
    std::int64_t Frames() const;
    float Seconds() const;
    // The channels of a frame one after the other; empty unless loaded. Long files are decoded for it.
    std::vector<float> Samples() const;

    // For the mixer: the same sound at its rate, to be read from a frame on. None unless loaded.
    AudioFeed Playable(double frame) const;

    static void ResetStatics();

private:
    struct Content;

    std::string name;
    std::shared_ptr<Content> content; // shared with the thread that loads
};
