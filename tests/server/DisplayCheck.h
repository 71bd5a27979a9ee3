// Checks that all content of a screen is visible on displays of different shapes, and that all texts are filled in. If
// QORV_PICTURES is set to a folder, a picture with the faults framed is saved there for each failure.
#pragma once

#include <string>

namespace qorv {

struct DisplayCheck {
  DisplayCheck();  // must be created before the game starts
  static void SetSize(int a_width, int a_height);
  static void ExpectAllVisible(const std::string& a_place);
};

}  // namespace qorv
