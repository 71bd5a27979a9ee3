// The names that content gives to tags, layers and sorting layers: data file "layers.json".
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class Layers {
 public:
  // The number of a layer, 0 to 31; -1 when there is none of that name.
  static int Find(std::string_view a_name);

  // All tags that objects may have, for checking authored ones.
  static const std::vector<std::string>& Tags();
  // The place of a sorting layer: higher ones are drawn over lower ones. An unknown one is as "Default".
  static int SortingPlace(std::string_view a_name);
};

}  // namespace qorv
