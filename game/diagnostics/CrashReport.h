#pragma once

#include <string>
#include <vector>

// Information about the game, the device and the session in a crash report.
struct CrashFacts {
    std::string Platform, Version, Device, System;
    std::string Locale;     // language chosen in the game
    std::string PlayerHash; // anonymous id of the player; empty if there is no profile
    double SessionSeconds = 0;
};

// A crash report as sent to the game's server.
struct CrashReport {
    std::string Kind; // kind of report: "exception" or "abnormal_exit"
    std::string Message, Stack;
    std::string Screen;
    std::vector<std::string> Breadcrumbs; // the player's last actions, oldest first
    CrashFacts Facts;

    std::string ToJson() const;
};
