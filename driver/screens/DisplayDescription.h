// Describes everything that the player sees: texts, names of pictures, controls and models in the world. Two players
// with the same record get the same description.
#pragma once

#include <string>

namespace qorv {

// Returns one line per object, with its path in the scene.
std::string DescribeDisplay();

}  // namespace qorv
