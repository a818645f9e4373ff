#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>
#include <vector>

// Measures how fast servers respond to this player: the backend once per run, and a game server during each match on
// it. Only for players who have agreed to analytics.
namespace NetPing {
void Start();
void Tick(float seconds);

// Sends the backend a few requests. Returns false if too few were answered.
Task<bool> MeasureApiAsync();
// Call at the start and end of each match that is played on a game server.
void MatchStarted();
void MatchEnded();

std::string LastSummary();   // the last measurement as text, such as "api 48 ms (p95 61, https, 5 samples, wifi)"
std::string LastTransport(); // network protocol used by the last call of MeasureApiAsync()

// The player's approximate location, such as "Europe/Istanbul" and "TR". Empty if the device does not provide it.
std::string DeviceTimeZone();
std::string DeviceRegion();

// These helpers are public for tests only.
double Quantile(const std::vector<double>& sorted, double share);
// Short name of a server, such as "api.example:8080"; "-" if the address is not a plain host and port.
std::string ServerIdOf(std::string_view address);
std::string NetworkType();
void ResetStatics();
} // namespace NetPing
