#include "client/world/POIInfoView.h"

#include <algorithm>

#include "client/world/MapAvailableRewardUI.h"
#include "client/world/POINode.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/events/QorvEventData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalSettings.h"

namespace qorv {

QORV_DESCRIBE(POIInfoView) {
  QORV_FIELDS(m_performAutoScout, m_styleAnimator, m_stateAnimator, m_MainContentVertRect, m_TownName,
              m_RecommendedLevelText, m_RecommendedLevelBG, m_RequirementsGO, m_AvailableSetsGO, m_infoButtonGO,
              m_SetImages, m_mainBGImage, m_nubImages, m_backgroundNormalColor, m_backgroundRadiatedColor,
              m_nubNormalColor, m_nubRadiatedColor, m_mapAvailableRewardUIs, m_availableRewardsHeaderGO,
              m_allCompletedGO, m_rewardsPanelGO, m_radiationInfoTID);
  QORV_METHODS(ScoutButtonClicked, OnInfoButtonClicked);
}

POIInfoView::POIInfoView() = default;
POIInfoView::~POIInfoView() = default;

static Ref<qorv::POINode> s_node;
static int32_t s_pointID = 0;  // stored for another attempt after the node was destroyed with its map

qorv::POINode* POIInfoView::POINode() {
  return s_node.Get();
}
void POIInfoView::SetPOINode(Ref<qorv::POINode> a_node) {
  s_node = std::move(a_node);
  s_pointID = s_node && s_node->POIData() ? s_node->POIData()->TemplateID() : 0;
}

static MapPOIData* ScoutedPoint() {
  if (s_node) return s_node->POIData();
  const PlayerData* player = PlayerData::Current();
  if (!player) return nullptr;
  if (MapPOIData* point = player->MapData->LookupPOIByID(s_pointID)) return point;
  for (const auto& map : player->QorvEventData->m_activeMapContainer.m_componentInstances) {
    if (MapPOIData* point = map->LookupPOIByID(s_pointID)) return point;
  }
  return nullptr;
}
bool POIInfoView::IsCompleted() const {
  const MapPOIData* point = ScoutedPoint();
  return point && point->IsCompleted();
}
int32_t POIInfoView::HighestStars() const {
  const MapPOIData* point = ScoutedPoint();
  return point ? point->HighestRewardCollected() : 0;
}
bool POIInfoView::CanGiveCrystal() const {
  const MapPOIData* point = ScoutedPoint();
  return point && point->CanGiveCrystal();
}

void POIInfoView::OnEnabled() {
  m_autoScout = m_performAutoScout;
  ShowStyle();
}
void POIInfoView::CloseUI() {
  Owner().SetActive(false);
}

// --- Rewards ---

void POIInfoView::SetupView() {
  const MapPOIData* point = ScoutedPoint();
  m_isMeteor = point && Current::Player()->IsActivePeriodicPOI(*point->Template());
  ShowStyle();
  UIUtils::SetActive(m_RequirementsGO, !m_isMeteor);
  UIUtils::SetActive(m_AvailableSetsGO, m_isMeteor);
  UIUtils::SetActive(m_infoButtonGO, m_isMeteor);
  if (m_mainBGImage) m_mainBGImage->SetColor(Color(m_isMeteor ? m_backgroundRadiatedColor : m_backgroundNormalColor));
  for (const Ref<Picture>& nub : m_nubImages) nub->SetColor(Color(m_isMeteor ? m_nubRadiatedColor : m_nubNormalColor));
  if (m_isMeteor) ShowCrystalSets(*point);
  const bool hasRewards = ShowRewards(point);
  UIUtils::SetActive(m_availableRewardsHeaderGO, hasRewards);
  UIUtils::SetActive(m_allCompletedGO, !hasRewards);
  UIUtils::SetActive(m_rewardsPanelGO, true);
}

bool POIInfoView::ShowRewards(const MapPOIData* a_point) {
  const MapPOITemplate* type = a_point ? a_point->Template() : nullptr;
  // Every victory at a farmable point is rewarded.
  const int32_t rewardedStars = type && type->m_isFarmable ? 0 : HighestStars();
  bool isAnyShown = false;
  for (size_t i = 0; i < m_mapAvailableRewardUIs.size(); ++i) {
    const auto stars = static_cast<int32_t>(i) + 1;
    const auto* rewards = type ? type->GetLootRewardsForStarlevel(stars) : nullptr;
    const bool isOpen = m_isMeteor || (stars > 1 && rewardedStars < stars);
    const bool isShown = isOpen && rewards && !rewards->empty();
    UIUtils::SetActive(m_mapAvailableRewardUIs[i], isShown);
    if (rewards) m_mapAvailableRewardUIs[i]->Init(*rewards, m_isMeteor);
    isAnyShown |= isShown;
  }
  return isAnyShown;
}

void POIInfoView::ShowCrystalSets(const MapPOIData& a_point) {
  std::vector<int32_t> sets;
  for (const Ref<CrateReward>& reward : a_point.GetRewardList()) {
    if (reward) reward->PopulateCrystalSetIDs(sets);
  }
  std::vector<int32_t> shown;  // without duplicates, in the original order
  for (const int32_t set : sets) {
    if (std::ranges::count(shown, set) == 0) shown.push_back(set);
  }
  const CrystalSettings& settings = GameSettings::Crystals();
  for (size_t i = 0; i < m_SetImages.size(); ++i) {
    const bool isUsed = i < shown.size();
    UIUtils::SetActive(m_SetImages[i], isUsed);
    if (isUsed) m_SetImages[i]->SetSprite(settings.GetIconForCrystalSetActive(shown[i]));
  }
  UIUtils::SetActive(m_AvailableSetsGO, !shown.empty());
}

void POIInfoView::DisplayName(const std::string& a_name) {
  if (m_TownName) m_TownName->SetText(a_name);
}
void POIInfoView::SetRecommendedLevel(int32_t a_level) {
  if (m_RecommendedLevelText) m_RecommendedLevelText->SetText(std::to_string(a_level));
  UIUtils::SetActive(m_RecommendedLevelText, a_level > 0);
  UIUtils::SetActive(m_RecommendedLevelBG, a_level > 0);
}
void POIInfoView::ShowStyle() {
  if (Running()) Start(SetStyle(m_isMeteor ? "Meteor" : "Standard"));
}
Routine POIInfoView::SetStyle(std::string a_trigger) {
  if (!m_styleAnimator) co_return;
  co_await While([this] { return !m_styleAnimator->Ready() || !m_styleAnimator->Enabled(); });
  m_styleAnimator->Trigger(a_trigger);
}

// --- Buttons ---

void POIInfoView::ScoutButtonClicked() {
  const PlayerData* player = PlayerData::Current();
  if (!CanGiveCrystal() || (player && player->Info->CrystalInventory->IsCrystalSlotAvalible())) {
    if (s_node) s_node->ScoutButtonClicked();
    return;
  }
  QorvPlatformMessageBox::QorvOK(CrystalInventoryDataManager::Get().Manifest->InventoryFullMessage);
  if (m_autoScout || m_performAutoScout) CloseUI();
}
void POIInfoView::OnInfoButtonClicked() {
  if (MainUICanvas* canvas = MainUICanvas::Instance()) canvas->LoadAndInstantiateTID(m_radiationInfoTID);
}

// --- Position on the screen ---

void POIInfoView::SetChatNode(Ref<SceneObject> a_node) {
  m_chatNodeTransform = std::move(a_node);
}

void POIInfoView::OnLateFrame() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!m_chatNodeTransform || !canvas) return;
  PlaceBeside(*canvas);
  if (std::exchange(m_autoScout, false)) ScoutButtonClicked();
}

void POIInfoView::PlaceBeside(const MainUICanvas& a_canvas) {
  constexpr float c_height = 15;
  constexpr float c_lowest = 375;
  constexpr float c_fromTop = 300;
  Vector3 anchor = m_chatNodeTransform->Position();
  anchor.y = c_height;
  const Vector3 at = a_canvas.WorldToCanvas(anchor);
  Owner().SetLocalPosition(at);

  const Vector3 size = a_canvas.ScreenSize();
  const Vector2 pivot = a_canvas.CanvasRect->Pivot();
  const Vector2 fromCorner{at.x + pivot.x * size.x, at.y + pivot.y * size.y};
  const bool isRightHalf = fromCorner.x > size.x / 2;
  if (isRightHalf) {
    OpenTo(DirectionalState::LEFT, "Left", {-30, -20});
  } else if (m_state == DirectionalState::LEFT) {
    OpenTo(DirectionalState::RIGHT, "Right", {60, 0});
  }

  const float highest = size.y - c_fromTop;
  m_mainContentVec.y = 0;
  if (fromCorner.y < c_lowest) {
    m_mainContentVec.y = c_lowest - fromCorner.y;
  } else if (fromCorner.y > highest) {
    m_mainContentVec.y = highest - fromCorner.y;
  }
  if (m_MainContentVertRect) m_MainContentVertRect->SetAt(m_mainContentVec);
  if (ScreenRect* rect = Owner().Rect()) rect->SetAt(rect->At() + m_posDelta);
}

void POIInfoView::OpenTo(DirectionalState a_state, const char* a_trigger, Vector2 a_shift) {
  if (m_state == a_state) return;
  m_state = a_state;
  m_posDelta = a_shift;
  UIUtils::SetTrigger(m_stateAnimator, a_trigger);
}

}  // namespace qorv
