// Defines which resource bars are displayed above a screen, and which are hidden, while the screen is open.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class OverlayResourceBars final : public Component {
  QORV_TYPE(OverlayResourceBars, Component)
 public:
  bool overlayGold() const { return m_overlayGold; }
  bool overlayDust() const { return m_overlayDust; }
  bool overlayTP() const { return m_overlayTP; }
  bool hideGold() const { return m_hideGold; }
  bool hideDust() const { return m_hideDust; }
  bool hideTP() const { return m_hideTP; }
  void SetResetOnDisable(bool a_resets) { m_resetOnDisable = a_resets; }
  bool AllowAdoption() const { return m_allowAdoption; }
  void SetAllowAdoption(bool a_allows) { m_allowAdoption = a_allows; }

  void UpdateView();
  void Set(bool a_overlay, bool a_hide, bool a_refreshView);
  void Set(bool a_showGold, bool a_showDust, bool a_showTP, bool a_hideGold, bool a_hideDust, bool a_hideTP);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Set by the .tree file.
  bool m_overlayGold = true;
  bool m_overlayDust = true;
  bool m_overlayTP = true;
  bool m_hideGold = false;
  bool m_hideDust = false;
  bool m_hideTP = false;
  bool m_resetOnDisable = true;  // when this screen closes, apply the settings of the one below
  bool m_allowAdoption = true;
};

// Displays the town's name plate above a screen while the screen is open.
class OverlayResources final : public Component {
  QORV_TYPE(OverlayResources, Component)
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace qorv
