#pragma once

#include <functional>
#include <string>
#include <string_view>

enum class LogKind { Info, Warning, Error, Exception };

struct LogLine {
    LogKind Kind;
    std::string_view Message; // begins with its area in brackets: "[Quorbel] ..."
    std::string_view Stack;   // empty unless the kind is Exception
};

// Lines from any thread. They go to standard error and to every listener.
namespace Log {
void Info(std::string_view message);
void Warning(std::string_view message);
void Error(std::string_view message);
// Call it inside a catch block: it logs the exception being handled and where it was thrown.
void Exception(std::string_view area);
void Exception(std::string_view area, std::string_view stack); // when it was thrown earlier

// A listener is called on the thread that logs, one line at a time, and must not log itself.
using Listener = std::function<void(const LogLine&)>;
int Listen(Listener listener);
void Unlisten(int id);

// Keeps the lines written while it lives, for tests and tools.
class Recorder {
public:
    Recorder();
    ~Recorder();
    Recorder(const Recorder&) = delete;
    Recorder& operator=(const Recorder&) = delete;

    // How many lines hold this text.
    int Count(std::string_view text) const;
    std::string All() const;
    void Clear();

private:
    struct Lines;
    Lines* lines;
    int id;
};
} // namespace Log
