// What there is to see, said in words or drawn.
#pragma once

#include <string>
#include <vector>

#include "screens/Reach.h"

namespace qorv {

struct Eyes {
  // Names without what copies carry.
  static std::string Name(const Reach& a_target);
  // The parts of the path stand in the name in this order.
  static bool Fits(const std::string& a_name, const std::string& a_path);

  static void List(const std::vector<Reach>& a_targets, const std::string& a_path);
  static void Texts(const std::string& a_path);
  static void Covers();  // what lies over each other though it should not
  static void Where();

  static void Open();                           // the display that this life had last
  static void Open(int a_width, int a_height);  // a display of that size, or the open one takes it
  static void Shot(const std::string& a_file);
};

}  // namespace qorv
