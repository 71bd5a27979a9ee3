// An event in the list of events, and the base of the panels that show the details of one.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class ActiveEventsUI;
class QorvEventInstance;

class ActiveEventEntry : public Component {
  QORV_TYPE(ActiveEventEntry, Component)
 public:
  ActiveEventEntry();
  ~ActiveEventEntry() override;

  virtual void Init(Ref<QorvEventInstance> a_event, ActiveEventsUI* a_parent);
  virtual void RefreshView();
  virtual void Clear();
  virtual void OnShopButtonClicked();
  void RevealDetails();
  void RemoveRewardsAvailableBanner();

  QorvEventInstance* EventInstance() const;

 protected:
  Ref<QorvEventInstance> m_eventInstance;
};

}  // namespace qorv
