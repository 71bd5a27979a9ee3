// The part of UnitRenderBehavior for death, the end of a battle, and the return to the object pools.
#include "client/combat/CombatIconDisplay.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/combat/UnitAnimParams.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/effects/ClientAttackEffects.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "foundation/time/Clock.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorld_CombatDragInfo.h"
#include "ui/combat/InWorld_Healthbar.h"

namespace qorv {

// --- Death ---

void UnitRenderBehavior::OnDamageApplied() {
  if (m_dead) return;
  NotifyHealthBarChanged();
  if (!m_unit) return;
  if (m_unit->HP >= 1) return PlayHurtSound();
  OnDeath();
  m_dead = true;
  if (m_initialized) {
    DeathProcess();
  } else {
    Start(DeathProcessWhenInitializedCR());
  }
}

// Plays the "Hurt" sound. Limited, because burning units are damaged many times a second.
void UnitRenderBehavior::PlayHurtSound() {
  constexpr float c_seconds = 0.8f;
  auto* sounds =
      Clock::Game() >= m_nextHurtSound && Animator() ? Animator()->Owner().Get<AnimationEventSoundBehavior>() : nullptr;
  if (!sounds) return;
  m_nextHurtSound = Clock::Game() + c_seconds;
  sounds->TriggerAudioEvent("Hurt");
}

void UnitRenderBehavior::OnDeath() {
  UIUtils::SetTrigger(Animator(), UnitAnimParams::DEAD);
}

Routine UnitRenderBehavior::DeathProcessWhenInitializedCR() {
  while (!m_initialized) co_await NextFrame();
  DeathProcess();
}

void UnitRenderBehavior::DeathProcess() {
  HideHealthbar();
  DestroyStunnedFX();
  ShowShadow(false);
  UIUtils::Play(Animator(), UnitAnimParams::DEATHANIM);
  if (const ClientAttackEffects* effects = ClientFX()) effects->SetAdditionalDeathTriggers(Animator());
  PlayDeathPresentationEffects();
}

void UnitRenderBehavior::PlayDeathPresentationEffects() {
  if (!m_unit || !m_unit->Template() || m_unit->Template()->LevelData.empty()) return;
  CombatEffectsHelper::PlayPresentationEffects(m_unit.Get(), m_unit.Get(),
                                               m_unit->Template()->LevelData[0]->DeathEffects());
}

void UnitRenderBehavior::OnDeathImmediate() {
  HideHealthbar();
  ShowShadow(false);
  if (const ClientAttackEffects* effects = ClientFX()) effects->SetAdditionalDeathTriggers(Animator());
  m_dead = true;
  Start(RemoveUnitAtEndOfFrameCR());
}

Routine UnitRenderBehavior::RemoveUnitAtEndOfFrameCR() {
  co_await EndOfFrame();
  if (m_unit) Ref<UnitInstance>(m_unit)->RemoveFromWorld();
}

// --- End of the battle ---

void UnitRenderBehavior::HandlePostCombatSequence(bool a_isWinner, bool /*a_isAttacker*/, float a_delay,
                                                  int32_t /*a_celebrateSeconds*/) {
  if (!a_isWinner) {
    PostCombatRemoveUnit();
  } else if (Running()) {
    m_postCombatRoutine = Start(CelebrateCR(a_delay));
  }
}

Routine UnitRenderBehavior::CelebrateCR(float a_delay) {
  co_await Seconds(a_delay);
  PostCombatCelebrate();
}
void UnitRenderBehavior::PostCombatCelebrate() {
  UIUtils::SetTrigger(Animator(), UnitAnimParams::CELEBRATE);
}
void UnitRenderBehavior::ForceEndPostCombatSequence() {
  if (!m_postCombatRoutine) return;
  m_postCombatRoutine.Stop();
  PostCombatRemoveUnit();
}
void UnitRenderBehavior::PostCombatRemoveUnit() {
  PlayDeathPresentationEffects();
  DeathProcess();
}

// --- Return to the object pools ---

bool UnitRenderBehavior::IsCombatRunning() const {
  return m_unit && m_unit->Game && m_unit->Game->Combat && m_unit->Game->Combat->CombatActive();
}

void UnitRenderBehavior::OnRemovedFromWorld() {
  m_initialized = m_dead = false;
  if (m_tintCurve) m_tintCurve->Reset();
  if (m_iconDisplay) m_iconDisplay->ReleaseObjectsToPool();
  HideHealthbar();
  DestroyStunnedFX();
  qorv::Animator* animator = Animator();
  const HiddenMode cullingMode = animator ? animator->hiddenMode : HiddenMode::Always;
  if (!animator || !IsCombatRunning() || !Running()) return FinalCleanup(cullingMode);

  // During a battle, the model is soon needed again. While it is hidden, play its animator back to the initial state.
  UIUtils::ResetTrigger(animator, UnitAnimParams::DEAD);
  UIUtils::SetTrigger(animator, UnitAnimParams::RESPAWN);
  ShowRenderers(false);
  animator->hiddenMode = HiddenMode::Always;
  m_unitSettings->DestroyVFXs();
  Start(WaitForAnimThemExecute(UnitAnimParams::DEFAULTANIM, [this, cullingMode] { FinalCleanup(cullingMode); }));
}

Routine UnitRenderBehavior::WaitForAnimThemExecute(NameHash a_state, std::function<void()> a_callback) {
  constexpr float c_nearlyOver = 0.95f;
  const auto state = [this] {
    const qorv::Animator* animator = Animator();
    return animator ? animator->State() : AnimatorState();
  };
  if (IsCombatRunning()) co_await NextFrame();
  while (IsCombatRunning() && state().nameHash != a_state.value) co_await NextFrame();
  while (IsCombatRunning() && state().nameHash == a_state.value && state().share < c_nearlyOver) co_await NextFrame();
  a_callback();
}

void UnitRenderBehavior::FinalCleanup(HiddenMode a_cullingMode) {
  const Ref<SceneObject> model = m_unitSettings ? &m_unitSettings->Owner() : nullptr;
  if (model) {
    m_unitSettings->ShowRenderers(true);  // screens use models from the same pool
    model->SetParent(nullptr, Keep::Local);
    model->SetPosition({});
    model->SetRotation({});
  }
  Owner().SetPosition({});
  Owner().SetRotation({});
  if (qorv::Animator* animator = Animator()) animator->hiddenMode = a_cullingMode;
  m_unit = nullptr;
  m_currState = Enums::UnitStates::None;
  if (model && GameObjectPool::GetPool(m_unitSettings->TID())) {
    GameObjectPool::ReleaseToPool(model.Get());
  } else {
    Destroy(model.Get());
  }
  GameObjectPool::ReleaseToPool(&Owner());
}

}  // namespace qorv
