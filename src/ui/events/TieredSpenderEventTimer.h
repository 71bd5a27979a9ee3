// Counts down an event in which the player is rewarded step by step for one thing, mostly for what he buys. Shown in
// the shop; after a purchase it opens the popup with what the player has reached.
#pragma once

#include <cstdint>

#include "ui/events/EventTimerDisplay.h"

namespace qorv {

class QorvEventInstanceIdentifier;
class SizeHint;

class TieredSpenderEventTimer final : public EventTimerDisplay {
  QORV_TYPE(TieredSpenderEventTimer, EventTimerDisplay)
 public:
  static int32_t LastSeenTieredSpenderPopupIndex;  // so many breakpoints were announced
  static Event<bool> OnShowTieredSpenderTimer;     // false: hidden

  // The popup, when something waits for the player and it is not open yet.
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
  int32_t CountReached() const;  // breakpoints of the event; -1 without a bar

  // Set in the tree.
  Ref<SizeHint> m_layoutElement;  // may be missing
  bool m_generateClaimPopups = false;

  Ref<QorvEventInstanceIdentifier> m_lastSeenEvent;  // whose breakpoints are counted; none before the first look
};

}  // namespace qorv
