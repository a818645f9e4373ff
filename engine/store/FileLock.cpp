/*
 * Creates the folder, tries for the lock without waiting, and reads errno before another call
 * changes it.
 */
#include "engine/store/FileLock.h"

#include <cerrno>

FileLock::FileLock(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::create_directories(path.parent_path(), ignored);
    file = Descriptor::OpenAlone(path, 0600, Descriptor::Turn::OrNone);
    isOurs = file || errno != EWOULDBLOCK;
}
