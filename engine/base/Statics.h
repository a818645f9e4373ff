#pragma once

// Resets the static state of services between tests. A service registers its reset function once, next to its state:
//     static const Statics::Entry reset{&Loc::ResetStatics};
namespace Statics {
struct Entry {
    explicit Entry(void (*reset)());
};
// Calls every reset function, the last registered one first.
void ResetAll();
} // namespace Statics
