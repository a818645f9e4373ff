#pragma once

// Static services clear their state between tests. A service names its reset function once,
// next to its state:
//     static const Statics::Entry reset{&Loc::ResetStatics};
namespace Statics {
struct Entry {
    explicit Entry(void (*reset)());
};
// Runs every reset function, the last registered first.
void ResetAll();
} // namespace Statics
