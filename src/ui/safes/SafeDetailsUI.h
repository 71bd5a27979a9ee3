// What a reward may hold, with a button that collects it.
#pragma once

#include <functional>

#include "simulation/world/events/RewardProgressBarInstance.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

class Button;
class UIFocus;

class SafeDetailsUI final : public SafeSlot {
  QORV_TYPE(SafeDetailsUI, SafeSlot)
 public:
  SafeDetailsUI();
  ~SafeDetailsUI() override;

  // Over all other screens; none when the content lacks it, or cannot tell what the safe gives.
  static SafeDetailsUI* Open(SafeTemplate& a_safe, bool a_useSafeLevel);

  void SetCollectButtonCallbackAction(std::function<void()> a_onCollect);
  void SetCollectButtonState(RewardProgressBarInstance::BreakpointState a_state);
  void OnCollectButtonClicked();
  void Animator_OnFinishClosing();

 private:
  Ref<UIFocus> m_uiFocus;
  Ref<Button> m_collectButton;

  std::function<void()> m_onCollect;
};

}  // namespace qorv
