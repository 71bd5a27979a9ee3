#include "app/Options.h"

#include <charconv>
#include <string_view>

namespace qorv {

namespace {

bool ReadNumber(std::string_view a_text, int& a_number) {
  int number = 0;
  auto [end, error] = std::from_chars(a_text.data(), a_text.data() + a_text.size(), number);
  if (error != std::errc() || end != a_text.data() + a_text.size() || number < 1) return false;
  a_number = number;
  return true;
}

bool ReadSize(std::string_view a_text, int& a_width, int& a_height) {
  size_t cross = a_text.find('x');
  return cross != a_text.npos && ReadNumber(a_text.substr(0, cross), a_width) &&
         ReadNumber(a_text.substr(cross + 1), a_height) && a_width <= 16384 && a_height <= 16384;
}

}  // namespace

// ./run prints these lines from this file, because the program may not be built yet: one string per line.
const char* Options::Help() {
  return "Usage: ./run [options]\n"
         "  --headless          run without a window and sound\n"
         "  --size WxH          size of the window or of the headless display (default: 1136x640,\n"
         "                      adapted to the display)\n"
         "  --frames N          exit after N frames\n"
         "  --screenshot FILE   save the last frame as a PNG picture; requires --frames\n"
         "  --scene NAME        first scene, such as DebugStart, which asks how to start\n"
         "  --content DIR       content folder (default: content)\n"
         "  --data DIR          folder for the program's files\n"
         "  --no-server         do not start the local game server\n"
         "  --help              print this text\n"
         "The log is Client.log in ~/.local/share/qorv (or $XDG_DATA_HOME/qorv); with --data, in DIR/files.\n";
}

std::optional<Options> Options::Parse(std::span<const char* const> a_arguments, std::string& a_error) {
  Options options;
  for (size_t i = 0; i < a_arguments.size(); ++i) {
    const std::string name = a_arguments[i];
    if (name == "--headless") {
      options.headless = true;
    } else if (name == "--help") {
      options.help = true;
    } else if (name == "--size" || name == "--frames" || name == "--screenshot" || name == "--scene" ||
               name == "--content" || name == "--data") {
      if (++i == a_arguments.size() || !*a_arguments[i]) {
        a_error = name + " needs a value; see --help";
        return std::nullopt;
      }
      const std::string value = a_arguments[i];
      bool fine = true;
      if (name == "--size") fine = ReadSize(value, options.width, options.height);
      if (name == "--size" || name == "--screenshot") options.fitsDisplay = false;
      if (name == "--frames") fine = ReadNumber(value, options.frames);
      if (name == "--screenshot") options.screenshot = value;
      if (name == "--scene") options.scene = value;
      if (name == "--content") options.content = value;
      if (name == "--data") options.data = value;
      if (!fine) {
        a_error = name + " does not take \"" + value + "\"; see --help";
        return std::nullopt;
      }
    } else {
      a_error = "unknown option " + name + "; see --help";
      return std::nullopt;
    }
  }
  if (!options.screenshot.empty() && options.frames < 0) {
    a_error = "--screenshot needs --frames N";
    return std::nullopt;
  }
  return options;
}

}  // namespace qorv
