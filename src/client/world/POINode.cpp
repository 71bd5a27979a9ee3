#include "client/world/POINode.h"

#include "client/NotBuilt.h"
#include "client/world/InWorld_POIName.h"
#include "client/world/MapMarker.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/MapPOIData.h"

namespace qorv {

QORV_DESCRIBE(POINode) {
  type.Add("m_nodeID", &Self::m_nodeID);
  type.Add("m_radSignNode", &Self::m_radSignNode);
}

LogSubSystem& POINode::SubSys = LogSubSystem::Create("POINode", LogLevel::All);

POINode::POINode() = default;
POINode::~POINode() = default;

MapPOIData* POINode::POIData() const {
  return m_data.Get();
}
MapMarker* POINode::Marker() const {
  return m_marker.Get();
}
void POINode::SetupNode(Ref<MapPOIData> /*a_poi*/) {
  NotBuilt("POINode::SetupNode");
}
void POINode::SetRewardToDisplay(Ref<SafeTemplate> a_safe) {
  m_rewardToDisplay = std::move(a_safe);
}
void POINode::ChangeNodeState() {
  NotBuilt("POINode::ChangeNodeState");
}
void POINode::SetMarker() {
  NotBuilt("POINode::SetMarker");
}
void POINode::InstantiateMarker() {
  NotBuilt("POINode::InstantiateMarker");
}
void POINode::SetRadSign(bool /*a_show*/) {
  NotBuilt("POINode::SetRadSign");
}
void POINode::DisplayPlayerStars(int32_t /*a_stars*/) {
  NotBuilt("POINode::DisplayPlayerStars");
}
void POINode::DisplayPOIName(int32_t /*a_stars*/, const std::string& /*a_name*/, int32_t /*a_poiID*/) {
  NotBuilt("POINode::DisplayPOIName");
}
void POINode::CreatePOINameObject() {
  NotBuilt("POINode::CreatePOINameObject");
}
void POINode::DestroyPOIName() {
  NotBuilt("POINode::DestroyPOIName");
}
InWorld_POIName* POINode::POIName() const {
  return m_poiNameScript.Get();
}
void POINode::ShowPOIReward() {
  NotBuilt("POINode::ShowPOIReward");
}
void POINode::RemovePOIReward() {
  NotBuilt("POINode::RemovePOIReward");
}
void POINode::ShowSafeReward() {
  NotBuilt("POINode::ShowSafeReward");
}
void POINode::RemoveSafeReward() {
  NotBuilt("POINode::RemoveSafeReward");
}
void POINode::ShowPOILock() {
  NotBuilt("POINode::ShowPOILock");
}
void POINode::RemovePOILock() {
  NotBuilt("POINode::RemovePOILock");
}
void POINode::DisplayLevelRequirement(int32_t /*a_level*/) {
  NotBuilt("POINode::DisplayLevelRequirement");
}
void POINode::OnClickedLocation(bool /*a_show*/, bool /*a_isPvE*/, bool /*a_touchDown*/) {
  NotBuilt("POINode::OnClickedLocation");
}
void POINode::OnClickedLocation(bool /*a_show*/, bool /*a_isPvE*/) {
  NotBuilt("POINode::OnClickedLocation");
}
void POINode::ScoutButtonClicked() {
  NotBuilt("POINode::ScoutButtonClicked");
}
void POINode::EnterPOI() {
  NotBuilt("POINode::EnterPOI");
}
void POINode::GoToArtifactArsenal() {
  NotBuilt("POINode::GoToArtifactArsenal");
}
void POINode::OnEnabled() {
  NotBuilt("POINode::OnEnabled");
}
void POINode::OnDisabled() {
  NotBuilt("POINode::OnDisabled");
}
void POINode::OnDestroyed() {
  NotBuilt("POINode::OnDestroyed");
}

}  // namespace qorv
