// Part of TownEditHUDUI: the tabs, the bars for construction and tower points, and the animations after a level-up.
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/town/AreaDrawerPulseData.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/town/MoveModeUpdatesView.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

// --- Tabs ---

void TownEditHUDUI::SetTowerTabActive(bool a_active) {
  m_activeTab = a_active ? ActiveTab::TOWERS : ActiveTab::BUILDINGS;
  for (const Ref<SceneObject>& part : {m_towersTabActive, m_buildingsTabInactive, m_towerCardsAttachPoint}) {
    UIUtils::SetActive(part, a_active);
  }
  for (const Ref<SceneObject>& part : {m_towersTabInactive, m_buildingsTabActive, m_buildingCardsAttachPoint}) {
    UIUtils::SetActive(part, !a_active);
  }
  SetPickupAllBtnText(a_active);
  UIUtils::SetText(m_footerTitleText, ScreenText(a_active ? "FooterTowerTabTitle" : "FooterBuildingTabTitle"));
  if (m_buildingsTabInactive) UIUtils::SetEnabled(m_buildingsTabInactive->Get<Animator>(), false);  // stops its pulse
}

void TownEditHUDUI::SetPickupAllBtnText(bool a_towerTabActive) {
  if (!m_pickUpAllText) return;
  const auto type = New<MadlibBlock>();
  type->AddArg("TYPE", ScreenText(a_towerTabActive ? "TowerTabTitle" : "BuildingTabTitle")->Text());
  UIUtils::SetText(m_pickUpAllText, New<LocalizationText>("HUD", "PickUpAll"), type);
}

void TownEditHUDUI::PulseBuildingTab() {
  Animator* pulse = m_buildingsTabInactive ? m_buildingsTabInactive->Get<Animator>() : nullptr;
  if (!pulse) return;
  if (pulse->Enabled()) {
    UIUtils::SetTrigger(pulse, "Pulse");
  } else {
    pulse->SetEnabled(true);
  }
}

// --- Points ---

void TownEditHUDUI::UpdateFillBars(bool a_animateChange) {
  const TownInstance* town = Current::Town();
  if (!town) return;
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(town->TownLevel());
  const TownDataTemplate* before = TownDataManager::Get().FindTownData(town->TownLevel() - 1);
  const auto total = [&](bool a_isReserved, int32_t TownDataTemplate::* a_points) {
    const TownDataTemplate* shown = a_isReserved && before ? before : level;
    return shown ? shown->*a_points : 0;
  };
  const bool isTaught = TutorialManager::ActiveTutorial();
  UpdateConstructBar(
      total(m_reserveConstructionPointsForLevelUp && !isTaught, &TownDataTemplate::m_totalConstructionPts),
      town->ConstructPts(), a_animateChange);
  UpdateEnergyBar(total(m_reserveTowerPointForLevelUp, &TownDataTemplate::m_totalTowerPts), town->TowerPts(), false);
}

// Returns true if the text has changed.
static bool ShowPoints(const Ref<Label>& a_label, const Ref<Picture>& a_bar, const Ref<Picture>& a_glow, int32_t a_max,
                       int32_t a_current) {
  const float share = static_cast<float>(a_current) / static_cast<float>(a_max);
  if (a_bar) a_bar->SetFillAmount(share);
  if (a_glow) a_glow->SetFillAmount(share);
  const std::string text = std::to_string(a_current) + "/" + std::to_string(a_max);
  if (!a_label || a_label->Text() == text) return false;
  a_label->SetText(text);
  return true;
}
void TownEditHUDUI::UpdateConstructBar(int32_t a_max, int32_t a_current, bool a_animate) {
  if (a_max < 1) return;
  const bool hasChanged =
      ShowPoints(m_ConstructRemaining, m_ConstructFillBar, m_ConstructFillBarGlow, a_max, a_current);
  if (hasChanged && a_animate) UIUtils::SetTrigger(m_ConstructionBarAnimator, "ValueChange");
}
void TownEditHUDUI::UpdateEnergyBar(int32_t a_max, int32_t a_current, bool /*a_animate*/) {
  if (a_max < 1) return;
  ShowPoints(m_towerCountText, m_towerCountFillBar, m_towerCountBarGlow, a_max, a_current);
  m_activeTowerSlotsFull = a_max == a_current;
}

void TownEditHUDUI::ShowWarning(const Ref<LocalizationText>& a_text, const Ref<Animator>& a_bar) {
  HUDFloatyTxt::EmitFloatyTextFromObject(a_text, MainUICanvas::Instance()->FullScreenTransform(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  UIUtils::SetTrigger(a_bar, "Pulse");
}
bool TownEditHUDUI::AlertPlayerIfActiveSlotsFull() {
  if (m_activeTowerSlotsFull) ShowWarning(ScreenText("MaxTotalTowerPlaced"), m_towerCountAnimator);
  return m_activeTowerSlotsFull;
}
bool TownEditHUDUI::AlertPlayerIfNotEnoughTowerPoints(int32_t a_pointsNeeded) {
  const TownInstance& town = *Current::Town();
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(town.TownLevel());
  if (!level || level->m_totalTowerPts >= a_pointsNeeded + town.TowerPts()) return false;
  ShowWarning(ScreenText("NotEnoughTowerPoints"), m_towerCountAnimator);
  return true;
}
bool TownEditHUDUI::AlertPlayerIfNotEnoughBuildingSpace(int32_t a_energyNeeded) {
  const TownInstance& town = *Current::Town();
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(town.TownLevel());
  if (!level || level->m_totalConstructionPts >= a_energyNeeded + town.ConstructPts()) return false;
  ShowWarning(ScreenText("NotEnoughContructionResource"), m_ConstructionBarAnimator);
  return true;
}

// --- Level-up ---

void TownEditHUDUI::SetReserveTowerPointForLevelUp(bool a_reserve) {
  m_reserveTowerPointForLevelUp = a_reserve;
  UpdateFillBars(false);
}
void TownEditHUDUI::SetReserveConstructionPointsForLevelUp(bool a_reserve) {
  m_reserveConstructionPointsForLevelUp = a_reserve;
  UpdateFillBars(false);
}
void TownEditHUDUI::SetReserveSlotForUnlockAnimation(bool a_reserve) {
  m_reserveSlotForUnlockAnimation = a_reserve;
  const Ref<TownEditEntry> slot = std::exchange(m_lastOpenSlot, nullptr);
  if (!slot || !a_reserve) return;
  m_cardToUnlock = slot;
  slot->InitCard_AddTower(slot->SlotIndex(), true);
  if (m_levelUpdateView) m_levelUpdateView->SetUnlockedSlotTransform(&slot->Owner());
}

void TownEditHUDUI::TriggerSlotUnlock() {
  SetReserveSlotForUnlockAnimation(false);  // a reset during the animation creates new cards, without an animation
  if (const Ref<TownEditEntry> card = std::exchange(m_cardToUnlock, nullptr)) card->AnimateUnlock();
}
void TownEditHUDUI::TriggerTowerPointsUpdate() {
  UIUtils::SetTrigger(m_towerCountAnimator, "GainPoint");
}
void TownEditHUDUI::TriggerConstructionPointsUpdate() {
  UIUtils::SetTrigger(m_ConstructionBarAnimator, "GainPoint");
}

static TownEditHUDUI* OpenEditor() {
  return Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
}
void TownEditHUDUI::Animator_TriggerNewTowerSlotUnlocked() {
  if (TownEditHUDUI* editor = OpenEditor()) editor->TriggerSlotUnlock();
}
void TownEditHUDUI::Animator_TriggerBuildingTabPulse() {
  if (TownEditHUDUI* editor = OpenEditor()) editor->PulseBuildingTab();
}
void TownEditHUDUI::Animator_TriggerTowerPointsUpdate() {
  if (TownEditHUDUI* editor = OpenEditor()) editor->TriggerTowerPointsUpdate();
}
void TownEditHUDUI::Animator_TriggerConstructionPointsUpdate() {
  if (TownEditHUDUI* editor = OpenEditor()) editor->TriggerConstructionPointsUpdate();
}
void TownEditHUDUI::Animator_TriggerBuildingHealth() {
  for (const Ref<BuildingTileOccupant>& building : Current::PlayerTown()->Data->Grid->GetBuildings(true)) {
    if (auto* view = BuildingRenderBehavior::Of(building->BuildingInstance())) view->OnHealthUp();
  }
}
void TownEditHUDUI::Animator_TriggerTowerZonePulse() {
  TownRenderer* renderer = TownClientManager::HasInstance() ? TownClientManager::Instance()->Renderer() : nullptr;
  if (renderer) renderer->PulseTowerDeploymentAreas(m_towerZonePulseData);
}

// --- Tutorials ---

void TownEditHUDUI::SetTutorialPulse_TowerBar(bool a_show) {
  UIUtils::SetBool(m_towerCountAnimator, "Tutorial", a_show);
}
void TownEditHUDUI::SetTutorialPulse_ConstructionBar(bool a_show) {
  UIUtils::SetBool(m_ConstructionBarAnimator, "Tutorial", a_show);
}
void TownEditHUDUI::SetTutorialPulse_TowerCardPips(bool a_show) {
  for (int i = 0; i < m_towerCardsAttachPoint->ChildCount(); ++i) {
    UIUtils::SetBool(m_towerCardsAttachPoint->Child(i)->Get<Animator>(), "Tutorial", a_show);
  }
}

void TownEditHUDUI::SetCloseButtonInteractable(bool a_value) {
  if (m_closeButton) {
    UIUtils::SetInteractive(m_closeButton->GetInChildren<Button>(true), a_value);
  } else {
    m_disableCloseButtonOnEnable = true;
  }
}
void TownEditHUDUI::SetCloseButtonActive(bool a_active) {
  UIUtils::SetActive(m_closeButton, a_active);
}
void TownEditHUDUI::TriggerCloseButtonReveal() {
  if (!m_closeButton) return;
  UIUtils::SetEnabled(m_closeButton->GetInChildren<Animator>(true), true);
  m_closeButton->SetActive(true);
}

}  // namespace qorv
