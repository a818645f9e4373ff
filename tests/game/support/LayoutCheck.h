#pragma once

#include "game/devtools/UiLayoutAudit.h"

#include <gtest/gtest.h>
#include <string>
#include <string_view>

// All languages of the game.
inline constexpr const char* Languages[] = {"en", "tr", "de", "fr", "es", "pt-BR", "it", "ru", "ar", "zh", "ja", "ko"};
// Names a test after its parameter, for suites that run once per language.
std::string NameOfLanguage(const testing::TestParamInfo<const char*>& language);

// Fails the test for every layout fault on the current screens, except those that isMeant accepts.
UiLayoutAudit::Report ExpectNoFindings(std::string_view where,
                                       bool (*isMeant)(const UiLayoutAudit::Finding& finding) = nullptr);
