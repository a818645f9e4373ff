#pragma once

#include "engine/base/Ref.h"

#include <string>

class UiPopup;
struct AccountInfo;
struct AccountSummary;

// Shows which account keeps the player's progress, and lets them secure it or sign in to another one.
namespace AccountPopup {
UiPopup& Open(); // returns the popup that is already open, if any
bool IsOpen();
bool GoogleOffered();
void Refresh(); // updates the open popup; call after any change of what it shows

std::string MethodsLine(const AccountInfo* account);
std::string SummaryLine(const AccountSummary& summary);
AccountSummary LocalSummary(); // summary of the profile on this device
void ResetStatics();
} // namespace AccountPopup
