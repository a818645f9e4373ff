/*
 * Holds the one set of quality settings in use, which ResetStatics returns to its defaults.
 */
#include "engine/render/RenderQuality.h"

#include "engine/base/Statics.h"

namespace {
RenderQuality current;
const Statics::Entry reset{&RenderQuality::ResetStatics};
} // namespace

RenderQuality& RenderQuality::Current() { return current; }
void RenderQuality::ResetStatics() { current = {}; }
