#pragma once

#include <memory>

// Who asks the mixer for sound, as fast as it is heard.
class AudioDevice {
public:
    virtual ~AudioDevice() = default;

    // The loudspeaker. None, with a line in the log, where there is none.
    static std::unique_ptr<AudioDevice> Open();
    // Nobody hears it, but sounds move on and end all the same.
    static std::unique_ptr<AudioDevice> Silent();

    virtual void SetPaused(bool paused) = 0;
    virtual void Step() {} // once a frame, on the main thread
};
