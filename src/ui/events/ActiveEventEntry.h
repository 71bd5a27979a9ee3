// One live event: what it is called, how long it lasts, its best reward and the ways to its shop and booster. A row in
// the list of events, and the base of the panels that show the details of one kind of event.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class ActiveEventsUI;
class QorvEventBooster;
class QorvEventInstance;
class QorvEventMarketComponentInstance;

class ActiveEventEntry : public Component {
  QORV_TYPE(ActiveEventEntry, Component)
 public:
  static constexpr const char* IS_COMING_SOON_PARAM = "bIsComingSoon";
  static constexpr const char* IS_GRACE_PERIOD_PARAM = "bIsGracePeriod";
  static constexpr const char* HAS_REWARD_PARAM = "bHasReward";

  ActiveEventEntry();
  ~ActiveEventEntry() override;

  Event<ActiveEventEntry*> del_OnDetailsShown;

  // Subclasses call those of the base first. a_parentUI may be none. Init calls RefreshView before a subclass knows its
  // own part of the event.
  virtual void Init(Ref<QorvEventInstance> a_instance, ActiveEventsUI* a_parentUI);
  virtual void RefreshView();
  virtual void Clear();
  virtual void OnShopButtonClicked();

  QorvEventInstance* EventInstance() const;                           // may be none
  QorvEventMarketComponentInstance* MarketComponentInstance() const;  // may be none
  bool EventHasUnclaimedRewards() const;
  void RemoveRewardsAvailableBanner();

  void RevealDetails();
  void RevealDetails(bool a_loadMap);
  void OnArsenalButtonClicked();
  void OnAcceleratorButtonClicked();
  void FinishedRevealAnimation() {}

  void OnStarted() override;
  void OnFrame() override;

 protected:
  void UpdateTime();
  // What activities are worth: that of the booster while the event is boosted, else 1.
  FixedValue ActivityMultiplier() const;

  Ref<QorvEventInstance> m_eventInstance;
  Ref<ActiveEventsUI> m_activeEventsUI;
  Ref<QorvEventBooster> m_booster;
  bool m_isInGracePeriod = false;
};

}  // namespace qorv
