#pragma once

#include <string>
#include <string_view>

#include "engine/base/Math.h"

namespace vantor {

// How amounts are written wherever players read them: 1240 as "1,240".
std::string AmountText(int amount);
// 1250 as "1.2K": thousands, millions (M) and billions (B) with at most one decimal. Halves go to the even digit.
std::string KMB(float value);

// For rich text: a picture, in the colour of the text when it is tinted, and a text in a colour.
std::string TextMeshProIcon(std::string_view iconName, bool tinted = true);
std::string TextMeshProColor(engine::Color color, std::string_view content);

}  // namespace vantor
