// Records the sound of the game.
#pragma once

#include <string>

namespace qorv {

struct SoundRecorder {
  // Records to `a_file`.wav until the next call. Lists all sounds that were requested from the mixer in `a_file`.txt,
  // each with its time in the recording. Songs that started before the first recording are missing.
  static void Record(const std::string& a_file);
  static bool IsOpen();
};

}  // namespace qorv
