#pragma once

#include "engine/base/Result.h"

#include <string>
#include <string_view>

// Small things that belong to this device and outlast the program: numbers and texts by key.
// Changes are there at once and on the disk after Save, which leaves alone what other programs wrote there meanwhile.
// The file is the owner's alone, since it holds sign-ins. On the main thread only.
namespace SettingsStore {
// A missing key, or one that holds another kind, gives the fallback.
int Int(std::string_view key, int fallback = 0);
float Float(std::string_view key, float fallback = 0);
std::string Text(std::string_view key, std::string_view fallback = {});
bool Has(std::string_view key);
// Looks on the disk whether another program has changed this one since.
void Reread(std::string_view key);

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);
void Delete(std::string_view key);

// Does nothing when nothing changed. The application saves once more when it pauses and quits.
void Save();
// For callers that need the answer at once.
Result<> SaveNow();
// Files that could not be read are kept, with everything that was ever in them.
Result<> DeleteDamaged();

void ResetStatics();
} // namespace SettingsStore
