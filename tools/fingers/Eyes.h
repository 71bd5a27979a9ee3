// Prints what is visible on the display, or takes screenshots of it.
#pragma once

#include <string>
#include <vector>

#include "driver/screens/TouchTarget.h"

namespace qorv {

struct Eyes {
  // Returns the target's name without the suffixes of cloned objects.
  static std::string Name(const TouchTarget& a_target);
  // Returns true if the name contains the parts of the path in this order.
  static bool Fits(const std::string& a_name, const std::string& a_path);

  static void List(const std::vector<TouchTarget>& a_targets, const std::string& a_path);
  static void Texts(const std::string& a_path);
  static void Covers();  // prints content that is covered by mistake
  static void Where();

  static void Open();                           // with the display size of the last session
  static void Open(int a_width, int a_height);  // opens a display, or resizes the open one
  static void Shot(const std::string& a_file);
};

}  // namespace qorv
