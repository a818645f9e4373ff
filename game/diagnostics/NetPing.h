#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>
#include <vector>

// How long the game's servers take to answer this player: the one for accounts and rooms once in a run, a game server
// during each match on it. Only for players who agreed to be counted.
namespace NetPing {
void Start();
void Tick(float seconds);

// Asks the server a few times; false when too few answers came.
Task<bool> MeasureApiAsync();
// A match that a server hosts, for its players.
void MatchStarted();
void MatchEnded();

std::string LastSummary();   // "api 48 ms (p95 61, https, 5 samples, wifi)"
std::string LastTransport(); // of the last answer to MeasureApiAsync

// Where the player is, roughly: "Europe/Istanbul" and "TR". Empty where the device does not tell.
std::string DeviceTimeZone();
std::string DeviceRegion();

// Inner steps.
double Quantile(const std::vector<double>& sorted, double share);
std::string ServerIdOf(std::string_view address); // "api.example:8080"; "-" for what is no plain address
std::string NetworkType();
void ResetStatics();
} // namespace NetPing
