#pragma once

#include <functional>
#include <string>
#include <string_view>

enum class LogKind { Info, Warning, Error, Exception };

struct LogLine {
    LogKind Kind;
    std::string_view Message; // the line's text, which begins with its area in brackets: "[Quorbel] ..."
    std::string_view Stack;   // the call stack; empty unless the kind is Exception
};

// Writes log lines to standard error and passes them to every listener. Callable from any thread.
namespace Log {
void Info(std::string_view message);
void Warning(std::string_view message);
void Error(std::string_view message);
// Call it inside a catch block: logs the current exception and where it was thrown.
void Exception(std::string_view area);
void Exception(std::string_view area, std::string_view stack); // logs an exception that was thrown earlier

// Listeners are called on the thread that logs, one line at a time, and must not log themselves.
using Listener = std::function<void(const LogLine&)>;
int Listen(Listener listener);
void Unlisten(int id);

// Records all log lines during its lifetime, for tests and tools.
class Recorder {
public:
    Recorder();
    ~Recorder();
    Recorder(const Recorder&) = delete;
    Recorder& operator=(const Recorder&) = delete;

    // The number of lines that contain this text.
    int Count(std::string_view text) const;
    std::string All() const;
    void Clear();

private:
    struct Lines;
    Lines* lines;
    int id;
};
} // namespace Log
