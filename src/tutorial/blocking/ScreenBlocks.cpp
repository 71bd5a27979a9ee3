/*
 * Implements steps that take single parts of a screen out of use, such as a background, a barrier,
 * a panel's buttons or a filter. CanStart, where a step has one, holds the step back until its
 * target can be found. Start then looks the target up again and disables it. Steps that change a
 * scene object directly keep it in a Ref, so that CleanUp reverts the same object, while others
 * ask for the screen again at the end.
 */
#include "tutorial/blocking/ScreenBlocks.h"

#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FightSummary.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/OpenMeteorUI.h"

namespace qorv {

QORV_DESCRIBE(BlockCombatSummaryViewClickAction) {}
QORV_DESCRIBE(BlockFadePanelClickAction) {
  QORV_FIELDS(m_turnOffGO);
}
QORV_DESCRIBE(BlockHUDClickBarrierAction) {
  QORV_FIELDS(m_attachedTo, m_hudClickBarrierName);
}
QORV_DESCRIBE(BlockLockSmithInteractionAction) {}
QORV_DESCRIBE(BlockMeteorCrystalInteractionOnRevealAction) {}
QORV_DESCRIBE(TurnOffUIElementAction) {
  QORV_FIELDS(m_objectToTurnOff);
}
QORV_DESCRIBE(TurnOffGoodBadAgainstAction) {}
QORV_DESCRIBE(TurnOffResourceButtonsAction) {}
QORV_DESCRIBE(TurnOffSmartFilterAction) {}
QORV_DESCRIBE(UMVClickBlockerAction) {}

// Accepts null, so callers can pass on the result of a failed lookup. The previous state of the
// button is not recorded.
static void SetButtonEnabled(const Ref<SceneObject>& a_object, bool a_enabled) {
  if (a_object) UIUtils::SetEnabled(a_object->Get<Button>(), a_enabled);
}

// --- Closing by a tap ---

BlockCombatSummaryViewClickAction::BlockCombatSummaryViewClickAction() = default;
// The header only forward-declares SceneObject. Constructor and destructor are defined here, where
// the type is complete, because they have to create and release a Ref to it.
BlockCombatSummaryViewClickAction::~BlockCombatSummaryViewClickAction() = default;

// Searches depth first and does not compare a_object itself. A child is checked before its own
// children, and its whole subtree before the next sibling: with the children A, which contains BG,
// and a second BG, the one inside A is returned.
static SceneObject* FindBelow(const SceneObject& a_object, const char* a_name) {
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    SceneObject* child = a_object.Child(i);
    if (child->Name() == a_name) return child;
    if (SceneObject* found = FindBelow(*child, a_name)) return found;
  }
  return nullptr;
}
static SceneObject* SummaryBackground() {
  const CombatSummaryUI* summary = Screens::Summary() ? Screens::Summary()->CombatSummary() : nullptr;
  return summary ? FindBelow(summary->Owner(), BlockCombatSummaryViewClickAction::m_buttonObjectName) : nullptr;
}

// Existing is not enough: the step waits until the background is shown.
bool BlockCombatSummaryViewClickAction::CanStart() {
  const SceneObject* background = SummaryBackground();
  return background && background->Shown();
}
void BlockCombatSummaryViewClickAction::Start() {
  m_background = SummaryBackground();
  SetButtonEnabled(m_background, false);
}
void BlockCombatSummaryViewClickAction::CleanUp() {
  SetButtonEnabled(m_background, true);
  // Dropping the reference means that a further CleanUp has no button to enable.
  m_background = nullptr;
}

BlockFadePanelClickAction::BlockFadePanelClickAction() = default;
BlockFadePanelClickAction::~BlockFadePanelClickAction() = default;

bool BlockFadePanelClickAction::CanStart() {
  return Scenes::Find(m_clickPanelName) != nullptr;
}
void BlockFadePanelClickAction::Start() {
  m_panel = Scenes::Find(m_clickPanelName);
  // Without m_turnOffGO the panel stays active and only loses its button.
  if (m_turnOffGO) UIUtils::SetActive(m_panel, false);
  SetButtonEnabled(m_panel, false);
}
void BlockFadePanelClickAction::CleanUp() {
  UIUtils::SetActive(m_panel, true);
  SetButtonEnabled(m_panel, true);
  m_panel = nullptr;
}

BlockHUDClickBarrierAction::BlockHUDClickBarrierAction() = default;
BlockHUDClickBarrierAction::~BlockHUDClickBarrierAction() = default;

// Changes both the image and the button, because the image would otherwise go on taking hits. A
// barrier without an image is accepted.
static void SetBarrierUsable(const SceneObject& a_barrier, bool a_usable) {
  if (Visual* image = a_barrier.Get<Visual>()) image->SetTakesHits(a_usable);
  UIUtils::SetInteractive(a_barrier.Get<Button>(), a_usable);
}
void BlockHUDClickBarrierAction::Start() {
  // Step data can overwrite the default name with an empty one, which would leave the paths below
  // without an object name.
  if (m_hudClickBarrierName.empty()) m_hudClickBarrierName = "HUDClickBarrier";
  if (m_attachedTo.empty()) {
    m_barrier = Scenes::Find(m_hudClickBarrierName);
  } else {
    // With the parent "Shop" this tries "Shop/HUDClickBarrier" first and then
    // "Shop(Clone)/HUDClickBarrier", for a parent whose name carries that suffix. If neither
    // exists, the step runs without any effect.
    m_barrier = Scenes::Find(m_attachedTo + "/" + m_hudClickBarrierName);
    if (!m_barrier) m_barrier = Scenes::Find(m_attachedTo + "(Clone)/" + m_hudClickBarrierName);
  }
  if (m_barrier) SetBarrierUsable(*m_barrier, false);
}
void BlockHUDClickBarrierAction::CleanUp() {
  if (m_barrier) SetBarrierUsable(*m_barrier, true);
  m_barrier = nullptr;
}

// --- Town HUD ---

bool BlockLockSmithInteractionAction::CanStart() {
  return Screens::TownHUD() && Screens::TownHUD()->GetLocksmithPanel();
}
void BlockLockSmithInteractionAction::Start() {
  const TownHUDUI* town = Screens::TownHUD();
  if (!town || !town->GetLocksmithPanel()) return;
  // Collects the buttons once. A button added to the panel later is not covered.
  for (Button* button : town->GetLocksmithPanel()->Owner().GetAllInChildren<Button>(true)) {
    m_buttons.SwitchOffAnyway(button);
  }
}

TurnOffResourceButtonsAction::TurnOffResourceButtonsAction() = default;
TurnOffResourceButtonsAction::~TurnOffResourceButtonsAction() = default;

// Switches one button per bar, the first that is found, but the hits of all pictures in the bar.
static void SetBarUsable(const ResourceBarPanel& a_bar, bool a_usable) {
  UIUtils::SetEnabled(a_bar.Owner().GetInChildren<Button>(true), a_usable);
  for (Picture* image : a_bar.Owner().GetAllInChildren<Picture>(true)) image->SetTakesHits(a_usable);
}
// Bars are not required here. If there are none, the step starts and changes nothing.
bool TurnOffResourceButtonsAction::CanStart() {
  return TutorialManager::HasInstance();
}
void TurnOffResourceButtonsAction::Start() {
  const TutorialManager* tutorials = TutorialManager::Instance();
  const SceneObject* screens = tutorials ? tutorials->TutorialTransform() : nullptr;
  if (!screens) return;
  m_bars.clear();
  for (ResourceBarPanel* bar : screens->GetAllInChildren<ResourceBarPanel>(true)) {
    SetBarUsable(*bar, false);
    // Remembers each changed bar, so that CleanUp does not search again and touch bars that were
    // added since.
    m_bars.emplace_back(bar);
  }
}
void TurnOffResourceButtonsAction::CleanUp() {
  // Empties m_bars before the loop, which runs on the old content. A second CleanUp therefore
  // finds no bars.
  for (const Ref<ResourceBarPanel>& bar : std::exchange(m_bars, {})) {
    if (bar) SetBarUsable(*bar, true);
  }
}

// --- Other screens ---

bool BlockMeteorCrystalInteractionOnRevealAction::CanStart() {
  return TutorialTargets::OpenMeteor() != nullptr;
}
void BlockMeteorCrystalInteractionOnRevealAction::Start() {
  if (OpenMeteorUI* meteor = TutorialTargets::OpenMeteor()) meteor->TutorialDisableCallbacks();
}

TurnOffUIElementAction::TurnOffUIElementAction() = default;
TurnOffUIElementAction::~TurnOffUIElementAction() = default;

// An empty name counts as not found, so a step without a configured object does not pass CanStart.
static SceneObject* FindElement(const std::string& a_name) {
  return a_name.empty() ? nullptr : Scenes::Find(a_name);
}
bool TurnOffUIElementAction::CanStart() {
  return FindElement(m_objectToTurnOff) != nullptr;
}
void TurnOffUIElementAction::Start() {
  // Keeps the object itself, so that CleanUp does not depend on finding an inactive object by its
  // name.
  m_element = FindElement(m_objectToTurnOff);
  UIUtils::SetActive(m_element, false);
}
void TurnOffUIElementAction::CleanUp() {
  UIUtils::SetActive(m_element, true);
  m_element = nullptr;
}

// The info buttons are only hidden while scouting, and the combat HUD that holds the army bar has
// to exist.
bool TurnOffGoodBadAgainstAction::CanStart() {
  const FightScreens* fight = Screens::Fight();
  return fight && fight->IsScouting() && fight->CombatHUD();
}
void TurnOffGoodBadAgainstAction::Start() {
  const BattleSquadPanel* army = TutorialTargets::ArmyBar();
  if (!army) return;
  // Affects the entries that are in the bar at this moment.
  for (const Ref<BattleSquadEntry>& entry : army->Entries()) {
    if (entry) entry->SetInfoButtonActive(false);
  }
}

// The filter belongs to the crystal inventory, but the arsenal has to be there as well.
bool TurnOffSmartFilterAction::CanStart() {
  return TutorialTargets::Arsenal() && TutorialTargets::Crystals();
}
void TurnOffSmartFilterAction::Start() {
  if (TutorialTargets::Crystals()) TutorialTargets::Crystals()->OnSmartFilter(false);
}
// Asks for the inventory again instead of keeping a pointer, because the screen may have been
// closed while the step ran.
void TurnOffSmartFilterAction::CleanUp() {
  if (TutorialTargets::Crystals()) TutorialTargets::Crystals()->OnSmartFilter(true);
}

bool UMVClickBlockerAction::CanStart() {
  return TutorialTargets::Arsenal() != nullptr;
}
// Here true means blocked, the reverse of the enabled flags used by the other steps.
void UMVClickBlockerAction::Start() {
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->SetClickBlockerActive(true);
}
void UMVClickBlockerAction::CleanUp() {
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->SetClickBlockerActive(false);
}

}  // namespace qorv
