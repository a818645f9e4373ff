#pragma once

#include "engine/base/Ref.h"

#include <string>

class UiPopup;
struct AccountInfo;
struct AccountSummary;

// Which account keeps the player's progress, how he makes it safe, and how he gets into another one.
namespace AccountPopup {
UiPopup& Open(); // or the one that is open
bool IsOpen();
bool GoogleOffered();
void Refresh(); // the open one, after anything that it shows has changed

std::string MethodsLine(const AccountInfo* account);
std::string SummaryLine(const AccountSummary& summary);
AccountSummary LocalSummary(); // of the profile on this device
void ResetStatics();
} // namespace AccountPopup
