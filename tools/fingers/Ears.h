// Writes down what the player hears.
#pragma once

#include <string>

namespace qorv {

struct Ears {
  // Records into FILE.wav, and into FILE.txt what the mixer was asked for, each line with its second in the recording,
  // until the next one is named. Songs that began before the first recording are missing there.
  static void Hear(const std::string& a_file);
  static bool AreOpen();
};

}  // namespace qorv
