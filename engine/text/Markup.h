#pragma once

#include "engine/text/ShapedText.h"

// Splits a text with markup into the shown text and its styles. Understands <b>, <i>, <s>, <color=#RRGGBB>,
// <alpha=#AA>, <size=50%> and <br>; anything else between < and > is shown unchanged.
void ReadMarkup(std::string_view text, std::string& shown, std::vector<TextSpan>& spans);
