#include "engine/app/Browser.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"

#include <fmt/format.h>

namespace {
std::function<bool(const std::string&)> opener;

const Statics::Entry reset{&Browser::ResetStatics};
} // namespace

bool Browser::Open(const std::string& address) {
    // Addresses may come from a server. For anything but web pages, the system would start some other program.
    const bool isPage = address.starts_with("https://") || address.starts_with("http://");
    if (isPage && opener && opener(address)) return true;
    Log::Warning(fmt::format("[Browser] can't open \"{}\"", address));
    return false;
}

void Browser::OpenWith(std::function<bool(const std::string&)> newOpener) { opener = std::move(newOpener); }
void Browser::ResetStatics() { opener = nullptr; }
