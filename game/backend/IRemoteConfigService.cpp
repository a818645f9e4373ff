/*
 * Converts the text that Find() returns into typed settings, using the fallback when the key is
 * missing or when a number or boolean can't be parsed.
 */
#include "game/backend/IRemoteConfigService.h"

#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"

std::string IRemoteConfigService::GetString(std::string_view key, std::string_view fallback) const {
    const std::string* text = Find(key);
    // A value that exists but is empty is returned as it is; the fallback covers only a null
    // result.
    return text ? *text : std::string(fallback);
}

int IRemoteConfigService::GetInt(std::string_view key, int fallback) const {
    const std::string* text = Find(key);
    return text ? Parse::Int(*text).value_or(fallback) : fallback;
}

float IRemoteConfigService::GetFloat(std::string_view key, float fallback) const {
    const std::string* text = Find(key);
    return text ? Parse::Float(*text).value_or(fallback) : fallback;
}

bool IRemoteConfigService::GetBool(std::string_view key, bool fallback) const {
    const std::string* text = Find(key);
    if (!text) return fallback;
    // Trimming and lowercasing make " TRUE " count as true, while "2" matches neither list and
    // yields the fallback.
    const std::string word = Unicode::ToLower(Unicode::Trim(*text));
    if (word == "1" || word == "true" || word == "yes" || word == "on") return true;
    if (word == "0" || word == "false" || word == "no" || word == "off") return false;
    return fallback;
}
