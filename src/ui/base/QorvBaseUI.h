// Base of the game's full panels: shop, missions, arsenal and the like. While it is open it has the focus, so the back
// key closes it. It leaves by the animator's trigger "tExit", whose clip calls Animator_OnFinishClosing; then the
// screen manager closes the screen.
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
  // Once until it is opened again.
  void BaseClose(bool a_animate);
  void Animator_OnFinishClosing() { FinishClose(); }

  // Subclasses that have these hooks too call these.
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  QorvBaseUI();
  // The last step. Subclasses do theirs first and end with DestroySelf.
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
