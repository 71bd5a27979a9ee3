// The model of one part of the safe in SafeOpenUI: body, door or lock.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Animator;

class SafeVisual final : public Component {
  QORV_TYPE(SafeVisual, Component)
 public:
  static constexpr const char* PULSE_TRIGGER_NAME = "Pulse";
  static constexpr const char* CLEAR_TRIGGER_NAME = "Clear";

  SafeVisual();
  ~SafeVisual() override;

  void Pulse();
  void Clear();

 private:
  Ref<Animator> m_animator;
};

}  // namespace qorv
