/*
 * Translates the events of a tower into animator parameters and effects on its model. Initialize
 * stores the tower with its building and data, then StartCombat finds out which optional
 * parameters the animator has. Activate and ExitPausedState switch the active animation and the
 * lasting effects on, and EnterPausedState and EndCombat switch them off. StartActiveEffect runs a
 * separate routine that repeats an effect in step with the animation. Cinematics read the
 * parameters themselves and then set triggers by name. TowerViews finds this component on a
 * building or adds it.
 */
#include "client/combat/TowerClientData.h"

#include <algorithm>

#include "client/combat/TowerTurrets.h"
#include "client/effects/AnimExtensions.h"
#include "engine/scene/SceneObject.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(TowerActiveEffectData) {
  QORV_FIELDS(m_activeTID, m_attatchEffectTo, m_persistThroughStun);
}
QORV_DESCRIBE(TowerClientData) {
  QORV_FIELDS(m_persistantActiveEffectData);
}

static constexpr const char* c_active = "Active";  // name of a parameter and of a state
static constexpr const char* c_idle = "Idle";

TowerActiveEffectData::TowerActiveEffectData() = default;
TowerActiveEffectData::~TowerActiveEffectData() = default;
TowerClientData::TowerClientData() = default;
TowerClientData::~TowerClientData() = default;

Animator* TowerClientData::Animator() {
  if (!m_animator) m_animator = Owner().GetInChildren<qorv::Animator>(true);
  return m_animator.Get();
}

void TowerClientData::OnDestroyed() {
  m_tower = nullptr;  // break the reference cycles
  m_building = nullptr;
}
void TowerClientData::OnStart() {
  m_effectOrigin = {&Owner()};
}
void TowerClientData::Initialize(TowerControl& a_tower) {
  m_tower = &a_tower;
  m_building = &a_tower.Building();
  SetTowerData(a_tower.TowerData());
}
void TowerClientData::SetTowerData(const BuildingDataDefenseTower& a_data) {
  m_towerData = const_cast<BuildingDataDefenseTower*>(&a_data);
}

// --- Battle ---

void TowerClientData::ReadParameters() {
  // Until these flags are read they are false, so EnableActiveAnims, TriggerAbility and
  // TriggerCombatCelebrate leave this animator alone. Activate therefore has to come after
  // StartCombat.
  m_hasAbilityParam = AnimExtensions::HasParameter(Animator(), "Ability");
  m_hasActiveParam = AnimExtensions::HasParameter(Animator(), c_active);
  m_hasCelebrateParam = AnimExtensions::HasParameter(Animator(), "Celebrate");
}
void TowerClientData::StartCombat() {
  ReadParameters();
}
void TowerClientData::EndCombat() {
  DestroyPersistantActiveEffects(false);
  EnableActiveAnims(false);
  // A destroyed building keeps its last state. m_building is set and cleared together with
  // m_tower, so one check covers both.
  if (m_tower && m_building->IsAlive()) SetAnimatorStateIndex(0);
}
void TowerClientData::Activate() {
  EnableActiveAnims(true);
  SpawnPersistantActiveEffects(false);
}
void TowerClientData::EnterPausedState() {
  // True keeps the effects that outlast a stun. ExitPausedState passes true as well, so that they
  // are not created a second time.
  DestroyPersistantActiveEffects(true);
  EnableActiveAnims(false);
}
void TowerClientData::ExitPausedState() {
  EnableActiveAnims(true);
  SpawnPersistantActiveEffects(true);
}

void TowerClientData::EnableActiveAnims(bool a_active) {
  if (m_hasActiveParam) UIUtils::SetBool(Animator(), c_active, a_active);
  // The support building of a paired tower has a view and an animator of its own, which has to
  // show the same state. Without that building or its view, this is skipped.
  const auto pair = As<BuildingDataPairedDefenseTower>(m_towerData);
  if (!pair || !m_tower) return;
  const BuildingInstance* support = m_building->Game->CurrentTown->GetBuildingById(pair->SupportBuildingID);
  const SceneObject* object = support ? support->ViewObject() : nullptr;
  if (object) UIUtils::SetBool(object->GetInChildren<qorv::Animator>(true), c_active, a_active);
}

void TowerClientData::Fire(int32_t /*a_gunIndex*/) {
  UIUtils::SetTrigger(Animator(), "Attack");
}
void TowerClientData::SetAnimatorStateIndex(int32_t a_stage) {
  UIUtils::SetInteger(Animator(), "State", a_stage);
}
void TowerClientData::TriggerAbility(const std::vector<Ref<PresentationEffectInfo>>& a_effects,
                                     TargetableInstance* a_target) {
  if (m_hasAbilityParam) UIUtils::SetTrigger(Animator(), "Ability");
  if (m_tower) CombatEffectsHelper::PlayPresentationEffects(a_target, m_building.Get(), a_effects);
}
void TowerClientData::TriggerCombatCelebrate(float a_delay) {
  if (m_hasCelebrateParam) Start(CelebrateCR(a_delay));
}
Routine TowerClientData::CelebrateCR(float a_delay) {
  co_await Seconds(a_delay);
  UIUtils::SetTrigger(Animator(), "Celebrate");
}

// --- Effects of an active tower ---

void TowerClientData::SpawnPersistantActiveEffects(bool a_stunEnd) {
  // The flag keeps a second call from adding the pooled effects again before
  // DestroyPersistantActiveEffects was called.
  if (m_activeEffectsSpawned) return;
  for (const Ref<TowerActiveEffectData>& data : m_persistantActiveEffectData) {
    m_activeEffectsSpawned = true;
    // After a stun, the effects that persist through it are still in m_ignoreStunActiveEffects.
    if (!data || data->ActiveTID() == 0 || (a_stunEnd && data->PersistThroughStun())) continue;
    SceneObject* place = data->AttachEffectTo() ? data->AttachEffectTo() : &Owner();
    SceneObject* effect = GameObjectPool::GetFromPool(data->ActiveTID());
    if (!effect) continue;
    effect->SetPosition(place->Position());
    effect->SetParent(place, Keep::World);
    effect->SetActive(true);
    (data->PersistThroughStun() ? m_ignoreStunActiveEffects : m_persistantActiveEffects).push_back(effect);
  }

  if (!m_tower || !m_towerData) return;
  const auto& effects = m_tower->Template().PersistantActiveFX();
  if (effects.empty()) return;
  // These effects all end when a stun begins, so they are played again after it. The results are
  // kept to end them early.
  const auto play = [&](BuildingInstance* a_target, BuildingInstance* a_source) {
    const auto played = CombatEffectsHelper::PlayPresentationEffects(a_target, a_source, effects);
    m_timelineActiveFX.insert(m_timelineActiveFX.end(), played.begin(), played.end());
  };
  play(nullptr, m_building.Get());
  for (const int32_t id : m_towerData->SupportAndTargetBuildingIDs()) {
    play(m_building->Game->CurrentTown->GetBuildingById(id), nullptr);
  }
}

void TowerClientData::DestroyPersistantActiveEffects(bool a_stunBegin) {
  const auto release = [](std::vector<Ref<SceneObject>>& a_effects) {
    // The member is emptied before the objects go back to the pool, so it holds none that the pool
    // may hand out again.
    for (const Ref<SceneObject>& effect : std::exchange(a_effects, {})) GameObjectPool::ReleaseToPool(effect.Get());
  };
  release(m_persistantActiveEffects);
  if (!a_stunBegin) release(m_ignoreStunActiveEffects);
  const auto running = std::exchange(m_timelineActiveFX, {});
  // Newest first. For three effects i is 2, 1, 0; the test comes before the decrement, as the
  // unsigned index cannot go below 0.
  for (size_t i = running.size(); i-- > 0;) running[i]->DestroyEarly();
  // Cleared even if a stun leaves some effects in place. The next spawn must then pass true, or
  // those would exist twice.
  m_activeEffectsSpawned = false;
}

bool TowerClientData::IsOperating() const {
  return m_tower && m_tower->Operating();
}
bool TowerClientData::AnimatorPlayingClip(std::string_view a_name) {
  const qorv::Animator* animator = Animator();
  if (!animator || !animator->Running()) return false;
  const auto clips = animator->Clips();
  return !clips.empty() && clips.front().name == a_name;
}

void TowerClientData::PlayActiveEffect() {
  if (!m_tower) return;
  CombatEffectsHelper::PlayPresentationEffects(m_building.Get(), m_building.Get(), m_tower->Template().ActiveEffect());
}
void TowerClientData::StartActiveEffect() {
  // The tower must already operate, because the routine ends as soon as it does not.
  if (m_tower && !m_tower->Template().ActiveEffect().empty()) Start(ActiveEffectCR());
}
// Plays the effect once per loop of the animation.
Routine TowerClientData::ActiveEffectCR() {
  while (IsOperating()) {
    if (!AnimatorPlayingClip(c_active)) {
      // Without this wait the loop would block the frame, since the clip could not change in
      // between.
      co_await NextFrame();
      continue;
    }
    PlayActiveEffect();
    const double begin = Clock::Real();
    // A clip exists, as it was just checked. If it lasts 1.5 seconds, the effect plays again on
    // the first frame after 1.5 seconds, or when the clip next plays after an interruption.
    const double length = Animator()->Clips().front().length;
    while (IsOperating() && AnimatorPlayingClip(c_active) && Clock::Real() - begin <= length) co_await NextFrame();
  }
}

// --- Cinematics ---

void TowerClientData::ActivateForCinematic() {
  ReadParameters();
  EnableActiveAnims(true);
}
bool TowerClientData::CanPlayAnimationInCinematic(const std::string& a_name) {
  if (!Animator()) return false;
  const auto& parameters = Animator()->Parameters();
  const auto found = std::ranges::find(parameters, a_name, &AnimatorGraph::Parameter::name);
  // CinematicPlayAnimation sets a trigger, so parameters of other kinds do not qualify.
  return found != parameters.end() && found->kind == ParameterKind::Trigger;
}
void TowerClientData::CinematicPlayAnimation(const std::string& a_name) {
  constexpr float c_pause = 0.5f;
  const bool isActive = m_hasActiveParam && UIUtils::GetBool(Animator(), c_active);
  // Requests are dropped, not queued, while another animation runs. After one at 10.0, requests up
  // to and including 10.5 are ignored as well.
  if (!Animator() || Clock::Game() <= m_nextCinematicAnim) return;
  if (!AnimatorStateinfo_Extensions::MatchName(Animator()->State(), isActive ? c_active : c_idle)) return;
  m_nextCinematicAnim = Clock::Game() + c_pause;
  UIUtils::SetTrigger(Animator(), a_name);
}

// --- TowerViews ---

InterfaceRef<TowerView> TowerViews::FindView(BuildingInstance& a_building) {
  const SceneObject* object = a_building.ViewObject();
  return object ? object->Get<TowerClientData>() : nullptr;
}
InterfaceRef<TowerView> TowerViews::AddView(BuildingView& a_building, bool a_turns) {
  SceneObject* object = a_building.Object();
  if (!object) return nullptr;
  // A component that is already there keeps its settings and is used whatever a_turns says.
  if (auto* authored = object->Get<TowerClientData>()) return authored;
  if (a_turns) return object->Add<GunTowerClientData>();
  return object->Add<TowerClientData>();
}

}  // namespace qorv
