// Averages of stars, as the defence screens write them.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Label;

// The average of nothing counts as none.
float StarAverage(float a_average);
void ShowStarAverage(const Ref<Label>& a_label, float a_average);
// Where a band ends.
void ShowBreakpoint(const Ref<Label>& a_label, float a_breakpoint);

}  // namespace qorv
