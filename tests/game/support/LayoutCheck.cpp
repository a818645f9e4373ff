/*
 * Turns the findings of a layout scan into test failures and derives test names from language
 * codes.
 */
#include "tests/game/support/LayoutCheck.h"

std::string NameOfLanguage(const testing::TestParamInfo<const char*>& language) {
    // Test names may not contain a hyphen, so "pt-BR" is cut to "pt".
    return std::string(language.param, 2);
}

UiLayoutAudit::Report ExpectNoFindings(std::string_view where, bool (*isMeant)(const UiLayoutAudit::Finding& finding)) {
    UiLayoutAudit::Report report = UiLayoutAudit::ScanAll();
    for (const UiLayoutAudit::Finding& finding : report.Findings)
        if (!isMeant || !isMeant(finding)) ADD_FAILURE() << where << ": " << finding.ToString();
    return report;
}
