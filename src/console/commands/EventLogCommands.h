// Commands that tell how the player's live events stand. The numbers in brackets, and the ids, are what the commands of
// EventCommands take.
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
