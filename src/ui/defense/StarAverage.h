// Helpers for displaying averages of stars.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Label;

// Returns 0 if a_average is NaN, which means that there are no values.
float StarAverage(float a_average);
// Returns the value that ShowStarAverage displays: tenths, rounded down.
float ShownStarAverage(float a_average);
void ShowStarAverage(const Ref<Label>& a_label, float a_average);
// Displays the upper end of a band.
void ShowBreakpoint(const Ref<Label>& a_label, float a_breakpoint);

}  // namespace qorv
