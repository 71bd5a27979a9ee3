// Averages of stars, as the defence screens write them.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Label;
class PvPData;

// The average of nothing counts as none.
float StarAverage(float a_average);
void ShowStarAverage(const Ref<Label>& a_label, float a_average);
// That of attack and defence as they are written, so that it is the sum of what is seen.
float TotalStars(const PvPData& a_standing);
// Where a band ends.
void ShowBreakpoint(const Ref<Label>& a_label, float a_breakpoint);

}  // namespace qorv
