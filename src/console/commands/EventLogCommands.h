// Commands that print the state of the player's live events. The printed ids and indices (in brackets) are the
// parameters of the commands in EventCommands.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class EventLogCommands final : public Object {
  QORV_TYPE(EventLogCommands, Object)
 public:
  static void LogEventProgressBars();
  static void LogPossibleEvents();
  static void LogActiveEvents();
  static void LogActiveEventLeaderboards();
  static void LogActiveEventThermometers();
  static void LogActiveMapComponents();
  static void LogActiveMarketComponents();
  static void LogCostTableOverrides();
  static void LogNewQorvEvents();
};

}  // namespace qorv
