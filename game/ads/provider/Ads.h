#pragma once

#include "game/ads/provider/IAdsProvider.h"

#include <functional>
#include <memory>
#include <string_view>

// The door to advertisements: it chooses one provider and keeps him for the life of the program. It knows nothing of
// the game.
namespace Ads {
using Factory = std::function<std::unique_ptr<IAdsProvider>()>;
void RegisterProvider(Factory factory); // of a real one, before the start

// Once. Without keys, without a real provider, or when told so, advertisements are pretended.
void Start(const AdsOptions& options, bool forceMock);
void Tick(float dt);

IAdsProvider* Provider(); // none before the start
const AdsOptions& Options();
bool Started();
bool HasRealProvider();
bool IsMock();
std::string_view ProviderName(); // "-" without one
AdsStatus Status();
bool RewardedReady();
extern Event<> Changed; // the provider's status

void Log(std::string_view text);
void Warn(std::string_view text);
void ResetStatics();
} // namespace Ads
