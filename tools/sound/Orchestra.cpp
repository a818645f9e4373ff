#include "tools/sound/Orchestra.h"

#include <cmath>
#include <fluidsynth.h>
#include <fmt/format.h>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>

namespace {
constexpr double Before = 0.1, After = 5; // extra seconds: notes may start early, and the reverb rings on
constexpr int Block = 64;                 // frames; notes can start only at the beginning of a block

// Values of the MIDI pitch wheel (its centre and half a tone), and numbers of MIDI controllers.
constexpr int Unbent = 8192, HalfTone = 4096;
constexpr int VibratoWheel = 1, VolumeKnob = 7, PanKnob = 10, RoomKnob = 91, EchoKnob = 93;

// Commands for the synthesizer, sorted by their time in seconds.
using Messages = std::multimap<double, std::function<void(fluid_synth_t*)>>;

using Settings = std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)>;
using Synth = std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)>;

// Plays a note like a wind player: slides up into it, and adds a vibrato to long notes after a while.
void Breathe(const Score::Note& note, int channel, Messages& messages) {
    const auto turn = [&](double when, int value) {
        messages.insert({when, [=](fluid_synth_t* synth) { fluid_synth_cc(synth, channel, VibratoWheel, value); }});
    };
    constexpr double Slide = 0.07, Still = 0.22, Growing = 0.35; // seconds
    if (note.Slides)
        for (int step = 0; step <= 12; ++step) {
            const double away = 1 - step / 12.0;
            const int bend = Unbent - static_cast<int>(2 * HalfTone * 0.9 * away * away);
            messages.insert({note.Start + Slide * step / 12,
                             [=](fluid_synth_t* synth) { fluid_synth_pitch_bend(synth, channel, bend); }});
        }
    turn(note.Start, 0);
    for (int step = 1; step <= 8 && note.Length > Still + Growing * step / 8; ++step)
        turn(note.Start + Still + Growing * step / 8, 6 * step);
}
} // namespace

Wave Perform(const Score& score, const std::filesystem::path& soundFont) {
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    const Settings settings(new_fluid_settings(), delete_fluid_settings);
    const int channels = static_cast<int>((score.Band.size() + 15) / 16 * 16);
    fluid_settings_setint(settings.get(), "synth.midi-channels", channels);
    fluid_settings_setint(settings.get(), "synth.polyphony", 512);
    fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);
    fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
    fluid_settings_setnum(settings.get(), "synth.sample-rate", Rate);
    fluid_settings_setnum(settings.get(), "synth.gain", 0.4);
    fluid_settings_setnum(settings.get(), "synth.reverb.room-size", 0.55);
    fluid_settings_setnum(settings.get(), "synth.reverb.damp", 0.35);
    fluid_settings_setnum(settings.get(), "synth.reverb.level", 0.55);
    fluid_settings_setnum(settings.get(), "synth.reverb.width", 0.9);
    const Synth synth(new_fluid_synth(settings.get()), delete_fluid_synth);
    const int font = fluid_synth_sfload(synth.get(), soundFont.c_str(), 0);
    if (font == FLUID_FAILED) throw std::runtime_error(fmt::format("{} is no sound font", soundFont.string()));

    Messages messages;
    for (int channel = 0; channel < static_cast<int>(score.Band.size()); ++channel) {
        const Player& player = score.Band[static_cast<std::size_t>(channel)];
        const bool drums = player.Plays->IsDrum();
        fluid_synth_set_channel_type(synth.get(), channel, drums ? CHANNEL_TYPE_DRUM : CHANNEL_TYPE_MELODIC);
        if (fluid_synth_program_select(synth.get(), channel, font, player.Plays->Bank, player.Plays->Program)
            == FLUID_FAILED)
            throw std::runtime_error(fmt::format("{} has no {}", soundFont.string(), player.Plays->Name));
        const auto turn = [&](int knob, double value) {
            fluid_synth_cc(synth.get(), channel, knob, std::clamp(static_cast<int>(std::lround(value)), 0, 127));
        };
        turn(VolumeKnob, player.Volume);
        turn(PanKnob, 64 + player.Pan * 0.63);
        turn(RoomKnob, player.Room);
        turn(EchoKnob, 0);
    }
    for (const Score::Note& note : score.Notes) {
        const int channel = static_cast<int>(note.By);
        if (score.Band[note.By].Plays->Breathes) Breathe(note, channel, messages);
        messages.insert(
            {note.Start, [=](fluid_synth_t* player) { fluid_synth_noteon(player, channel, note.Key, note.Velocity); }});
        messages.insert(
            {note.Start + note.Length, [=](fluid_synth_t* player) { fluid_synth_noteoff(player, channel, note.Key); }});
    }

    const auto length = static_cast<std::size_t>(std::lround(score.Seconds * Rate));
    const auto early = static_cast<std::size_t>(Before * Rate);
    Wave round(length * 2);
    auto next = messages.begin();
    std::array<float, Block * 2> block;
    for (std::size_t frame = 0; frame < early + length + static_cast<std::size_t>(After * Rate); frame += Block) {
        const double now = static_cast<double>(frame) / Rate - Before;
        for (; next != messages.end() && next->first <= now; ++next) next->second(synth.get());
        fluid_synth_write_float(synth.get(), Block, block.data(), 0, 2, block.data(), 1, 2);
        for (std::size_t sample = 0; sample < block.size(); ++sample)
            round[(2 * (frame + length - early) + sample) % round.size()] += block[sample];
    }
    return round;
}
