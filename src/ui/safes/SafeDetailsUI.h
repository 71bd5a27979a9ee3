// Shows the possible contents of a safe that the player can earn as a reward, with a button to collect it.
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

  // Opens the screen on top of all others. Returns null if the content lacks the screen or the safe's loot amounts.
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
