// Turns a scene object into a screen: holds the properties that UIManager needs, and the state (opening, open, closing
// or closed). The animator's parameter "bShow" starts the opening and closing animations, whose clips call OnOpenBegin,
// OnOpenComplete and OnCloseComplete. Without an animator the screen opens and closes immediately.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;

enum class UIState { Opening, Open, Closing, Closed };
QORV_ENUM(UIState)

class UIPrefab final : public Component {
  QORV_TYPE(UIPrefab, Component)
 public:
  UIPrefab();
  ~UIPrefab() override;

  Event<UIState> OnStateChange;
  Event<bool> OnShow;  // true: opened, raised again if opened while open; false: CloseSelf was called
  Event<> OnKill;      // raised once, when hidden or destroyed; then all listeners are removed

  const std::string& ParentTag() const { return m_parentTag; }  // tag of the object that becomes the parent
  float Priority() const { return m_priority; }                 // higher priorities are drawn on top
  int32_t ModalTID() const { return m_modalTID; }  // template id of the overlay below this screen; 0: not modal
  bool IsModal() const { return m_modalTID != 0; }
  bool AllowMultiple() const { return m_allowMultiple; }
  bool Exclusive() const { return m_exclusive; }  // opening this screen closes all others with the same tag
  bool DestroyOnClose() const { return m_destroyOnClose; }
  const Ref<Animator>& GetAnimator() const { return m_animator; }
  int32_t TID() const { return m_tid; }
  UIState State() const { return m_state; }

  void ApplyOpen();
  void CloseSelf();

  // Called by animation clips.
  void OnOpenBegin();
  void OnOpenComplete();
  void OnCloseComplete();

  // For buttons in .tree files: open and close other screens by template id.
  void OpenUI(int32_t a_tid);
  void CloseUI(int32_t a_tid);
  void ToggleUI(int32_t a_tid);
  void PushUI(int32_t a_tid);
  void PopUI();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetState(UIState a_state);

  std::string m_parentTag;
  float m_priority = 0;
  int32_t m_modalTID = 0;
  bool m_allowMultiple = false;
  bool m_exclusive = false;
  bool m_destroyOnClose = false;
  Ref<Animator> m_animator;

  UIState m_state = UIState::Closed;
  bool m_bShown = false;  // OnOpenBegin was called
  int32_t m_tid = 0;
};

}  // namespace qorv
