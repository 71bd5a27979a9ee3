// Part of CombatHUDUI: deploying units, energy, stars and time during a fight.
#include "assets/AssetCacher.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/sound/SoundGroup.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/Current.h"
#include "simulation/game/FixedTimer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDEnergyBar.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatTimerUI.h"
#include "ui/combat/FightNotices.h"
#include "ui/combat/RecoveryTimer.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/MoveToTargetController.h"
#include "ui/widgets/UITween.h"

namespace qorv {

static constexpr float c_starWait = 0.41f;  // seconds before a star flies to its place

// --- Units ---

bool CombatHUDUI::CanDeductEnergy(int32_t a_cost) const {
  const CombatManager* combat = Current::Combat();
  return combat && combat->Goo >= FixedValue(a_cost);
}

bool CombatHUDUI::PlayerRequestedAnArmyPlacement(const FixedVector3& a_townPos) {
  const Ref<BattleSquadEntry> entry = m_battleSquadPanel ? m_battleSquadPanel->Selected() : nullptr;
  const Ref<CitizenData> unit = entry ? entry->GetCitizenData() : nullptr;
  GameInstance* game = Current::Game();
  if (!unit || !game) return false;

  const int32_t cost = unit->Template()->DeploymentCost;
  if (!CanDeductEnergy(cost)) {
    FightNotices::Show(LocSettings::Current().CombatNotEnoughGoo(), 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
    return false;
  }
  if (entry->IsGrayscale()) return false;

  // The unit appears in the next tick, and in the same tick of a replay.
  game->Input->Record(New<DeployCitizenRecord>(game, a_townPos, unit->TemplateID()));
  ++m_citizensInSR;
  if (m_deploymentSound) m_deploymentSound->Play(this);
  game->Combat->DeductGoo(cost);
  if (TownClientManager::HasInstance()) TownClientManager::Instance()->DisplayTemporaryGroundMarker(a_townPos, true);
  return true;
}

void CombatHUDUI::UpdateUnitCount(int32_t a_count) {
  if (m_unitCountText) m_unitCountText->SetText(std::to_string(a_count) + " Units");
}

void CombatHUDUI::ShowUsePowerPrompt(bool a_show) {
  UIUtils::SetActive(m_usePowerPrompt, a_show);
}

// Called before the details of a unit are shown. They would overlap those of its neighbours.
void CombatHUDUI::ShowClickAllBlocker() {
  BattleHUD::ClickedOnCloseAllBlocker();
  UIUtils::SetActive(m_closeAllBlockerGO, true);
}

void CombatHUDUI::ClickedOnCloseAllBlocker() {
  UIUtils::SetActive(m_closeAllBlockerGO, false);
  BattleHUD::ClickedOnCloseAllBlocker();
}

void CombatHUDUI::HandleCombatJustFinished(bool a_started) {
  if (a_started) return;
  m_citizensInSR = 0;
  if (m_battleSquadPanel) m_battleSquadPanel->DisableArmyBar();
}

// --- Energy ---

void CombatHUDUI::InitEnergyBar() {
  if (m_EnergyBar) m_EnergyBar->Initialize();
}

void CombatHUDUI::SetEnergyCostPreview(int32_t a_cost) {
  if (m_EnergyBar) m_EnergyBar->SetGooCostPreview(a_cost);
}

void CombatHUDUI::SetRemainingDeployEnergy(FixedValue a_energy, bool a_energyChange, bool a_startingCombat,
                                           BuildingInstance* /*a_source*/) {
  const int32_t whole = a_energy.ToInt();
  const float fraction = (a_energy - FixedValue(whole)).ToFloat();
  UpdateArmyEnergy(a_energy.ToFloat());
  if (m_EnergyBar && a_startingCombat) {
    m_EnergyBar->InitEnergyValue(whole, fraction);
  } else if (m_EnergyBar) {
    m_EnergyBar->SetEnergyValue(whole, fraction, true);
  }
  if (a_energyChange) OnDeployEnergyChange.Raise(whole, a_startingCombat);
}

void CombatHUDUI::PlayGooBarReveal() {
  UIUtils::SetTrigger(m_animator, "Tutorial");
  UIUtils::SetActive(m_EnergyBar, true);
  if (m_EnergyBar) m_EnergyBar->SetEnergyValue(m_locationInfo.InitialGoo - 3, 0, true);
}

void CombatHUDUI::PlayArmyReveal() {
  UIUtils::SetActive(m_armyAttachPoint, true);
  BattleHUD::PlayArmyReveal();
}

// --- Stars ---

void CombatHUDUI::SetStars(int32_t a_stars) {
  const int32_t needed = m_locationInfo.MinVictoryStars;
  if (needed != m_MinStarsNeeded) {
    m_MinStarsNeeded = needed;
    for (size_t i = 0; i < m_EmptyStars.size(); ++i) {
      const bool isRequired = static_cast<int32_t>(i) < needed;
      if (m_EmptyStars[i]) m_EmptyStars[i]->SetSprite(isRequired ? m_requiredStarSprite : m_notRequiredStarSprite);
    }
  }
  UIUtils::SetMadlibArgs(m_winConditionText, "NUM", needed, true);
  if (a_stars > 0) UIUtils::SetTrigger(m_clockAnimator, "Impact");
  if (m_starBarAnimator && m_starBarAnimator->Running()) {
    UIUtils::SetInteger(m_starBarAnimator, "NumStars", a_stars);
    return;
  }
  for (size_t i = 0; i < m_Stars.size(); ++i) UIUtils::SetActive(m_Stars[i], static_cast<int32_t>(i) < a_stars);
}

// The position on the canvas of the ground below the building's name plate.
static Vector3 CanvasPlaceOf(const BuildingInstance& a_building) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas) return {};
  const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(a_building);
  const SceneObject* node = view ? view->InfoParentNode() : nullptr;
  Vector3 place = node ? node->Position() : a_building.Position().ToVector();
  place.y = 0;
  return canvas->WorldToCanvas(place);
}

void CombatHUDUI::ObtainStar(BuildingInstance& a_building) {
  const int32_t stars = Current::Combat()->StarsAwarded;  // including the new one
  if (stars < 1 || static_cast<size_t>(stars) > m_gainedStars.size()) return;
  const auto index = static_cast<size_t>(stars - 1);
  auto* star = OpenScreen<MoveToTargetController>(&QorvUISettings::CombatGainedStarUITID);
  m_gainedStars[index] = star;
  ShowStarText(stars - 1);
  if (!star) {
    SetStars(stars);
    return;
  }
  star->Owner().SetLocalPosition(CanvasPlaceOf(a_building));

  const Ref<CombatHUDUI> self(this);
  UITween::On(&star->Owner()).Wait(c_starWait).Call([self, index] {
    if (!self || !self->m_gainedStars[index]) return;
    MoveToTargetController& flying = *self->m_gainedStars[index];
    if (index < self->m_Stars.size() && self->m_Stars[index]) flying.SetTarget(&self->m_Stars[index]->Owner());
    flying.m_onComplete.Add(self.Get(), [self, index] { self->OnStarArrived(index); });
    flying.MoveToTarget();
  });
}

void CombatHUDUI::OnStarArrived(size_t a_index) {
  const CombatManager* combat = Current::Combat();
  const int32_t stars = combat ? combat->StarsAwarded : 0;  // more stars may have been won in the meantime
  SetStars(stars);
  UIUtils::SetInteger(m_starBarAnimator, "NumStars", stars);
  if (m_gainedStars[a_index]) Destroy(&m_gainedStars[a_index]->Owner());
  m_gainedStars[a_index] = nullptr;
}

void CombatHUDUI::ShowStarText(int32_t a_index) {
  const auto index = static_cast<size_t>(a_index);
  if (index < m_starTextAnimationObjects.size()) {
    UIUtils::SetActive(m_starTextAnimationObjects[index], true);
    return;
  }
  if (index >= m_starTextAnimationTIDs.size()) return;
  SceneObject* text = AssetCacher::Get().InstantiateSceneObject(m_starTextAnimationTIDs[index], m_starTextParent.Get());
  if (text) m_starTextAnimationObjects.push_back(text);
}

// --- Time ---

void CombatHUDUI::ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks) {
  if (!m_timeRemainingText || !m_timeRemainingText->Shown()) return;
  if (auto* label = OpenScreen<CombatTimeAddedUI>(&QorvUISettings::CombatGainedTimeUITID)) {
    label->SetTime(a_seconds);
    label->Owner().SetLocalPosition(CanvasPlaceOf(a_building));
    m_gainedTime.push_back(&label->Owner());
  }
  // The fight itself has already been extended. This only adjusts the displayed clock.
  CombatManager* combat = Current::Combat();
  if (combat && combat->CombatTimer) combat->CombatTimer->Adjust(a_ticks);
}

void CombatHUDUI::SetTimer(bool a_startTimer) {
  UIUtils::SetActive(m_timerScript, true);
  UIUtils::SetActive(m_timeRemainingText, true);
  UIUtils::SetActive(m_timeRemainingBG, true);
  UIUtils::SetActive(m_timeFullTimeText, false);
  SetHUDCombatTimerInSeconds(0, a_startTimer);
}

void CombatHUDUI::SetHUDCombatTimerInSeconds(int32_t /*a_seconds*/, bool a_startTimer) {
  CombatManager* combat = Current::Combat();
  if (m_timerScript && combat) m_timerScript->InitDisplay(combat->CombatTimer, combat, a_startTimer);
}

void CombatHUDUI::TerminateHUDCombatTimer() {
  ForceCompleteTimer();
}

void CombatHUDUI::ForceCompleteTimer() {
  if (m_timerScript) m_timerScript->ForceComplete();
}

void CombatHUDUI::StartFlashing() {
  if (m_timerScript) m_timerScript->StartFlashing();
}

void CombatHUDUI::StopFlashing() {
  if (m_timerScript) m_timerScript->StopFlashing();
}

void CombatHUDUI::TurnOffTimer() {
  if (!m_timerScript) return;
  m_timerScript->StopFlashing();
  UIUtils::SetActive(m_closeButton, false);
  UIUtils::SetActive(m_timeRemainingText, false);
  UIUtils::SetActive(m_timeRemainingBG, false);
}

void CombatHUDUI::TurnOnTimer() {
  if (m_timerScript) {
    UIUtils::SetActive(m_timerScript, true);
    m_timerScript->EnableTimer(true);
    for (Picture* picture : m_timerScript->Owner().GetAllInChildren<Picture>(true)) picture->SetEnabled(true);
  }
  UIUtils::SetActive(m_closeButton, true);
  UIUtils::SetActive(m_timeRemainingText, true);
  UIUtils::SetActive(m_timeRemainingBG, true);
}

void CombatHUDUI::SetInfiniteTime() {
  if (m_timerScript) m_timerScript->EnableTimer(false);
  UIUtils::SetActive(m_timeRemainingText, false);
  UIUtils::SetActive(m_timeRemainingBG, false);
  UIUtils::SetActive(m_closeButton, false);
}

}  // namespace qorv
