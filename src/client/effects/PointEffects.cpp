#include "client/effects/PointEffects.h"

#include "client/effects/QorvEffect.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "simulation/effects/CombatEffectData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

static constexpr float c_tickSeconds = 1 / 30.0f;

// --- PointPresentationEffect ---

PointPresentationEffect::PointPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant)
    : PresentationEffect(a_info, a_participant),
      m_effectTimeData(a_participant.GetDataByType<CombatEffectTimeData>()) {}
PointPresentationEffect::~PointPresentationEffect() = default;

int32_t PointPresentationEffect::GetFrameDuration() const {
  const int32_t duration = m_description->m_pointInfo.m_frameDuration;
  if (duration >= 0) return duration;
  return m_effectTimeData ? m_effectTimeData->FrameDuration : 0;
}
float PointPresentationEffect::GetDurationInSeconds() const {
  const auto& point = m_description->m_pointInfo;
  if (point.m_frameDuration >= 0) return point.DurationInSeconds();
  return m_effectTimeData
             ? m_effectTimeData->DurationInSeconds() - static_cast<float>(m_description->m_frameStart) * c_tickSeconds
             : 0;
}

void PointPresentationEffect::OnStart() {
  if (IsCatchingUp()) return;
  SpawnInfo spawn = MainSpawn();
  spawn.duration = GetDurationInSeconds();
  if (EndsWithOwner()) {
    m_target->OnInstanceDied.Add(this, &PointPresentationEffect::TargetHasDied);
    spawn.duration.reset();
  }
  if (m_description->m_pointInfo.AlignToTarget()) spawn.lookTarget = m_targetPositionProvider.Get();
  m_mainEffect = SpawnEffect(*m_originPositionProvider, spawn);
}

bool PointPresentationEffect::IsComplete() {
  if (EndsWithOwner()) {
    if (!IsPostCombat()) return false;
    DestroyEarly();
    return true;
  }
  return m_elapsedTime >= m_description->m_frameStart + m_description->m_pointInfo.m_frameDuration;
}

void PointPresentationEffect::TargetHasDied(TargetableInstance* /*a_instance*/) {
  DestroyEarly();
}
void PointPresentationEffect::DestroyEarly() {
  if (!m_bShouldBeDestroyed && m_target) {
    m_target->OnInstanceDied.Remove(this, &PointPresentationEffect::TargetHasDied);
  }
  PresentationEffect::DestroyEarly();
}
void PointPresentationEffect::OnObjectReturnedToPool(QorvEffect* a_object) {
  PresentationEffect::OnObjectReturnedToPool(a_object);
  if (m_mainEffect == a_object) m_mainEffect = nullptr;
}

// --- ImpactPointPresentationEffect ---

ImpactPointPresentationEffect::ImpactPointPresentationEffect(PresentationEffectInfo& a_info,
                                                             GameEventParticipant& a_participant)
    : PointPresentationEffect(a_info, a_participant),
      m_tintCurveData(a_participant.GetDataByType<CombatImpactTintCurveData>()),
      m_pulseData(a_participant.GetDataByType<CombatEffectPulseData>()) {
  if (const auto* hit = a_participant.GetDataByType<CombatEffectTargetData>())
    m_effectTargetList = hit->m_effectedTargets;
  if (const auto* area = a_participant.GetDataByType<CombatEffectRadiusAreaData>()) areaRadius = area->Radius;
}
ImpactPointPresentationEffect::~ImpactPointPresentationEffect() = default;

float ImpactPointPresentationEffect::ImpactSeconds() const {
  return static_cast<float>(m_description->m_impactPointInfo.m_impactFrameDuration) * c_tickSeconds;
}

void ImpactPointPresentationEffect::OnStart() {
  PointPresentationEffect::OnStart();
  if (m_mainEffect) {
    const std::string& node = m_description->m_impactPointInfo.m_impactAttachToNode;
    SceneObject& main = m_mainEffect->Owner();
    if (m_description->m_pointInfo.AlignToTarget() && !node.empty()) {
      main.LookAt(m_targetPositionProvider->GetPosition(node, main.Position()));
    }
    if (m_description->m_impactPointInfo.m_scaleToRadius) ScaleToAreaRadius(m_mainEffect.Get(), false);
  }
  if (std::exchange(m_spawnGroundImpactEffect, false) && !m_pulseData) SpawnAreaIndicatorEffect();
}

void ImpactPointPresentationEffect::UpdateEffect() {
  SpawnImpactEffects();
  if (m_pulseData && std::exchange(m_pulseData->m_triggerPulse, false)) SpawnAreaIndicatorEffect();
  UpdateImpactTargets();
}

bool ImpactPointPresentationEffect::IsComplete() {
  if (EndsWithOwner()) return IsPostCombat();
  const bool waitsForHits = m_description->m_impactPointInfo.m_targetImpactPrefabID > 0 && m_effectTargetList;
  return m_elapsedTime > m_description->m_frameStart + GetFrameDuration() +
                             (waitsForHits ? m_description->m_impactPointInfo.m_impactTimeout : 0);
}

QorvEffect* ImpactPointPresentationEffect::SpawnAreaIndicatorEffect(Vector3 a_position) {
  QorvEffect* area = SpawnEffect(a_position, m_description->m_impactPointInfo.m_areaIndicatorPrefabID, ImpactSeconds());
  ScaleToAreaRadius(area, true);
  return area;
}

// The models have a radius of one tile.
void ImpactPointPresentationEffect::ScaleToAreaRadius(QorvEffect* a_object, bool a_ignoreYScale) const {
  if (!a_object || areaRadius == -1) return;
  SceneObject& object = a_object->Owner();
  const float size =
      object.WorldScale().Magnitude() / object.LocalScale().Magnitude() * (areaRadius / TownClientManager::c_tileSize);
  object.SetLocalScale({size, a_ignoreYScale ? 1 : size, size});
}

void ImpactPointPresentationEffect::SpawnImpactEffects() {
  if (!m_effectTargetList) return;
  while (m_lastSpawnedImpactIndex + 1 < static_cast<int32_t>(m_effectTargetList->size())) {
    const Ref<TargetableInstance> target = (*m_effectTargetList)[static_cast<size_t>(++m_lastSpawnedImpactIndex)];
    if (target) SpawnImpactEffect(*target);
  }
}

ImpactPointPresentationEffect::ImpactTarget* ImpactPointPresentationEffect::SpawnImpactEffect(
    TargetableInstance& a_target) {
  if (m_tintCurveData && !m_tintCurveData->TintCurveName.empty() && a_target.ViewObject()) {
    a_target.SetActiveCurve(m_tintCurveData->TintCurveName, m_tintCurveData->TintCurveDuration.ToFloat());
  }
  const auto* place = static_cast<PositionProvider*>(a_target.DefaultPositionProvider());
  if (!place) return nullptr;
  const auto& impact = m_description->m_impactPointInfo;
  QorvEffect* effect =
      SpawnEffect(*place, m_originPositionProvider->GetStartPosition(),
                  {impact.m_targetImpactPrefabID, impact.m_impactAttachToNode, true, {}, ImpactSeconds(), nullptr});
  if (!effect) return nullptr;
  SceneObject& object = effect->Owner();
  object.SetRotation({});
  SceneObject* node = object.Parent() == TownClientManager::EffectContainer.Get() ? nullptr : object.Parent();
  m_impactTargets.push_back({&a_target, effect, node, object.Position(), nullptr});
  m_impactTargets.back().Update();
  return &m_impactTargets.back();
}

void ImpactPointPresentationEffect::ImpactTarget::Update() {
  if (!m_impactTransform) return;
  if (m_target && m_target->IsAlive() && m_target->CurrentResultPriority() < Enums::CombatResultPriority::Teleport) {
    m_lastValidPosition = m_impactTransform->Position();
    return;
  }
  if (m_impactEffect) {
    m_impactEffect->Owner().SetParent(TownClientManager::EffectContainer.Get(), Keep::World);
  }
  m_target = nullptr;
  m_impactTransform = nullptr;
}
void ImpactPointPresentationEffect::UpdateImpactTargets() {
  for (ImpactTarget& impact : m_impactTargets) impact.Update();
}

void ImpactPointPresentationEffect::OnObjectReturnedToPool(QorvEffect* a_object) {
  PointPresentationEffect::OnObjectReturnedToPool(a_object);
  for (ImpactTarget& impact : m_impactTargets) {
    if (impact.m_impactEffect == a_object) impact.m_impactEffect = nullptr;
  }
}

// --- ConicalPresentationEffect ---

static Quaternion AcrossTheGround(Vector3 a_from, Vector3 a_to) {
  return Quaternion::Look({a_to.x - a_from.x, 0, a_to.z - a_from.z});
}

ConicalPresentationEffect::ConicalPresentationEffect(PresentationEffectInfo& a_info,
                                                     GameEventParticipant& a_participant)
    : ImpactPointPresentationEffect(a_info, a_participant) {
  const auto* time = a_participant.GetDataByType<PositionSelectTimeData>();
  if (!time) m_bShouldBeDestroyed = true;
  m_isHoming = time && time->PositionSelectTime == PositionSelectTime::Impact;
}

void ConicalPresentationEffect::OnStart() {
  SpawnInfo spawn = MainSpawn();
  if (m_description->m_pointInfo.AlignToTarget()) spawn.lookTarget = m_targetPositionProvider.Get();
  m_mainEffect = SpawnEffect(*m_originPositionProvider, spawn);
  if (m_description->m_impactPointInfo.m_scaleToRadius) ScaleToAreaRadius(m_mainEffect.Get(), false);
  if (const QorvEffect* area = SpawnAreaIndicatorEffect()) {
    area->Owner().SetRotation(AcrossTheGround(area->Owner().Position(), m_targetPositionProvider->GetGroundPosition()));
  }
}

void ConicalPresentationEffect::UpdateEffect() {
  if (m_isHoming && m_mainEffect) {
    SceneObject& main = m_mainEffect->Owner();
    main.SetRotation(AcrossTheGround(
        main.Position(),
        m_targetPositionProvider->GetPosition(m_description->m_impactPointInfo.m_impactAttachToNode, main.Position())));
  }
  ImpactPointPresentationEffect::UpdateEffect();
}

}  // namespace qorv
