#pragma once

#include "tools/sound/Recipe.h"

// The frequency in hertz of a note such as "c5" or "f#4", or 0 if it isn't a note.
double NoteHertz(std::string_view name);

// Adds a layer's notes to a sound. Effects ("room", "drive", "low", "high") are layers too: they change everything that
// was added before.
void PlayLayer(const Layer& layer, std::size_t variant, Chance& luck, Wave& sound);
