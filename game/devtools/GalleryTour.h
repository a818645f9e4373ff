#pragma once

#include "engine/base/Task.h"

#include <string>

// Photographs the widgets: toasts over the game, each page of the gallery, and a question. Then it quits.
// tour.png is followed by tour_4.png and so on.
namespace GalleryTour {
bool IsWanted(); // -norbleshotui
Task<> Run(std::string path, float delay);
} // namespace GalleryTour
