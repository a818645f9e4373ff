#include "engine/store/WholeFile.h"

#include "engine/store/Descriptor.h"

#include <cerrno>
#include <fmt/format.h>
#include <system_error>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {
std::string Because(const std::filesystem::path& path, int error) {
    return fmt::format("{}: {}", path.string(), std::generic_category().message(error));
}

bool WriteAll(int file, std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = write(file, text.data(), text.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) text.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

// Syncs a folder to the disk. Otherwise a power cut could undo a renaming. Some file systems can't sync folders.
bool SyncFolder(const std::filesystem::path& path) {
    const Descriptor folder(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    return folder && (fsync(folder) == 0 || errno == EINVAL);
}

// Calls compose only after locking the file: when two games write, the second waits for the first.
Result<> Put(const std::filesystem::path& path, const std::function<Result<std::string>()>& compose,
             FileAccess access) {
    const std::filesystem::path folder = path.has_parent_path() ? path.parent_path() : ".";
    std::error_code problem;
    std::filesystem::create_directories(folder, problem);
    if (problem) return Failure{Because(folder, problem.value())};

    // Replace nothing but regular files: "/dev/null" must stay what it is.
    struct stat there{};
    if (stat(path.c_str(), &there) == 0 && !S_ISREG(there.st_mode))
        return Failure{fmt::format("{}: there is something that is no file", path.string())};

    const std::filesystem::path temporary = WholeFile::TemporaryOf(path);
    const unsigned permissions = access == FileAccess::OwnerOnly ? 0600 : 0666;
    const Descriptor file = Descriptor::OpenAlone(temporary, permissions, Descriptor::Turn::Wait);
    if (!file) return Failure{Because(temporary, errno)};
    const Result<std::string> text = compose();
    if (!text) {
        unlink(temporary.c_str());
        return Failure{text.Error()};
    }
    // A temporary file left over from a killed run may be longer, or readable by others.
    const bool isClean = ftruncate(file, 0) == 0 && (access == FileAccess::Normal || fchmod(file, 0600) == 0);
    if (!isClean || !WriteAll(file, *text) || fsync(file) != 0 || rename(temporary.c_str(), path.c_str()) != 0) {
        const int error = errno;
        unlink(temporary.c_str());
        return Failure{Because(path, error)};
    }
    if (!SyncFolder(folder)) return Failure{Because(folder, errno)};
    return {};
}
} // namespace

std::filesystem::path WholeFile::TemporaryOf(const std::filesystem::path& path) {
    std::filesystem::path temporary = path;
    return temporary += ".tmp";
}

FileText WholeFile::Read(const std::filesystem::path& path) {
    const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (!file && (errno == ENOENT || errno == ENOTDIR)) return {};
    std::string text;
    struct stat facts{};
    if (file && fstat(file, &facts) == 0) {
        // One byte more than the file's size, to notice the end of the file at once.
        text.resize(static_cast<std::size_t>(facts.st_size) + 1);
        std::size_t length = 0;
        for (;;) {
            const ssize_t count = read(file, text.data() + length, text.size() - length);
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) break;
            length += static_cast<std::size_t>(count);
            if (count == 0) {
                text.resize(length);
                return {std::move(text), {}};
            }
            if (length == text.size()) text.resize(text.size() * 2);
        }
    }
    return {std::nullopt, Because(path, errno)};
}

Result<> WholeFile::Replace(const std::filesystem::path& path, std::string_view text, FileAccess access) {
    return Put(path, [&] { return std::string(text); }, access);
}

Result<> WholeFile::Update(const std::filesystem::path& path, const FileChange& change, FileAccess access) {
    return Put(path, [&] { return change(Read(path)); }, access);
}
