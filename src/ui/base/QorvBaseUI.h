// Base class of the game's full-screen panels, such as the shop, the missions and the arsenal. While a panel is open,
// it has the input focus, so that the back key closes it. Closing sets the animator's trigger "tExit", whose clip calls
// Animator_OnFinishClosing; then UIManager closes the screen.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class UIPrefab;

class QorvBaseUI : public Component, public IQorvUIFocus {
  QORV_TYPE(QorvBaseUI, Component)
 public:
  ~QorvBaseUI() override;

  void CloseUI(bool a_force) override;
  virtual void BackButtonClicked() { BaseClose(true); }
  // Further calls are ignored until the screen is opened again.
  void BaseClose(bool a_animate);
  void Animator_OnFinishClosing();

  // Subclasses that override these must call them.
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  QorvBaseUI();
  // The last step of closing. Overrides do their own work first and end with DestroySelf.
  virtual void FinishClose() { DestroySelf(); }
  void DestroySelf();

  bool IsClosing() const { return m_closing; }
  const Ref<UIPrefab>& Screen() const { return m_uiPrefab; }

  Ref<Animator> m_baseAnimator;

 private:
  bool m_closing = false;
  Ref<UIPrefab> m_uiPrefab;
};

}  // namespace qorv
