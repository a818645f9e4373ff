/*
 * Starts the real game as a separate server process, lets eight guests in this process join it and
 * measures what twenty seconds of a match cost. The guests join, wait for the setup message and
 * answer that they are ready. Only then are processor time and traffic read for the first time,
 * and the results are the differences from a second reading at the end. In between, the guests
 * keep sending steering input. The server's figures come from its files in /proc, so this needs
 * Linux. When the server object goes out of scope, the process is killed and its data folder
 * removed.
 */
#include "game/net/match/NetMatchSetup.h"
#include "game/net/match/NetProtocol.h"
#include "tests/game/support/NetGuest.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cmath>
#include <csignal>
#include <deque>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <sstream>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
using Wall = std::chrono::steady_clock;

// Also passed to the server as -minplayers, so that the match waits for all guests.
constexpr int Players = 8;
constexpr float Measured = 20; // seconds of a match to measure

// Runs the game as a server. The program is expected in the benchmark's own folder.
class ServerProgram {
public:
    explicit ServerProgram(int port, const std::string& mode) {
        // The link points to the running benchmark, so the game is found whatever the working
        // directory is.
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quorbel";
        std::vector<std::string> words{program,         "-server", "-port",        fmt::format("{}", port),
                                       "-statusport",   "0",       "-minplayers",  fmt::format("{}", Players),
                                       "-lobbyseconds", "3",       "-servermodes", mode};
        std::vector<char*> arguments;
        // These pointers lead into the strings of words, which must not change or move until the
        // process has been started.
        for (std::string& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        std::string data = "XDG_DATA_HOME=" + folder.string();
        // The program gets this one variable and inherits nothing else, so it keeps its data in
        // the benchmark's folder.
        char* environment[] = {data.data(), nullptr};
        posix_spawn_file_actions_t silence;
        posix_spawn_file_actions_init(&silence);
        for (const int output : {STDOUT_FILENO, STDERR_FILENO})
            posix_spawn_file_actions_addopen(&silence, output, "/dev/null", O_WRONLY, 0);
        // Zero marks a failed start. The destructor has to check it, because kill with the id 0
        // would hit the benchmark's own process group.
        if (posix_spawn(&id, program.c_str(), &silence, nullptr, arguments.data(), environment) != 0) id = 0;
        posix_spawn_file_actions_destroy(&silence);
    }
    ~ServerProgram() {
        if (id == 0) return;
        kill(id, SIGKILL);
        // Waits until the process is really gone, so that it leaves no zombie and writes nothing
        // more into the folder being removed.
        waitpid(id, nullptr, 0);
        std::filesystem::remove_all(folder);
    }

    double ProcessorSeconds() const {
        std::string text = Read("stat"), skipped;
        std::istringstream fields(text.substr(text.rfind(')') + 2)); // skips the name, which may contain spaces
        // The text now begins with field 3. Skipping 3 to 13 leads to fields 14 and 15, the user
        // and system time in clock ticks. At 100 ticks per second, 150 and 30 make 1.8 seconds.
        for (int field = 3; field < 14; ++field) fields >> skipped;
        double user = 0, system = 0;
        fields >> user >> system;
        return (user + system) / static_cast<double>(sysconf(_SC_CLK_TCK));
    }
    // The system's own record of the highest memory use, given in kB: 62464 becomes 61 MB. Returns
    // 0 if the line is missing.
    double MostMegabytes() const {
        const std::string text = Read("status");
        const std::size_t line = text.find("VmHWM:");
        return line == std::string::npos ? 0 : std::strtod(text.c_str() + line + 6, nullptr) / 1024;
    }

private:
    std::string Read(const char* what) const {
        std::ifstream file(fmt::format("/proc/{}/{}", id, what));
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / fmt::format("quorbel-bench-{}", getpid());
    pid_t id = 0;
};

// The average per guest of either the received or the sent bytes, as the member pointer selects.
// It divides by Players, so the list must hold exactly that many.
double Counted(const std::deque<NetGuest>& guests, std::uint64_t Transport::Traffic::* what) {
    double bytes = 0;
    for (const NetGuest& guest : guests) bytes += static_cast<double>(guest.Line.Counted().*what);
    return bytes / Players;
}

// A match of eight wildly steering players on a real server program. Limits for the server: 61 MB of memory, 3 % of a
// core, and 5 kB/s sent to each player (6 in HexFall).
void ServerOfEight(benchmark::State& state, const char* mode) {
    for (auto _ : state) {
        const int port = FreePort();
        const ServerProgram server(port, mode);
        std::deque<NetGuest> guests(Players);
        const auto hasCome = [&](NetGuest& guest) {
            for (int attempt = 0; attempt < 20; ++attempt) // the server may still be starting
                if (guest.Join(port)) return true;
            return false;
        };
        if (!std::ranges::all_of(guests, hasCome)
            || !NetFrames(
                [&] {
                    return std::ranges::all_of(guests,
                                               [](const NetGuest& guest) { return guest.Last(NetProtocol::Setup); });
                },
                30))
            return state.SkipWithError("the server does not start a match");
        for (NetGuest& guest : guests) {
            NetReader message(*guest.Last(NetProtocol::Setup));
            NetWriter ready;
            ready.WriteInt(NetRecord::Read<NetMatchSetup>(message).Generation);
            guest.Say(NetProtocol::Ready, ready);
        }

        const auto began = Wall::now();
        // Joining and waiting in the lobby have already cost time and bytes, which are subtracted
        // at the end.
        const double busy = server.ProcessorSeconds(), down = Counted(guests, &Transport::Traffic::BytesReceived),
                     up = Counted(guests, &Transport::Traffic::BytesSent);
        const auto seconds = [&] { return std::chrono::duration<double>(Wall::now() - began).count(); };
        for (NetInput input{.Number = 1}; seconds() < Measured; ++input.Number) {
            for (NetGuest& guest : guests) {
                // The direction turns by one radian per second, a full circle in about 6.3
                // seconds. The guest's id shifts it, so that they steer differently: id 3 after
                // two seconds is at 5 radians.
                const float angle = static_cast<float>(seconds()) + static_cast<float>(guest.Line.LocalId());
                input.Move = {std::cos(angle), std::sin(angle)};
                NetWriter message;
                NetRecord::Write(message, input);
                guest.Say(NetProtocol::Input, message, NetDelivery::UnreliableSequenced);
            }
            // Keeps the connections running until the next input is due. The interval is counted
            // from the end of sending, not from its beginning.
            const double next = seconds() + NetProtocol::InputInterval;
            NetFrames([&] { return seconds() >= next; });
        }
        // Divides by the time that has really passed, as the last round may end after Measured.
        state.counters["% of a core"] = 100 * (server.ProcessorSeconds() - busy) / seconds();
        state.counters["kB/s down"] = (Counted(guests, &Transport::Traffic::BytesReceived) - down) / seconds() / 1000;
        state.counters["kB/s up"] = (Counted(guests, &Transport::Traffic::BytesSent) - up) / seconds() / 1000;
        // Unlike the other counters, this covers the server's whole life, including its start.
        state.counters["MB"] = server.MostMegabytes();
    }
}
BENCHMARK_CAPTURE(ServerOfEight, koth, "koth")->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(ServerOfEight, hexfall, "hexfall")->Unit(benchmark::kSecond)->Iterations(1);
} // namespace
