// Small components that make a thing sound: when it is shown, and while its list scrolls.
#pragma once

#include "client/sound/SoundGroup.h"
#include "engine/scene/Component.h"

namespace qorv {

class Routine;
class ScrollView;

// A frame after it was enabled, if it is still there.
class PlaySoundOnEnable : public Component {
  QORV_TYPE(PlaySoundOnEnable, Component)
 public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine PlayCR();

  // Set in the content.
  Ref<SpecificSoundGroup> m_sound;
};

// Ticks whenever the content of the scroll view has moved on by the spacing.
class ScrollRectEventSounds final : public Component {
  QORV_TYPE(ScrollRectEventSounds, Component)
 public:
  void OnStarted() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  ScrollView* Scroll();
  void OnScrollablePosChanged(Vector2 a_position);

  // Set in the content.
  Ref<GlobalSoundGroup> m_sound;
  Vector2 m_tickSpacing;  // 0: not in that direction

  Ref<ScrollView> m_scroll;
  Vector2 m_previousPos;
};

}  // namespace qorv
