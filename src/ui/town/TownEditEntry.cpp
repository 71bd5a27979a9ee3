#include "ui/town/TownEditEntry.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/CommonLooks.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/town/TownEditDraggableEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(TownEditEntry) {
  QORV_FIELDS(m_levelObject, m_level, m_levelBG, m_countBG, m_countText, m_rarityBG, m_button, m_costGO, m_cost,
              m_costOutline, m_costNormalColor, m_costNormalOutlineColor, m_insufficentCostColor,
              m_insufficientCostOutlineColor, m_normalView, m_addView, m_lockedView, m_lockedViewPanel,
              m_unlockLevelText);
  QORV_METHODS(ClickedOnCard, Animator_ShowAdd, Animator_OnUnlockComplete);
}

TownEditEntry::TownEditEntry() = default;
TownEditEntry::~TownEditEntry() = default;

static bool IsSeen(const Ref<SceneObject>& a_object) {
  return a_object && a_object->Active();
}
static int32_t TotalConstructionPoints() {
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(Current::Town()->TownLevel());
  return level ? level->m_totalConstructionPts : 0;
}

void TownEditEntry::OnCreated() {
  WorldRegionTownNameHUDUI::del_SAFEChanged.Add(this, &TownEditEntry::UpdatePurchasePossible);
}

BuildingTemplate* TownEditEntry::CardTemplate() const {
  return m_bTemplate.Get();
}
TownEditHUDUI* TownEditEntry::Editor() const {
  return Owner().GetInParents<TownEditHUDUI>();
}

// --- Content ---

void TownEditEntry::ShowViews(bool a_normal, bool a_add, bool a_locked) {
  UIUtils::SetActive(m_normalView, a_normal);
  UIUtils::SetActive(m_addView, a_add);
  UIUtils::SetActive(m_lockedView, a_locked);
  UIUtils::SetInteractive(m_button, !a_locked);
}
void TownEditEntry::ShowCost(int32_t a_cost) {
  m_cardCost = a_cost;
  UIUtils::SetMadlibArgs(m_cost, "NUM", Value(a_cost), true);
  if (m_costOutline) m_costOutline->SetColor(m_costNormalOutlineColor);
}
void TownEditEntry::ShowUnlockLevel(int32_t a_level) {
  UIUtils::SetMadlibArgs(m_unlockLevelText, "Level", Value(a_level), true);
  UIUtils::SetActive(m_unlockLevelText, true);
}

void TownEditEntry::InitCard_Wall(int32_t a_slotIndex, Ref<Sprite> a_portrait, const std::string& /*a_label*/) {
  ShowViews(true, false, false);
  m_slotIndex = a_slotIndex;
  if (m_button) m_button->ignoresDoubleTaps = false;  // quick taps build a row
  m_bTemplate = BuildingManager::Get().GetWallTemplate(WallType::Straight);
  if (!m_bTemplate) return;
  m_appearanceID = m_bTemplate->DefaultAppearanceID;
  if (m_portrait) m_portrait->SetSprite(std::move(a_portrait));
  UIUtils::SetActive(m_levelObject, false);
  UIUtils::SetActive(m_costGO, true);
  ShowCost(m_bTemplate->PlacementCost());
  m_amGray = TotalConstructionPoints() - Current::PlayerTown()->ConstructPts() < m_cardCost;
  DisplayNormalCostColoring(!m_amGray);
  UpdateBldgCounts(m_bTemplate.Get(), 0, 0);
}

void TownEditEntry::ShowBuilding(int32_t a_slotIndex, BuildingTemplate* a_bT, int32_t a_towerLevel) {
  m_slotIndex = a_slotIndex;
  m_bTemplate = a_bT;
  m_towerLevel = a_towerLevel;
  SpriteDisplayData::UpdateImage(m_portrait, a_bT->GetInspectionIcon());
  const auto* tower = As<TowerDataTemplate>(a_bT);
  UIUtils::SetActive(m_costGO, !tower);
  UIUtils::SetActive(m_levelObject, tower && a_towerLevel > 0);
  int32_t cost = 0;
  if (a_bT->m_placementType != PlacementType::None) {
    cost = a_bT->PlacementCost();
    if (a_bT->LinkedBuildingPlacementType() == a_bT->m_placementType) cost += a_bT->LinkedBuildingPlacementCost();
  }
  ShowCost(cost);
  if (!tower || a_towerLevel < 1) return;
  if (m_level) m_level->SetText(std::to_string(a_towerLevel));
  if (m_levelBG) m_levelBG->SetColor(GameSettings::Tokens().GetRarityColorTint(tower->m_rarity));
}

void TownEditEntry::InitCard_Building(int32_t a_slotIndex, BuildingTemplate* a_bT, int32_t /*a_appearanceID*/,
                                      int32_t a_towerLevel) {
  ShowViews(true, false, false);
  if (const auto* tower = As<TowerDataTemplate>(a_bT)) Init(tower->m_rarity);
  ShowBuilding(a_slotIndex, a_bT, a_towerLevel);
  UpdatePurchasePossible();
}
void TownEditEntry::InitCard_LockedFodder(int32_t a_slotIndex, BuildingTemplate* a_bT, int32_t /*a_appearanceID*/,
                                          int32_t a_towerLevel) {
  ShowViews(true, false, true);
  UIUtils::SetActive(m_lockedViewPanel, false);
  ShowBuilding(a_slotIndex, a_bT, a_towerLevel);
  ShowUnlockLevel(TownDataManager::Get().GetFodderUnlockLevel(a_bT->TemplateID));
  m_amGray = true;
  DisplayNormalCostColoring(false);
  UIUtils::SetActive(m_countBG, false);
  UIUtils::SetActive(m_countText, false);
  SetPortraitGreyScale(true);
}
void TownEditEntry::InitCard_AddTower(int32_t a_slotIndex, bool forceLocked) {
  m_slotIndex = a_slotIndex;
  m_bTemplate = nullptr;
  ShowViews(false, !forceLocked, forceLocked);
  if (forceLocked) UIUtils::SetActive(m_unlockLevelText, false);
}
void TownEditEntry::InitCard_LockedTower(int32_t a_slotIndex) {
  m_slotIndex = a_slotIndex;
  m_bTemplate = nullptr;
  ShowViews(false, false, true);
  ShowUnlockLevel(TownDataManager::Get().GetUnlockLevel(a_slotIndex));
}

void TownEditEntry::SetPortraitGreyScale(bool a_gray) {
  const CommonLooks* looks = Screens::Looks();
  if (m_portrait && looks) {
    m_portrait->SetMaterial(Ref<Material>(a_gray ? looks->GrayMaterial() : looks->RecommendedMaterial()));
  }
  UIUtils::SetActive(m_rarityBG, !a_gray);
}
void TownEditEntry::DisplayNormalCostColoring(bool a_OK) {
  if (m_costOutline) {
    m_costOutline->SetEnabled(true);
    m_costOutline->SetColor(a_OK ? m_costNormalOutlineColor : Color(m_insufficientCostOutlineColor));
  }
  if (m_cost) m_cost->SetColor(Color(a_OK ? m_costNormalColor : m_insufficentCostColor));
}
void TownEditEntry::CanBuy(bool a_OK) {
  if (!a_OK) m_amGray = true;
}

void TownEditEntry::UpdatePurchasePossible() {
  const bool isPossible = m_bTemplate && Current::PlayerTown()->CanAffordBuildingPlacementCost(*m_bTemplate) &&
                          CanPlaceMoreCopies(m_bTemplate.Get());
  m_amGray = !isPossible;
  DisplayNormalCostColoring(isPossible);
  UpdateBldgCounts(m_bTemplate.Get(), 0, 0);
}
void TownEditEntry::UpdateBldgCounts(const BuildingTemplate* a_bt, int32_t /*a_appearanceID*/,
                                     int32_t /*a_additionalTowers*/) {
  if (!a_bt || m_bTemplate->m_placementType == PlacementType::None || !m_countText) return;
  const TownInstance& town = *Current::PlayerTown();
  const int32_t cost = m_bTemplate->PlacementCost();
  const bool isLimited = m_bTemplate->m_maxCopies >= 0;
  // Hidden for towers, which use tower points instead of construction points, and for walls, which cost nothing.
  const bool isTower = m_bTemplate->m_placementType == PlacementType::Tower;
  UIUtils::SetActive(m_countBG, !isTower && (isLimited || cost > 0) && !IsSeen(m_lockedView));
  const int32_t left = isLimited ? m_bTemplate->m_maxCopies - town.GetBuildingQuantity(*a_bt)
                                 : std::max(TotalConstructionPoints() - town.ConstructPts(), 0) / std::max(cost, 1);
  m_countText->SetText("x" + std::to_string(left));
}
bool TownEditEntry::CanPlaceMoreCopies(const BuildingTemplate* a_buildingTemplate) const {
  if (!a_buildingTemplate) return false;
  return a_buildingTemplate->m_maxCopies < 0 ||
         Current::Town()->GetBuildingQuantity(*a_buildingTemplate) < a_buildingTemplate->m_maxCopies;
}
void TownEditEntry::UpdateTower(const DefenseTowerUnitData& a_towerData) {
  const bool isMine = m_bTemplate && m_bTemplate->TemplateID == a_towerData.TowerDataTemplateID;
  if (!isMine || m_towerLevel == a_towerData.Level) return;
  m_towerLevel = a_towerData.Level;
  if (m_level) m_level->SetText(std::to_string(m_towerLevel));
}

// --- Taps ---

void TownEditEntry::ClickedOnCard() {
  if (IsSeen(m_addView)) {
    if (TownEditHUDUI* editor = Editor()) editor->OpenTowerManagementView();
  } else if (!IsSeen(m_lockedView)) {
    if (m_amGray) CommentOnLockedCard();
    if (!m_cloneCard) del_cardClicked.Raise(this, !m_amGray);
  }
}

void TownEditEntry::CommentOnLockedCard() {
  if (!m_bTemplate) return;
  if (TownEditHUDUI* editor = Editor()) {
    const int32_t cost = m_bTemplate->PlacementCost();
    const bool isTold = As<TowerDataTemplate>(m_bTemplate.Get())
                            ? editor->AlertPlayerIfActiveSlotsFull() || editor->AlertPlayerIfNotEnoughTowerPoints(cost)
                            : editor->AlertPlayerIfNotEnoughBuildingSpace(cost);
    if (isTold) return;
  }
  if (m_bTemplate->m_maxCopies < 0 ||
      Current::PlayerTown()->GetBuildingQuantity(*m_bTemplate) < m_bTemplate->m_maxCopies)
    return;
  HUDFloatyTxt::EmitFloatyTextFromObject(New<LocalizationText>("Buildings", "Max_Possible_Reached"), &Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}
void TownEditEntry::QueryToPurchaseMissingResources() {
  HUDFloatyTxt::EmitFloatyText(New<LocalizationText>("HUD", "Message_Need_More_Resources_Heading"), Owner().Position(),
                               2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

// --- Drags ---

void TownEditEntry::OnItemBeginDrag(PointerData& a_data) {
  if (m_Dragging) return;
  m_Dragging = this;
  InputManager::OnInputEvent.Add(this, &TownEditEntry::OnInputEvent);
  // Prevents the drag from moving the camera, also if no building can be placed.
  InputManager::Get().SetExternalDraggedObject(&Owner());
  if (IsSeen(m_addView)) {
    if (TownEditHUDUI* editor = Editor()) editor->OpenTowerManagementView();
    return;
  }
  if (IsSeen(m_lockedView)) return;
  if (m_amGray) return CommentOnLockedCard();
  TownEditHUDUI::PlaceSelectedBuilding(&BuildingMoveUI::ReturnToCards);
  if (del_cloneCard) {
    m_cloneCard = del_cloneCard(this);
    if (m_cloneCard) a_data.dragTarget = &m_cloneCard->Owner();
    UpdateBldgCounts(m_bTemplate.Get(), m_appearanceID, 0);
  }
  del_cardDragged.Raise(this);
}
void TownEditEntry::OnInputEvent(InputType a_type) {
  if (a_type != InputType::TouchUp) return;
  m_Dragging = nullptr;
  InputManager::OnInputEvent.Remove(this, &TownEditEntry::OnInputEvent);
  InputManager& input = InputManager::Get();
  if (input.ExternalDraggedObject() == &Owner()) input.SetExternalDraggedObject(nullptr);
}

// --- Unlocking a slot ---

void TownEditEntry::AnimateUnlock() {
  m_isUnlocking = true;
  UIUtils::SetTrigger(Owner().Get<Animator>(), "Unlock");
  if (!Running()) CompleteUnlock();
}
void TownEditEntry::OnDisabled() {
  CompleteUnlock();
}
// Replaces the events of the animation, which does not run while the card is hidden.
void TownEditEntry::CompleteUnlock() {
  if (!m_isUnlocking) return;
  Animator_ShowAdd();
  Animator_OnUnlockComplete();
}
void TownEditEntry::Animator_ShowAdd() {
  UIUtils::SetActive(m_addView, true);
}
void TownEditEntry::Animator_OnUnlockComplete() {
  m_isUnlocking = false;
  UIUtils::SetActive(m_lockedView, false);
  UIUtils::SetInteractive(m_button, true);
}

}  // namespace qorv
