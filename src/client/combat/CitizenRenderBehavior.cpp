/*
 * Connects a citizen's simulation object to its animator, spawn effects, name tag and quest
 * prompt. OnStart finds the nodes and copies the combat mode to the animator; later calls from
 * outside change animator parameters or the prompt. The name tag is opened by a routine one frame
 * after the start. At most one quest prompt is held at a time, and it is destroyed when it no
 * longer matches the quest or when the citizen leaves the world.
 */
#include "client/combat/CitizenRenderBehavior.h"

#include "assets/AssetCacher.h"
#include "client/combat/UnitAnimParams.h"
#include "client/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "platform/scene/Transform_Extension.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorld_CombatDragInfo.h"
#include "ui/combat/InWorld_Healthbar.h"
#include "ui/missions/QuestPrompt.h"

namespace qorv {

QORV_DESCRIBE(CitizenRenderBehavior) {
  QORV_FIELDS(m_isAnalyzer, m_isDragIcon);
}

CitizenRenderBehavior::CitizenRenderBehavior() = default;
CitizenRenderBehavior::~CitizenRenderBehavior() = default;

CitizenInstance* CitizenRenderBehavior::Citizen() const {
  return As<CitizenInstance>(m_unit.Get());
}
QuestPrompt* CitizenRenderBehavior::QuestPrompt() const {
  return m_questPrompt.Get();
}
bool CitizenRenderBehavior::IsShowingQuestPrompt() const {
  return m_questPrompt != nullptr;
}
bool CitizenRenderBehavior::IsMoving() const {
  return m_unit && m_unit->MovingToLocation();
}

std::span<const Enums::UnitStates> CitizenRenderBehavior::SupportedAnimStates() const {
  using enum Enums::UnitStates;
  // Static, because the returned span does not own its elements and would otherwise point to a
  // dead local array.
  static constexpr Enums::UnitStates s_citizenStates[] = {Celebrating, Dead, Upgrading};
  return s_citizenStates;
}

void CitizenRenderBehavior::OnStart() {
  Start(ShowNameTagCR());
  if (Owner().ChildCount() > 0) m_renderObject = Owner().Child(0);
  SceneObject* weapon = TransformUtils::FindNode(&Owner(), "CHAR_CIT_Weapon");
  // Without a weapon node the owner itself is used, so users of WeaponNode get a place on models
  // without a weapon too.
  m_weaponNode = weapon ? weapon : &Owner();
  const CitizenInstance* citizen = Citizen();
  if (!citizen) return;
  UIUtils::SetBool(Animator(), UnitAnimParams::COMBAT_MODE, citizen->CombatMode());
  if (citizen->CombatMode()) MakeIconContainer();
  const UnitTemplate* unit = citizen->Template();
  // Spawn effects belong to a running battle. A citizen that appears in the peaceful town leaves
  // here, with its nodes and animator already set up.
  if (!unit || unit->LevelData.empty() || !citizen->Game->Combat || !citizen->Game->Combat->InCombat()) return;
  if (m_renderObject) {
    CombatEffectsHelper::PlayPresentationEffects(m_unit.Get(), m_unit.Get(), unit->LevelData[0]->SpawnEffects());
  }
}

Routine CitizenRenderBehavior::ShowNameTagCR() {
  co_await NextFrame();
  // Checked after the wait, because the battle may have ended or the citizen may be gone one frame
  // later. An existing tag is kept.
  if (m_combatDragInfo || !IsCombatRunning() || !Citizen()) co_return;
  m_combatDragInfo = UIManager::Get().OpenUI<InWorld_CombatDragInfo>(GameSettings::Screens().CombatDragInfoTID());
  if (!m_combatDragInfo) co_return;
  m_combatDragInfo->Owner().MoveFirst();
  m_combatDragInfo->Init(Citizen()->Data.Get(), ChatNodeTransform()->Position(), true, true);
}

void CitizenRenderBehavior::OnCombatModeChanged(bool a_combatMode) {
  // The animator holds the present mode, so a repeated call with the same value changes nothing.
  if (UIUtils::GetBool(Animator(), UnitAnimParams::COMBAT_MODE) == a_combatMode) return;
  UIUtils::SetBool(Animator(), UnitAnimParams::COMBAT_MODE, a_combatMode);
}
void CitizenRenderBehavior::UsedPower(bool a_playAnimation) {
  if (!a_playAnimation) return;
  // The selector is written before the trigger, so that its value is in place when the attack
  // transition starts.
  UIUtils::SetInteger(Animator(), UnitAnimParams::SELECTOR, 1);
  UIUtils::SetTrigger(Animator(), UnitAnimParams::ATTACK);
}
void CitizenRenderBehavior::OnDeath() {
  if (m_healthDisplay) m_healthDisplay->HideUI(false);
  SetState(Enums::UnitStates::Dead);
}
void CitizenRenderBehavior::OnCitizenRestart(bool /*a_hasQuest*/) {
  UIUtils::Play(Animator(), "Idle");
}
void CitizenRenderBehavior::CelebrateTownLevelUp() {
  if (m_unit) m_unit->StopMoving();
  UIUtils::SetTrigger(Animator(), "Celebrating");
}

// --- Quests ---

void CitizenRenderBehavior::ShowNewQuestPrompt() {
  if (!m_questPrompt) ShowQuestPrompt();
}

void CitizenRenderBehavior::ShowQuestPrompt() {
  const InputManager* input = InputManager::Instance();
  const CitizenInstance* citizen = Citizen();
  if (BlockQuestPrompt || (input && input->InMoveMode) || !citizen) return;
  // Reuses the prompt if it was made for the present state of the quest. If it was made for an
  // open quest and the quest is now completed, the values differ: the prompt is destroyed below
  // and no new one follows, because completed quests get none.
  if (m_questPrompt && m_questPrompt->m_completion == citizen->Data->QuestCompleted()) {
    m_questPrompt->Owner().SetActive(true);
    return;
  }
  HideQuestPrompt();

  SceneObject* place = GetChatNode();
  if (!place || citizen->Data->QuestCompleted()) return;
  // The type needs its namespace here, because the method QuestPrompt hides the name inside the
  // class.
  m_questPrompt = AssetCacher::Get().InstantiateComponent<qorv::QuestPrompt>(GameSettings::Screens().QuestPendingTID());
  if (!m_questPrompt) return;
  m_questPrompt->Owner().SetParent(place, Keep::Local);
  m_questPrompt->SetCitizen(Citizen());
}

void CitizenRenderBehavior::HideQuestPrompt() {
  if (m_questPrompt) Destroy(&m_questPrompt->Owner());
  // Cleared at once, so that IsShowingQuestPrompt is false and the next ShowQuestPrompt builds a
  // new prompt.
  m_questPrompt = nullptr;
}

void CitizenRenderBehavior::OnRemovedFromWorld() {
  UnitRenderBehavior::OnRemovedFromWorld();
  HideQuestPrompt();
}

}  // namespace qorv
