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
void ShowStarAverage(const Ref<Label>& a_label, float a_average) {
  UIUtils::SetMadlibArgs(a_label, "NUM", StarAverage(a_average), true);
}
void ShowBreakpoint(const Ref<Label>& a_label, float a_breakpoint) {
  UIUtils::SetMadlibArgs(a_label, "NUM", fmt::format("{}", a_breakpoint), true);
}

}  // namespace qorv
