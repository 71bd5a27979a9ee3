// Base of the badges on buttons that tell the player that something new waits behind them.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class AlertUI : public Component {
  QORV_TYPE(AlertUI, Component)
 public:
  // Shows or hides the badge.
  virtual void CheckAlertStatus() = 0;

  void EnableAlert(bool a_enabled);
  bool IsEnabled() const { return m_alertAnchor && m_alertAnchor->Active(); }

 protected:
  AlertUI() = default;
  Ref<SceneObject> m_alertAnchor;
};

}  // namespace qorv
