// A playing sound: when it ends in real time, its current volume, and its voice on the device. Used by SoundMixer,
// PlaylistController and SoundSource.
#pragma once

#include "engine/sound/SoundClip.h"

namespace qorv {

class Voice {
 public:
  Voice() = default;
  Voice(Ref<SoundClip> a_clip, float a_pitch, bool a_loops, float a_delay = 0);
  Voice(Voice&& a_other) noexcept;
  Voice& operator=(Voice&& a_other) noexcept;
  ~Voice();

  // Starts the sound on the device once the delay is over, and sets its volume.
  void Update(float a_left, float a_right, float a_highPass = 0);
  void SetPaused(bool a_paused);
  void FadeOut(float a_seconds);  // ends the sound after the fade
  void EndAfterRepetition();      // ends a looping sound after the current repetition
  float Fade() const;             // factor for the volume: 1, decreasing to 0 during a fade

  bool Ended() const;
  float Passed() const;  // share of the clip's length, 0 to 1

 private:
  double Now() const;

  Ref<SoundClip> m_clip;
  float m_pitch = 1;
  bool m_loops = false;
  double m_start = 0;
  double m_end = 0;
  double m_fadeStart = 0;
  float m_fadeLength = 0;
  double m_pausedAt = -1;
  int m_device = -1;
  bool m_wasStarted = false;
  bool m_wasCut = false;
};

}  // namespace qorv
