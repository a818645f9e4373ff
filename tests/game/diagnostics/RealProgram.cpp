#include "tests/game/diagnostics/RealProgram.h"

#include <array>
#include <csignal>
#include <stdexcept>

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
std::vector<char*> Pointers(std::vector<std::string>& texts) {
    std::vector<char*> pointers;
    for (std::string& text : texts) pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
}
} // namespace

RealProgram::RealProgram(const std::filesystem::path& dataFolder, std::vector<std::string> options, Device device) {
    // The program is built into the same folder as the tests.
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quorbel";
    options.insert(options.begin(), {program, "-nosound"});
    std::vector<std::string> settings{"XDG_DATA_HOME=" + dataFolder.string(), "HOME=" + dataFolder.string(),
                                      "SDL_VIDEODRIVER=offscreen"};
    const std::vector<char*> arguments = Pointers(options), environment = Pointers(settings);

    std::array<int, 2> ends{};
    if (pipe2(ends.data(), O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    process = fork();
    if (process == 0) {
        if (device.IsDiskFull) {
            const rlimit nothing{0, 0};
            setrlimit(RLIMIT_FSIZE, &nothing);
            std::signal(SIGXFSZ, SIG_IGN); // ignored, so that writing fails instead of ending the program
        }
        dup2(ends[1], STDERR_FILENO);
        execve(program.c_str(), arguments.data(), environment.data());
        _exit(127);
    }
    close(ends[1]);
    pipe = ends[0];
}

RealProgram::~RealProgram() {
    if (process > 0) {
        Kill();
        Wait();
    }
    close(pipe);
}

bool RealProgram::Read() {
    std::array<char, 4096> piece;
    const ssize_t size = read(pipe, piece.data(), piece.size());
    if (size > 0) log.append(piece.data(), static_cast<std::size_t>(size));
    return size > 0;
}

bool RealProgram::Logs(std::string_view text) {
    while (log.find(text) == std::string::npos)
        if (!Read()) return false;
    return true;
}

void RealProgram::Kill() { kill(process, SIGKILL); }

int RealProgram::Wait() {
    while (Read()) {
    }
    int status = 0;
    waitpid(process, &status, 0);
    process = 0;
    return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}
