// Commands that collect the rewards of live events, buy items in them, and change their times on the server.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

// All commands are static and keep no state here; they work on what ConsoleGame, LocalData or the
// managers hold.
class EventCommands final : public Object {
  QORV_TYPE(EventCommands, Object)
 public:
  // a_index is the position that LogActiveEventLeaderboards prints, not an id.
  static void RequestCollectEventLeaderboards(int32_t a_index);
  static void ReportEventProgress(const std::string& a_eventName, int32_t a_count);
  static void ForceRefreshWorldEvents();
  static void RequestForceEventActive(int32_t a_eventTemplateID, int32_t a_activeTimeInMin, int32_t a_graceTimeInMin);
  static void RequestModifyEventActiveTime(int32_t a_eventTemplateID, int32_t a_activeTimeInMin,
                                           int32_t a_graceTimeInMin);
  static void RequestForceDecreaseStartTime(int32_t a_eventTemplateID, int32_t a_days);
  static void RecycleCrystalForEvent(int32_t a_eventTID, int32_t a_crystalIndex);
  static void CollectEventBreakpoint(int32_t a_eventTID, int32_t progressBarId, int32_t a_breakpiontIndex);
  static void AddEventCurrency(int32_t a_eventTID, int32_t a_marketID, int32_t a_amount);
  // Each market gets the full amount: with 100 and three active markets, 300 is added in total.
  static void AddEventCurrencyForAll(int32_t a_amount);
  static void PurchaseEventItem(int32_t a_eventTID, int32_t a_marketID, int32_t a_itemID, int32_t a_amount);
  // a_mapIndex is a position in the component's list of points, starting at 0.
  static void AttackEventPOI(int32_t a_eventTID, int32_t a_mapComponentID, int32_t a_mapIndex);
  // a_newEventIndex is the position that LogNewQorvEvents prints.
  static void SetNewQorvEventSeen(int32_t a_newEventIndex);
  static void PurchaseEventBooster(int32_t a_boosterID);
  static void ShowEventsUI();
  static void UnlockEvents();  // gives the player the progress that events require
};

}  // namespace qorv
