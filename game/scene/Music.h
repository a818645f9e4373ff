#pragma once

enum class MusicTrack { None, Lobby, Arena, Final, Podium };

namespace Music {
struct Output {
    virtual ~Output() = default;
    virtual void Play(MusicTrack track, float fade) = 0;
    virtual void Duck(float level, float seconds) = 0;
    virtual void SetMuffled(bool muffled) = 0;
};
void Attach(Output* output);

void Play(MusicTrack track, float fade = 1.2f); // nothing when it plays already
inline void Stop(float fade = 1.0f) { Play(MusicTrack::None, fade); }
MusicTrack Current();
// Lower for a while, under jingles and goals.
void Duck(float level, float seconds);
void SetMuffled(bool muffled);
void ResetStatics();
} // namespace Music
