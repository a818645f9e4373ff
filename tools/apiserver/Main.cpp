#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "tools/apiserver/ApiServer.h"

#include <csignal>
#include <exception>
#include <fmt/format.h>

// The game's server for playing and testing on this machine. All data is lost when it ends.
//     apiserver -port 8080 -servertoken s -admintoken a
//     ./play -api http://127.0.0.1:8080
// To make it stop answering, and to make it answer again:
//     curl -d '{"kind": "silence", "count": 0}' 127.0.0.1:8080/faults
//     curl -X DELETE 127.0.0.1:8080/faults
int main(int count, char** arguments) {
    CommandLine::Set(count, arguments);
    const std::string port = CommandLine::Value("-port").value_or("8080");
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr); // before other threads start: they inherit the mask
    try {
        const ApiServer server({.Port = Parse::Int(port).value_or(-1),
                                .ServerToken = CommandLine::Value("-servertoken").value_or(""),
                                .AdminToken = CommandLine::Value("-admintoken").value_or("")});
        Log::Info(fmt::format("[ApiServer] {}", server.Address()));
        int ending = 0;
        sigwait(&endings, &ending);
    } catch (const std::exception& error) {
        Log::Error(fmt::format("[ApiServer] {}", error.what()));
        return 1;
    }
}
