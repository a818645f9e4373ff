#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>

// The player's consent to data collection, links to the legal pages, and the deletion of all their data.
namespace Privacy {
bool ConsentAsked();
bool AnalyticsConsent();
void SetAnalyticsConsent(bool on);
bool DiagnosticsConsent();
void SetDiagnosticsConsent(bool on);
bool PersonalizedAds();
void SetPersonalizedAds(bool on);
void Answer(bool acceptAll); // saves the answer to the consent question at the first start
extern Event<> Changed;      // raised when a consent changes or a deletion ends

// Web pages in the player's language.
std::string PrivacyUrl();
std::string TermsUrl();
std::string DeleteUrl();
void OpenPrivacy();
void OpenTerms();
void OpenKivvyId();

std::string PlayerHash(); // anonymous id derived from the profile; empty without a profile
std::string SupportId();  // short id for support requests, such as "12AB-34CD-56EF"

enum class DeleteStage { None, Offline, Server };
struct DeleteOutcome {
    bool Ok = false;
    DeleteStage FailedAt = DeleteStage::None;
    std::string Reason; // why the deletion of the player's data failed
    // True if the server did not answer in time: it may have deleted the data, or may still do so.
    bool IsUncertain = false;
};
// Deletes the player's data, first on the server, then on this device. If the server fails, the data on this device is
// kept.
Task<DeleteOutcome> DeleteAllDataAsync();
bool Wiping();

void ResetStatics();
} // namespace Privacy
