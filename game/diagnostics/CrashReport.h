#pragma once

#include <string>
#include <vector>

// What a report tells of the game and the device it runs on.
struct CrashFacts {
    std::string Platform, Version, Device, System;
    std::string Locale;     // the game's language
    std::string PlayerHash; // empty while nobody plays
    double SessionSeconds = 0;
};

// One failure, as the game's server takes it.
struct CrashReport {
    std::string Kind; // "exception" or "abnormal_exit"
    std::string Message, Stack;
    std::string Screen;
    std::vector<std::string> Breadcrumbs; // the oldest first
    CrashFacts Facts;

    std::string ToJson() const;
};
