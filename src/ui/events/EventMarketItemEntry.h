// A tile in the market of an event: what it sells, its price, and the way to buy it.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class ActiveEventsUI;
class QorvEventMarketComponentInstance;

class EventMarketItemEntry final : public Component {
  QORV_TYPE(EventMarketItemEntry, Component)
 public:
  Event<EventMarketItemEntry*> del_OnDetailsShown;
};

}  // namespace qorv
