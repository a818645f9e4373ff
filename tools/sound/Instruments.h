#pragma once

#include "tools/sound/Recipe.h"

// Hertz of "c5" or "f#4", 0 when it is no note.
double NoteHertz(std::string_view name);

// Adds a layer's notes to a sound. What is no instrument but a treatment ("room", "drive", "low", "high")
// works on all layers above it.
void PlayLayer(const Layer& layer, std::size_t variant, Chance& luck, Wave& sound);
