/*
 * Plays configured sounds when a component is enabled and when a ScrollView moves its content. The
 * first waits one frame in a routine that OnDisabled stops. The second compares the content's
 * position with the one stored at the last move or when the component was enabled.
 */
#include "client/sound/SoundBehaviours.h"

#include <cmath>

#include "engine/routines/Routine.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PlaySoundOnEnable) {
  QORV_FIELDS(m_sound);
}
QORV_DESCRIBE(ScrollRectEventSounds) {
  QORV_FIELDS(m_sound, m_tickSpacing);
}

void PlaySoundOnEnable::OnCreated() {
  if (m_sound) m_sound->Preload();
}
void PlaySoundOnEnable::OnEnabled() {
  Start(PlayCR());
}
void PlaySoundOnEnable::OnDisabled() {
  StopAll();
}

Routine PlaySoundOnEnable::PlayCR() {
  co_await NextFrame();
  if (m_sound) m_sound->Play(this);
}

static Vector2 PlaceOf(const ScrollView* a_scroll) {
  return a_scroll && a_scroll->Content() ? a_scroll->Content()->Owner().LocalPosition().XY() : Vector2::Zero;
}

ScrollView* ScrollRectEventSounds::Scroll() {
  if (!m_scroll) m_scroll = Get<ScrollView>();
  return m_scroll.Get();
}
void ScrollRectEventSounds::OnStarted() {
  if (ScrollView* scroll = Scroll()) scroll->onMoved.Add(this, &ScrollRectEventSounds::OnScrollablePosChanged);
}
void ScrollRectEventSounds::OnEnabled() {
  // Without this, the first move after enabling would be measured from an outdated position.
  m_previousPos = PlaceOf(Scroll());
}

void ScrollRectEventSounds::OnScrollablePosChanged(Vector2 /*a_position*/) {
  if (!m_sound || !Scroll() || !m_scroll->Content()) return;
  const Vector2 place = PlaceOf(m_scroll.Get());
  const auto tick = [&](float a_before, float a_now, float a_spacing) {
    // Ticks when the position enters another cell of the grid. With a spacing of 50, moving from
    // 40 to 60 changes the cell from 0 to 1 and ticks, while 60 to 90 stays in cell 1. A jump
    // across several cells ticks once.
    if (a_spacing > 0 && std::floor(a_before / a_spacing) != std::floor(a_now / a_spacing)) m_sound->Play();
  };
  tick(m_previousPos.x, place.x, m_tickSpacing.x);
  tick(m_previousPos.y, place.y, m_tickSpacing.y);
  m_previousPos = place;
}

}  // namespace qorv
