#include "tutorial/results/HudResults.h"

#include "client/combat/CitizenRenderBehavior.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FightSummary.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/QuestPrompt.h"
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
QORV_DESCRIBE(PlayButtonRevealResult) {
  QORV_FIELDS(m_showShop, m_showPvP, m_showLog, m_showMap, m_showVault, m_showSocial, m_showOptions, m_showLibrary,
              m_showChat, m_showMissions, m_showMove, m_showEvents, m_showNewspaper);
}
QORV_DESCRIBE(TurnOnTownNameplateRes) {}
QORV_DESCRIBE(LockResourceBarResult) {
  QORV_FIELDS(m_resource, m_lock);
}
QORV_DESCRIBE(GenerateResourceShowerRes) {
  QORV_FIELDS(m_resourceType, m_amount, m_startOffset);
}
QORV_DESCRIBE(HideArmyListElementLevelRes) {}
QORV_DESCRIBE(RevealArmyListRes) {}
QORV_DESCRIBE(RevealGooBarRes) {}
QORV_DESCRIBE(TurnOffAttackerHUDArsenalGlowRes) {}
QORV_DESCRIBE(ManageCitizenQuestPromptRes) {
  QORV_FIELDS(m_isInteractable, m_citID);
}
QORV_DESCRIBE(TurnOffQuestsResult) {}
QORV_DESCRIBE(TurnOffSelectedPanelRes) {
  QORV_FIELDS(m_turnOff);
}
QORV_DESCRIBE(OpenMoveModeTab) {
  QORV_FIELDS(m_tabType);
}
QORV_DESCRIBE(DestroyTutorialMissionPanelRes) {}
QORV_DESCRIBE(PvPIsleSafeIconActiveRes) {
  QORV_FIELDS(m_show);
}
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

static TownNameAndLevel* Nameplate() {
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  return bar ? bar->TownNameplate().Get() : nullptr;
}

// --- Town buttons and badges ---

bool RefreshMapNotificationRes::RunResult(Participant&) {
  TownHUDUI* hud = Screens::TownHUD();
  const TownInstance* town = Current::PlayerTown();
  if (!hud || !town) return false;
  hud->RefreshMapNotification(town->Data->XP->Level());
  return true;
}
bool RefreshMoveModeNotificationRes::RunResult(Participant&) {
  TownHUDUI* hud = Screens::TownHUD();
  if (hud) hud->ShowMoveModeNotification();
  return hud;
}
bool ShowLibraryNotifRes::RunResult(Participant&) {
  TownHUDUI* hud = Screens::TownHUD();
  if (hud) hud->ForceArsenalNotifactionActive(m_show);
  return hud;
}
bool ShowSlotIndicatorRes::RunResult(Participant&) {
  TownHUDUI* hud = Screens::TownHUD();
  if (hud) hud->ShowMeteorButton(true);
  return hud;
}
bool ShowSocialNotificationResult::RunResult(Participant&) {
  TownHUDUI* hud = Screens::TownHUD();
  if (hud) hud->ShowSocialNotification();
  return hud;
}

// The order of the parameters differs from that of the fields: options come before social.
bool PlayButtonRevealResult::RunResult(Participant&) {
  TownHUDUI* hud = Screens::TownHUD();
  if (!hud) return false;
  hud->PlayButtonRevealAnimation(m_showShop, m_showPvP, m_showLog, m_showMap, m_showVault, m_showOptions, m_showSocial,
                                 m_showLibrary, m_showChat, m_showMissions, m_showMove, m_showEvents, m_showNewspaper);
  return true;
}

// --- Top bar ---

bool TurnOnTownNameplateRes::RunResult(Participant&) {
  TownNameAndLevel* plate = Nameplate();
  UIUtils::SetActive(plate, true);
  if (plate) plate->TurnOnNameplate(true);
  return plate;
}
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
  const TownInstance* town = Current::Town();
  if (plate) plate->TurnOnNameplate(town && !town->DisplayName().empty());
  return plate;
}

// --- Resource bars ---

bool SetResourceBtnsActiveRes::RunResult(Participant&) {
  if (ResourceHUD* bars = Screens::Bars()) bars->SetResourcesInteractable(m_active);
  return true;
}
bool ShowResourceBarsResult::RunResult(Participant&) {
  ResourceHUD* bars = Screens::Bars();
  if (!bars) return false;
  bars->TutorialShowResourceBar(Enums::RTYPE::GOLD, m_showGoo);
  bars->TutorialShowResourceBar(Enums::RTYPE::TP, m_showTP);
  bars->TutorialShowResourceBar(Enums::RTYPE::DUST, m_showDust);
  bars->TutorialShowResourcePlusBtn(m_showPlusGO);
  return true;
}
bool ShowResourceIndicatorsResult::RunResult(Participant&) {
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!bar || !Screens::Bars()) return false;
  bar->TutorialShowResources(m_show);
  Screens::Bars()->TutorialShowResourcePlusBtn(m_show);
  return true;
}
bool ShowResourceOverlaysRes::RunResult(Participant&) {
  ResourceHUD* bars = Screens::Bars();
  if (bars) bars->OverlayAll(m_show, false, false);
  return bars;
}

bool LockResourceBarResult::RunResult(Participant&) {
  if (!Screens::Bars()) return false;
  Screens::Bars()->LockResourceChanges(m_lock, m_resource);
  return true;
}
bool GenerateResourceShowerRes::RunResult(Participant&) {
  const PlayerData* player = PlayerData::Current();
  if (!TutorialManager::HasInstance() || !Screens::TopBar() || !player) return false;
  const SceneObject* layer = TutorialManager::Instance()->TutorialTransform();
  if (!layer) return false;
  const auto settings = New<ResourceShowerSettings>();
  settings->m_maxNumItems = 15;
  settings->m_startPointOffsetRange = {50, 50, 0};
  Screens::TopBar()->GenerateResourceShower(layer->Position() + Vector3{m_startOffset.x, m_startOffset.y, 0},
                                            m_resourceType, m_amount, player->Info->GetResourceBalance(m_resourceType),
                                            settings.Get());
  return true;
}

// --- Fights ---

static CombatHUDUI* FightHUD() {
  return Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
}
bool HideArmyListElementLevelRes::RunResult(Participant&) {
  if (!FightHUD()) return false;
  if (const BattleSquadPanel* army = Screens::Fight()->ArmyBar()) {
    for (const Ref<BattleSquadEntry>& entry : army->Entries()) entry->HideLevel();
  }
  return true;
}
bool RevealArmyListRes::RunResult(Participant&) {
  if (FightHUD()) FightHUD()->PlayArmyReveal();
  return FightHUD();
}
bool RevealGooBarRes::RunResult(Participant&) {
  if (FightHUD()) FightHUD()->PlayGooBarReveal();
  return FightHUD();
}
bool TurnOffAttackerHUDArsenalGlowRes::RunResult(Participant&) {
  if (FightHUD()) FightHUD()->TurnOffToggleBtnGlow();
  return FightHUD();
}

// --- Quests ---

bool ManageCitizenQuestPromptRes::RunResult(Participant&) {
  const TownClientManager* towns = TownClientManager::Instance();
  const TownInstance* town = Current::PlayerTown();
  if (!towns || towns->TownMode() != TownMode::Home || Screens::IsMapOpen() || !town) return false;
  for (const Ref<CitizenInstance>& citizen : town->ActiveCitizens()) {
    if (m_citID >= 1 && citizen->TemplateID() != m_citID) continue;
    const auto* view = dynamic_cast<CitizenRenderBehavior*>(UnitRenderBehavior::Of(citizen.Get()));
    const QuestPrompt* mark = view ? view->QuestPrompt() : nullptr;
    if (mark) UIUtils::SetInteractive(mark->Owner().GetInChildren<Button>(), m_isInteractable);
  }
  return true;
}
bool TurnOffQuestsResult::RunResult(Participant&) {
  TownInstance* town = Current::Town();
  if (town) town->HideTownNotifications();
  return town;
}

// --- Other screens ---

bool TurnOffSelectedPanelRes::RunResult(Participant&) {
  if (BuildingPanels* panels = Screens::Buildings()) panels->TurnOffSelectedPanel = m_turnOff;
  return Screens::Flow();
}
bool OpenMoveModeTab::RunResult(Participant&) {
  TownEditHUDUI* editor = Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
  if (editor) editor->SetTowerTabActive(m_tabType == TownEditHUDUI::ActiveTab::TOWERS);
  return editor;
}
bool DestroyTutorialMissionPanelRes::RunResult(Participant&) {
  if (!TutorialManager::HasInstance()) return false;
  if (const auto panel = std::exchange(TutorialManager::Instance()->MissionPanel, nullptr)) Destroy(&panel->Owner());
  return true;
}
bool PvPIsleSafeIconActiveRes::RunResult(Participant&) {
  return WorldMapClientManager::HasInstance();
}
bool AnimateRevealMoveModeCloseBtnResult::RunResult(Participant&) {
  if (!Screens::Buildings()) return false;
  if (TownEditHUDUI* editor = Screens::Buildings()->TownEditHUD()) editor->TriggerCloseButtonReveal();
  return true;
}
bool RefreshCrystalInventoryRes::RunResult(Participant&) {
  const CrystalInventoryUI* inventory = TutorialTargets::Crystals();
  if (!inventory || !inventory->Running() || !inventory->InventoryPanel()) return false;
  inventory->InventoryPanel()->Refresh();
  return true;
}
bool SetCombatSummaryPanelSafeRes::RunResult(Participant&) {
  CombatSummaryUI* summary = Screens::Summary() ? Screens::Summary()->CombatSummary() : nullptr;
  if (!summary) return false;
  const auto rewards = New<LootTableRewards>();
  rewards->AddReward(New<SafeReward>(m_safeID));
  summary->AddToRewards(rewards.Get());
  return true;
}

bool SetTutorialMissionPanelRes::RunResult(Participant&) {
  if (!TutorialManager::HasInstance()) return false;
  TutorialManager& tutorials = *TutorialManager::Instance();
  Ref<TutorialMissionPanel> panel = tutorials.MissionPanel;
  if (panel) {
    UIUtils::SetActive(panel, m_show);
    panel->SetIdleState();
  } else {
    if (m_show) panel = TutorialTargets::MakeMissionPanel();
    if (!panel) return true;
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
