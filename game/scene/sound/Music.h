#pragma once

enum class MusicTrack { None, Lobby, Arena, Final, Podium };

namespace Music {
void Play(MusicTrack track, float fade = 1.2f); // seconds; nothing when it plays already
inline void Stop(float fade = 1.0f) { Play(MusicTrack::None, fade); }
MusicTrack Current();
// Lower for a while, under jingles and goals. 1 ends it.
void Duck(float level, float seconds);
// Quiet and dull behind an open window.
void SetMuffled(bool muffled);

// For tests: hears every call in place of the loudspeaker.
struct Output {
    virtual ~Output() = default;
    virtual void Play(MusicTrack track, float fade) = 0;
    virtual void Duck(float level, float seconds) = 0;
    virtual void SetMuffled(bool muffled) = 0;
};
void Attach(Output* output);
void ResetStatics();
} // namespace Music
