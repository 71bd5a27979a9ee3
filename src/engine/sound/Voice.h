// One sound that plays: when it ends on the real clock, how loud it is now, and its voice on the device. Used by the
// mixer for groups and by playlist controllers for songs.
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

  // Starts the device's voice when the delay is over, and sets how loud it is.
  void Update(float a_left, float a_right, float a_highPass = 0);
  void SetPaused(bool a_paused);
  void FadeOut(float a_seconds);  // then it has ended
  void EndWithThisRound();        // what loops; until then it plays on
  float Fade() const;             // 1 until a fade begins, then down to 0

  bool Ended() const;
  float Passed() const;  // share of the clip, 0 to 1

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
