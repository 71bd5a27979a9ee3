// Base class of the badges that mark a button when there is something new on the screen that it opens.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class AlertUI : public Component {
  QORV_TYPE(AlertUI, Component)
 public:
  // Updates whether the badge is shown.
  virtual void CheckAlertStatus() = 0;

  void EnableAlert(bool a_enabled);
  bool IsEnabled() const { return m_alertAnchor && m_alertAnchor->Active(); }

 protected:
  AlertUI() = default;
  Ref<SceneObject> m_alertAnchor;
};

}  // namespace qorv
