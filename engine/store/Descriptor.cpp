#include "engine/store/Descriptor.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

void Descriptor::Close() {
    if (number >= 0) close(number);
    number = -1;
}

Descriptor Descriptor::OpenAlone(const std::filesystem::path& path, unsigned permissions, Turn turn) {
    for (;;) {
        Descriptor file(open(path.c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, permissions));
        if (!file) return file;
        if (flock(file, turn == Turn::Wait ? LOCK_EX : LOCK_EX | LOCK_NB) != 0) {
            if (errno == EINTR) continue;
            if (errno != EWOULDBLOCK) return file; // go on without a lock: some file systems have none
            file.Close();
            errno = EWOULDBLOCK;
            return file;
        }
        // While we waited, the previous holder of the lock may have renamed the file. Then start again.
        struct stat locked{}, named{};
        const bool isStillThere =
            fstat(file, &locked) == 0 && stat(path.c_str(), &named) == 0 && locked.st_ino == named.st_ino;
        if (isStillThere) return file;
    }
}
