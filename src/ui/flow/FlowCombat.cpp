// The fight and its HUD: what the battle tells is shown, what the player chooses reaches the battle.
#include <algorithm>

#include "assets/AssetCacher.h"
#include "assets/AssetFactory.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/input/InputManager.h"
#include "client/sound/QuestVoice.h"
#include "engine/screen/ScreenRect.h"
#include "localisation/LocalizationText.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/InWorld_CombatDragInfo.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {

// --- The start of the fight ---

void QorvUICentralizer::CombatSelected(const Location& a_location) {
  // Stored first, because the battle and the scouting phase below are given the member and not the
  // argument.
  m_combatLocation = a_location;
  SetUpForCombat();
  if (CombatManager* combat = Current::Combat()) combat->CombatSelected(m_combatLocation);
  RegisterCombatEvents();
  ShowTheCombatHUD(false);
  // Passes a copy, so the location being set up stays the same even if m_combatLocation changes
  // during the call.
  SetupScoutingPhase(Location(m_combatLocation));
}

// Goes through the buildings of the current town, which need not be the player's own. A building
// without a view is skipped, and without a town nothing happens.
static void RefreshBuildings() {
  const TownInstance* town = Current::Town();
  if (!town) return;
  const TownInstance::BuildingList buildings = town->Buildings();  // looks may change the town
  for (const Ref<BuildingInstance>& building : buildings) {
    if (BuildingRenderBehavior* view = BuildingRenderBehavior::Of(*building)) view->RefreshAppearance(true);
  }
}

void QorvUICentralizer::SetUpForCombat() {
  Screens::DeselectObject();
  RefreshBuildings();
  m_unitBeingDragged = false;
}

// A refusal takes back parts of CombatSelected: the location type becomes NONE, the top bar
// returns and the HUD's handler is removed. With NONE, HandleSafeOpenUIFade no longer sends the
// map back to the region. The buildings are refreshed on both paths, after the battle has been
// told.
void QorvUICentralizer::InitiateCombat(bool a_ok) {
  if (a_ok) {
    if (CombatManager* combat = Current::Combat()) combat->InitiateCombat();
  } else {
    m_combatLocation.Type = Location::LOCATIONTYPE::NONE;
    if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->HideForCombat(false);
    UnRegisterCombatEvents();
  }
  RefreshBuildings();
}

void QorvUICentralizer::CombatStarting() {
  m_unitBeingDragged = false;
  CloseQuestDialog();
}

// The voice is stopped only if there is a popup, which matches OpenQuestTutorialDialog: it starts
// the voice only once the popup exists.
void QorvUICentralizer::CloseQuestDialog() {
  if (!m_questDialogPopup) return;
  m_questDialogPopup->CloseEvent(InputType::TouchUp);
  if (const QuestTemplate* quest = Current::CombatQuest()) QuestVoice::Stop(*quest);
}

// Works by taking things off the cards: the info button and the level are hidden on each one.
// Empty entries in the bar are skipped.
void QorvUICentralizer::AllowUnitSelections() {
  const BattleSquadPanel* army = ArmyBar();
  if (!army) return;
  for (const Ref<BattleSquadEntry>& entry : army->Entries()) {
    if (!entry) continue;
    entry->SetInfoButtonActive(false);
    entry->HideLevelAndEffciency();
  }
}

void QorvUICentralizer::RegisterCombatEvents() {
  // Removing before adding leaves one registration, however often a fight is set up.
  UnRegisterCombatEvents();  // several of those who set a fight up call this
  CombatManager* combat = Current::Combat();
  if (combat && m_combatHUD) combat->OnCombatStarted.Add(m_combatHUD, &CombatHUDUI::HandleCombatJustFinished);
}
// Looks up the battle and the HUD anew, so it has to run while both are still the ones that
// RegisterCombatEvents used; after either is replaced, it would look for a handler that was never
// added there.
void QorvUICentralizer::UnRegisterCombatEvents() {
  CombatManager* combat = Current::Combat();
  if (combat && m_combatHUD) combat->OnCombatStarted.Remove(m_combatHUD, &CombatHUDUI::HandleCombatJustFinished);
}

// --- The combat HUD ---

void QorvUICentralizer::ShowTheCombatHUD(bool a_isReplay) {
  m_battlePvPResults = nullptr;
  UIUtils::SetActive(m_combatHUD, true);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->HideForCombat(true);
  // The display starts from the town's initial health, before the battle has reported any damage.
  if (const CombatManager* combat = Current::Combat()) UpdateCombatAttackHUD(combat->InitTownHealth());
  if (a_isReplay) RemoveSwapUnitsButton();
}

void QorvUICentralizer::SetCombatHUDVisible(bool a_visible) {
  // The scale itself is the record of visibility: x above 0 means shown. A HUD at scale one that
  // is asked to show returns here, so the defense levels aren't switched again. Hiding by scale
  // also leaves the object active, unlike SetActive.
  if (!m_combatHUD || a_visible == (m_combatHUD->Owner().LocalScale().x > 0)) return;
  m_combatHUD->Owner().SetLocalScale(a_visible ? Vector3::One : Vector3::Zero);
  // Hiding the HUD hides the levels in any phase; showing it brings them back only while scouting.
  ShowDefenseLevels(a_visible && IsScouting());
}

void QorvUICentralizer::UpdateCombatAttackHUD(int32_t a_townHealth) {
  if (m_combatHUD) m_combatHUD->UpdateDamageAmount(a_townHealth);
}
void QorvUICentralizer::RemoveSwapUnitsButton() {
  if (m_combatHUD) m_combatHUD->RemoveSwapUnitsButton();
}
void QorvUICentralizer::SetReplayControlVisibility(bool a_visible) {
  if (m_combatHUD) m_combatHUD->SetReplayControlVisibility(a_visible);
}
void QorvUICentralizer::InitEnergyBar() {
  if (m_combatHUD) m_combatHUD->InitEnergyBar();
}
void QorvUICentralizer::UpdateEnergyDeployment(FixedValue a_energy, bool a_changed, BuildingInstance* a_source) {
  const CombatManager* combat = Current::Combat();
  // Energy reported while the battle isn't updating is dropped, so the bar keeps its last value.
  if (m_combatHUD && combat && combat->Updating()) {
    m_combatHUD->SetRemainingDeployEnergy(a_energy, a_changed, false, a_source);
  }
}
void QorvUICentralizer::UpdateEnergyCostPreview(int32_t a_cost) {
  if (m_combatHUD) m_combatHUD->SetEnergyCostPreview(a_cost);
}
void QorvUICentralizer::EmitEnergyGain(int32_t a_gain, const Vector3& a_position) {
  const QorvUISettings* screens = Screens::Settings();
  auto* text = screens ? GameObjectPool::GetFromPool<InWorld_GooGain>(screens->GooGainTID()) : nullptr;
  if (!text) return;
  text->SetGain(a_gain);
  text->Owner().SetPosition(a_position);
  // Activated last, because the object comes from a pool and would otherwise appear with the text
  // and place of its previous use.
  text->Owner().SetActive(true);
}
void QorvUICentralizer::DeductReplayEnergy(int32_t a_cost) {
  if (CombatManager* combat = Current::Combat()) combat->DeductGoo(a_cost);
}
// Gives whole units only, and 0 without a battle, so 0 doesn't prove that a battle is running with
// no energy left.
int32_t QorvUICentralizer::GetCurrentDeployEnergy() const {
  const CombatManager* combat = Current::Combat();
  return combat ? combat->Goo.ToInt() : 0;
}
void QorvUICentralizer::ObtainStar(BuildingInstance& a_building) {
  if (m_combatHUD) m_combatHUD->ObtainStar(a_building);
}
void QorvUICentralizer::ObtainTime(BuildingInstance& a_building, int32_t a_seconds, int32_t a_ticks) {
  if (m_combatHUD) m_combatHUD->ObtainTime(a_building, a_seconds, a_ticks);
}
void QorvUICentralizer::TurnOffTimer() {
  if (m_combatHUD) m_combatHUD->TurnOffTimer();
}
void QorvUICentralizer::TurnOnTimer() {
  if (m_combatHUD) m_combatHUD->TurnOnTimer();
}
void QorvUICentralizer::ForceCompleteTimer() {
  if (m_combatHUD) m_combatHUD->ForceCompleteTimer();
}
void QorvUICentralizer::SetInfiniteTime() {
  if (m_combatHUD) m_combatHUD->SetInfiniteTime();
}
void QorvUICentralizer::UpdateUnitCount(int32_t a_count) {
  if (m_combatHUD) m_combatHUD->UpdateUnitCount(a_count);
}
void QorvUICentralizer::DeselectCitizen() {
  if (BattleSquadPanel* army = ArmyBar()) army->SetSelected(nullptr);
  // Without a selected unit there is no cost to preview, so the bar's preview goes back to 0 as
  // well.
  UpdateEnergyCostPreview(0);
}
void QorvUICentralizer::ReselectLastCitizen() {
  if (BattleSquadPanel* army = ArmyBar()) army->SelectLastUnit();
}

// --- Powers ---

void QorvUICentralizer::AddPowerUI(Ref<CombatHUDAbilityButton> a_button) {
  m_activePowerElements.push_back(std::move(a_button));
}
void QorvUICentralizer::RemovePowerUI(CombatHUDAbilityButton* a_button) {
  const auto found = std::ranges::find(m_activePowerElements, a_button);
  // The test for null keeps a call without a button from erasing an empty entry that the search
  // may have matched. A button that isn't in the list is ignored.
  if (a_button && found != m_activePowerElements.end()) m_activePowerElements.erase(found);
}

void QorvUICentralizer::DeselectPower() {
  if (m_combatHUD) m_combatHUD->ShowUsePowerPrompt(false);
  // Walks a copy, so a button that changes m_activePowerElements when deselected doesn't upset the
  // loop.
  const std::vector<Ref<CombatHUDAbilityButton>> buttons = m_activePowerElements;
  for (const Ref<CombatHUDAbilityButton>& button : buttons) {
    if (button) button->AbilityDeselected();
  }
}

// The buttons leave the list themselves, on their way back to their pool.
void QorvUICentralizer::DeactivatePowerButtons() {
  DeselectPower();
  m_selectedPowerElement = nullptr;
  // RemovePowerUI erases from m_activePowerElements, which would invalidate the iterators of a
  // loop over the member itself. The selection is cleared before this, so it doesn't point to a
  // button that is going away.
  const std::vector<Ref<CombatHUDAbilityButton>> buttons = m_activePowerElements;
  for (const Ref<CombatHUDAbilityButton>& button : buttons) {
    if (button) button->Destroy();
  }
}

void QorvUICentralizer::OnSelectedPower(Ref<CombatHUDAbilityButton> a_button) {
  if (!a_button || !a_button->ActivePower()) return;
  InputManager* input = InputManager::Instance();
  // The old power is dropped before the new one is stored, so anything this sets off still meets
  // the old selection. DeselectPower of this class hides the prompt, which is why the prompt is
  // shown only further down.
  if (input) input->DeselectPower();
  m_selectedPowerElement = a_button;
  if (input) input->OnPowerSelected(a_button->ActivePower().Get());
  if (a_button->BattleSquadEntry()) a_button->BattleSquadEntry()->SetRaised(true);
  if (m_combatHUD) m_combatHUD->ShowUsePowerPrompt(true);
  // Raised at the end, when the selection, the raised squad entry and the prompt are already in
  // place for the listeners.
  del_powerSelected.Raise(a_button->ActivePower()->Template->TemplateID());
}

// Returns true only if the power was activated and is no longer ready afterwards. False covers two
// cases: the activation was refused, or it went through and the power can be used again;
// OnPowerActivated is raised only in the second.
bool QorvUICentralizer::OnActivatedPower(CombatPower& a_power, const FixedVector3& a_position, bool a_wasSelected) {
  CombatManager* combat = Current::Combat();
  if (!combat || !a_power.IsReady() || !a_power.HasSources()) return false;
  // Holds the power through the activation, since IsReady is asked again afterwards and a_power is
  // only a reference.
  const Ref<CombatPower> power = &a_power;
  const int32_t tid = power->Template->TemplateID();
  combat->Powers().ActivatePower(tid, a_position);
  const bool isUsedUp = !power->IsReady();
  if (a_wasSelected && m_selectedPowerElement) {
    // The button is told first and forgotten after. A power that is still ready keeps its button
    // selected for the next use.
    m_selectedPowerElement->AbilityActivated();
    if (isUsedUp) m_selectedPowerElement = nullptr;
  }
  OnPowerActivated.Raise(tid);
  return isUsedUp;
}

// --- Cinematics and the dialog of a quest ---

static int32_t CinematicHudTID() {
  const QorvUISettings* screens = Screens::Settings();
  return screens ? screens->CombatCinematicHUDTID() : 0;
}

void QorvUICentralizer::PreloadCinematicHUD() {
  const int32_t tid = CinematicHudTID();
  // The order matters: an ID of 0 ends the test before the cache or the factory is asked about it.
  // What is already cached or not available isn't requested.
  if (tid == 0 || IsCinematicHUDLoaded() || !AssetFactory::Instance()->IsAssetAvailable(tid)) return;
  AssetCacher::Instance()->CacheAssetsAsync({tid});
}
bool QorvUICentralizer::IsCinematicHUDLoaded() const {
  return AssetCacher::Instance()->IsAssetCached(CinematicHudTID());
}
void QorvUICentralizer::ShowCinematicHUD() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (canvas) m_cinematicHUD = canvas->LoadAndInstantiateTID<CinematicHUDUI>(CinematicHudTID());
}
void QorvUICentralizer::DestroyCinematicHUD() {
  if (m_cinematicHUD) Destroy(&m_cinematicHUD->Owner());
  // Cleared so that a second call finds nothing to destroy.
  m_cinematicHUD = nullptr;
}

void QorvUICentralizer::OpenQuestTutorialDialog(QuestTemplate* a_quest) {
  constexpr float c_fromCorner = 200;
  constexpr float c_delay = 3;
  // A null quest gives a null text, so the test below also covers the quest, and a_quest can be
  // used without a further check after it.
  const Ref<LocalizationText> text = a_quest ? a_quest->TutorialText : nullptr;
  const QorvUISettings* screens = Screens::Settings();
  MainUICanvas* canvas = MainUICanvas::Instance();
  // A missing key counts as an empty one. A key whose text is empty opens no dialog either, so
  // neither popup nor voice appears without words.
  if (!text || text->Key().value_or("").empty() || text->Text().empty() || !screens || !canvas) return;
  m_questDialogPopup = canvas->LoadAndInstantiateTID<TutorialDialogPopup>(screens->TutorialDialogPopupUITID());
  if (!m_questDialogPopup) return;
  // The speaker may be unknown; the dialog then gets no name but is still shown.
  const Ref<UnitTemplate> speaker = UnitManager::Instance()->FindUnit(a_quest->CitizenID);
  m_questDialogPopup->InitDialog(text, speaker ? speaker->DisplayName() : nullptr, a_quest->GetQuestUnitIcon(), true,
                                 nullptr, c_delay);
  const Vector3 half = canvas->HalfScreenSize();
  if (ScreenRect* rect = m_questDialogPopup->Owner().Rect()) {
    // Counted from the centre of the canvas: with a half size of 960 by 540 this gives (-760,
    // 340), which is 200 from the left edge and 200 from the top.
    rect->SetAt({c_fromCorner - half.x, half.y - c_fromCorner});
  }
  QuestVoice::Play(*a_quest);
}
void QorvUICentralizer::SetQuestTutorialDialogActive(bool a_active) {
  UIUtils::SetActive(m_questDialogPopup, a_active);
}

}  // namespace qorv
