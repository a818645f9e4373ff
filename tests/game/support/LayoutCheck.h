#pragma once

#include "game/devtools/UiLayoutAudit.h"

#include <gtest/gtest.h>
#include <string>
#include <string_view>

// All that the game speaks.
inline constexpr const char* Languages[] = {"en", "tr", "de", "fr", "es", "pt-BR", "it", "ru", "ar", "zh", "ja", "ko"};
// Names the tests of a suite whose parameter is a language.
std::string NameOfLanguage(const testing::TestParamInfo<const char*>& language);

// Fails for whatever looks wrong on the screens that show right now, unless it is meant to.
UiLayoutAudit::Report ExpectNoFindings(std::string_view where,
                                       bool (*isMeant)(const UiLayoutAudit::Finding& finding) = nullptr);
