// The names of layers, tags and sorting layers, from the data file "layers.json".
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class Layers {
 public:
  // Returns the number of the layer, from 0 to 31, or -1 if there is none of that name.
  static int Find(std::string_view a_name);

  // All valid tags, for checking content files.
  static const std::vector<std::string>& Tags();
  // Returns the index of a sorting layer. Higher ones are drawn on top of lower ones. Returns 0, the index of
  // "Default", for an unknown name.
  static int SortingPlace(std::string_view a_name);
};

}  // namespace qorv
