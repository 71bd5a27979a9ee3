// Prints what is visible on the display, and saves screenshots.
#pragma once

#include <string>
#include <vector>

#include "driver/screens/TouchTarget.h"

namespace qorv {

struct DisplayPrinter {
  // Returns the target's name without the suffixes of cloned objects.
  static std::string NameOf(const TouchTarget& a_target);
  // Returns true if the name contains the parts of the path in this order.
  static bool Matches(const std::string& a_name, const std::string& a_path);

  static void PrintTargets(const std::vector<TouchTarget>& a_targets, const std::string& a_path);
  static void PrintTexts(const std::string& a_path);
  static void PrintCovered();  // prints content that is covered by mistake
  static void PrintState();

  static void OpenDisplay();                           // with the display size of the last session
  static void OpenDisplay(int a_width, int a_height);  // opens a display, or resizes the open one
  static void SaveScreenshot(const std::string& a_file);
};

}  // namespace qorv
