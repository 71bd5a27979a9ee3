#include "ui/flow/FightScreens.h"

#include "assets/AssetCacher.h"
#include "assets/AssetFactory.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/input/InputManager.h"
#include "client/sound/QuestVoice.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "localisation/LocalizationText.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/InWorld_CombatDragInfo.h"
#include "ui/flow/OpenScreen.h"
#include "ui/flow/PowerButtons.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {

// --- Start of the fight ---

static void RefreshBuildings() {
  const TownInstance* town = Current::Town();
  if (!town) return;
  // Copied because RefreshAppearance may change the town's buildings.
  const TownInstance::BuildingList buildings = town->Buildings();
  for (const Ref<BuildingInstance>& building : buildings) {
    if (BuildingRenderBehavior* view = BuildingRenderBehavior::Of(*building)) view->RefreshAppearance(true);
  }
}

void FightScreens::SetUpForCombat() {
  Screens::DeselectObject();
  RefreshBuildings();
  m_unitBeingDragged = false;
}

void FightScreens::InitiateCombat(bool a_ok) {
  if (a_ok) {
    if (CombatManager* combat = Current::Combat()) combat->InitiateCombat();
  } else {
    m_combatLocation.Type = Location::LOCATIONTYPE::NONE;
    if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->HideForCombat(false);
    UnRegisterCombatEvents();
  }
  RefreshBuildings();
}

void FightScreens::CombatStarting() {
  m_unitBeingDragged = false;
  CloseQuestDialog();
}

void FightScreens::CloseQuestDialog() {
  if (!m_questDialogPopup) return;
  m_questDialogPopup->CloseEvent(InputType::TouchUp);
  if (const QuestTemplate* quest = Current::CombatQuest()) QuestVoice::Stop(*quest);
}

void FightScreens::AllowUnitSelections() {
  const BattleSquadPanel* army = ArmyBar();
  if (!army) return;
  for (const Ref<BattleSquadEntry>& entry : army->Entries()) {
    if (!entry) continue;
    entry->SetInfoButtonActive(false);
    entry->HideLevelAndEffciency();
  }
}

void FightScreens::RegisterCombatEvents() {
  UnRegisterCombatEvents();  // several steps of the setup call this function
  CombatManager* combat = Current::Combat();
  if (combat && m_combatHUD) combat->OnCombatStarted.Add(m_combatHUD, &CombatHUDUI::HandleCombatJustFinished);
}

void FightScreens::UnRegisterCombatEvents() {
  CombatManager* combat = Current::Combat();
  if (combat && m_combatHUD) combat->OnCombatStarted.Remove(m_combatHUD, &CombatHUDUI::HandleCombatJustFinished);
}

// --- Screens, location and army ---

CombatHUDUI* FightScreens::CombatHUD() const {
  return m_combatHUD.Get();
}

CinematicHUDUI* FightScreens::CinematicHUD() const {
  return m_cinematicHUD.Get();
}

bool FightScreens::HUDActive() const {
  return (m_combatHUD && m_combatHUD->Running()) || (m_cinematicHUD && m_cinematicHUD->Running());
}

BattleSquadPanel* FightScreens::ArmyBar() const {
  return m_combatHUD ? m_combatHUD->GetBattleSquadPanel().Get() : nullptr;
}

bool FightScreens::IsScouting() const {
  const BattleSquadPanel* bar = ArmyBar();
  return bar && bar->InScoutingMode();
}

TownArmyList* FightScreens::ArmyList() {
  if (m_combatLocation.TownArmyOverride) return m_combatLocation.TownArmyOverride.Get();
  const PlayerInstance* player = Current::Player();
  if (!m_townArmy && player) m_townArmy = player->Army();
  return m_townArmy.Get();
}

bool FightScreens::DisplayUnitCounts() const {
  return m_combatHUD && m_combatHUD->UnitCountText() && m_combatHUD->UnitCountText()->Running();
}

void FightScreens::SetDisplayUnitCounts(bool a_display) {
  if (m_combatHUD) UIUtils::SetActive(m_combatHUD->UnitCountText(), a_display);
}

// --- Combat HUD ---

void FightScreens::ShowTheCombatHUD(bool a_isReplay) {
  m_battlePvPResults = nullptr;
  UIUtils::SetActive(m_combatHUD, true);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->HideForCombat(true);
  if (const CombatManager* combat = Current::Combat()) UpdateCombatAttackHUD(combat->InitTownHealth());
  if (a_isReplay) RemoveSwapUnitsButton();
}

void FightScreens::SetCombatHUDVisible(bool a_visible) {
  if (!m_combatHUD || a_visible == (m_combatHUD->Owner().LocalScale().x > 0)) return;
  m_combatHUD->Owner().SetLocalScale(a_visible ? Vector3::One : Vector3::Zero);
  ShowDefenseLevels(a_visible && IsScouting());
}

void FightScreens::ShowDefenseLevels(bool a_show) {
  const TownInstance* town = Current::Town();
  if (!town) return;
  for (const Ref<BuildingInstance>& building : town->Buildings()) {
    if (!building->Template() || !building->Template()->IsDefenseBuilding()) continue;
    if (BuildingRenderBehavior* view = BuildingRenderBehavior::Of(*building)) view->ShowLevel(a_show);
  }
}

void FightScreens::UpdateCombatAttackHUD(int32_t a_townHealth) {
  if (m_combatHUD) m_combatHUD->UpdateDamageAmount(a_townHealth);
}

void FightScreens::RemoveSwapUnitsButton() {
  if (m_combatHUD) m_combatHUD->RemoveSwapUnitsButton();
}

void FightScreens::SetReplayControlVisibility(bool a_visible) {
  if (m_combatHUD) m_combatHUD->SetReplayControlVisibility(a_visible);
}

void FightScreens::InitEnergyBar() {
  if (m_combatHUD) m_combatHUD->InitEnergyBar();
}

void FightScreens::UpdateEnergyDeployment(FixedValue a_energy, bool a_changed, BuildingInstance* a_source) {
  const CombatManager* combat = Current::Combat();
  if (m_combatHUD && combat && combat->Updating()) {
    m_combatHUD->SetRemainingDeployEnergy(a_energy, a_changed, false, a_source);
  }
}

void FightScreens::UpdateEnergyCostPreview(int32_t a_cost) {
  if (m_combatHUD) m_combatHUD->SetEnergyCostPreview(a_cost);
}

void FightScreens::EmitEnergyGain(int32_t a_gain, const Vector3& a_position) {
  auto* text = GameObjectPool::GetFromPool<InWorld_GooGain>(GameSettings::Screens().GooGainTID());
  if (!text) return;
  text->SetGain(a_gain);
  text->Owner().SetPosition(a_position);
  text->Owner().SetActive(true);
}

void FightScreens::DeductReplayEnergy(int32_t a_cost) {
  if (CombatManager* combat = Current::Combat()) combat->DeductGoo(a_cost);
}

int32_t FightScreens::GetCurrentDeployEnergy() const {
  const CombatManager* combat = Current::Combat();
  return combat ? combat->Goo.ToInt() : 0;
}

void FightScreens::ObtainStar(BuildingInstance& a_building) {
  if (m_combatHUD) m_combatHUD->ObtainStar(a_building);
}

void FightScreens::ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks) {
  if (m_combatHUD) m_combatHUD->ObtainTime(a_building, a_seconds, a_ticks);
}

void FightScreens::TurnOffTimer() {
  if (m_combatHUD) m_combatHUD->TurnOffTimer();
}

void FightScreens::TurnOnTimer() {
  if (m_combatHUD) m_combatHUD->TurnOnTimer();
}

void FightScreens::ForceCompleteTimer() {
  if (m_combatHUD) m_combatHUD->ForceCompleteTimer();
}

void FightScreens::SetInfiniteTime() {
  if (m_combatHUD) m_combatHUD->SetInfiniteTime();
}

void FightScreens::UpdateUnitCount(int32_t a_count) {
  if (m_combatHUD) m_combatHUD->UpdateUnitCount(a_count);
}

void FightScreens::DeselectCitizen() {
  if (BattleSquadPanel* army = ArmyBar()) army->SetSelected(nullptr);
  UpdateEnergyCostPreview(0);
}

void FightScreens::ReselectLastCitizen() {
  if (BattleSquadPanel* army = ArmyBar()) army->SelectLastUnit();
}

// --- Cinematics and quest dialog ---

static int32_t CinematicHudTID() {
  return GameSettings::Screens().CombatCinematicHUDTID();
}

void FightScreens::PreloadCinematicHUD() {
  const int32_t tid = CinematicHudTID();
  if (tid == 0 || IsCinematicHUDLoaded() || !AssetFactory::Get().IsAssetAvailable(tid)) return;
  AssetCacher::Get().CacheAssetsAsync({tid});
}

bool FightScreens::IsCinematicHUDLoaded() const {
  return AssetCacher::Get().IsAssetCached(CinematicHudTID());
}

void FightScreens::ShowCinematicHUD() {
  m_cinematicHUD = OpenScreen<CinematicHUDUI>(&QorvUISettings::CombatCinematicHUDTID);
}

void FightScreens::DestroyCinematicHUD() {
  if (m_cinematicHUD) Destroy(&m_cinematicHUD->Owner());
  m_cinematicHUD = nullptr;
}

void FightScreens::OpenQuestTutorialDialog(QuestTemplate* a_quest) {
  constexpr float c_fromCorner = 200;
  constexpr float c_delay = 3;
  const Ref<LocalizationText> text = a_quest ? a_quest->TutorialText : nullptr;
  if (!text || text->Key().value_or("").empty() || text->Text().empty()) return;
  m_questDialogPopup = OpenScreen<TutorialDialogPopup>(&QorvUISettings::TutorialDialogPopupUITID);
  if (!m_questDialogPopup) return;
  const Ref<UnitTemplate> speaker = UnitManager::Get().FindUnit(a_quest->CitizenID);
  m_questDialogPopup->InitDialog(text, speaker ? speaker->DisplayName() : nullptr, a_quest->GetQuestUnitIcon(), true,
                                 nullptr, c_delay);
  if (ScreenRect* rect = m_questDialogPopup->Owner().Rect()) {
    // The content is arranged around the middle of the rectangle, which is c_fromCorner away from both edges. The pivot
    // is in the corner, so that UprightScale enlarges this distance, too.
    constexpr Vector2 c_corner(0, 1);
    rect->SetAnchors(c_corner, c_corner);
    rect->SetPivot(c_corner);
    rect->SetSizeDelta(Vector2(2, 2) * c_fromCorner);
    rect->SetAt({});
  }
  QuestVoice::Play(*a_quest);
}

void FightScreens::SetQuestTutorialDialogActive(bool a_active) {
  UIUtils::SetActive(m_questDialogPopup, a_active);
}

// --- End of the fight ---

void FightScreens::HandleCombatEnding() {
  Screens::Powers()->DeselectPower();
  if (m_combatHUD) m_combatHUD->HandleCombatEnding();
}

void FightScreens::HideCombatHUD() {
  CloseQuestDialog();
  UIUtils::SetActive(m_combatHUD, false);
}

void FightScreens::CleanupCombatHUD() {
  HideCombatHUD();
  DestroyCinematicHUD();
  UnRegisterCombatEvents();
}

void FightScreens::SetPvPResults(BattleResultPvP& a_result) {
  const PlayerInstance* player = Current::Player();
  m_startingRank = player && player->Data ? player->Data->PvP : nullptr;
  m_battlePvPResults = &a_result;
}

BattleResultPvP* FightScreens::PvPResults() const {
  return m_battlePvPResults.Get();
}
PvPData* FightScreens::StartingRank() const {
  return m_startingRank.Get();
}

}  // namespace qorv
