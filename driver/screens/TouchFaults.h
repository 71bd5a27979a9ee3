// Finds buttons that react to a finger next to them although it means another control.
#pragma once

#include <vector>

#include "driver/screens/CoveredContent.h"

namespace qorv {

// Returns invisible touch areas that reach over another control, and buttons that delete or cost something and are too
// close to another control.
std::vector<CoveredContent> FindTouchFaults();

}  // namespace qorv
