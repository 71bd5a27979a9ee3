// All that a player sees at this moment, in words: texts, pictures by their names, controls, models of the world. Two
// players with the same record see the same.
#pragma once

#include <string>

namespace qorv {

// A line for each thing, with its place in the scene.
std::string Sights();

}  // namespace qorv
