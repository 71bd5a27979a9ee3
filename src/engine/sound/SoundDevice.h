// The audio output device. Without a device, all functions do nothing. Sounds still end on time, because SoundMixer and
// Voice calculate that from the clock.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class SoundClip;

class SoundDevice {
 public:
  // Returns false and logs the reason if there is no device.
  static bool Open();
  static void Close();

  // Starts a sound with volume 0. Returns a number for the functions below, which ignore voices that have ended, or -1
  // if all voices are in use.
  static int Play(const Ref<SoundClip>& a_clip, float a_pitch, bool a_loop);
  static void SetVolume(int a_voice, float a_left, float a_right);  // 0 to 1
  static void SetHighPass(int a_voice, float a_hertz);  // cutoff frequency of the high-pass filter; 0: no filter
  static void SetPaused(int a_voice, bool a_paused);
  static void Stop(int a_voice);
  // Releases the clips of sounds that have ended.
  static void FreeEnded();
};

}  // namespace qorv
