// Small components that play sounds for other components of their object.
#pragma once

#include "client/sound/SoundGroup.h"
#include "engine/scene/Component.h"

namespace qorv {

class Routine;
class ScrollView;

// Plays a sound one frame after the component was enabled, unless it is disabled again in the same frame.
class PlaySoundOnEnable : public Component {
  QORV_TYPE(PlaySoundOnEnable, Component)
 public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine PlayCR();

  // Set by the .tree file.
  Ref<SpecificSoundGroup> m_sound;
};

// Plays a ticking sound each time the ScrollView on the same object has scrolled by m_tickSpacing.
class ScrollRectEventSounds final : public Component {
  QORV_TYPE(ScrollRectEventSounds, Component)
 public:
  void OnStarted() override;
  void OnEnabled() override;

 private:
  ScrollView* Scroll();
  void OnScrollablePosChanged(Vector2 a_position);

  // Set by the .tree file.
  Ref<GlobalSoundGroup> m_sound;
  Vector2 m_tickSpacing;  // 0: no sound in this direction

  Ref<ScrollView> m_scroll;
  Vector2 m_previousPos;
};

}  // namespace qorv
