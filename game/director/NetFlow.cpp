#include "game/director/NetFlow.h"

#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Random.h"
#include "game/core/BotRoster.h"
#include "game/core/Match.h"
#include "game/core/PlayerController.h"
#include "game/core/RoundManager.h"
#include "game/devtools/CaptureTours.h"
#include "game/diagnostics/NetPing.h"
#include "game/director/Stage.h"
#include "game/menu/MainMenu.h"
#include "game/net/match/NetLineup.h"
#include "game/net/match/NetLink.h"
#include "game/net/match/NetMatchClient.h"
#include "game/net/match/NetMatchHost.h"
#include "game/net/session/NetSession.h"
#include "game/online/rooms/Matchmaker.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/ModeCatalog.h"
#include "game/scene/sound/Music.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
using Flow = Stage::Flow;

// Reason for the end of a match that the host left; all other reasons come from NetSession.
constexpr std::string_view HostEnded = "ended";
} // namespace

NetFlow::NetFlow(Stage& stage) : stage(stage) {
    stage.Clearing.Add([this] { EndMatch(); });
}
NetFlow::~NetFlow() = default;

const NetMatchSetup* NetFlow::Setup() const {
    if (client) return &client->Setup();
    return host ? &host->Setup() : nullptr;
}

void NetFlow::Listen() {
    const Ref<const Referable> owner(stage);
    const auto heard = [owner](auto handler) {
        return [owner, handler](std::uint64_t, NetReader& message) {
            if (owner) handler(message);
        };
    };
    NetSession::Register(NetProtocol::Setup, heard([this](NetReader& message) { OnSetup(message); }));
    NetSession::Register(NetProtocol::End, heard([this](NetReader& message) { OnHostEnded(message.ReadInt()); }));
    NetSession::AcceptsPeers = [owner = Ref(stage)] { return owner && owner->AcceptsPeers(); };
    NetSession::Ended.Add(owner, [this](const std::string& reason) { OnSessionEnded(reason); });

    const auto tell = [this](std::string_view key) {
        return [this, key](const NetPeer& peer) {
            if (stage.InMenu() && !peer.IsLocal && !NetSession::IsDedicated())
                UiToasts::ShowKey(key, ToastKind::Info, {peer.DisplayName()});
        };
    };
    NetSession::PeerJoined.Add(owner, tell("net.toast_joined"));
    NetSession::PeerLeft.Add(owner, tell("net.toast_left"));
}

// How a network match starts

void NetFlow::StartHostMatch(const ModeDef& wanted, int wantedBots, std::string roomMatch) {
    if (!stage.InMenu() || !NetSession::IsHost()) return;
    leaversForfeit = wantedBots >= 0;
    NetMatchSetup setup =
        NetLineup::Build(NetLineup::Playable(&wanted), 0, wantedBots, NetSession::Peers(), NetSession::IsDedicated());
    setup.Generation = ++generation;
    setup.Match = std::move(roomMatch);
    Travel(setup, true);
}

void NetFlow::StartClientMatch(NetMatchSetup setup) {
    if (!NetSession::IsClient()) return;
    if (!stage.InMenu()) {
        pending = std::move(setup);
        return;
    }
    pending.reset();
    over.reset();
    generation = setup.Generation;
    Travel(setup, false);
}

void NetFlow::OnSetup(NetReader& message) {
    auto setup = NetRecord::Read<NetMatchSetup>(message);
    Log::Info(fmt::format("[Quorbel] Ağ: maç kurulumu alındı ({}, {} koltuk, nesil {}{})", setup.ModeId,
                          setup.Entries.size(), setup.Generation, setup.Match.empty() ? "" : ", maç " + setup.Match));
    if (const std::string misfit = Misfit(setup); !misfit.empty()) return Refuse(misfit);
    const bool leaves = stage.CurrentFlow() == Flow::Match && IsClient();
    StartClientMatch(std::move(setup));
    if (leaves) Leave(); // the host has started another match; Update joins it from the menu
}

std::string NetFlow::Misfit(const NetMatchSetup& setup) const {
    if (!Room.Awaited) return {};
    if (!Room.Match.empty() && !setup.Match.empty() && Room.Match != setup.Match)
        return fmt::format("match {} is not the room's {}", setup.Match, Room.Match);
    if (!Room.ModeId.empty() && Room.ModeId != setup.ModeId)
        return fmt::format("mode {} is not the room's {}", setup.ModeId, Room.ModeId);
    return {};
}

void NetFlow::Refuse(const std::string& misfit) {
    Log::Warning(fmt::format("[Quorbel] Oda: bu maç odanın maçı değil, katılınmıyor ({})", misfit));
    Log::Info("[RoomTest] rejected setup: " + misfit);
    pending.reset();
    if (stage.CurrentFlow() == Flow::Match && IsClient())
        Leave(); // leaving the match also ends the session
    else
        LeaveSession();
    RoomSession::MarkMissed();
    UiToasts::ShowKey("room.match_mismatch", ToastKind::Warning);
}

void NetFlow::Travel(const NetMatchSetup& setup, bool hosting) {
    stage.Travel(Flow::Match, [this, setup, hosting] {
        if (MainMenu* menu = MainMenu::Instance()) menu->Hide();
        Music::Play(MusicTrack::Arena, 0.5f);
        Build(setup, hosting);
        stage.Hud().Hidden = false;
    });
}

void NetFlow::Build(const NetMatchSetup& setup, bool hosting) {
    Random::Seed(static_cast<std::uint32_t>(setup.Seed)); // the same seed on all devices builds the same island
    stage.Mode = &NetLineup::Playable(ModeCatalog::Find(setup.ModeId));
    Match& match = stage.Open(stage.Mode->Kind);
    match.Online = true;
    match.Served = !hosting && std::ranges::none_of(NetSession::Peers(), &NetPeer::IsHost);
    match.Game()->Replica = !hosting;
    NetLineup::Spawn(match, setup, NetLink::OfSession(), hosting);
    for (std::size_t seat = 0; seat < match.Norbles.size(); ++seat) {
        const NetLineupEntry& entry = setup.Entries[seat];
        if (match.Norbles[seat] != match.Player())
            stage.Report.Meet({.NameKey = match.Norbles[seat]->NameKey, .Style = entry.Style, .Color = entry.Color});
    }
    stage.Controls().Body = match.Player();
    stage.MakeReportedRound().Replica = !hosting;
    stage.Begin();
    if (hosting) {
        MakeHost(setup, match);
    } else {
        client = std::make_unique<NetMatchClient>(setup, match, stage.World, NetLink::OfSession());
        NetPing::MatchStarted();
    }
    ShowHud(hosting, match.Player());

    bots = static_cast<int>(std::ranges::count_if(setup.Entries, &NetLineupEntry::IsBot));
    humans = static_cast<int>(setup.Entries.size()) - bots;
    Log::Info(fmt::format("[Quorbel] Ağ maçı kuruldu: {}, {} norble, {}, tohum {}", setup.ModeId, setup.Entries.size(),
                          hosting ? "ev sahibi" : "istemci", setup.Seed));
    Log::Info(fmt::format("[RoomTest] match lineup: mode={} humans={} bots={} role={} room={} match={}", setup.ModeId,
                          humans, bots, hosting ? "host" : "client", NetSession::JoinRoom, setup.Match));
}

void NetFlow::MakeHost(const NetMatchSetup& setup, Match& match) {
    host = std::make_unique<NetMatchHost>(setup, match, stage.World, NetLink::OfSession());
    host->ForfeitOnLeave = leaversForfeit;
    host->BotTookOver.Add([this](const NorbleBody& body) {
        stage.Hud().AddFeed(Loc::Format("net.feed_bot_takeover", {body.DisplayName()}));
    });
    host->PlayerForfeited.Add([this](const NorbleBody&) {
        if (stage.Round()->Competitors() < 2) stage.Hud().SetRestartVisible(false);
    });
}

void NetFlow::ShowHud(bool hosting, const NorbleBody* player) {
    HudView& hud = stage.Hud();
    hud.SetAbility(player ? player->Class : nullptr);
    hud.SetControlsVisible(player != nullptr);
    hud.Network = [this] {
        return HudView::NetworkFigures{host ? host->RemoteCount() + 1 : humans,
                                       static_cast<float>(NetSession::LocalRttMs())};
    };
    hud.SetNetwork(true, hosting);
    hud.SetRestartVisible(MayRestart());
    hud.SetRoomResults(Room.Awaited);
}

// What happens in every frame of a network match

void NetFlow::Drive(Match& match, float dt, float unscaledDt) {
    if (client) {
        for (const auto& bot : match.Bots) bot->Drive(dt); // with -autoplay, a bot plays for the player
        client->Tick(dt);
        match.Round()->Tick(dt, unscaledDt);
        return;
    }
    if (host) host->ApplyInputs(dt);
    match.Tick(dt, unscaledDt);
    if (host) host->Tick(dt);
}

void NetFlow::Update() {
    if (over && IsClient() && stage.CurrentFlow() == Flow::Match) LeaveOver();
    if (pending && stage.InMenu()) StartClientMatch(*std::exchange(pending, std::nullopt));
}

// How a network match ends

// The host has ended its match. If this message arrives during the screen wipe into the match, Update leaves the match
// once it is open.
void NetFlow::OnHostEnded(int ended) {
    if (pending && pending->Generation == ended) pending.reset();
    if (ended == generation) over = HostEnded;
}

void NetFlow::OnSessionEnded(const std::string& reason) {
    pending.reset();
    if (!host) over = reason;
    if (host && stage.CurrentFlow() == Flow::Match) UiToasts::ShowKey("net.toast_transport_lost", ToastKind::Error);
}

void NetFlow::LeaveOver() {
    RoundManager* const round = stage.Round();
    // If the winner is already known, players get their reward even though the host left early.
    if (round && round->Phase() == RoundPhase::Ending)
        round->NetApplyState(RoundPhase::Results, 0, round->TimeLeft(), round->PlayTime(), round->IsTimeUp(),
                             round->LastTimeUpAction());
    const bool wasDecided = round && round->Phase() == RoundPhase::Results;
    const std::string reason = *over;
    Leave();
    if (wasDecided || stage.CurrentFlow() == Flow::Match) return;
    if (reason == HostEnded)
        UiToasts::ShowKey("net.toast_host_ended");
    else if (reason == "kicked")
        UiPopups::Alert("net.kicked_title", "net.kicked_message");
    else
        UiPopups::Alert("net.lost_title", "net.lost_message");
}

void NetFlow::NotifyLeaving() {
    if (host) host->SendEnd();
    if (client && !over) client->SendLeave();
}

void NetFlow::EndMatch() {
    if (!IsOnline()) return;
    if (client) NetPing::MatchEnded();
    host.reset();
    client.reset();
    HudView& hud = stage.Hud();
    hud.SetNetwork(false, false);
    hud.Network = nullptr;
    hud.SetRestartVisible(true);
    hud.SetRoomResults(false);
}

void NetFlow::AfterLeaving() {
    if (NetSession::IsDedicated()) return;
    if (!Room.Awaited) {
        if (!Matchmaker::UsesDedicated()) return; // stay connected to the host, because it may start another match
        pending.reset();
        return Matchmaker::AfterMatch();
    }
    pending.reset();
    LeaveSession();
}

void NetFlow::LeaveSession() {
    Room = {};
    RoomSession::PlayedOnServer = false;
    NetSession::JoinMatch.clear();
    if (NetSession::IsActive() || NetSession::IsBusy()) NetSession::Stop();
    NetSession::RequiredRoom.clear();
}

// Test runs that host or join a match without anyone at the controls

bool NetFlow::IsWanted() { return CommandLine::Has("-nethost") || CommandLine::Value("-netjoin"); }

Task<> NetFlow::RunWanted() {
    // Seconds before hosting or joining, to join, and before the match starts.
    constexpr float Settling = 1.5f, JoinTimeout = 20, BeforeStart = 0.8f;
    co_await RealSeconds(Settling);
    while (!stage.InMenu()) co_await NextFrame();
    if (const auto address = CommandLine::Value("-netjoin")) {
        const bool joined = co_await NetSession::JoinDirectAsync(*address, JoinTimeout);
        Log::Info(fmt::format("[Quorbel] -netjoin {}: {}", *address,
                              joined ? "bağlandı" : fmt::format("başarısız ({})", NetSession::LastError())));
        if (!joined) UiToasts::ShowKey("net.join_failed", ToastKind::Error);
        co_return;
    }

    const auto number = [](std::string_view option, int usual, int most) {
        const auto value = Parse::Int(CommandLine::Value(option).value_or(""));
        return value && *value >= 0 && *value <= most ? *value : usual;
    };
    const int port = number("-netport", NetSession::DefaultPort, 65535);
    const auto peers = static_cast<std::size_t>(number("-netpeers", 1, NetSession::MaxPeers));
    const float wait = Parse::Float(CommandLine::Value("-netwait").value_or("")).value_or(25);
    const bool listens = co_await NetSession::HostDirectAsync(port, NetSession::MaxPeers - 1);
    Log::Info(fmt::format("[Quorbel] -nethost: {}", listens ? fmt::format("dinliyor :{}", port)
                                                            : fmt::format("başarısız ({})", NetSession::LastError())));
    if (!listens) co_return;
    const double deadline = Clock::RealTime() + wait;
    while (NetSession::RemotePeers().size() < peers && Clock::RealTime() < deadline) co_await NextFrame();
    co_await RealSeconds(BeforeStart);
    Log::Info(fmt::format("[Quorbel] -nethost: {} eş bağlı, maç başlıyor", NetSession::RemotePeers().size()));
    StartHostMatch(CaptureTours::ShotMode());
}
