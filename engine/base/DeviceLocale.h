#pragma once

#include <string>

// Language, region and time zone of the player's device. Each is empty when the device does not tell.
namespace DeviceLocale {
std::string Language(); // language code such as "tr" or "pt"; Chinese with its script: "zh-Hans", "zh-Hant"
std::string Region();   // region code such as "TR"
std::string TimeZone(); // time zone such as "Europe/Istanbul"

// For tests: replaces the device's language with a code such as "pt-BR", or "" for a device that does not tell.
void Set(std::string code);
void ResetStatics();
} // namespace DeviceLocale
