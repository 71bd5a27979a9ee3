/*
 * Implements steps that replace the normal behaviour of the combat timer, a scroll list, a button
 * or a world map region. The timer steps act on the running fight, and one of them has to renew
 * its effect in every CheckResult. The scrolling step finishes its work in a coroutine some frames
 * after Start, so its CleanUp must cope with being called before that. The button and region steps
 * put an override in place in Start and take it away in CleanUp.
 */
#include "tutorial/blocking/ScreenOverrides.h"

#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScrollView.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"
#include "localisation/LocalizationText.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/blocking/NamedParts.h"
#include "ui/base/Screens.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

QORV_DESCRIBE(TurnOffTimerUIAction) {}
QORV_DESCRIBE(TurnOnTimerUIAction) {}
QORV_DESCRIBE(DisableCombatTimerAction) {}
QORV_DESCRIBE(DisableScrollingAction) {
  QORV_FIELDS(m_panelType);
}
QORV_DESCRIBE(OverrideButtonAction) {
  QORV_FIELDS(m_btnName, m_action);
}
QORV_DESCRIBE(OverridePvPRegionAction) {
  QORV_FIELDS(m_regionID, m_floatyText);
}

// --- Combat timer ---

bool TurnOffTimerUIAction::CanStart() {
  return Screens::Flow() != nullptr;
}
void TurnOffTimerUIAction::Start() {
  if (FightScreens* fight = Screens::Fight()) {
    fight->SetInfiniteTime();
    fight->TurnOffTimer();
  }
  // Set without looking at the fight: it only tells CheckResult that Start has run, so the step
  // succeeds at the next check. Turning the timer on again is left to CleanUp.
  m_bCombatComplete = true;
}
StatefulAction::ActionResult TurnOffTimerUIAction::CheckResult(GameInstance* /*a_game*/) {
  return m_bCombatComplete ? Succeeded : InProgress;
}
void TurnOffTimerUIAction::CleanUp() {
  // After the fight, there is no remaining time to show.
  FightScreens* fight = Screens::Fight();
  if (fight && TutorialTargets::IsInCombat()) fight->TurnOnTimer();
}

void TurnOnTimerUIAction::Start() {
  if (FightScreens* fight = Screens::Fight()) fight->TurnOnTimer();
}

// In ticks. It only has to last from one CheckResult to the next, which sets it again.
static constexpr int32_t c_noEnd = 999999;

bool DisableCombatTimerAction::CanStart() {
  return TutorialTargets::IsInCombat();
}
void DisableCombatTimerAction::Start() {
  const GameInstance* game = Current::Game();
  if (!game || !game->Combat) return;
  game->Combat->RemainingCombatTicks = c_noEnd;
  // Marks the recording as modified, since a replay would end after the regular time.
  if (BattleRecording* recording = game->Input->Recording()) recording->m_adj = true;
}
StatefulAction::ActionResult DisableCombatTimerAction::CheckResult(GameInstance* a_game) {
  // Without a fight there is nothing to wait for, so the step ends instead of holding up its list.
  if (!a_game || !a_game->Combat) return Succeeded;
  // Undoes the countdown since the last check: a counter that has dropped to 999969 goes back to
  // 999999.
  a_game->Combat->RemainingCombatTicks = c_noEnd;
  return a_game->Combat->InCombat() ? InProgress : Succeeded;
}

// --- Scrolling ---

LogSubSystem& DisableScrollingAction::SubSys = LogSubSystem::Create("DisableScrollingAction", LogLevel::All);

DisableScrollingAction::DisableScrollingAction() = default;
DisableScrollingAction::~DisableScrollingAction() = default;

// Turns the configured class name into a type and returns the first matching component below the
// tutorial transform. An unknown name gives null, just like a screen that is not there, so
// CanStart stays false in both cases.
const Component* DisableScrollingAction::FindPanel() const {
  const TypeInfo* type = Types::Find(m_panelType);
  const TutorialManager* tutorials = TutorialManager::Instance();
  const SceneObject* screens = tutorials ? tutorials->TutorialTransform() : nullptr;
  if (!type || !screens) return nullptr;
  for (const Component* component : screens->GetAllInChildren<Component>()) {
    if (component->Is(*type)) return component;
  }
  return nullptr;
}
bool DisableScrollingAction::CanStart() {
  return FindPanel() != nullptr;
}
void DisableScrollingAction::Start() {
  const Component* panel = FindPanel();
  m_scrollRect = panel ? panel->Owner().GetInChildren<ScrollView>() : nullptr;
  // The coroutine gets its own Refs, which are copied into its frame and remain available after
  // Start has returned.
  if (m_scrollRect) Runnable::Run(FreezeCR(this, m_scrollRect), "WaitForScrollRect");
}

// Waits for two frames, since a panel that has just opened must be laid out first.
Routine DisableScrollingAction::FreezeCR(Ref<DisableScrollingAction> a_self, Ref<ScrollView> a_list) {
  co_await EndOfFrame();
  co_await EndOfFrame();
  // During the wait, CleanUp may have reset m_scrollRect or a new Start may have chosen another
  // list. A list that is already frozen must not be saved again: its flags are both false by now,
  // and CleanUp would restore those instead of the real values.
  if (!a_list || a_list != a_self->m_scrollRect || a_self->m_isFrozen) co_return;
  a_self->m_scrollhorizontal = a_list->horizontal;
  a_self->m_scrollvertical = a_list->vertical;
  a_self->m_isFrozen = true;
  // The beginning is 0 horizontally but 1 vertically. Only directions that can scroll are moved,
  // so this has to come before both flags are cleared.
  if (a_list->horizontal) a_list->SetPositionX(0);
  if (a_list->vertical) a_list->SetPositionY(1);
  a_list->horizontal = a_list->vertical = false;
}
void DisableScrollingAction::CleanUp() {
  // If the step ends before the coroutine has frozen the list, the saved values are still false,
  // and writing them would disable a list that was never changed.
  if (m_scrollRect && m_isFrozen) {
    m_scrollRect->horizontal = m_scrollhorizontal;
    m_scrollRect->vertical = m_scrollvertical;
  }
  // Also stops a coroutine that is still waiting, since its list no longer matches.
  m_scrollRect = nullptr;
  m_isFrozen = m_scrollhorizontal = m_scrollvertical = false;
}

// --- Buttons and regions ---

OverrideButtonAction::OverrideButtonAction() : m_action(New<ServerShared::ResultList>()) {}
OverrideButtonAction::~OverrideButtonAction() = default;

// The calls stay in the list and are only flagged, so CleanUp can bring them back without knowing
// what they do.
static void SetCallsEnabled(Button& a_button, bool a_enabled) {
  for (BoundCall& call : a_button.onClick.calls) call.enabled = a_enabled;
}

bool OverrideButtonAction::CanStart() {
  // Stores the button for Start, which does not search for it. CanStart must therefore have
  // succeeded first.
  m_btn = FindNamed<Button>(m_btnName);
  return m_btn != nullptr;
}
void OverrideButtonAction::Start() {
  if (!m_btn) return;
  SetCallsEnabled(*m_btn, false);
  m_btn->onClick.Add(this, &OverrideButtonAction::OnClicked);
}
// Runs the results on every tap while the step is active, each time with a new participant for the
// current game.
void OverrideButtonAction::OnClicked() {
  if (!m_action) return;
  const auto participant = New<GameEventParticipant>(Current::Game());
  m_action->RunResults(*participant);
}
void OverrideButtonAction::CleanUp() {
  if (m_btn) {
    // Must name the same object and method as the Add in Start, or the override would stay on the
    // button.
    m_btn->onClick.Remove(this, &OverrideButtonAction::OnClicked);
    SetCallsEnabled(*m_btn, true);
  }
  m_btn = nullptr;
}

OverridePvPRegionAction::OverridePvPRegionAction() : m_floatyText(New<LocalizationText>()) {}
OverridePvPRegionAction::~OverridePvPRegionAction() = default;

// Returns the map only in the OPEN_WORLD state, and null in any other state or without a manager.
static WorldMap* OpenWorldMap() {
  const WorldMapClientManager* maps =
      WorldMapClientManager::HasInstance() ? WorldMapClientManager::Instance() : nullptr;
  return maps && maps->WorldMapState() == WORLDMAP_STATE::OPEN_WORLD ? maps->WorldMapObject() : nullptr;
}
bool OverridePvPRegionAction::CanStart() {
  return OpenWorldMap() != nullptr;
}
void OverridePvPRegionAction::Start() {
  const WorldMap* map = OpenWorldMap();
  WorldMap_RegionObject* region = map ? map->GetRegion(m_regionID) : nullptr;
  // The override is attached to the region's first child, so a region without children is left as
  // it is.
  if (!region || region->Owner().ChildCount() == 0) return;
  m_regionOverride = region->Owner().Child(0)->Add<WorldMap_RegionOverride>();
  m_regionOverride->OverrideRegionObject(region, m_floatyText);
}
void OverridePvPRegionAction::CleanUp() {
  if (!m_regionOverride) return;
  // Revert needs the component, so it comes before Destroy.
  m_regionOverride->Revert();
  Destroy(m_regionOverride);
  m_regionOverride = nullptr;
}

}  // namespace qorv
