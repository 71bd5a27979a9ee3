// On views that cover the whole display: while one is open, the town or map behind it is not drawn. The last one that
// closes brings it back.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class FullScreenUI final : public Component {
  QORV_TYPE(FullScreenUI, Component)
 public:
  static bool FullScreenUIShowing() { return sm_fullScreensOpen > 0; }
  static void SetBackgroundVisible(bool a_visible, bool a_manageInTownButtons);
  static Routine HideBackground(float a_delay);

  bool ManageInTownButtons() const { return m_manageInTownButtons; }
  void SetManageInTownButtons(bool a_manage) { m_manageInTownButtons = a_manage; }
  bool HidingComplete() const { return m_hidingComplete; }
  void ShutDown();  // brings the background back before the view itself goes

  void OnEnabled() override;
  void OnDisabled() override { ShutDown(); }

 private:
  Routine HideBackgroundCR();
  void RestoreBackground() const;

  static inline int32_t sm_fullScreensOpen = 0;
  static inline bool sm_inTownButtonsHaveBeenHidden = false;  // by any of them; the last one shows them again

  // Set in the content.
  float m_hideDelay_Secs = 1;  // below 0: the background stays
  bool m_manageInTownButtons = true;

  bool m_shuttingDown = false;
  bool m_hidingComplete = false;
};

}  // namespace qorv
