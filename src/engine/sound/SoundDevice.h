// The device that sounds come out of. Without one every call does nothing, and sounds end on the clock all the same:
// who plays what, and for how long, is the mixer's business (SoundMixer.h).
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class SoundClip;

class SoundDevice {
 public:
  // False, with a line in the log, when there is none.
  static bool Open();
  static void Close();

  // The number of a voice for the calls below, which ignore one that has ended; -1 when all are busy. It is silent
  // until it has a volume.
  static int Play(const Ref<SoundClip>& a_clip, float a_pitch, bool a_loop);
  static void SetVolume(int a_voice, float a_left, float a_right);  // 0 to 1
  static void SetHighPass(int a_voice, float a_hertz);              // 0: all tones pass
  static void SetPaused(int a_voice, bool a_paused);
  static void Stop(int a_voice);
  // Lets go of the clips that were played to their end.
  static void FreeEnded();
};

}  // namespace qorv
