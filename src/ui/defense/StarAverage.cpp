#include "ui/defense/StarAverage.h"

#include <cmath>

#include <fmt/format.h>

#include "engine/screen/Label.h"
#include "foundation/types/Value.h"
#include "ui/base/UIUtils.h"

namespace qorv {

float StarAverage(float a_average) {
  return std::isnan(a_average) ? 0 : a_average;
}
// Rounds down, so that the text never shows a limit that the player has not reached.
float ShownStarAverage(float a_average) {
  constexpr float c_inaccuracy = 0.001f;  // 1.4 may be stored as 1.3999999
  return std::floor((StarAverage(a_average) + c_inaccuracy) * 10) / 10;
}
void ShowStarAverage(const Ref<Label>& a_label, float a_average) {
  UIUtils::SetMadlibArgs(a_label, "NUM", ShownStarAverage(a_average), true);
}
void ShowBreakpoint(const Ref<Label>& a_label, float a_breakpoint) {
  UIUtils::SetMadlibArgs(a_label, "NUM", fmt::format("{}", a_breakpoint), true);
}

}  // namespace qorv
