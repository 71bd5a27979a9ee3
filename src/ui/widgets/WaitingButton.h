// A button that is off while the program does what it was pressed for: buying, claiming, joining. The second tap of a
// hasty finger then does nothing. It goes on waiting while its screen is hidden.
//
//   void ShopUI::Buy() {
//     WaitingButton::Wait(*m_buy, m_purchase);                               // an operation or a request
//     WaitingButton::Wait(*m_buy, While::True([this] { return m_isBusy; }));  // or any test
#pragma once

#include "engine/routines/Operation.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Control;

class WaitingButton final : public Component {
  QORV_TYPE(WaitingButton, Component)
 public:
  WaitingButton();
  ~WaitingButton() override;

  // Works on any button; what it waited for before no longer counts.
  static void Wait(Control& a_button, Ref<WaitObject> a_wait);
  static void Wait(Control& a_button, const Ref<Operation>& a_operation);
  static bool IsWaiting(const Control& a_button);

  void OnFrame() override;

 private:
  void SetWaiting(bool a_waits);

  Ref<WaitObject> m_wait;
  Ref<SceneObject> m_mark;  // turns over the button meanwhile
};

}  // namespace qorv
