#pragma once

#include "engine/base/Result.h"

#include <string>
#include <string_view>

// Settings of this device that outlast the program: numbers and texts by key. Changes apply at once and are on the disk
// after Save, which keeps what other programs wrote to the file meanwhile. The file is readable by its owner only,
// because it holds sign-ins. Use it on the main thread only.
namespace SettingsStore {
// Read a setting. Each returns the fallback when the key is missing or holds another type.
int Int(std::string_view key, int fallback = 0);
float Float(std::string_view key, float fallback = 0);
std::string Text(std::string_view key, std::string_view fallback = {});
bool Has(std::string_view key);
// Reads a key from the disk again, in case another program has changed it.
void Reread(std::string_view key);

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);
void Delete(std::string_view key);

// Writes the changes to the disk, if there are any. The application also saves when it pauses and quits.
void Save();
// Saves and blocks until the file is written, for callers that need the result at once.
Result<> SaveNow();
// Deletes settings files that could not be read and were set aside. They still hold everything that was saved in them.
Result<> DeleteDamaged();

void ResetStatics();
} // namespace SettingsStore
