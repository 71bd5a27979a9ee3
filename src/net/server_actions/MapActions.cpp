#include "net/server_actions/MapActions.h"

#include "foundation/types/Describe.h"

namespace qorv {

static constexpr const char* c_namespace = "Assets.Scripts.QorvSim.Shared.ServerActions";

QORV_DESCRIBE(UpdatePeriodicPOICompletionStateAction) {
  type.Namespace(c_namespace);
  type.Add("m_poiID", &Self::m_poiID);
  type.Add("m_victory", &Self::m_victory);
}
QORV_DESCRIBE(UpdatePeriodicPOIStateAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(MarkPeriodicPOIViewedWorldAction) {
  type.Namespace(c_namespace);
  type.Add("m_POIID", &Self::m_POIID);
}
QORV_DESCRIBE(MarkPeriodicPOIViewedRegionAction) {
  type.Namespace(c_namespace);
  type.Add("m_POIID", &Self::m_POIID);
}
QORV_DESCRIBE(MarkRegionUnlockViewedAction) {
  type.Namespace(c_namespace);
  type.Add("m_regionID", &Self::m_regionID);
}
QORV_DESCRIBE(POICinematicViewedAction) {
  type.Namespace(c_namespace);
  type.Add("m_POIID", &Self::m_POIID);
  type.Add("m_isOutro", &Self::m_isOutro);
}
QORV_DESCRIBE(QorvEventRecycleInventoryCrystalAciton) {
  type.Namespace(c_namespace);
  type.Add("m_instanceIdentifier", &Self::m_instanceIdentifier);
  type.Add("m_crystalInventoryIndex", &Self::m_crystalInventoryIndex);
  type.Add("m_crystalInstanceLevel", &Self::m_crystalInstanceLevel);
  type.Add("m_crystalSlot", &Self::m_crystalSlot);
  type.Add("m_crystalRarity", &Self::m_crystalRarity);
}
QORV_DESCRIBE(QorvEventIncrementLeaderboardActiveStatusAction) {
  type.Namespace(c_namespace);
  type.Add("m_instanceIdentifier", &Self::m_instanceIdentifier);
  type.Add("m_componentId", &Self::m_componentId);
}
QORV_DESCRIBE(EventCompletedSeenAction) {
  type.Namespace(c_namespace);
  type.Add("m_eventInstanceID", &Self::m_eventInstanceID);
  type.Add("m_eventActiveEndTime", &Self::m_eventActiveEndTime);
}
QORV_DESCRIBE(AdvanceDailyMissionRegionAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(ConvertDailyMissionsAction) {
  type.Namespace(c_namespace);
  type.Add("ResetMissions", &Self::ResetMissions);
  type.Add("StarsEarned", &Self::StarsEarned);
  type.Add("TemplateId", &Self::TemplateId);
}
QORV_DESCRIBE(UpdatePlayerPvPRecordAction) {
  type.Namespace(c_namespace);
  type.Add("m_win", &Self::m_win);
}
QORV_DESCRIBE(EnablePvPAction) {
  type.Namespace(c_namespace);
  type.Add("m_playerID", &Self::m_playerID);
}
QORV_DESCRIBE(SendTutorialUnitAcquiredAction) {
  type.Namespace(c_namespace);
  type.Add("m_unitID", &Self::m_unitID);
}

}  // namespace qorv
