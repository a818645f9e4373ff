#pragma once

#include "tools/sound/Recipe.h"

// Hertz of "c5" or "f#4", 0 when it is no note.
double NoteHertz(std::string_view name);

// Adds a layer's notes to a sound. What is no instrument but a treatment ("room", "drive", "low", "high")
// works on all layers above it.
//
// Every instrument knows: at, times, every or over, softer, pitch, ring or length, attack, volume, low, high, drive,
// spring (a wobble that calms down: waves a second), by (its cents), vibrato (waves a second), depth (its cents).
void PlayLayer(const Layer& layer, std::size_t variant, Chance& luck, Wave& sound);
