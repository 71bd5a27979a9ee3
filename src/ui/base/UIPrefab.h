// Makes a scene object a screen: what the screen manager has to know of it, and whether it is opening, open, closing or
// closed. The animator's switch "bShow" opens and closes it; its clips call OnOpenBegin, OnOpenComplete and
// OnCloseComplete. Without an animator it opens and closes at once.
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
  Event<bool> OnShow;  // true: opened, also once more while it is open; false: begins to close
  Event<> OnKill;      // once, when it is hidden or destroyed; everybody is forgotten then

  const std::string& ParentTag() const { return m_parentTag; }  // of the object below which it goes
  float Priority() const { return m_priority; }                 // higher ones lie on top
  int32_t ModalTID() const { return m_modalTID; }               // of the shade below it; 0: none
  bool IsModal() const { return m_modalTID != 0; }
  bool AllowMultiple() const { return m_allowMultiple; }
  bool Exclusive() const { return m_exclusive; }  // closes all others with its object's tag
  bool DestroyOnClose() const { return m_destroyOnClose; }
  const Ref<Animator>& GetAnimator() const { return m_animator; }
  int32_t TID() const { return m_tid; }
  UIState State() const { return m_state; }

  void ApplyOpen();
  void CloseSelf();

  // Called by the clips.
  void OnOpenBegin();
  void OnOpenComplete();
  void OnCloseComplete();

  // For buttons of the content: other screens by their template ids.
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
  bool m_bShown = false;  // the animation of opening has begun
  int32_t m_tid = 0;
};

}  // namespace qorv
