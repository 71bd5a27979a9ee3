/*
 * Polls screens, animators and scene objects so that a tutorial can pause until what it waits for
 * has happened. Steps tied to one object look it up in CanStart, refuse to start without it and
 * keep a Ref, which CheckResult then reads. A Ref turns empty when its object is destroyed, and
 * the steps judge that differently: some take it as the end they wait for, others keep waiting.
 * UnitInspectionDisplayed stands apart as a requirement that keeps no state and looks at the
 * inspection screen at the moment it is tested.
 */
#include "tutorial/waiting/ScreenWaits.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/scene/GameObject_Extension.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/WonCrates.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/town/TownLevelUpDetailsUI.h"

namespace qorv {

QORV_DESCRIBE(ArmyListElementSelectedAction) {
  QORV_FIELDS(m_unitID, m_notSelected);
}
QORV_DESCRIBE(UMVInitializedAction) {}
QORV_DESCRIBE(CrystalInMeteorViewAction) {
  QORV_FIELDS(m_hasSetBonus, m_hasFactionRequirement);
}
// The three names are the settings of the step. m_animator and m_started are not listed, since
// CanStart works them out anew.
QORV_DESCRIBE(TrackAnimationStateAction) {
  QORV_FIELDS(m_objectName, m_startState, m_endState);
}
QORV_DESCRIBE(TrackGameObjectActiveAction) {
  QORV_FIELDS(m_objectName);
}
QORV_DESCRIBE(WaitForCurrentAnimationToEndAction) {
  QORV_FIELDS(m_objectName);
}
QORV_DESCRIBE(WaitForEndOfFrameAction) {}
QORV_DESCRIBE(WaitForGuildsLoadedAction) {}
QORV_DESCRIBE(WaitForLevelUpSummaryToClose) {}
QORV_DESCRIBE(UnitInspectionDisplayed) {
  QORV_FIELDS(m_unitID);
}

using ActionResult = StatefulAction::ActionResult;
using enum StatefulAction::ActionResult;

// Turns a condition into a step result. It cannot report Failed, so a condition that does not hold
// means further waiting.
static ActionResult SucceedsIf(bool a_holds) {
  return a_holds ? Succeeded : InProgress;
}

// --- Army bar and arsenal ---

ActionResult ArmyListElementSelectedAction::CheckResult(GameInstance* /*a_game*/) {
  // Outside combat nothing is decided. Without this guard a step with m_notSelected would succeed
  // at once, since a missing army bar counts as no selection.
  if (!TutorialTargets::IsInCombat() || !Screens::Flow()) return InProgress;
  const BattleSquadPanel* army = TutorialTargets::ArmyBar();
  const CitizenData* selected = army ? army->SelectedCitizen() : nullptr;
  // The != inverts the test when m_notSelected is set. With m_unitID 12 and unit 12 selected the
  // match is true: true != false succeeds, while true != true keeps waiting.
  return SucceedsIf((selected && selected->TemplateID() == m_unitID) != m_notSelected);
}

bool UMVInitializedAction::CanStart() {
  return TutorialTargets::Arsenal() != nullptr;
}
ActionResult UMVInitializedAction::CheckResult(GameInstance* /*a_game*/) {
  const ArsenalUI* arsenal = TutorialTargets::Arsenal();
  // The arsenal is looked up again for this check instead of being kept from CanStart, so if it is
  // gone the step waits on.
  return SucceedsIf(arsenal && arsenal->UnitLoadComplete());
}

// --- Opened meteors ---

CrystalInMeteorViewAction::CrystalInMeteorViewAction() = default;
CrystalInMeteorViewAction::~CrystalInMeteorViewAction() = default;

// Collects the cards whose crystal fits the settings. If both settings are on, a crystal must meet
// both. The list is cleared first, so a repeated call does not add the same cards twice.
bool CrystalInMeteorViewAction::CanStart() {
  m_lootViews.clear();
  const OpenMeteorUI* meteor = Screens::Crates() ? Screens::Crates()->OpenMeteor() : nullptr;
  if (!meteor) return false;
  for (CrystalRewardEntry* card : meteor->Owner().GetAllInChildren<CrystalRewardEntry>(true)) {
    const CrystalInstance* crystal = card->CrystalInstance();
    // A negative SetIndex stands for no set: with m_hasSetBonus, -1 is skipped and 0 is kept.
    if (!crystal || (m_hasSetBonus && crystal->AttributeData->SetIndex < 0)) continue;
    if (m_hasFactionRequirement && crystal->AttributeData->Faction == Enums::FACTION::GENERIC) continue;
    m_lootViews.emplace_back(card);
  }
  return !m_lootViews.empty();
}
ActionResult CrystalInMeteorViewAction::CheckResult(GameInstance* /*a_game*/) {
  // One revealed card is enough. The Ref test skips cards that were destroyed since CanStart.
  return SucceedsIf(std::ranges::any_of(m_lootViews, [](const Ref<CrystalRewardEntry>& a_card) {
    return a_card && a_card->State() == CrystalRewardEntry::DisplayState::REVEALED;
  }));
}
void CrystalInMeteorViewAction::CleanUp() {
  m_lootViews.clear();
}

// --- Animations ---

static Animator* AnimatorOf(const std::string& a_name) {
  // The animator is searched for below the named object, so the name may be that of a parent.
  const SceneObject* object = TutorialTargets::Find(a_name);
  return object ? object->GetInChildren<Animator>() : nullptr;
}

TrackAnimationStateAction::TrackAnimationStateAction() = default;
TrackAnimationStateAction::~TrackAnimationStateAction() = default;

bool TrackAnimationStateAction::CanStart() {
  m_animator = AnimatorOf(m_objectName);
  // An empty m_startState counts as already seen, so the first check goes straight to m_endState.
  m_started = m_startState.empty();
  return m_animator != nullptr;
}
ActionResult TrackAnimationStateAction::CheckResult(GameInstance* /*a_game*/) {
  // A destroyed animator can reach no further state, so the step ends instead of waiting forever.
  if (!m_animator) return Succeeded;
  const AnimatorState state = m_animator->State();
  // Until m_startState has been seen, m_endState is not looked at. This keeps an animator that
  // still rests in m_endState from ending the step before the animation has run. The check that
  // first sees m_startState still answers InProgress.
  if (!m_started) {
    m_started = state.Is(m_startState);
    return InProgress;
  }
  return SucceedsIf(state.Is(m_endState));
}
void TrackAnimationStateAction::CleanUp() {
  m_animator = nullptr;
  m_started = false;
}

WaitForCurrentAnimationToEndAction::WaitForCurrentAnimationToEndAction() = default;
WaitForCurrentAnimationToEndAction::~WaitForCurrentAnimationToEndAction() = default;

bool WaitForCurrentAnimationToEndAction::CanStart() {
  m_animator = AnimatorOf(m_objectName);
  return m_animator != nullptr;
}
// Fixes the waiting time once. The full length of the first clip counts from this moment, however
// much of it has already played: a clip of length 2 at game time 10 ends the step at 12. With no
// clip the duration is 0 and the first check succeeds.
void WaitForCurrentAnimationToEndAction::Start() {
  m_startTime = Clock::Game();
  const auto clips = m_animator ? m_animator->Clips() : std::vector<Animator::PlayingClip>();
  m_duration = clips.empty() ? 0 : clips.front().length;
}
ActionResult WaitForCurrentAnimationToEndAction::CheckResult(GameInstance* /*a_game*/) {
  return SucceedsIf(Clock::Game() - m_startTime >= m_duration);
}

// --- Objects and frames ---

TrackGameObjectActiveAction::TrackGameObjectActiveAction() = default;
TrackGameObjectActiveAction::~TrackGameObjectActiveAction() = default;

bool TrackGameObjectActiveAction::CanStart() {
  // Being found is enough to start, shown or not. If the object is already hidden, the first check
  // succeeds.
  m_object = GameObject_Extension::FindOrFindClone(m_objectName);
  return m_object != nullptr;
}
ActionResult TrackGameObjectActiveAction::CheckResult(GameInstance* /*a_game*/) {
  // The Ref is tested before Shown because it is empty once the object is destroyed.
  return SucceedsIf(!m_object || !m_object->Shown());
}
void TrackGameObjectActiveAction::CleanUp() {
  m_object = nullptr;
}

void WaitForEndOfFrameAction::Start() {
  m_frameEnded = false;
  Runnable::Run(WaitCR(this), "WaitForFrameEnd");
}
// Takes the Ref by value, so the suspended coroutine holds the step itself and can still write
// m_frameEnded if other owners have let it go.
Routine WaitForEndOfFrameAction::WaitCR(Ref<WaitForEndOfFrameAction> a_self) {
  co_await EndOfFrame();
  a_self->m_frameEnded = true;
}
ActionResult WaitForEndOfFrameAction::CheckResult(GameInstance* /*a_game*/) {
  return SucceedsIf(m_frameEnded);
}

// --- Screens ---

WaitForGuildsLoadedAction::WaitForGuildsLoadedAction() = default;
WaitForGuildsLoadedAction::~WaitForGuildsLoadedAction() = default;

bool WaitForGuildsLoadedAction::CanStart() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  m_search = canvas ? canvas->Owner().GetInChildren<GuildSearchUI>() : nullptr;
  return m_search != nullptr;
}
ActionResult WaitForGuildsLoadedAction::CheckResult(GameInstance* /*a_game*/) {
  // Unlike in the steps that wait for something to close, an empty Ref is no success here.
  return SucceedsIf(m_search && m_search->LoadingComplete());
}

WaitForLevelUpSummaryToClose::WaitForLevelUpSummaryToClose() = default;
WaitForLevelUpSummaryToClose::~WaitForLevelUpSummaryToClose() = default;

bool WaitForLevelUpSummaryToClose::CanStart() {
  const WorldRegionTownNameHUDUI* bar =
      WorldRegionTownNameHUDUI::HasInstance() ? WorldRegionTownNameHUDUI::Instance() : nullptr;
  m_summary = bar && bar->TownNameplate() ? bar->TownNameplate()->LevelupSummary() : nullptr;
  return m_summary != nullptr;
}
ActionResult WaitForLevelUpSummaryToClose::CheckResult(GameInstance* /*a_game*/) {
  // Succeeds once the summary is destroyed and the Ref is empty. Merely hiding it does not end the
  // step.
  return SucceedsIf(!m_summary);
}
void WaitForLevelUpSummaryToClose::CleanUp() {
  m_summary = nullptr;
}

bool UnitInspectionDisplayed::TestRequirement(ServerShared::EventParticipant& /*a_participant*/) {
  const UnitDetailsUI* details = Screens::Inspection() ? Screens::Inspection()->UnitDetails() : nullptr;
  if (!details || !details->Running()) return false;
  const UnitTemplate* unit = details->DisplayedUnit();
  const TowerDataTemplate* tower = details->DisplayedTower();
  // A displayed unit takes precedence over a tower. With m_unitID 30, unit 30 fits, and so does
  // tower 30 if no unit is set, but unit 12 does not, whatever the tower is.
  return (unit ? unit->UnitTemplateID : tower ? tower->TemplateID : -1) == m_unitID;
}

}  // namespace qorv
