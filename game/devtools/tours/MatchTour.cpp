/*
 * Photographs a match three times, 2.5 seconds apart after the tour's own delay.
 */
#include "game/devtools/tours/Tours.h"

Task<> Tours::Match(Tour tour) {
    co_await tour.Snap(tour.Delay, 1);
    co_await tour.Snap(2.5f, 2);
    co_await tour.Snap(2.5f, 3);
    co_await RealSeconds(1);
    co_await tour.End();
}
