#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>

// What the player lets others know of him, and how he takes it all back.
namespace Privacy {
bool ConsentAsked();
bool AnalyticsConsent();
void SetAnalyticsConsent(bool on);
bool DiagnosticsConsent();
void SetDiagnosticsConsent(bool on);
bool PersonalizedAds();
void SetPersonalizedAds(bool on);
void Answer(bool acceptAll); // to the question at the first start
extern Event<> Changed;      // any of these, and the end of a deletion

// Pages in the player's language.
std::string PrivacyUrl();
std::string TermsUrl();
std::string DeleteUrl();
void OpenPrivacy();
void OpenTerms();
void OpenKivvyId();

std::string PlayerHash(); // stands for the profile where nobody shall know whose it is; empty without one
std::string SupportId();  // "12AB-34CD-56EF"

enum class DeleteStage { None, Offline, Server };
struct DeleteOutcome {
    bool Ok = false;
    DeleteStage FailedAt = DeleteStage::None;
    std::string Reason; // of a failure
    // The server was asked and has not answered: it may have deleted everything, or still do so.
    bool IsUncertain = false;
};
// First at the server, then on this device. Whatever goes wrong there leaves the device as it is.
Task<DeleteOutcome> DeleteAllDataAsync();
bool Wiping();

void ResetStatics();
} // namespace Privacy
