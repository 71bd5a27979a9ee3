// What stands on a screen though nobody has filled it in, or with what no player should read: "$NUM$", "Title", the
// name of a text that is not there, no name at all, "-3 of 5".
#pragma once

#include <string>
#include <vector>

namespace qorv {

// A line for each such text that is seen at this moment, with its place.
std::vector<std::string> UnfilledTexts();

}  // namespace qorv
