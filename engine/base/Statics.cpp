/*
 * Collects reset functions as entries are constructed, and runs them from a copy of the list.
 */
#include "engine/base/Statics.h"

#include <vector>

namespace {
// Created on first use, so entries can register during static initialisation in any file order.
std::vector<void (*)()>& Resets() {
    static std::vector<void (*)()> resets;
    return resets;
}
} // namespace

Statics::Entry::Entry(void (*reset)()) { Resets().push_back(reset); }

void Statics::ResetAll() {
    const auto resets = Resets();
    for (auto reset = resets.rbegin(); reset != resets.rend(); ++reset) (*reset)();
}
