#include "engine/sound/Voice.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/sound/SoundDevice.h"
#include "foundation/time/Clock.h"

namespace qorv {

// The device resamples a pitched sound as a whole, so its memory grows with its length.
static constexpr float c_lowestPitch = 0.01f;
// All samples of a stream are decoded, including those that a high pitch skips.
static constexpr float c_highestPitch = 100;

Voice::Voice(Ref<SoundClip> a_clip, float a_pitch, bool a_loops, float a_delay)
    : m_clip(std::move(a_clip)),
      m_pitch(a_pitch == 0 ? 0 : std::clamp(std::abs(a_pitch), c_lowestPitch, c_highestPitch)),
      m_loops(a_loops),
      m_start(Clock::Real() + std::max(a_delay, 0.0f)) {
  // With pitch 0 the sound would never end, so its length is set to 0.
  const double length = m_clip && m_pitch > 0 ? static_cast<double>(m_clip->Length()) / m_pitch : 0;
  m_end = m_loops && length > 0 ? std::numeric_limits<double>::infinity() : m_start + length;
}

Voice::Voice(Voice&& a_other) noexcept {
  *this = std::move(a_other);
}
Voice& Voice::operator=(Voice&& a_other) noexcept {
  std::swap(m_clip, a_other.m_clip);
  std::swap(m_device, a_other.m_device);
  // Everything is swapped: a_other then stops the previous sound of this voice, and its destructor needs these values.
  std::swap(m_pitch, a_other.m_pitch);
  std::swap(m_loops, a_other.m_loops);
  std::swap(m_start, a_other.m_start);
  std::swap(m_end, a_other.m_end);
  std::swap(m_fadeStart, a_other.m_fadeStart);
  std::swap(m_fadeLength, a_other.m_fadeLength);
  std::swap(m_pausedAt, a_other.m_pausedAt);
  std::swap(m_wasStarted, a_other.m_wasStarted);
  std::swap(m_wasCut, a_other.m_wasCut);
  return *this;
}
Voice::~Voice() {
  // A sound that ends by itself is not stopped, since the device may be slightly behind the clock.
  if (m_wasCut || !Ended()) SoundDevice::Stop(m_device);
}

double Voice::Now() const {
  return m_pausedAt >= 0 ? m_pausedAt : Clock::Real();
}

void Voice::Update(float a_left, float a_right, float a_highPass) {
  if (!m_wasStarted && Now() >= m_start && m_clip) {
    m_wasStarted = true;
    m_device = SoundDevice::Play(m_clip, m_pitch, m_loops);
  }
  const float fade = Fade();
  SoundDevice::SetVolume(m_device, a_left * fade, a_right * fade);
  SoundDevice::SetHighPass(m_device, a_highPass);
}

void Voice::SetPaused(bool a_paused) {
  if (a_paused == (m_pausedAt >= 0)) return;
  SoundDevice::SetPaused(m_device, a_paused);
  if (a_paused) {
    m_pausedAt = Clock::Real();
    return;
  }
  const double lost = Clock::Real() - m_pausedAt;
  m_pausedAt = -1;
  m_start += lost;
  m_end += lost;
  m_fadeStart += lost;
}

void Voice::FadeOut(float a_seconds) {
  m_wasCut = true;
  if (a_seconds <= 0) {
    m_end = Now();
    return;
  }
  if (m_fadeLength > 0) return;
  m_fadeStart = Now();
  m_fadeLength = a_seconds;
  m_end = std::min(m_end, m_fadeStart + a_seconds);
}

void Voice::EndAfterRepetition() {
  if (!m_loops || !m_clip || m_pitch <= 0 || m_clip->Length() <= 0) return;
  const double length = static_cast<double>(m_clip->Length()) / m_pitch;
  m_wasCut = true;
  m_loops = false;
  m_end = m_start + length * (std::floor(std::max(Now() - m_start, 0.0) / length) + 1);
}

float Voice::Fade() const {
  if (m_fadeLength <= 0) return 1;
  return std::clamp(1 - static_cast<float>(Now() - m_fadeStart) / m_fadeLength, 0.0f, 1.0f);
}

bool Voice::Ended() const {
  return Now() >= m_end;
}

float Voice::Passed() const {
  if (!m_clip || m_clip->Length() <= 0) return 1;
  return std::clamp(static_cast<float>(Now() - m_start) * m_pitch / m_clip->Length(), 0.0f, 1.0f);
}

}  // namespace qorv
