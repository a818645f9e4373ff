// Simulates a bad network connection between two programs on this machine, until it is interrupted:
//     bad_line 17777 127.0.0.1:7777 -delay 50 -jitter 10 -loss 5 -seed 3
// A game that joins port 17777 then reaches the one at port 7777. Times are in milliseconds and shares in per cent, for
// each direction.
#include "engine/base/CommandLine.h"
#include "engine/base/Parse.h"
#include "engine/net/LinkSimulator.h"

#include <csignal>
#include <fmt/format.h>

namespace {
float Option(std::string_view name, float whole) {
    return static_cast<float>(Parse::Int(CommandLine::Value(name).value_or("0")).value_or(0)) / whole;
}
} // namespace

int main(int count, char** arguments) {
    CommandLine::Set(count, arguments);
    const std::string_view target = count > 2 ? arguments[2] : "";
    const std::size_t colon = target.rfind(':');
    const int ownPort = count > 1 ? Parse::Int(arguments[1]).value_or(0) : 0;
    const int port = colon == std::string_view::npos ? 0 : Parse::Int(target.substr(colon + 1)).value_or(0);
    if (ownPort <= 0 || port <= 0) {
        fmt::print(stderr, "usage: bad_line <port> <address>:<port> [-delay ms] [-jitter ms] [-loss %] "
                           "[-duplicates %] [-damage %] [-seed number]\n");
        return 2;
    }
    sigset_t ending;
    sigemptyset(&ending);
    for (const int signal : {SIGINT, SIGTERM}) sigaddset(&ending, signal);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr); // before other threads start: they inherit the mask
    const LinkSimulator line(std::string(target.substr(0, colon)), port,
                             {.Delay = Option("-delay", 1000),
                              .Jitter = Option("-jitter", 1000),
                              .Loss = Option("-loss", 100),
                              .Duplicates = Option("-duplicates", 100),
                              .Damage = Option("-damage", 100),
                              .Seed = static_cast<std::uint32_t>(Option("-seed", 1))},
                             ownPort);
    if (line.Port() != ownPort) {
        fmt::print(stderr, "bad_line: port {} is taken\n", ownPort);
        return 1;
    }
    int signal;
    sigwait(&ending, &signal);
    return 0;
}
