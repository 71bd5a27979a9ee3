#include "ui/events/TieredSpenderEventTimer.h"

#include "engine/screen/SizeHint.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "platform/tasks/Runnable.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/ThermometerEventDetailsPanel.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/offers/DMOfferUI.h"

namespace qorv {

QORV_DESCRIBE(TieredSpenderEventTimer) {
  QORV_FIELDS(m_layoutElement, m_generateClaimPopups);
  QORV_METHODS(OnClicked);
}

int32_t TieredSpenderEventTimer::LastSeenTieredSpenderPopupIndex = 0;
Event<bool> TieredSpenderEventTimer::OnShowTieredSpenderTimer;

bool TieredSpenderEventTimer::EventMeetsRequirements(const QorvEventInstance& a_event) const {
  return IsUnderWay(a_event) && a_event.IsTieredSpenderEvent();
}
void TieredSpenderEventTimer::ShowTimer(bool a_show) {
  EventTimerDisplay::ShowTimer(a_show);
  if (m_layoutElement) m_layoutElement->SetIgnoresLayout(!a_show);
  OnShowTieredSpenderTimer.Raise(a_show);
}

void TieredSpenderEventTimer::OnStarted() {
  EventTimerDisplay::OnStarted();
  Account::OnChanging.Add(this, [this] { m_lastSeenEvent = nullptr; });
}
void TieredSpenderEventTimer::OnEnabled() {
  EventTimerDisplay::OnEnabled();
  CheckRewardPop(0);
}
void TieredSpenderEventTimer::OnFoundActiveEvent() {
  EventTimerDisplay::OnFoundActiveEvent();
  CheckRewardPop(0);
}
void TieredSpenderEventTimer::OnClicked() {
  if (ActiveEvent() && Screens::Inspection()) {
    Screens::Inspection()->OpenEvents(ActiveEvent()->m_templateId);
  }
}

// --- Popup for collecting rewards ---

int32_t TieredSpenderEventTimer::CountReached() const {
  const QorvEventData* record = LiveEvents::Record();
  const auto* thermometer =
      record ? record->m_activeThermometerContainer.FindInLast(ActiveEvent()->m_templateId) : nullptr;
  const auto* bar =
      thermometer && thermometer->m_progressBarInstance ? thermometer->m_progressBarInstance->Template() : nullptr;
  return bar ? bar->GetRewardBreakpointIndexForProgress(thermometer->Progress()) : -1;
}

void TieredSpenderEventTimer::CheckRewardPop(float a_waitTime) {
  if (Owner().Shown()) Start(CheckRewardPopCR(a_waitTime));
}

Routine TieredSpenderEventTimer::CheckRewardPopCR(float a_waitTime) {
  co_await Seconds(a_waitTime);
  if (!m_generateClaimPopups || !ActiveEvent()) co_return;
  const int32_t reached = CountReached();
  const Ref<QorvEventInstanceIdentifier> last = std::exchange(m_lastSeenEvent, ActiveEvent()->Identifier());
  const bool isFirstLook = !last || !last->Matches(*m_lastSeenEvent);
  if (!isFirstLook && LastSeenTieredSpenderPopupIndex >= reached) co_return;
  LastSeenTieredSpenderPopupIndex = reached;
  if (!isFirstLook) OpenPopup(ActiveEvent());
}

static Routine OpenPopupCR(Ref<QorvEventInstance> a_event) {
  // The popup would cover the offer or the fight.
  co_await While([] { return DMOfferUI::InstanceOpen() || Screens::IsPlayerBusy(); });
  const bool isOpen = UIManager::Get().IsOpen(IdOfScreen(&QorvUISettings::EventsTieredSpenderPopupUITID));
  if (isOpen || !ActiveEventsUI::EventHasUnclaimedRewards(*a_event)) co_return;
  auto* popup = OpenScreen<ThermometerEventDetailsPanel>(&QorvUISettings::EventsTieredSpenderPopupUITID);
  if (popup) popup->Init(LiveEvents::Newest(a_event), nullptr);
}
void TieredSpenderEventTimer::OpenPopup(const Ref<QorvEventInstance>& a_event) {
  Runnable::Run(OpenPopupCR(a_event), "OpenTieredSpenderPopup");
}

}  // namespace qorv
