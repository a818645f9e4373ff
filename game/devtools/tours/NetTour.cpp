#include "engine/base/Log.h"
#include "game/devtools/tours/NetMatchPictures.h"
#include "game/devtools/tours/Tours.h"

#include <fmt/format.h>

// A network match as seen on one device. It is started with -nethost or -netjoin.
Task<> Tours::Net(Tour tour) {
    co_await NetMatchPictures::AwaitMatch(60);
    co_await tour.Snap(1.4f);
    co_await NetMatchPictures::Take(tour, 4);
    co_await RealSeconds(1.5f);
    Log::Info(fmt::format("[Quorbel] Ağ turu bitti ({} kare)", tour.ShotCount()));
    co_await tour.End();
}
