#include "client/effects/PresentationEffect.h"

#include <limits>

#include "client/effects/AutoReturnToPool.h"
#include "client/effects/QorvEffect.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

// --- Position providers ---

namespace {

class FixedPositionProvider final : public PresentationEffect::PositionProvider {
 public:
  explicit FixedPositionProvider(FixedVector3 a_position) : m_position(a_position.ToVector()) {}
  SceneObject* GetTransform(const std::string&, Vector3) const override { return nullptr; }
  Vector3 GetStartPosition() const override { return m_position; }
  Vector3 GetPosition(const std::string&, Vector3) const override { return m_position; }
  Vector3 GetGroundPosition() const override { return m_position; }
  void RefreshStartPosition() override {}

 private:
  const Vector3 m_position;
};

class TargetableInstancePositionProvider final : public PresentationEffect::PositionProvider {
 public:
  // Used by the instance itself. Does not keep the instance alive, to avoid a reference cycle.
  explicit TargetableInstancePositionProvider(TargetableInstance& a_instance) : m_instance(a_instance) {
    TargetableInstancePositionProvider::RefreshStartPosition();
  }
  TargetableInstancePositionProvider(TargetableInstance& a_instance, Ref<PositionProvider> a_other, int32_t a_index)
      : TargetableInstancePositionProvider(a_instance) {
    m_instanceRef = &a_instance;
    m_otherProvider = std::move(a_other);
    m_effectIndex = a_index;
  }

  SceneObject* GetTransform(const std::string& a_attachToNode, Vector3 a_location) const override {
    if (a_attachToNode == PresentationEffect::NO_NODE_ATTACH) return nullptr;
    return m_instance.GetAttachNode(a_attachToNode.empty() ? PresentationEffect::IMPACT_NODE : a_attachToNode,
                                    m_effectIndex, a_location);
  }
  Vector3 GetStartPosition() const override { return m_startPosition; }
  Vector3 GetPosition(const std::string& a_attachToNode, Vector3 a_location) const override {
    const SceneObject* node = GetTransform(a_attachToNode, a_location);
    return node ? node->Position() : GetGroundPosition();
  }
  Vector3 GetGroundPosition() const override {
    if (!m_otherProvider) return m_instance.Position().ToVector();
    const Vector3 other = m_otherProvider->GetStartPosition();
    return m_instance.GetClosestTargetImpactPoint({other.x, other.y, other.z}).ToVector();
  }
  void RefreshStartPosition() override { m_startPosition = m_instance.Position().ToVector(); }

 private:
  TargetableInstance& m_instance;
  Ref<TargetableInstance> m_instanceRef;
  Vector3 m_startPosition;
  Ref<PositionProvider> m_otherProvider;
  int32_t m_effectIndex = -1;
};

}  // namespace

Ref<PresentationEffect::PositionProvider> PresentationEffect::NewDefaultProvider(TargetableInstance& a_instance) {
  return New<TargetableInstancePositionProvider>(a_instance);
}

Ref<PresentationEffect::PositionProvider> PresentationEffect::FindProvider(CombatResultTargetSelector a_side,
                                                                           Ref<PositionProvider> a_other) const {
  const auto* sides = m_participant->GetDataByType<CombatResultTargetData>();
  if (TargetableInstance* instance = sides ? sides->GetTarget(a_side) : nullptr) {
    const auto* index = m_participant->GetDataByType<CombatEffectIndexData>();
    return New<TargetableInstancePositionProvider>(*instance, std::move(a_other), index ? index->Index : -1);
  }
  if (a_side == CombatResultTargetSelector::Source) {
    const auto* origin = m_participant->GetDataByType<OriginPositionData>();
    return origin ? New<FixedPositionProvider>(origin->Position()) : Ref<FixedPositionProvider>();
  }
  const auto* aim = m_participant->GetDataByType<TargetPositionData>();
  return aim ? New<FixedPositionProvider>(aim->Position()) : Ref<FixedPositionProvider>();
}

// --- PresentationEffect ---

PresentationEffect::PresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant)
    : CombatEffect(&a_info), m_description(&a_info), m_participant(&a_participant) {
  using enum CombatResultTargetSelector;
  m_spawnedEffects.reserve(100);
  const bool startsAtAttacker = a_info.m_pointInfo.m_attachTo == PresentationEffectInfo::Target::Attacker;
  const CombatResultTargetSelector origin = startsAtAttacker ? Source : Primary;
  m_originPositionProvider = FindProvider(origin, nullptr);
  m_targetPositionProvider = FindProvider(startsAtAttacker ? Primary : Source, m_originPositionProvider);
  if (!m_targetPositionProvider) m_targetPositionProvider = m_originPositionProvider;
  if (const auto* sides = a_participant.GetDataByType<CombatResultTargetData>()) m_target = sides->GetTarget(origin);
  if (!m_originPositionProvider) m_bShouldBeDestroyed = true;
}
PresentationEffect::~PresentationEffect() = default;

bool PresentationEffect::IsCatchingUp() const {
  return m_participant->Game && m_participant->Game->Logic->PerformingCatchUp();
}
bool PresentationEffect::IsPostCombat() const {
  return m_target && m_target->Game->Combat->CurrentStage == CombatManager::Stage::PostCombat;
}

void PresentationEffect::DestroyEarly() {
  CombatEffect::DestroyEarly();
  for (size_t i = m_spawnedEffects.size(); i-- > 0;) {
    if (i >= m_spawnedEffects.size()) continue;  // collecting one effect may also have removed others
    const Ref<QorvEffect> effect = m_spawnedEffects[i];
    if (effect) effect->Collect(0);
  }
}
bool PresentationEffect::CanBeDestroyed() {
  if (!CombatEffect::CanBeDestroyed()) return false;
  std::erase_if(m_spawnedEffects, [](const Ref<QorvEffect>& a) { return !a; });  // destroyed together with their scene
  return m_spawnedEffects.empty();
}

void PresentationEffect::OnObjectReturnedToPool(QorvEffect* a_object) {
  if (!a_object) return;
  std::erase(m_spawnedEffects, a_object);
  a_object->OnReturnedToPool.Remove(this, &PresentationEffect::OnObjectReturnedToPool);
}

// --- Spawning objects ---

PresentationEffect::SpawnInfo PresentationEffect::MainSpawn() const {
  const auto& point = m_description->m_pointInfo;
  return {point.m_effectPrefabID, point.m_attachToNode,      point.m_parentToNode,
          point.m_visualOffset,   point.DurationInSeconds(), nullptr};
}

QorvEffect* PresentationEffect::SpawnEffectObject(int32_t a_templateID, Vector3 a_position,
                                                  std::optional<float> a_duration) {
  constexpr float c_usualSeconds = 2;
  if (a_templateID < 1 || m_bShouldBeDestroyed) return nullptr;
  auto* effect = GameObjectPool::GetFromPool<QorvEffect>(a_templateID);
  if (!effect) return nullptr;
  effect->Owner().SetPosition(a_position);
  effect->Owner().SetActive(true);
  effect->OnReturnedToPool.Add(this, &PresentationEffect::OnObjectReturnedToPool);
  effect->UpdateAnimationSpeed();
  if (a_duration) {
    effect->Collect(*a_duration > 0 ? *a_duration : c_usualSeconds);
  } else if (auto* returning = effect->Get<AutoReturnToPool>()) {
    returning->SetReturnAfterTime(std::numeric_limits<float>::infinity());  // an earlier use had a duration
  }
  m_spawnedEffects.push_back(effect);
  return effect;
}

QorvEffect* PresentationEffect::SpawnEffect(Vector3 a_position, int32_t a_templateID, float a_duration) {
  QorvEffect* effect = SpawnEffectObject(a_templateID, a_position, a_duration);
  if (!effect) return nullptr;
  effect->Owner().SetLocalScale(Vector3::One);
  effect->Owner().SetParent(TownClientManager::EffectContainer.Get(), Keep::Local);
  return effect;
}

QorvEffect* PresentationEffect::SpawnEffect(const PositionProvider& a_provider, Vector3 a_location,
                                            const SpawnInfo& a_spawn) {
  SceneObject* node = a_provider.GetTransform(a_spawn.node, a_location);
  const Vector3 position = node ? node->PointToWorld(a_spawn.offset) : a_provider.GetStartPosition() + a_spawn.offset;
  QorvEffect* effect = SpawnEffectObject(a_spawn.templateID, position, a_spawn.duration);
  if (!effect) return nullptr;
  SceneObject& object = effect->Owner();
  if (a_spawn.parentToNode && node && node->Shown()) {
    const Vector3 scale = object.LocalScale();
    object.SetParent(node, Keep::World);
    object.SetLocalScale(scale);
    if (!a_spawn.lookTarget) object.SetLocalRotation({});
    return effect;
  }
  if (a_spawn.lookTarget) {
    object.LookAt(a_spawn.lookTarget->GetStartPosition());
  } else if (node) {
    object.SetRotation(node->Rotation());
  }
  if (node) object.SetLocalScale(node->LocalScale());
  object.SetParent(TownClientManager::EffectContainer.Get(), Keep::Local);
  return effect;
}

}  // namespace qorv
