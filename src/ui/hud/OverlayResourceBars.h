// On a screen: says which resource bars it wants above itself, and which hidden, while it is open.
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
  // Set in the tree.
  bool m_overlayGold = true;
  bool m_overlayDust = true;
  bool m_overlayTP = true;
  bool m_hideGold = false;
  bool m_hideDust = false;
  bool m_hideTP = false;
  bool m_resetOnDisable = true;  // the screen below says again what it wants
  bool m_allowAdoption = true;
};

// The same for the town's nameplate.
class OverlayResources final : public Component {
  QORV_TYPE(OverlayResources, Component)
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace qorv
