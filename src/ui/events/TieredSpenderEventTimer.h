// Shows the remaining time of a tiered spender event, in which purchases earn rewards step by step. Used in the shop
// and in the town HUD. After a purchase, it opens the popup for collecting the rewards that were reached.
#pragma once

#include <cstdint>

#include "ui/events/EventTimerDisplay.h"

namespace qorv {

class QorvEventInstanceIdentifier;
class SizeHint;

class TieredSpenderEventTimer final : public EventTimerDisplay {
  QORV_TYPE(TieredSpenderEventTimer, EventTimerDisplay)
 public:
  // Number of breakpoints that were reached at the last check. The popup opens if there are more now.
  static int32_t LastSeenTieredSpenderPopupIndex;
  static Event<bool> OnShowTieredSpenderTimer;  // true: shown, false: hidden

  // Opens the popup if there is a reward to collect and the popup is not open yet. Waits until an open offer is closed.
  static void OpenPopup(const Ref<QorvEventInstance>& a_event);

  void CheckRewardPop(float a_waitTime);
  void OnClicked();

  void OnStarted() override;
  void OnEnabled() override;

 protected:
  bool EventMeetsRequirements(const QorvEventInstance& a_event) const override;
  void ShowTimer(bool a_show) override;
  void OnFoundActiveEvent() override;

 private:
  Routine CheckRewardPopCR(float a_waitTime);
  int32_t CountReached() const;  // number of reached breakpoints; -1 if the event has no progress bar

  // Set by the .tree file.
  Ref<SizeHint> m_layoutElement;  // may be null
  bool m_generateClaimPopups = false;

  // The event that LastSeenTieredSpenderPopupIndex refers to; null before the first check.
  Ref<QorvEventInstanceIdentifier> m_lastSeenEvent;
};

}  // namespace qorv
