// The small spinner over everything while the server answers, but for the boxes that open meanwhile: the answer may
// wait for the player's own. There is one at most. When the server takes its time, a box says so. It goes by itself
// once nothing is asked any more: whoever has shown it does not hear of what was dropped.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class QorvPlatformMessageBox;

class LoadingPopupUI final : public Component {
  QORV_TYPE(LoadingPopupUI, Component)
 public:
  static LoadingPopupUI* Instance();
  static void ShowLoadingPopup();
  static void HideLoadingPopup();
  static void GiveWayTo(const SceneObject& a_box);

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  float m_waited = 0;  // seconds without a box
  float m_paused = 0;  // seconds without a question to the server
  Ref<QorvPlatformMessageBox> m_explanation;
};

}  // namespace qorv
