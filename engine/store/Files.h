#pragma once

#include "engine/store/WholeFile.h"

#include <functional>
#include <vector>

// Reads and writes the player's files. Writing waits for the disk, so a separate thread does it. A newer text for a
// file replaces one that still waits to be written. All other functions first let that thread finish with the file.
namespace Files {
using Path = std::filesystem::path;

// The folder for files that last, and the one for files that may be deleted at any time. By default, they are the
// platform's usual places.
Path PersistentFolder();
Path TemporaryFolder();
void SetPersistentFolder(Path folder);
void SetTemporaryFolder(Path folder);

FileText Read(const Path& path);
bool Exists(const Path& path);

// Called on the main thread when the text is safely on the disk, or when writing has failed.
using Written = std::function<void(const Result<>& result)>;
// Writes a file on another thread. Without a callback, a failure is logged.
void Write(const Path& path, std::string text, Written written = {}, FileAccess access = FileAccess::Normal);
// Writes a file and blocks until that is done, for callers that need the result at once.
Result<> WriteNow(const Path& path, std::string text, FileAccess access = FileAccess::Normal);

// For files that several running copies of the game write to. The change runs on the writer's thread. A newer change
// replaces one that still waits, so it must include that one's effect.
void Update(const Path& path, FileChange change, Written written, FileAccess access = FileAccess::Normal);
Result<> UpdateNow(const Path& path, FileChange change, FileAccess access = FileAccess::Normal);

// Renames a file, and replaces the target if it exists.
Result<> Move(const Path& from, const Path& to);
// Deletes a file. Succeeds even if there is no such file.
Result<> Delete(const Path& path);
// Renames a file that can't be read, to keep it and make room for a new one: "a.json" becomes "a.damaged.json", the
// next one "a.damaged2.json". Returns the new name.
Result<Path> SetAside(const Path& path);
Result<> DeleteSetAside(const Path& path);
// The names in a folder that match a pattern such as "crash_*.json", sorted.
std::vector<std::string> List(const Path& folder, const char* pattern = "*");

// Blocks until everything is written. Called before a pause and at the end. The callbacks run in the next frame.
void Flush();
void ResetStatics();
} // namespace Files
