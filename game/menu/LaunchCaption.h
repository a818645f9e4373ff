#pragma once

#include <string_view>

enum class CaptionPlace { Top, Bottom, TopLeft, LowerLeft };

// A headline with a line of text below it, shown over the game in store screenshots. There is at most one.
namespace LaunchCaption {
void Show(std::string_view headlineKey, std::string_view sublineKey, CaptionPlace place);
void Hide();
void ResetStatics();
} // namespace LaunchCaption
