/*
 * Tells the language, region and time zone as short codes from ICU. Language and Region both ask
 * Current, which prefers a code passed to Set over the device's own locale; the time zone comes
 * from the host in either case.
 */
#include "engine/base/DeviceLocale.h"

#include "engine/base/Statics.h"

#include <memory>
#include <optional>
#include <string_view>

#include <unicode/locid.h>
#include <unicode/timezone.h>

namespace {
std::optional<std::string> chosen;

icu::Locale Current() {
    if (!chosen) {
        const icu::Locale& device = icu::Locale::getDefault();
        // ICU presents the plain C locale as American English with the variant POSIX. The root
        // locale instead leaves language and region empty.
        return std::string_view(device.getVariant()) == "POSIX" ? icu::Locale::getRoot() : device; // no locale is set
    }
    UErrorCode status = U_ZERO_ERROR;
    return icu::Locale::forLanguageTag(*chosen, status);
}

const Statics::Entry reset{&DeviceLocale::ResetStatics};
} // namespace

std::string DeviceLocale::Language() {
    icu::Locale locale = Current();
    std::string language = locale.getLanguage();
    if (language != "zh" || (!*locale.getCountry() && !*locale.getScript())) return language;
    UErrorCode status = U_ZERO_ERROR;
    // Works out the script from the region: "zh-TW" gives "zh-Hant" and "zh-CN" gives "zh-Hans". A
    // script that is already there stays.
    locale.addLikelySubtags(status);
    return language + "-" + locale.getScript();
}

std::string DeviceLocale::Region() { return Current().getCountry(); }

std::string DeviceLocale::TimeZone() {
    const std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::detectHostTimeZone());
    icu::UnicodeString id;
    std::string text;
    // An unknown zone gives an empty text.
    return zone && *zone != icu::TimeZone::getUnknown() ? zone->getID(id).toUTF8String(text) : text;
}

void DeviceLocale::Set(std::string code) { chosen = std::move(code); }
void DeviceLocale::ResetStatics() { chosen.reset(); }
