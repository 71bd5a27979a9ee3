#include "client/world/POIInfoView.h"

#include "client/NotBuilt.h"
#include "client/world/POINode.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(POIInfoView) {
  type.Add("m_performAutoScout", &Self::m_performAutoScout);
  type.Add("m_styleAnimator", &Self::m_styleAnimator);
  type.Add("m_stateAnimator", &Self::m_stateAnimator);
  type.Add("m_MainContentVertRect", &Self::m_MainContentVertRect);
  type.Add("m_TownName", &Self::m_TownName);
  type.Add("m_RecommendedLevelText", &Self::m_RecommendedLevelText);
  type.Add("m_RecommendedLevelBG", &Self::m_RecommendedLevelBG);
  type.Add("m_RequirementsGO", &Self::m_RequirementsGO);
  type.Add("m_AvailableSetsGO", &Self::m_AvailableSetsGO);
  type.Add("m_infoButtonGO", &Self::m_infoButtonGO);
  type.Add("m_SetImages", &Self::m_SetImages);
  type.Add("m_mainBGImage", &Self::m_mainBGImage);
  type.Add("m_nubImages", &Self::m_nubImages);
  type.Add("m_backgroundNormalColor", &Self::m_backgroundNormalColor);
  type.Add("m_backgroundRadiatedColor", &Self::m_backgroundRadiatedColor);
  type.Add("m_nubNormalColor", &Self::m_nubNormalColor);
  type.Add("m_nubRadiatedColor", &Self::m_nubRadiatedColor);
  type.Add("m_availableRewardsHeaderGO", &Self::m_availableRewardsHeaderGO);
  type.Add("m_allCompletedGO", &Self::m_allCompletedGO);
  type.Add("m_rewardsPanelGO", &Self::m_rewardsPanelGO);
  type.Add("m_radiationInfoTID", &Self::m_radiationInfoTID);
}

POIInfoView::POIInfoView() = default;
POIInfoView::~POIInfoView() = default;

static Ref<qorv::POINode> s_node;

qorv::POINode* POIInfoView::POINode() {
  return s_node.Get();
}
void POIInfoView::SetPOINode(Ref<qorv::POINode> a_node) {
  s_node = std::move(a_node);
}
bool POIInfoView::IsCompleted() const {
  NotBuilt("POIInfoView::IsCompleted");
}
int32_t POIInfoView::HighestStars() const {
  NotBuilt("POIInfoView::HighestStars");
}
bool POIInfoView::CanGiveCrystal() const {
  NotBuilt("POIInfoView::CanGiveCrystal");
}
void POIInfoView::SetupView() {
  NotBuilt("POIInfoView::SetupView");
}
void POIInfoView::ScoutButtonClicked() {
  NotBuilt("POIInfoView::ScoutButtonClicked");
}
void POIInfoView::CloseUI() {
  NotBuilt("POIInfoView::CloseUI");
}
void POIInfoView::OnInfoButtonClicked() {
  NotBuilt("POIInfoView::OnInfoButtonClicked");
}
void POIInfoView::DisplayName(const std::string& /*a_name*/) {
  NotBuilt("POIInfoView::DisplayName");
}
void POIInfoView::SetRecommendedLevel(int32_t /*a_level*/) {
  NotBuilt("POIInfoView::SetRecommendedLevel");
}
void POIInfoView::SetChatNode(Ref<SceneObject> /*a_node*/) {
  NotBuilt("POIInfoView::SetChatNode");
}
Routine POIInfoView::SetStyle(std::string /*a_trigger*/) {
  NotBuilt("POIInfoView::SetStyle");
}
void POIInfoView::OnEnabled() {
  NotBuilt("POIInfoView::OnEnabled");
}
void POIInfoView::OnLateFrame() {
  NotBuilt("POIInfoView::OnLateFrame");
}

}  // namespace qorv
