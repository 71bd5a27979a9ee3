// Fades a part of a screen in and out repeatedly while it is active, in game time.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class FadeGroup;

class FlashObjectHelper final : public Component {
  QORV_TYPE(FlashObjectHelper, Component)
 public:
  FlashObjectHelper();
  ~FlashObjectHelper() override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine FlashCR();

  // Set by the .tree file.
  Ref<FadeGroup> m_canvasGroup;
  float m_fadeTime = 0;

  RoutineHandle m_flashCR;
};

}  // namespace qorv
