// Whether a player stands in his town with nothing in his way, and what leads him there.
#pragma once

#include <functional>
#include <span>
#include <string>

namespace qorv {

struct Home {
  static std::string WhyNot();     // empty: the plain town
  static std::string WhatWaits();  // requests and loads that are under way, in words
  static bool IsQuiet();           // the server was told of everything, and has answered
  // Tells it, and lets seconds pass until it is quiet; false when that takes too long.
  static bool TellServer(const std::function<void(float)>& a_pass);
  // The ends of the names of buttons that sound like a way out, the best first.
  static std::span<const char* const> WaysOut();
};

}  // namespace qorv
