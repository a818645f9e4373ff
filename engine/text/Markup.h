#pragma once

#include "engine/text/ShapedText.h"

// Splits a text into what is shown and how. Obeys <b>, <i>, <s>, <color=#RRGGBB>, <alpha=#AA>, <size=50%>
// and <br>; whatever else stands between < and > is shown as it is.
void ReadMarkup(std::string_view text, std::string& shown, std::vector<TextSpan>& spans);
