#pragma once

#include "game/ads/provider/IAdsProvider.h"

#include <functional>
#include <memory>
#include <string_view>

// Access to the advertisement provider. It is chosen once and kept until the program ends. This code is independent of
// the rest of the game.
namespace Ads {
using Factory = std::function<std::unique_ptr<IAdsProvider>()>;
void RegisterProvider(Factory factory); // registers a real advertisement provider; call before Start()

// Chooses and starts the provider. Call once. Uses test advertisements if `forceMock` is set, no real provider is
// registered, or there are no app keys.
void Start(const AdsOptions& options, bool forceMock);
void Tick(float dt);

IAdsProvider* Provider(); // the advertisement provider; null before Start()
const AdsOptions& Options();
bool Started();
bool HasRealProvider();
bool IsMock();
std::string_view ProviderName(); // the advertisement provider's name, "-" while there is none
AdsStatus Status();
bool RewardedReady();
extern Event<> Changed; // raised when the advertisement provider's status changes

void Log(std::string_view text);
void Warn(std::string_view text);
void ResetStatics();
} // namespace Ads
