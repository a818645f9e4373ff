#pragma once

#include "engine/ui/Label.h"

#include <string>

// White letters with a dark edge that can be read on anything.
namespace PlainText {
// Without text, in the middle of its parent.
Label& Add(RectTransform& parent, std::string name, float size, TextAlign align = TextAlign::Center);
void ResetStatics();
} // namespace PlainText
