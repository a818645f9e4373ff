#pragma once

enum class MusicTrack { None, Lobby, Arena, Final, Podium };

namespace Music {
// Starts a track with a fade in seconds; does nothing when it plays already.
void Play(MusicTrack track, float fade = 1.2f);
inline void Stop(float fade = 1.0f) { Play(MusicTrack::None, fade); }
MusicTrack Current();
// Makes the music quieter for a while, under jingles and goals. Level 1 ends that.
void Duck(float level, float seconds);
// Makes the music quiet and dull, while a popup is open.
void SetMuffled(bool muffled);

// A stand-in for tests that receives every call in place of the audio driver.
struct Output {
    virtual ~Output() = default;
    virtual void Play(MusicTrack track, float fade) = 0;
    virtual void Duck(float level, float seconds) = 0;
    virtual void SetMuffled(bool muffled) = 0;
};
void Attach(Output* output);
void ResetStatics();
} // namespace Music
