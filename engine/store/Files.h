#pragma once

#include "engine/store/WholeFile.h"

#include <functional>
#include <vector>

// The player's files. Writing waits for the disk, so one thread does it while play goes on; a newer text
// for a file replaces one that still waits. Everything else here first lets that thread finish with the file.
namespace Files {
using Path = std::filesystem::path;

// What lasts, and what may be gone tomorrow. By default the platform's own places.
Path PersistentFolder();
Path TemporaryFolder();
void SetPersistentFolder(Path folder);
void SetTemporaryFolder(Path folder);

FileText Read(const Path& path);
bool Exists(const Path& path);

// Called on the main thread once the text is safe on the disk, or is known not to be.
using Written = std::function<void(const Result<>& result)>;
// Without a listener a failure goes to the log.
void Write(const Path& path, std::string text, Written written = {}, FileAccess access = FileAccess::Normal);
// For callers that need the answer at once.
Result<> WriteNow(const Path& path, std::string text, FileAccess access = FileAccess::Normal);

// For files into which several copies of the game write. The change runs on the writer's thread. One that still waits
// is replaced like a text: the newer one has to contain it.
void Update(const Path& path, FileChange change, Written written, FileAccess access = FileAccess::Normal);
Result<> UpdateNow(const Path& path, FileChange change, FileAccess access = FileAccess::Normal);

// Takes the place of a file that is there.
Result<> Move(const Path& from, const Path& to);
// Fine when there is no such file.
Result<> Delete(const Path& path);
// A file that can't be read makes room for a new one and is kept: "a.json" as "a.damaged.json", the next one as
// "a.damaged2.json". Tells its new name.
Result<Path> SetAside(const Path& path);
Result<> DeleteSetAside(const Path& path);
// The names in a folder that match a pattern such as "crash_*.json", sorted.
std::vector<std::string> List(const Path& folder, const char* pattern = "*");

// Waits until everything is written: before a pause and at the end. Listeners hear of it with the next frame.
void Flush();
void ResetStatics();
} // namespace Files
