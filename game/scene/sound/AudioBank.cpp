#include "game/scene/sound/AudioBank.h"

#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/store/Json.h"
#include "engine/store/Resources.h"

#include <algorithm>
#include <fmt/format.h>
#include <span>

namespace {
// clang-format off
constexpr std::string_view SfxNames[] = {
    "None", "UiTap", "UiBack", "TabSwitch", "ToggleOn", "ToggleOff", "PopupOpen", "PopupClose", "PageOpen",
    "PageClose", "Wipe", "ToastInfo", "ToastSuccess", "ToastWarning", "ToastError", "ToastReward", "Coin", "Gem",
    "Xp", "Purchase", "LevelUp", "Locked", "Join", "MatchFound", "Disconnect", "LogoLand", "BootReady", "Reveal",
    "Count", "Go", "Dash", "Bump", "BumpHard", "Burst", "WallBump", "Shield", "Splash", "SplashSmall", "Fall",
    "Respawn", "Eliminated", "Pop", "Win", "Lose", "RoundOver", "TimeUp", "SuddenDeath", "Overtime", "Pickup",
    "PickupBig", "Downpour", "Crack", "Crumble", "TileFall", "BombLit", "BombPass", "FuseTick", "Explosion",
    "Break", "ZoneMove", "ZoneYours", "ZoneContested", "GateOpen", "Finish", "Hurry", "Goal", "Whistle", "Shrink",
    "RingDrop", "AbilityBounce", "AbilityBlackHole", "AbilityIron", "AbilityPearl", "AbilityMeteor", "AbilityGold",
    "AbilityWater", "AbilityGeneric", "RouletteTick", "RouletteLand", "Stamp", "Podium", "Crown", "EggKivvy",
    "EggCrack", "HatchBurst", "RevealSting", "Merge", "ChestOpen", "HeroTap", "Celebrate", "Jump", "Land",
};
// clang-format on
static_assert(std::size(SfxNames) == SfxCount);
constexpr std::string_view TrackNames[] = {"None", "Lobby", "Arena", "Final", "Podium"};
constexpr std::string_view GroupNames[] = {"Music", "Sfx", "Ui"};

std::optional<int> Known(std::int64_t number, std::span<const std::string_view> names) {
    if (number < 0 || number >= static_cast<std::int64_t>(names.size())) return std::nullopt;
    return static_cast<int>(number);
}

// Finds an enum value by its name or number, given as text.
template <class Enum> std::optional<Enum> Named(const std::string& text, std::span<const std::string_view> names) {
    const auto found = std::find(names.begin(), names.end(), text);
    const std::optional<int> number =
        found != names.end() ? static_cast<int>(found - names.begin()) : Known(Parse::Int(text).value_or(-1), names);
    return number ? std::optional(static_cast<Enum>(*number)) : std::nullopt;
}

// Reads an enum value by its name, or by its number if the name is unknown.
template <class Enum>
Enum Which(const JsonValue& entry, std::string_view numberKey, std::span<const std::string_view> names) {
    if (const auto named = Named<Enum>(entry["Name"].Text(), names)) return *named;
    return static_cast<Enum>(Known(entry[numberKey].Int(), names).value_or(0));
}

std::unique_ptr<AudioClip> Clip(std::string_view folder, const std::string& name) {
    const std::string path = fmt::format("Quorbel/{}/{}.ogg", folder, name);
    return std::make_unique<AudioClip>(name, Resources::File(path).value_or(path));
}
} // namespace

std::string_view AudioBank::NameOf(MusicTrack track) { return TrackNames[static_cast<std::size_t>(track)]; }

std::unique_ptr<AudioBank> AudioBank::Load() {
    const std::optional<std::string> text = Resources::Text(ResourcePath);
    if (!text) return nullptr;
    const Result<JsonValue> read = Json::Parse(*text);
    if (!read) {
        Log::Error(fmt::format("[Quorbel] {}: {}", ResourcePath, read.Error()));
        return nullptr;
    }
    auto bank = std::make_unique<AudioBank>();
    bank->Mixer = (*read)["Mixer"].Text();
    bank->MusicGroup = Named<AudioGroup>((*read)["MusicGroup"].Text(), GroupNames).value_or(AudioGroup::Music);
    bank->SfxGroup = Named<AudioGroup>((*read)["SfxGroup"].Text(), GroupNames).value_or(AudioGroup::Sfx);
    bank->UiGroup = Named<AudioGroup>((*read)["UiGroup"].Text(), GroupNames);
    for (const JsonValue& item : (*read)["Sfx"].Items()) {
        SfxEntry& entry = bank->Sfx.emplace_back();
        entry.Id = Which<SfxId>(item, "Id", SfxNames);
        for (const JsonValue& clip : item["Clips"].Items()) entry.Clips.push_back(Clip("Sounds", clip.Text()));
        entry.Volume = static_cast<float>(item["Volume"].Number(1));
        entry.PitchCents = static_cast<float>(item["PitchCents"].Number());
        entry.Ui = item["Ui"].Bool();
        entry.Jingle = item["Jingle"].Bool();
    }
    for (const JsonValue& item : (*read)["Music"].Items()) {
        MusicEntry& entry = bank->Music.emplace_back();
        entry.Track = Which<MusicTrack>(item, "Track", TrackNames);
        if (const std::string clip = item["Clip"].Text(); !clip.empty()) entry.Clip = Clip("Music", clip);
        entry.Volume = static_cast<float>(item["Volume"].Number(1));
    }
    return bank;
}
