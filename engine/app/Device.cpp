#include "engine/app/Device.h"

#include "engine/base/Crypto.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/store/SettingsStore.h"
#include "engine/store/WholeFile.h"

#include <algorithm>
#include <fmt/format.h>
#include <optional>
#include <thread>

#include <sys/utsname.h>
#include <unistd.h>

namespace {
std::optional<DeviceFacts> known;

std::string FirstLine(const char* path) {
    const std::string text = WholeFile::Read(path).Text.value_or("");
    return std::string(Unicode::Trim(text.substr(0, std::min(text.find('\n'), text.find('\0')))));
}

// The name in a line such as PRETTY_NAME="Debian GNU/Linux 12 (bookworm)".
std::string Distribution() {
    const std::string text = WholeFile::Read("/etc/os-release").Text.value_or("");
    constexpr std::string_view Name = "PRETTY_NAME=\"";
    const std::size_t at = text.find(Name);
    if (at == std::string::npos) return {};
    const std::size_t from = at + Name.size();
    return text.substr(from, text.find('"', from) - from);
}

DeviceFacts Look() {
    utsname system{};
    uname(&system);
    DeviceFacts facts;
#ifdef __ANDROID__
    facts.Platform = "Android";
    facts.IsMobile = true;
#else
    facts.Platform = system.sysname;
#endif
    for (const char* path : {"/sys/devices/virtual/dmi/id/product_name", "/proc/device-tree/model"})
        if (facts.Model.empty()) facts.Model = FirstLine(path);
    if (facts.Model.empty()) facts.Model = system.machine;
    const std::string distribution = Distribution();
    facts.OperatingSystem =
        fmt::format("{}{}{} {}", distribution, distribution.empty() ? "" : ", ", system.sysname, system.release);
    facts.MemoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
    facts.Processors = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    facts.Version = QUORBEL_VERSION;
#ifndef NDEBUG
    facts.IsDevelopmentBuild = true;
#endif
    return facts;
}

DeviceFacts& Known() {
    if (!known) known = Look();
    return *known;
}

const Statics::Entry reset{&Device::ResetStatics};
} // namespace

const DeviceFacts& Device::Facts() { return Known(); }
void Device::SetGraphics(GraphicsFacts graphics) { Known().Graphics = std::move(graphics); }
void Device::SetFacts(DeviceFacts facts) { known = std::move(facts); }

std::string Device::UniqueId() {
    // The system's own id must not leave the device, so use a hash of it.
    if (const std::string machine = FirstLine("/etc/machine-id"); !machine.empty())
        return Crypto::Hex(Crypto::HmacSha256(machine, "Quorbel")).substr(0, 32);
    constexpr std::string_view Key = "Quorbel.DeviceId";
    if (!SettingsStore::Has(Key)) {
        SettingsStore::SetText(Key, Crypto::Guid());
        SettingsStore::Save();
    }
    return SettingsStore::Text(Key);
}

void Device::ResetStatics() { known.reset(); }
