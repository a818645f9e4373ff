#include "engine/render/ImageFile.h"
#include "tests/support/IslandScene.h"
#include "tests/support/Screen.h"

namespace {
struct Island : ScreenTest {
    Island() : ScreenTest(1600, 900) {}
};
} // namespace

TEST_F(Island, LooksLikeAMatch) {
    IslandScene island;
    const CanvasMesh* canvases[] = {&island.Plate};
    const Picture match = Draw(canvases);
    ImageFile::Save("/tmp/render/match.png", match).Detach();
    island.LookAtHorizon();
    ImageFile::Save("/tmp/render/horizon.png", Draw(canvases)).Detach();
    ImageFile::FinishSaving();
}
