// Actions for the world map, live events, missions and PvP. See ServerAction.h for their use.
#pragma once

#include "foundation/types/Enums.h"
#include "net/server_actions/ServerAction.h"

namespace qorv {

// These types appear below only as references or as the argument of Ref, so a declaration is
// enough; MapActions.cpp includes the full headers it needs.
class MapPOIData;
class PlayerData;
class QorvEventInstanceIdentifier;

// m_victory starts as false, so an action whose outcome was never set reads the same as one
// reporting no victory.
class UpdatePeriodicPOICompletionStateAction : public ServerAction {
  QORV_TYPE(UpdatePeriodicPOICompletionStateAction, ServerAction)
 public:
  UpdatePeriodicPOICompletionStateAction() = default;

  int32_t m_poiID = 0;
  bool m_victory = false;
};
// Has no members and so cannot single out a point, unlike the completion action above, which
// carries a point ID and an outcome.
class UpdatePeriodicPOIStateAction : public ServerAction {
  QORV_TYPE(UpdatePeriodicPOIStateAction, ServerAction)
 public:
  UpdatePeriodicPOIStateAction() = default;
};
class MarkPeriodicPOIViewedWorldAction : public ServerAction {
  QORV_TYPE(MarkPeriodicPOIViewedWorldAction, ServerAction)
 public:
  MarkPeriodicPOIViewedWorldAction() = default;

  int32_t m_POIID = 0;
};
// Holds the same single member as the World variant; only the type tells the two apart, so they
// cannot be swapped for one another.
class MarkPeriodicPOIViewedRegionAction : public ServerAction {
  QORV_TYPE(MarkPeriodicPOIViewedRegionAction, ServerAction)
 public:
  MarkPeriodicPOIViewedRegionAction() = default;

  int32_t m_POIID = 0;
};
class MarkRegionUnlockViewedAction : public ServerAction {
  QORV_TYPE(MarkRegionUnlockViewedAction, ServerAction)
 public:
  MarkRegionUnlockViewedAction() = default;

  int32_t m_regionID = 0;
};
// An instance only carries the point ID and which cinematic was seen. The static functions take
// those values as arguments, so player data can be updated without building an action.
class POICinematicViewedAction : public ServerAction {
  QORV_TYPE(POICinematicViewedAction, ServerAction)
 public:
  POICinematicViewedAction() = default;
  // Also marks the other points at the same map node.
  static void UpdateCinematicViewedState(PlayerData& a_playerData, int32_t a_poiID, bool a_isOutro);
  // Touches just the point passed in; call UpdateCinematicViewedState when the rest of the node
  // has to follow.
  static void SetCinematicViewed(MapPOIData& a_POI, bool a_isOutro);

  int32_t m_POIID = 0;
  bool m_isOutro = false;
};
// Carries the same four crystal members as SellCrystalInInventoryAction, plus the event instance
// they apply to. The classes share no crystal base, so a change to one set of members does not
// reach the other.
class QorvEventRecycleInventoryCrystalAciton : public ServerAction {
  QORV_TYPE(QorvEventRecycleInventoryCrystalAciton, ServerAction)
 public:
  QorvEventRecycleInventoryCrystalAciton() = default;

  Ref<QorvEventInstanceIdentifier> m_instanceIdentifier;
  int32_t m_crystalInventoryIndex = 0;
  int32_t m_crystalInstanceLevel = 0;
  int32_t m_crystalSlot = 0;
  Enums::RARITY m_crystalRarity = Enums::RARITY::STARTER;
};
class QorvEventIncrementLeaderboardActiveStatusAction : public ServerAction {
  QORV_TYPE(QorvEventIncrementLeaderboardActiveStatusAction, ServerAction)
 public:
  QorvEventIncrementLeaderboardActiveStatusAction() = default;

  Ref<QorvEventInstanceIdentifier> m_instanceIdentifier;
  int32_t m_componentId = 0;
};
// Names the event by a plain int32_t and an end time, where the two event actions above hold a
// QorvEventInstanceIdentifier.
class EventCompletedSeenAction : public ServerAction {
  QORV_TYPE(EventCompletedSeenAction, ServerAction)
 public:
  EventCompletedSeenAction() = default;

  int32_t m_eventInstanceID = 0;
  QorvTime m_eventActiveEndTime;
};
class AdvanceDailyMissionRegionAction : public ServerAction {
  QORV_TYPE(AdvanceDailyMissionRegionAction, ServerAction)
 public:
  AdvanceDailyMissionRegionAction() = default;
};
// Left at its defaults it says no reset, zero stars and template 0, so the sender has to set
// whichever of the three matter.
class ConvertDailyMissionsAction : public ServerAction {
  QORV_TYPE(ConvertDailyMissionsAction, ServerAction)
 public:
  ConvertDailyMissionsAction() = default;

  bool ResetMissions = false;
  int32_t StarsEarned = 0;
  int32_t TemplateId = 0;
};
class UpdatePlayerPvPRecordAction : public ServerAction {
  QORV_TYPE(UpdatePlayerPvPRecordAction, ServerAction)
 public:
  UpdatePlayerPvPRecordAction() = default;

  bool m_win = false;
};
class EnablePvPAction : public ServerAction {
  QORV_TYPE(EnablePvPAction, ServerAction)
 public:
  EnablePvPAction() = default;

  // A string, unlike the int32_t IDs in the rest of this header; it is empty until set.
  std::string m_playerID;
};
class SendTutorialUnitAcquiredAction : public ServerAction {
  QORV_TYPE(SendTutorialUnitAcquiredAction, ServerAction)
 public:
  SendTutorialUnitAcquiredAction() = default;

  int32_t m_unitID = 0;
};

}  // namespace qorv
