#include "game/ads/provider/Ads.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"
#include "game/ads/provider/MockAds.h"

#include <fmt/format.h>

Event<> Ads::Changed;

namespace {
class AdsRunner final : public Component {
public:
    void Update() override { Ads::Tick(Clock::UnscaledDelta()); }
};

struct State {
    std::unique_ptr<IAdsProvider> Provider;
    AdsOptions Options;
    Ref<AdsRunner> Runner;
} state;
Ads::Factory realFactory;
const Statics::Entry reset{&Ads::ResetStatics};

std::unique_ptr<IAdsProvider> MakeReal() {
    try {
        return realFactory();
    } catch (const std::exception& error) {
        Ads::Warn(fmt::format("Reklam sağlayıcısı oluşturulamadı: {}", error.what()));
        return nullptr;
    }
}
} // namespace

void Ads::RegisterProvider(Factory factory) { realFactory = std::move(factory); }

void Ads::Start(const AdsOptions& options, bool forceMock) {
    if (state.Provider) return;
    state.Options = options;
    const bool hasKeys = !options.AppKeyAndroid.empty() || !options.AppKeyIos.empty();
    if (!forceMock && realFactory && hasKeys) state.Provider = MakeReal();
    if (!state.Provider) state.Provider = std::make_unique<MockAds>();
    state.Provider->StatusChanged.Add([] { Changed(); });
    if (!state.Runner) state.Runner = SceneObject::Create("AdsRunner").Add<AdsRunner>();
    try {
        state.Provider->Initialize(state.Options);
    } catch (const std::exception& error) {
        Warn(fmt::format("{} başlatılamadı: {}", state.Provider->Name(), error.what()));
    }
    Changed();
}

void Ads::Tick(float dt) {
    if (state.Provider) state.Provider->Tick(dt);
}

IAdsProvider* Ads::Provider() { return state.Provider.get(); }
const AdsOptions& Ads::Options() { return state.Options; }
bool Ads::Started() { return state.Provider != nullptr; }
bool Ads::HasRealProvider() { return bool(realFactory); }
bool Ads::IsMock() { return state.Provider && state.Provider->IsMock(); }
std::string_view Ads::ProviderName() { return state.Provider ? state.Provider->Name() : "-"; }
AdsStatus Ads::Status() { return state.Provider ? state.Provider->Status() : AdsStatus::NotStarted; }
bool Ads::RewardedReady() { return Status() == AdsStatus::Ready && state.Provider->RewardedReady(); }

void Ads::Log(std::string_view text) { Log::Info(fmt::format("[Quorbel.Ads] {}", text)); }
void Ads::Warn(std::string_view text) { Log::Warning(fmt::format("[Quorbel.Ads] {}", text)); }

void Ads::ResetStatics() {
    if (state.Provider) {
        try {
            state.Provider->Shutdown();
        } catch (...) {
            // Ignore a failing shutdown: the provider is destroyed anyway.
        }
    }
    state = {};
    Changed.Clear();
}
