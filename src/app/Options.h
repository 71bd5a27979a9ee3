// The options of the program's command line.
#pragma once

#include <optional>
#include <span>
#include <string>

namespace qorv {

struct Options {
  bool headless = false;
  bool help = false;
  int frames = -1;  // -1: until the window is closed
  int width = 1136;
  int height = 640;
  bool fitsDisplay = true;  // adapt the window's size; not with --size and --screenshot
  std::string screenshot;
  std::string content;  // empty: beside the program, or in the working directory
  std::string scene;    // empty: the game, or the download of its content if one is configured
  std::string data;     // empty: the user's own data folder

  static const char* Help();
  // Returns nullopt if an option is unknown or has an invalid value. a_error is then a single line that says so.
  static std::optional<Options> Parse(std::span<const char* const> a_arguments, std::string& a_error);
};

}  // namespace qorv
