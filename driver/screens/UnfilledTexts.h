// Finds visible texts that were not filled in or that no player should see: "$NUM$", "Title", the key of a missing
// text, an empty name, "-3 of 5".
#pragma once

#include <string>
#include <vector>

namespace qorv {

// Returns one line for each such text, with its path.
std::vector<std::string> UnfilledTexts();

}  // namespace qorv
