/*
 * Describes the map, event, mission and PvP actions, and implements the one piece of behaviour
 * among them, marking cinematics as viewed. UpdateCinematicViewedState finds the player's point by
 * ID, goes through its template to the points at the same region and node, and hands each one the
 * player has to SetCinematicViewed. Both functions work on the data passed in and read no action
 * instance.
 */
#include "net/server_actions/MapActions.h"

#include "foundation/types/Describe.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(UpdatePeriodicPOICompletionStateAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_poiID, m_victory);
}
QORV_DESCRIBE(UpdatePeriodicPOIStateAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(MarkPeriodicPOIViewedWorldAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_POIID);
}
QORV_DESCRIBE(MarkPeriodicPOIViewedRegionAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_POIID);
}
QORV_DESCRIBE(MarkRegionUnlockViewedAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_regionID);
}
QORV_DESCRIBE(POICinematicViewedAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_POIID, m_isOutro);
}
QORV_DESCRIBE(QorvEventRecycleInventoryCrystalAciton) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_instanceIdentifier, m_crystalInventoryIndex, m_crystalInstanceLevel, m_crystalSlot, m_crystalRarity);
}
QORV_DESCRIBE(QorvEventIncrementLeaderboardActiveStatusAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_instanceIdentifier, m_componentId);
}
QORV_DESCRIBE(EventCompletedSeenAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_eventInstanceID, m_eventActiveEndTime);
}
QORV_DESCRIBE(AdvanceDailyMissionRegionAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(ConvertDailyMissionsAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(ResetMissions, StarsEarned, TemplateId);
}
QORV_DESCRIBE(UpdatePlayerPvPRecordAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_win);
}
QORV_DESCRIBE(EnablePvPAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_playerID);
}
QORV_DESCRIBE(SendTutorialUnitAcquiredAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_unitID);
}

// Calls one setter per call, the end flag for an outro and the start flag otherwise, and only ever
// passes true, so it cannot clear a flag.
void POICinematicViewedAction::SetCinematicViewed(MapPOIData& a_POI, bool a_isOutro) {
  a_isOutro ? a_POI.SetEndCinematicViewed(true) : a_POI.SetStartCinematicViewed(true);
}
void POICinematicViewedAction::UpdateCinematicViewedState(PlayerData& a_playerData, int32_t a_poiID, bool a_isOutro) {
  // A player without MapData gives null here just as an unknown ID does, so the next check covers
  // both. Past it MapData is known to be non-null, which the loop below relies on.
  MapPOIData* point = a_playerData.MapData ? a_playerData.MapData->LookupPOIByID(a_poiID) : nullptr;
  if (!point) return;
  // Done before the template is read, so a point without a template still gets its own flag.
  SetCinematicViewed(*point, a_isOutro);
  const MapPOITemplate* kind = point->Template();
  if (!kind) return;
  for (const auto& neighbor : WorldMapManager::Get().GetPOIsForNode(kind->m_regionID, kind->m_poiNode)) {
    // The node's list may hold points the player has no data for. With ID 12 on a node listing 12,
    // 13 and 14, and player data for 12 and 13, point 12 was marked above, 13 is marked here and
    // 14 is skipped as null.
    MapPOIData* other = a_playerData.MapData->LookupPOIByID(neighbor->m_templateID);
    if (other && other != point) SetCinematicViewed(*other, a_isOutro);
  }
}

}  // namespace qorv
