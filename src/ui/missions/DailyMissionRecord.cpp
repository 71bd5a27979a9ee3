#include "ui/missions/DailyMissionRecord.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/safes/SafeSlot.h"
#include "ui/widgets/QorvProgressBar.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DailyMissionRecord::AR_STATE) {
  QORV_MEMBERS(DailyMissionRecord::AR_STATE, INCOMPLETE, READY_TO_COLLECT, EXHAUSTED);
}
QORV_DESCRIBE(DailyMissionRecord) {
  type.Add("m_Icon", &Self::m_Icon);
  type.Add("m_showRewardBeforeComplete", &Self::m_showRewardBeforeComplete);
  type.Add("m_generatePvEProgressShower", &Self::m_generatePvEProgressShower);
  type.Add("m_generatePvPProgressShower", &Self::m_generatePvPProgressShower);
  type.Add("m_Title", &Self::m_Title);
  type.Add("m_Description", &Self::m_Description);
  type.Add("m_pvpRankIcon", &Self::m_pvpRankIcon);
  type.Add("m_goToMissionLocationButton", &Self::m_goToMissionLocationButton);
  type.Add("m_CollectButton", &Self::m_CollectButton);
  type.Add("m_rewardImage", &Self::m_rewardImage);
  type.Add("m_placeHolderRewardImage", &Self::m_placeHolderRewardImage);
  type.Add("m_resourceEmitPoint", &Self::m_resourceEmitPoint);
  type.Add("m_resourceShowerSettings", &Self::m_resourceShowerSettings);
  type.Add("m_progressBar", &Self::m_progressBar);
  type.Add("m_safeInfo", &Self::m_safeInfo);
  type.Add("m_region1Icon", &Self::m_region1Icon);
  type.Add("m_region2Icon", &Self::m_region2Icon);
  type.Add("m_region3Icon", &Self::m_region3Icon);
  type.Add("m_region4Icon", &Self::m_region4Icon);
  type.Add("m_region5Icon", &Self::m_region5Icon);
  type.Add("m_meteorsIcon", &Self::m_meteorsIcon);
}
DailyMissionRecord::DailyMissionRecord() = default;
DailyMissionRecord::~DailyMissionRecord() = default;
void DailyMissionRecord::UpdateView(Ref<MissionInstance> /*a_missionInstance*/,
                                    const Missions* /*a_requiredCompletedMissions*/, int32_t /*a_subMissionIndex*/,
                                    bool /*a_forceShowRewardImage*/, bool /*a_advanceDailyMission*/) {
  NotBuilt("DailyMissionRecord::UpdateView");
}
void DailyMissionRecord::UpdateView(Ref<MissionInstance> /*a_missionInstance*/, int32_t /*a_subMissionIndex*/,
                                    bool /*a_forceShowRewardImage*/, bool /*a_advanceDailyMission*/) {
  NotBuilt("DailyMissionRecord::UpdateView");
}
void DailyMissionRecord::UpdateView(Ref<MissionInstance> /*a_missionInstance*/, bool /*a_forceShowRewardImage*/,
                                    bool /*a_advanceDailyMission*/) {
  NotBuilt("DailyMissionRecord::UpdateView");
}
void DailyMissionRecord::CollectingRewards(bool /*a_collecting*/) {
  NotBuilt("DailyMissionRecord::CollectingRewards");
}
void DailyMissionRecord::ShowSafeInfo(bool /*a_value*/) {
  NotBuilt("DailyMissionRecord::ShowSafeInfo");
}
void DailyMissionRecord::OnSafeInfoClosed() {
  NotBuilt("DailyMissionRecord::OnSafeInfoClosed");
}
void DailyMissionRecord::OnButtonClicked() {
  NotBuilt("DailyMissionRecord::OnButtonClicked");
}
bool DailyMissionRecord::IsCrateReward() const {
  NotBuilt("DailyMissionRecord::IsCrateReward");
}
Ref<Sprite> DailyMissionRecord::Icon() const {
  NotBuilt("DailyMissionRecord::Icon");
}
Vector3 DailyMissionRecord::rewardPosition() const {
  NotBuilt("DailyMissionRecord::rewardPosition");
}
Vector3 DailyMissionRecord::resourceEmitPoint() const {
  NotBuilt("DailyMissionRecord::resourceEmitPoint");
}
bool DailyMissionRecord::AreRequiredMissionsComplete() const {
  NotBuilt("DailyMissionRecord::AreRequiredMissionsComplete");
}
int32_t DailyMissionRecord::GetRequiredMissionsProgressCount() const {
  NotBuilt("DailyMissionRecord::GetRequiredMissionsProgressCount");
}
bool DailyMissionRecord::HasCompletedMission(const MissionInstance& /*a_mission*/) const {
  NotBuilt("DailyMissionRecord::HasCompletedMission");
}
void DailyMissionRecord::OpenPvPBrochure() {
  NotBuilt("DailyMissionRecord::OpenPvPBrochure");
}
void DailyMissionRecord::OpenPvERegion() {
  NotBuilt("DailyMissionRecord::OpenPvERegion");
}
void DailyMissionRecord::OnStarted() {}
void DailyMissionRecord::OnEnabled() {}
void DailyMissionRecord::OnDestroyed() {}

}  // namespace qorv
