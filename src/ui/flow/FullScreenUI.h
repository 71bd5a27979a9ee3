// For views that cover the whole display: while any of them is open, the town or map behind it is not rendered. It is
// shown again when the last one closes.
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
  void ShutDown();  // shows the background before the view itself is closed

  void OnEnabled() override;
  void OnDisabled() override { ShutDown(); }

 private:
  Routine HideBackgroundCR();
  void RestoreBackground() const;

  static inline int32_t sm_fullScreensOpen = 0;
  // Shared by all views; the last one to close shows the buttons again.
  static inline bool sm_inTownButtonsHaveBeenHidden = false;

  // Set by the .tree file.
  float m_hideDelay_Secs = 1;  // negative: the background stays visible
  bool m_manageInTownButtons = true;

  bool m_shuttingDown = false;
  bool m_hidingComplete = false;
};

}  // namespace qorv
