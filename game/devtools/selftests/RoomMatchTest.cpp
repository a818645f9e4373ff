/*
 * Runs one side of an online match test between two processes, as host or guest depending on the
 * command line. RoomTestRoutine owns the test object, logs the result and quits; RoomTestAsync
 * waits for the sign-in, runs Play and then CleanUp, even if Play fails. The two sides find each
 * other through an id file in a shared folder, and after that through the room. Play enters the
 * room with Invite, Accept or MeetAgain before each PlayMatch. Need ends the run by throwing
 * GivenUp, while Fail notes a reason in `failure` and lets the current game finish.
 */
#include "game/devtools/selftests/RoomMatchTest.h"

#include "engine/app/Application.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "engine/store/Files.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/devtools/selftests/Until.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/NetFlow.h"
#include "game/hud/ScreenWipe.h"
#include "game/menu/MainMenu.h"
#include "game/net/match/NetMatchSetup.h"
#include "game/net/session/NetSession.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiPopup.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <stdexcept>

namespace {
using Flow = GameBootstrap::Flow;

constexpr int FailedExitCode = 4, MostGames = 6;
constexpr std::size_t OpenSeats = 2;

// Timeouts and pauses in seconds.
constexpr float ForSignIn = 60, ForFriend = 120, ForRoom = 60, ForReady = 90, ForStart = 90, ForMatch = 120,
                ForResults = 300, ForMenu = 40, ForPlay = 30;
constexpr float BeforeStart = 0.8f, BeforeForfeit = 6, HostLooksAtResults = 5, GuestLooksAtResults = 1.5f;
constexpr float BeforeDeleting = 1.5f, LastWait = 0.5f;

// Thrown when the test can't continue.
struct GivenUp final : std::runtime_error {
    using runtime_error::runtime_error;
};

std::string_view Truth(bool value) { return value ? "True" : "False"; }

// Uses the flow's numeric value as an index, so the names must stay in the order of
// GameBootstrap::Flow. A new flow needs an entry here, or the read goes past the end of the array.
std::string_view FlowName(Flow flow) {
    constexpr std::string_view names[] = {"Boot", "Menu", "Transition", "Match"};
    return names[static_cast<std::size_t>(flow)];
}

// A value from the room's shared data.
std::string RoomValue(std::string_view key) {
    // The dash means that there is no room at all. An empty value inside a room stays empty unless
    // the caller adds OrDash.
    const LobbyInfo* room = RoomSession::Current();
    return room ? room->Get(key) : "-";
}

std::string OrDash(std::string text) { return text.empty() ? "-" : text; }
// Asks for a second member as well, so a host who is alone and ready doesn't count as complete.
bool IsComplete() { return RoomSession::Members().size() > 1 && RoomSession::AllReady(); }
bool IsWaitingInRoom() { return RoomSession::InRoom() && !RoomSession::IsStarting(); }

// Whether the menu is done with the last match's rewards. Closes the level-up popups, which would wait for the player.
bool IsFree() {
    const MainMenu* menu = MainMenu::Instance();
    const bool isBusy = menu && menu->Busy();
    // The call that closes the popups still returns false. Callers poll this through Until, so a
    // later call sees whether the menu has finished.
    if (isBusy) UiPopups::CloseAll();
    return !isBusy && !ScreenWipe::Running();
}

// Removes one leading '=' from a name key: "=Player" becomes "Player", and a key without it stays
// as it is.
std::string PlainName(std::string_view key) { return std::string(key.starts_with('=') ? key.substr(1) : key); }
} // namespace

// Options

bool RoomMatchTest::IsWanted() { return CommandLine::Value("-roomtest") && !GameBootstrap::IsDedicatedServer(); }

// Any value other than "host" means guest, here and in the constructor. The two must agree, or a
// side would run with the other side's profile.
std::string RoomMatchTest::ProfileSlot() {
    return CommandLine::Value("-roomtest") == "host" ? "roomtest_host" : "roomtest_guest";
}

// A missing or unreadable number gives 1, and the result is kept within 1 to 6, so Modes has at
// least one entry to fill.
int RoomMatchTest::Games() {
    return std::clamp(Parse::Int(CommandLine::Value("-roomtestgames").value_or("")).value_or(1), 1, MostGames);
}

// Returns exactly `games` entries. With "sumo,race" and 3 games, the first pass takes "sumo" and
// moves `begin` to 5. The second takes "race" and leaves `begin` there because no comma follows,
// so the third takes "race" again. Entries beyond the number of games are ignored. The plural
// option wins over -roomtestmode.
std::vector<std::string> RoomMatchTest::Modes(int games) {
    const auto several = CommandLine::Value("-roomtestmodes");
    const std::string wanted = several ? *several : CommandLine::Value("-roomtestmode").value_or("sumo");
    std::vector<std::string> modes;
    for (std::size_t begin = 0; modes.size() < static_cast<std::size_t>(games);) {
        const std::size_t comma = std::min(wanted.find(',', begin), wanted.size());
        modes.emplace_back(Unicode::Trim(wanted.substr(begin, comma - begin)));
        if (comma < wanted.size()) begin = comma + 1; // when the list is too short, its last mode is repeated
    }
    return modes;
}

RoomMatchTest::RoomMatchTest(GameBootstrap& director)
    : director(director),
      isHost(CommandLine::Value("-roomtest") == "host"),
      role(isHost ? "host" : "guest"),
      folder(CommandLine::Value("-roomtestdir").value_or((Files::PersistentFolder() / "roomtest").string())),
      games(Games()),
      modes(Modes(games)) {}

// The run

Task<> RoomMatchTest::RoomTestRoutine(GameBootstrap& director) {
    // The test object lives in this coroutine until the end, which keeps `this` valid in the
    // lambdas that the steps hand to Until.
    RoomMatchTest test(director);
    std::optional<std::string> failure;
    try {
        failure = co_await test.RoomTestAsync();
    } catch (const std::exception& error) {
        failure = fmt::format("exception {}", error.what());
    }
    RoomTestLog("RESULT: " + (failure ? fmt::format("FAIL ({})", *failure) : "PASS"));
    // Leaves half a second between the result line and the exit.
    co_await RealSeconds(LastWait);
    Application::Quit(failure ? FailedExitCode : 0);
}

Task<std::optional<std::string>> RoomMatchTest::RoomTestAsync() {
    RoomTestLog(
        fmt::format("start role={} api={} dir={} games={}", role, ApiClient::BaseUrl(), folder.string(), games));
    // A guest id from an earlier run would satisfy the host's wait in Invite and send the invite
    // to an old account. Each side removes its own file before it waits for the sign-in.
    if (const Result<> gone = Files::Delete(IdFile(role)); !gone)
        co_return "id file: " + gone.Error(); // left over from an earlier run
    const auto isSignedIn = [this] {
        return director.InMenu() && OnlineServices::IsOnline() && !OnlineServices::PlayerId().empty();
    };
    if (!co_await Until(isSignedIn, ForSignIn)) co_return "not signed in to the API";

    // A catch block can't contain co_await, so an unexpected exception is stored here, CleanUp
    // runs, and the exception is thrown again afterwards for RoomTestRoutine to report. GivenUp
    // needs no such detour, because its text becomes the result.
    std::exception_ptr trouble;
    try {
        co_await Play();
    } catch (const GivenUp& reason) {
        failure = reason.what();
    } catch (...) {
        trouble = std::current_exception();
    }
    try {
        co_await CleanUp();
    } catch (...) {
        // A failed cleanup is logged but doesn't turn a pass into a failure.
        RoomTestLog("cleanup failed: " + OnlineServices::Message(std::current_exception()));
    }
    if (trouble) std::rethrow_exception(trouble);
    co_return failure;
}

Task<> RoomMatchTest::Play() {
    me = OnlineServices::PlayerId();
    // The guest's file is the signal the host waits for in Invite, so it is written after the
    // sign-in, when the id is known.
    if (const Result<> written = Files::WriteNow(IdFile(role), me); !written) throw std::runtime_error(written.Error());
    RoomTestLog("account " + me);
    // Fail doesn't throw, so this condition is what stops the run after a game with a noted
    // failure.
    for (game = 1; game <= games && !failure; ++game) {
        prefix = games > 1 ? fmt::format("game {}: ", game) : "";
        if (game > 1)
            co_await MeetAgain();
        else if (isHost)
            co_await Invite();
        else
            co_await Accept();
        // The host alone starts the match. The guest goes straight to PlayMatch and waits there
        // until the start reaches it.
        if (isHost) {
            co_await RealSeconds(BeforeStart);
            co_await RoomSession::StartAsync();
        }
        co_await PlayMatch();
    }
}

// Turns a timeout into the end of the run. `otherwise` is called after the timeout, so its text
// can describe the state at that moment. Steps that may time out without harm call Until directly.
Task<> RoomMatchTest::Need(std::function<bool()> condition, float seconds, std::function<std::string()> otherwise) {
    if (!co_await Until(condition, seconds)) throw GivenUp(otherwise());
}

// Entering the room

Task<> RoomMatchTest::Invite() {
    const auto guestFile = IdFile("guest");
    co_await Need([guestFile] { return Files::Exists(guestFile); }, ForFriend,
                  [] { return std::string("the guest never signed in"); });
    // The file holds nothing but the account id. If it can't be read, the id is empty and the
    // invite is tried with that.
    const FileText written = Files::Read(guestFile);
    const std::string guest(Unicode::Trim(written.Text.value_or("")));

    RoomCreateOptions options = RoomSession::DefaultOptions();
    // Keeps seats 0 and 1 and locks the rest, so that nothing but the two test accounts takes
    // part. The options must have at least two seats, or the start of the range lies past its end.
    std::fill(options.Seats.begin() + OpenSeats, options.Seats.end(), std::string(LobbySeat::Locked));
    if (!co_await RoomSession::CreateAsync(options)) throw GivenUp("could not create the room");
    co_await RoomSession::SetModeAsync(modes.front());
    RoomTestLog(
        fmt::format("room created code={} mode={} seats={}", RoomSession::Code(), RoomSession::ModeId(), SeatList()));
    // Seat 1 is the second of the two open seats.
    if (!co_await RoomSession::InviteAsync(guest, 1)) throw GivenUp("invite failed");
    RoomTestLog(fmt::format("invite sent to {} seats={}", guest, SeatList()));
    co_await Need(IsComplete, ForFriend, [] { return std::string("the guest did not join / get ready"); });
    RoomTestLog("guest joined and ready seats=" + SeatList());
}

Task<> RoomMatchTest::Accept() {
    co_await Need([] { return !RoomInvites::Pending().empty(); }, ForFriend,
                  [] { return std::string("no invite arrived"); });
    const RoomInvite invite = RoomInvites::Pending().front();
    RoomTestLog(fmt::format("invite received from {} room={}", invite.HostName, invite.Code));
    if (!co_await RoomInvites::AcceptAsync(invite)) throw GivenUp("accepting the invite failed");
    const std::vector<RoomMember> members = RoomSession::Members();
    // The seat number is for the log alone; -1 means this player wasn't found among the members.
    const auto mine = std::ranges::find_if(members, &RoomMember::IsMe);
    RoomTestLog(
        fmt::format("invite accepted room={} seat={}", RoomSession::Code(), mine == members.end() ? -1 : mine->Seat));
    // This releases the host, whose wait for IsComplete in Invite needs both members to be ready.
    co_await RoomSession::SetReadyAsync(true);
}

Task<> RoomMatchTest::MeetAgain() {
    if (!isHost) {
        // The guest doesn't fail here on a timeout. It also stops waiting when it has left the
        // menu, since the next match may already be under way. IsFree comes last, so popups are
        // closed only while the room is waiting.
        co_await Until([this] { return !director.InMenu() || (IsWaitingInRoom() && IsFree()); }, ForRoom);
        // Nothing is left to do when the match has begun, the room is gone or the guest is already
        // ready. PlayMatch then finds out whether a match really starts.
        if (!director.InMenu() || !RoomSession::InRoom() || RoomSession::MyReady()) co_return;
        co_await RoomSession::SetReadyAsync(true);
        co_return LogGame("guest ready again");
    }
    co_await Need([this] { return director.InMenu() && IsWaitingInRoom() && IsFree(); }, ForRoom,
                  [this] {
                      return fmt::format("{}the room did not go back to waiting (state {}, flow {})", prefix,
                                         RoomValue(RoomSession::KeyState), FlowName(director.CurrentFlow()));
                  });
    // Games count from 1 and modes from 0, so game 2 plays modes[1]. The mode is set before the
    // wait for the guest's readiness.
    co_await RoomSession::SetModeAsync(modes[static_cast<std::size_t>(game - 1)]);
    LogGame("host picked " + RoomSession::ModeId());
    co_await Need(IsComplete, ForReady, [this] { return prefix + "the guest did not get ready again"; });
}

// Playing a match

Task<> RoomMatchTest::PlayMatch() {
    // Until looks ten times a second and could miss a short starting phase, so having left the
    // menu counts as started too.
    co_await Need([this] { return RoomSession::IsStarting() || !director.InMenu(); }, ForStart,
                  [this] { return prefix + "the room never started"; });
    // Taken at the start and passed on to CheckMatch, because RoomValue gives a dash once the room
    // is gone.
    const std::string net = RoomValue(RoomSession::KeyNet);
    LogGame(fmt::format("start net={} addr={} fill={} bots={} match={} room_mode={}", net,
                        RoomValue(RoomSession::KeyAddr), RoomValue(RoomSession::KeyFill),
                        RoomValue(RoomSession::KeyBots), OrDash(RoomValue(RoomSession::KeyMatch)),
                        RoomSession::ModeId()));
    co_await Need([this] { return director.CurrentFlow() == Flow::Match && director.Round(); }, ForMatch,
                  [this] { return prefix + "the match did not start"; });
    CheckMatch(net);

    // Both processes need the forfeit option: the guest uses it to leave, the host to expect the
    // win. It affects the first game only.
    const bool isForfeited = game == 1 && CommandLine::Has("-roomtestforfeit");
    if (isForfeited && !isHost) {
        co_await Until([this] { return !director.Round() || director.Round()->IsPlaying(); }, ForPlay);
        co_await RealSeconds(BeforeForfeit);
        RoomTestLog("leaving the match (forfeit test)");
        director.Matches().ReturnToMenu();
    }
    const auto isDecided = [this] { return director.Round() && director.Round()->Phase() == RoundPhase::Results; };
    // Leaving the match also ends this wait, so a guest who has forfeited doesn't sit through the
    // full 300 seconds.
    co_await Until([&] { return director.CurrentFlow() != Flow::Match || isDecided(); }, ForResults);

    const RoundManager* const round = director.Round();
    const bool isReached = isDecided();
    // Winners are checked only once the results are reached, which also guarantees that `round`
    // isn't null here.
    const bool hasWon = isReached && round->Player() && std::ranges::count(round->Winners(), round->Player()) > 0;
    LogGame(fmt::format("results {} winner={} won={} seconds={}", isReached ? "reached" : "not reached",
                        round && round->Winner() ? OrDash(round->Winner()->NameKey) : "-", Truth(hasWon),
                        round ? fmt::format("{:.0f}", round->PlayTime()) : "-"));
    if (games > 1)
        RoomTestLog(fmt::format("game {} result: {} standings={}", game, RoomTestMatchLine(),
                                isReached ? RoomTestStandings() : "-"));
    // When the host of a forfeit test never sees results, both this check and the next one apply.
    // Fail keeps the first, which names the forfeit. The guest who left is excused from the next
    // check.
    if (isForfeited && isHost && !hasWon) Fail("the guest left but the host did not win by forfeit");
    if (!isReached && !(isForfeited && !isHost)) Fail(prefix + "the match never came to its results");

    if (isReached && game < games) {
        // The guest goes back after 1.5 seconds and the host after 5. The flow is checked again
        // after the pause, because the match may have closed in the meantime.
        co_await RealSeconds(isHost ? HostLooksAtResults : GuestLooksAtResults);
        if (director.CurrentFlow() == Flow::Match) {
            LogGame("back to the room");
            director.Matches().ReturnToMenu();
        }
    }
    // A timeout is accepted here. After the last game nobody asks for the menu, so this can run
    // its full 40 seconds before CleanUp.
    co_await Until([this] { return director.InMenu(); }, ForMenu);
}

// Reports the first mismatch only, in the order server, player counts, mode. A wrong server often
// explains the rest.
void RoomMatchTest::CheckMatch(const std::string& net) {
    const bool isOnline = director.IsOnlineMatch(), isServed = RoomSession::PlayedOnServer;
    const int humans = director.Net().Humans(), bots = director.Net().Bots();
    // The guest reads this list from its own command line and not from the room, so both processes
    // must be given the same modes and number of games.
    const std::string& wanted = modes[static_cast<std::size_t>(game - 1)];
    LogGame(fmt::format("in match online={} server={} norbles={} humans={} bots={} mode={}", Truth(isOnline),
                        Truth(isServed), director.Round()->Norbles().size(), humans, bots, ModePlayed()));
    if (net != RoomSession::NetServer || !isOnline || !isServed)
        Fail(fmt::format("{}the match did not run on the dedicated server (net {}, online {})", prefix, net,
                         Truth(isOnline)));
    else if (humans != 2 || bots != 0)
        Fail(fmt::format("{}expected 2 humans and 0 bots, got {} humans and {} bots", prefix, humans, bots));
    else if (ModePlayed() != wanted)
        Fail(fmt::format("{}the match plays {}, the host picked {}", prefix, ModePlayed(), wanted));
}

// Cleaning up

Task<> RoomMatchTest::CleanUp() {
    // The order matters. The room is left and the id file removed while the account still exists,
    // and the local profile goes last because its id is needed for the deletion on the server. An
    // exception skips the remaining steps and is logged in RoomTestAsync.
    RoomInvites::Paused = true;
    co_await RoomSession::LeaveAsync();
    co_await RealSeconds(BeforeDeleting);
    if (const Result<> gone = Files::Delete(IdFile(role)); !gone) RoomTestLog("id file: " + gone.Error());
    const PlayerProfile* const profile = GuestAccount::Current();
    co_await Backend::Auth().DeleteAccountAsync(profile && !profile->Id.empty() ? std::vector{profile->Id}
                                                                                : std::vector<std::string>());
    ApiClient::Configure(ApiClient::BaseUrl(), true); // prevents a new sign-in
    CloudSync::ForgetStamp();
    GuestAccount::Delete();
    RoomTestLog("account deleted " + me);
}

// Gives "guest_id.txt" or "host_id.txt". The host reads the guest's file, so both processes must
// use the same folder.
std::filesystem::path RoomMatchTest::IdFile(std::string_view whose) const {
    return folder / fmt::format("{}_id.txt", whose);
}

// Log output

void RoomMatchTest::RoomTestLog(std::string_view line) { Log::Info(fmt::format("[RoomTest] {}", line)); }
void RoomMatchTest::LogGame(std::string_view line) const { RoomTestLog(fmt::format("{}{}", prefix, line)); }

void RoomMatchTest::Fail(std::string why) {
    if (!failure) failure = std::move(why);
}

// Describes the match from this side. The address is filled in for a client only, and values that
// aren't known appear as a dash.
std::string RoomMatchTest::RoomTestMatchLine() const {
    const NetFlow& net = director.Net();
    const NetMatchSetup* const setup = net.Setup();
    const std::string address = net.IsClient() ? NetSession::RemoteAddress() : "";
    return fmt::format("mode={} match={} seed={} role={} addr={}", ModePlayed(), RoomTestMatchId(setup),
                       setup ? fmt::format("{}", setup->Seed) : "-",
                       net.IsClient() ? "client" : (net.Host() ? "host" : "local"), OrDash(address));
}

std::string RoomMatchTest::RoomTestMatchId(const NetMatchSetup* setup) { return setup ? OrDash(setup->Match) : "-"; }

// Lists the ranking with scores and then the winners, for example "A:3,B:1 winners=A". Soccer adds
// the team scores, such as " goals=2-1".
std::string RoomMatchTest::RoomTestStandings() const {
    const RoundManager* const round = director.Round();
    if (!round) return "-";
    std::vector<std::string> places, winners;
    for (const NorbleBody* body : round->Ranking())
        places.push_back(fmt::format("{}:{}", RoomTestName(body), round->Game().Score(*body)));
    for (const NorbleBody* body : round->Winners()) winners.push_back(RoomTestName(body));
    std::string text = fmt::format("{} winners={}", fmt::join(places, ","), fmt::join(winners, ","));
    const ModeDef* const mode = director.Matches().Mode();
    if (mode && mode->Kind == GameModeKind::Soccer)
        text += fmt::format(" goals={}-{}", round->Game().TeamScore(0), round->Game().TeamScore(1));
    return text;
}

// A player's name, the same in both games' logs, also for the local player.
std::string RoomMatchTest::RoomTestName(const NorbleBody* body) const {
    if (!body) return "-";
    if (body != director.Player()) return OrDash(PlainName(body->NameKey));
    // The local player's name comes from the match setup, found by this client's id. Without a
    // setup or a seat in it, the player's own safe name is used.
    const NetMatchSetup* const setup = director.Net().Setup();
    const int seat = setup ? setup->IndexOfClient(NetSession::LocalClientId()) : -1;
    return seat < 0 ? PlayerSafety::SafeOwnName() : setup->Entries[static_cast<std::size_t>(seat)].Name;
}

// Asks the running match and not the room, so CheckMatch compares what is really played with what
// was chosen.
std::string RoomMatchTest::ModePlayed() const {
    const ModeDef* const mode = director.Matches().Mode();
    return mode ? mode->Id : "-";
}

std::string RoomMatchTest::SeatList() {
    const LobbyInfo* const room = RoomSession::Current();
    if (!room) return "-";
    std::vector<std::string> states;
    for (const LobbySeat& seat : room->Seats) states.push_back(seat.State);
    return fmt::format("{}", fmt::join(states, ","));
}
