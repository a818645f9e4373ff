#pragma once

#include <string_view>

enum class CaptionPlace { Top, Bottom, TopLeft, LowerLeft };

// A headline over one line of text, for the frames of a video. There is one at most.
namespace LaunchCaption {
void Show(std::string_view headlineKey, std::string_view sublineKey, CaptionPlace place);
void Hide();
void ResetStatics();
} // namespace LaunchCaption
