#pragma once

#include <memory>

// Sound output. A device requests sound from the mixer as fast as it is heard.
class AudioDevice {
public:
    virtual ~AudioDevice() = default;

    // Opens the loudspeaker. Returns null and logs an error if there is none.
    static std::unique_ptr<AudioDevice> Open();
    // A device without output. Sounds still advance and end in time.
    static std::unique_ptr<AudioDevice> Silent();

    virtual void SetPaused(bool paused) = 0;
    virtual void Step() {} // called once a frame on the main thread
};
