#include "tutorial/results/HudResults.h"

#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/flow/FlowServices.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/town/TownEditHUDUI.h"
#include "ui/tutorial/TutorialMissionPanel.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

QORV_DESCRIBE(RefreshMapNotificationRes) {}
QORV_DESCRIBE(RefreshMoveModeNotificationRes) {}
QORV_DESCRIBE(ShowLibraryNotifRes) {
  QORV_FIELDS(m_show);
}
QORV_DESCRIBE(ShowSlotIndicatorRes) {}
QORV_DESCRIBE(ShowSocialNotificationResult) {}
QORV_DESCRIBE(SetELOPanelActiveRes) {
  QORV_FIELDS(m_active);
}
QORV_DESCRIBE(SetRankPanelActiveRes) {
  QORV_FIELDS(m_active);
}
QORV_DESCRIBE(ShowTownNameResult) {}
QORV_DESCRIBE(SetResourceBtnsActiveRes) {
  QORV_FIELDS(m_active);
}
QORV_DESCRIBE(ShowResourceBarsResult) {
  QORV_FIELDS(m_showGoo, m_showTP, m_showDust, m_showPlusGO);
}
QORV_DESCRIBE(ShowResourceIndicatorsResult) {
  QORV_FIELDS(m_show);
}
QORV_DESCRIBE(ShowResourceOverlaysRes) {
  QORV_FIELDS(m_show);
}
QORV_DESCRIBE(AnimateRevealMoveModeCloseBtnResult) {}
QORV_DESCRIBE(RefreshCrystalInventoryRes) {}
QORV_DESCRIBE(SetCombatSummaryPanelSafeRes) {
  QORV_FIELDS(m_safeID);
}
QORV_DESCRIBE(SetTutorialMissionPanelRes) {
  QORV_FIELDS(m_missionText, m_progress, m_show);
}
QORV_DESCRIBE(ResetAnimatorTriggerRes) {
  QORV_FIELDS(m_objectName, m_triggerName);
}

static QorvUICentralizer* Flow() {
  return QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
}
static ResourceHUD* Bars() {
  return ResourceHUD::HasInstance() ? ResourceHUD::Instance() : nullptr;
}
static TownNameAndLevel* Nameplate() {
  const WorldRegionTownNameHUDUI* bar = FlowServices::TopBar();
  return bar ? bar->TownNameplate().Get() : nullptr;
}

// --- The town's buttons and badges ---

bool RefreshMapNotificationRes::RunResult(Participant&) {
  TownHUDUI* hud = FlowServices::TownHUD();
  const TownInstance* town = FlowServices::PlayerTown();
  if (!hud || !town) return false;
  hud->RefreshMapNotification(town->Data->XP->Level());
  return true;
}
bool RefreshMoveModeNotificationRes::RunResult(Participant&) {
  TownHUDUI* hud = FlowServices::TownHUD();
  if (hud) hud->ShowMoveModeNotification();
  return hud;
}
bool ShowLibraryNotifRes::RunResult(Participant&) {
  TownHUDUI* hud = FlowServices::TownHUD();
  if (hud) hud->ForceArsenalNotifactionActive(m_show);
  return hud;
}
bool ShowSlotIndicatorRes::RunResult(Participant&) {
  TownHUDUI* hud = FlowServices::TownHUD();
  if (hud) hud->ShowMeteorButton(true);
  return hud;
}
bool ShowSocialNotificationResult::RunResult(Participant&) {
  TownHUDUI* hud = FlowServices::TownHUD();
  if (hud) hud->ShowSocialNotification();
  return hud;
}

// --- The top bar ---

bool SetELOPanelActiveRes::RunResult(Participant&) {
  TownNameAndLevel* plate = Nameplate();
  if (plate) plate->SetELOPanelActive(m_active);
  return plate;
}
bool SetRankPanelActiveRes::RunResult(Participant&) {
  TownNameAndLevel* plate = Nameplate();
  if (plate) plate->SetRankPanelActive(m_active);
  return plate;
}
bool ShowTownNameResult::RunResult(Participant&) {
  TownNameAndLevel* plate = Nameplate();
  const TownInstance* town = FlowServices::Town();
  if (plate) plate->TurnOnNameplate(town && !town->DisplayName().empty());
  return plate;
}

// --- Gold, TP and dust ---

bool SetResourceBtnsActiveRes::RunResult(Participant&) {
  if (ResourceHUD* bars = Bars()) bars->SetResourcesInteractable(m_active);
  return true;
}
bool ShowResourceBarsResult::RunResult(Participant&) {
  ResourceHUD* bars = Bars();
  if (!bars) return false;
  bars->TutorialShowResourceBar(Enums::RTYPE::GOLD, m_showGoo);
  bars->TutorialShowResourceBar(Enums::RTYPE::TP, m_showTP);
  bars->TutorialShowResourceBar(Enums::RTYPE::DUST, m_showDust);
  bars->TutorialShowResourcePlusBtn(m_showPlusGO);
  return true;
}
bool ShowResourceIndicatorsResult::RunResult(Participant&) {
  WorldRegionTownNameHUDUI* bar = FlowServices::TopBar();
  if (!bar || !Bars()) return false;
  bar->TutorialShowResources(m_show);
  Bars()->TutorialShowResourcePlusBtn(m_show);
  return true;
}
bool ShowResourceOverlaysRes::RunResult(Participant&) {
  ResourceHUD* bars = Bars();
  if (bars) bars->OverlayAll(m_show, false, false);
  return bars;
}

// --- Other screens ---

bool AnimateRevealMoveModeCloseBtnResult::RunResult(Participant&) {
  if (!Flow()) return false;
  if (TownEditHUDUI* editor = Flow()->TownEditHUD()) editor->TriggerCloseButtonReveal();
  return true;
}
bool RefreshCrystalInventoryRes::RunResult(Participant&) {
  CrystalInventoryUI* inventory = ArsenalUI::Instance() ? ArsenalUI::Instance()->CrystalInventory() : nullptr;
  if (!inventory || !inventory->Running() || !inventory->InventoryPanel()) return false;
  inventory->InventoryPanel()->Refresh();
  return true;
}
bool SetCombatSummaryPanelSafeRes::RunResult(Participant&) {
  CombatSummaryUI* summary = Flow() ? Flow()->CombatSummary() : nullptr;
  if (!summary) return false;
  const auto rewards = New<LootTableRewards>();
  rewards->AddReward(New<SafeReward>(m_safeID));
  summary->AddToRewards(rewards.Get());
  return true;
}

// The top bar is drawn over the panel.
static Routine MovePanelCR(Ref<TutorialMissionPanel> a_panel) {
  co_await EndOfFrame();
  const WorldRegionTownNameHUDUI* bar = FlowServices::TopBar();
  if (a_panel && bar) a_panel->Owner().SetOrder(bar->Owner().Order());
}
bool SetTutorialMissionPanelRes::RunResult(Participant&) {
  if (!TutorialManager::HasInstance()) return false;
  TutorialManager& tutorials = *TutorialManager::Instance();
  Ref<TutorialMissionPanel> panel = tutorials.MissionPanel;
  if (panel) {
    UIUtils::SetActive(panel, m_show);
    panel->SetIdleState();
  } else {
    if (m_show) panel = tutorials.InstantiateMissionPanel();
    if (!panel) return true;
    Runnable::Run(MovePanelCR(panel), "WaitForEndOfFrameToMovePanel");
  }
  panel->SetMissionText(m_missionText);
  panel->SetProgressImmediate(m_progress);
  return true;
}

bool ResetAnimatorTriggerRes::RunResult(Participant&) {
  const SceneObject* object = GameObject_Extension::FindOrFindClone(m_objectName);
  Animator* animator = object ? object->GetInChildren<Animator>() : nullptr;
  if (animator) UIUtils::ResetTrigger(animator, m_triggerName);
  return animator;
}

}  // namespace qorv
