#pragma once

#include <string>

// What the player set his device to. Each is empty when the device does not tell.
namespace DeviceLocale {
std::string Language(); // "tr", "pt"; Chinese with its script: "zh-Hans", "zh-Hant"
std::string Region();   // "TR"
std::string TimeZone(); // "Europe/Istanbul"

// Tests choose: "pt-BR", or "" for a device that does not tell.
void Set(std::string code);
void ResetStatics();
} // namespace DeviceLocale
