// The town in which an event occurred, for the rule engine.
#pragma once

#include "simulation/economy/rules/EventData.h"

namespace qorv {

class TownInstance;

class TownInstanceRegionEventData final : public ServerShared::EventData {
  QORV_TYPE(TownInstanceRegionEventData, ServerShared::EventData)
 public:
  explicit TownInstanceRegionEventData(Ref<qorv::TownInstance> a_town);
  ~TownInstanceRegionEventData() override;
  Ref<EventData> Clone() const override { return New<TownInstanceRegionEventData>(TownInstance); }

  const Ref<qorv::TownInstance> TownInstance;
};

}  // namespace qorv
