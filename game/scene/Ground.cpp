#include "game/scene/Ground.h"

Quat Ground::Flat() {
    static const Quat flat = Euler(90, 0, 0);
    return flat;
}

int SortOrder::ForY(float planeY) { return NorbleBase - 4 * RoundToInt(Clamp(planeY, -20, 20) * 40); }
