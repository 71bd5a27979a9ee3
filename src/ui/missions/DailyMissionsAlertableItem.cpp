#include "ui/missions/DailyMissionsAlertableItem.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "ui/missions/DailyMissionRecord.h"

namespace qorv {

QORV_DESCRIBE(DailyMissionsAlertableItem) {
  type.Add("m_missionARecord", &Self::m_missionARecord);
  type.Add("m_missionBRecord", &Self::m_missionBRecord);
  type.Add("m_missionGroupRecord", &Self::m_missionGroupRecord);
  type.Add("m_timeRemainingObject", &Self::m_timeRemainingObject);
  type.Add("m_timeRemainingText", &Self::m_timeRemainingText);
  type.Add("m_animator", &Self::m_animator);
}
DailyMissionsAlertableItem::DailyMissionsAlertableItem() = default;
DailyMissionsAlertableItem::~DailyMissionsAlertableItem() = default;
void DailyMissionsAlertableItem::Refresh() {
  NotBuilt("DailyMissionsAlertableItem::Refresh");
}
void DailyMissionsAlertableItem::PlayImpactAnimation() {
  NotBuilt("DailyMissionsAlertableItem::PlayImpactAnimation");
}
bool DailyMissionsAlertableItem::HasCompletedMission(const MissionInstance& /*a_missionInstance*/,
                                                     int32_t /*a_subIndex*/) {
  NotBuilt("DailyMissionsAlertableItem::HasCompletedMission");
}
bool DailyMissionsAlertableItem::AreRequiredMissionsComplete() const {
  NotBuilt("DailyMissionsAlertableItem::AreRequiredMissionsComplete");
}
int32_t DailyMissionsAlertableItem::GetRequiredMissionsProgressCount() const {
  NotBuilt("DailyMissionsAlertableItem::GetRequiredMissionsProgressCount");
}
void DailyMissionsAlertableItem::OnEnabled() {}

}  // namespace qorv
