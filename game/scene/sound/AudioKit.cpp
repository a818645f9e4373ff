/*
 * Holds the one sound bank and the one audio driver that the rest of the game shares, and connects
 * them to the game's events. Init loads the bank, builds the driver, indexes the playable entries,
 * starts loading the effects and subscribes to changes of settings, wallet and popups. After that,
 * callers look up entries through the index and pick clips from them. Without a bank the index
 * stays empty, so lookups give null, and the volume settings are not sent.
 */
#include "game/scene/sound/AudioKit.h"

#include "engine/audio/AudioListener.h"
#include "engine/audio/WavFile.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "game/player/GameSettings.h"
#include "game/player/PlayerWallet.h"
#include "game/scene/sound/AudioDriver.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr int NoPick = -1;

// Sfx and Music point into the vectors of Bank, so those must not grow or be replaced once
// IndexBank has run.
struct State {
    std::unique_ptr<AudioBank> Bank;
    Ref<AudioDriver> Driver;
    // The sounds that can be played: one entry per effect and per music track, in the bank's order.
    std::vector<const AudioBank::SfxEntry*> Sfx;
    std::vector<const AudioBank::MusicEntry*> Music;
    // Indexed by SfxId: the variant played last, or NoPick. It can't start at 0, which is the
    // first variant.
    std::array<int, SfxCount> LastPick;
    bool Muted = false, Failed = false;

    State() { LastPick.fill(NoPick); }
};
State state;
const Statics::Entry reset{&AudioKit::ResetStatics};

// The member pointer names the field to compare, so that one search serves effects and music.
// Gives null when nothing matches.
template <class Entry, class Id> const Entry* Find(const std::vector<const Entry*>& index, Id Entry::* which, Id id) {
    const auto found =
        std::find_if(index.begin(), index.end(), [&](const Entry* entry) { return entry->*which == id; });
    return found == index.end() ? nullptr : *found;
}

// Adds an entry to the index. It replaces an earlier entry for the same sound.
template <class Entry, class Id> void Index(const Entry& entry, Id Entry::* which, std::vector<const Entry*>& index) {
    if (entry.*which == Id::None) return;
    // The later entry takes over the place of the earlier one: A, B, A2 for the same sound as A
    // gives A2, B.
    const auto same =
        std::find_if(index.begin(), index.end(), [&](const Entry* other) { return other->*which == entry.*which; });
    if (same == index.end())
        index.push_back(&entry);
    else
        *same = &entry;
}

// Entries without a clip are left out. PickClip relies on this, and an empty duplicate can't
// displace a playable entry.
void IndexBank() {
    std::size_t clips = 0;
    for (const AudioBank::SfxEntry& entry : state.Bank->Sfx)
        if (!entry.Clips.empty()) Index(entry, &AudioBank::SfxEntry::Id, state.Sfx);
    for (const AudioBank::MusicEntry& entry : state.Bank->Music)
        if (entry.Clip) Index(entry, &AudioBank::MusicEntry::Track, state.Music);
    // Counted from the finished index, so that clips of replaced entries are not included.
    for (const AudioBank::SfxEntry* entry : state.Sfx) clips += entry->Clips.size();
    Log::Info(fmt::format("[Quorbel] Ses bankası yüklendi: {} efekt ({} klip), {} müzik, mixer {}", state.Sfx.size(),
                          clips, state.Music.size(), state.Bank->Mixer.empty() ? "yok" : state.Bank->Mixer));
}

// Loads all effects on another thread, so that none starts late. The first Ref to a clip allocates memory, so create it
// here and not during play.
void LoadEffects() {
    // Music is not loaded here; its clips load when a track is requested or in WaitReady.
    for (const AudioBank::SfxEntry* entry : state.Sfx)
        for (const auto& clip : entry->Clips) Ref<AudioClip>(*clip)->Load();
}

// Any currency that goes down counts as a purchase; gains make no sound here.
void OnWalletChanged(Currency, int before, int after) {
    if (after < before) Sfx::Play(SfxId::Purchase);
}
} // namespace

void AudioKit::Init(SceneObject& parent) {
    // A second call must not build another driver or subscribe to the events twice.
    if (state.Driver) return;
    state.Muted = CommandLine::Has("-nosound") || CommandLine::Has("-server");
    if (state.Muted) AudioMixer::SetListenerVolume(0);
    // Must come before Build, which asks SfxGroup for the bank's mixer group.
    state.Bank = AudioBank::Load();

    SceneObject& object = SceneObject::Create("Audio", &parent);
    AudioDriver& driver = object.Add<AudioDriver>();
    state.Driver = driver;
    if (!Scene::FindFirst<AudioListener>()) object.Add<AudioListener>();
    driver.Build(state.Bank.get());

    state.Failed = !state.Bank;
    if (state.Failed) {
        Log::Error("[Quorbel] Ses bankası bulunamadı: Resources/Quorbel/AudioBank (Quorbel > Ses Bankasını Oluştur)");
    } else {
        IndexBank();
        // Dump walks the index, so it has to follow IndexBank. It works when muted too, since it
        // loads the clips itself.
        if (const auto folder = CommandLine::Value("-audiodump"); folder && !folder->empty()) Dump(*folder);
        if (!state.Muted) LoadEffects();
    }
    ApplySettings();
    GameSettings::Changed.Add(driver, ApplySettings);
    PlayerWallet::Changed.Add(driver, OnWalletChanged);
    UiFeedback::Tapped.Add(driver, [] { Sfx::Play(SfxId::UiTap); });
    UiPopups::StackChanged.Add(driver, [] { Music::SetMuffled(UiPopups::AnyOpen()); });
}

// Before Init, both Ready and Failed are false, which tells a sound system that has not started
// from one without a bank.
bool AudioKit::Ready() { return state.Bank != nullptr; }
bool AudioKit::Failed() { return state.Failed; }
bool AudioKit::Muted() { return state.Muted; }
AudioDriver* AudioKit::Driver() { return state.Driver.Get(); }
AudioGroup AudioKit::SfxGroup() { return state.Bank ? state.Bank->SfxGroup : AudioGroup::Sfx; }
AudioGroup AudioKit::UiGroup() { return state.Bank ? state.Bank->UiGroup.value_or(SfxGroup()) : AudioGroup::Ui; }

const AudioBank::SfxEntry* AudioKit::Entry(SfxId id) { return Find(state.Sfx, &AudioBank::SfxEntry::Id, id); }
const AudioBank::MusicEntry* AudioKit::MusicEntry(MusicTrack track) {
    return Find(state.Music, &AudioBank::MusicEntry::Track, track);
}
AudioClip* AudioKit::MusicClip(MusicTrack track) {
    const AudioBank::MusicEntry* entry = MusicEntry(track);
    return entry ? entry->Clip.get() : nullptr;
}

// The entry needs at least one clip, as those from Entry() have.
AudioClip& AudioKit::PickClip(const AudioBank::SfxEntry& entry) {
    const int count = static_cast<int>(entry.Clips.size());
    if (count == 1) return *entry.Clips.front();
    int& last = state.LastPick[static_cast<std::size_t>(entry.Id)];
    // After the first time, it draws from one number fewer and skips the last pick. With 4 clips
    // and last = 1, it draws 0, 1 or 2; 0 stays, while 1 and 2 become 2 and 3.
    int pick = Random::Range(0, last == NoPick ? count : count - 1);
    if (last != NoPick && pick >= last) ++pick;
    last = pick;
    return *entry.Clips[static_cast<std::size_t>(pick)];
}

void AudioKit::ApplySettings() {
    if (!state.Bank || state.Bank->Mixer.empty()) return;
    const float music = GameSettings::Music() && !state.Muted ? GameSettings::MusicVolume() : 0;
    const float effects = GameSettings::SoundEffects() && !state.Muted ? GameSettings::SfxVolume() : 0;
    AudioMixer::SetParameter("MusicVolume", LinearToDb(music));
    AudioMixer::SetParameter("SfxVolume", LinearToDb(effects));
    // The user interface has no setting of its own and follows the effects.
    AudioMixer::SetParameter("UiVolume", LinearToDb(effects));
}

float AudioKit::LinearToDb(float level) {
    // The logarithm of 0 is minus infinity, so the lowest levels go straight to Silence. A level
    // of 1 gives 0 dB, 0.5 about -6 dB.
    return level <= 0.0001f ? AudioMixer::Silence : std::max(20 * std::log10(level), AudioMixer::Silence);
}

// Checks once per frame. It ends at once when the bank has no lobby track, and also when loading
// fails, because the state is then no longer Loading.
Task<> AudioKit::WaitReady(float timeout) {
    const double limit = Clock::RealTime() + static_cast<double>(timeout);
    Ref<AudioClip> music = MusicClip(MusicTrack::Lobby);
    if (music) music->Load();
    while (!Failed() && music && music->LoadState() == AudioClip::State::Loading && Clock::RealTime() < limit)
        co_await NextFrame();
}

void AudioKit::Dump(const std::filesystem::path& folder) {
    int count = 0;
    // An error ends the dump with a warning, so that Init can carry on. Files written before it
    // remain.
    try {
        std::filesystem::create_directories(folder);
        // WriteWav's result adds 1 for a written file and 0 for a skipped one.
        for (const AudioBank::SfxEntry* entry : state.Sfx)
            for (const auto& clip : entry->Clips)
                count += WriteWav(clip.get(), folder / fmt::format("sfx_{}.wav", clip->Name()));
        for (const AudioBank::MusicEntry* entry : state.Music)
            count += WriteWav(entry->Clip.get(), folder / fmt::format("music_{}.wav", AudioBank::NameOf(entry->Track)));
        Log::Info(fmt::format("[Quorbel] Ses dökümü yazıldı: {} ({} klip)", folder.string(), count));
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("[Quorbel] Ses dökümü yazılamadı: {}", error.what()));
    }
}

bool AudioKit::WriteWav(AudioClip* clip, const std::filesystem::path& file) {
    if (!clip || !clip->LoadNow()) return false;
    WavFile::Write(file, clip->Samples(), clip->Channels(), clip->Rate());
    return true;
}

// Drops the bank together with the pointers into it, and the constructor sets all picks back to
// NoPick.
void AudioKit::ResetStatics() { state = {}; }
