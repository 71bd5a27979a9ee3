#include "client/effects/TravellingEffects.h"

#include <algorithm>

#include "client/effects/QorvEffect.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/LineDrawn.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

static Vector3 Between(Vector3 a_from, Vector3 a_to, float a_share) {
  return a_from + (a_to - a_from) * a_share;
}
static void SetLine(const Ref<QorvEffect>& a_effect, std::vector<Vector3> a_points) {
  if (LineDrawn* line = a_effect ? a_effect->GetLineRenderer() : nullptr) line->SetPoints(std::move(a_points));
}

// --- LinePresentationEffect ---

LinePresentationEffect::LinePresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant)
    : ImpactPointPresentationEffect(a_info, a_participant) {
  m_spawnGroundImpactEffect = false;
}

void LinePresentationEffect::OnStart() {
  SpawnInfo spawn = MainSpawn();
  spawn.lookTarget = m_targetPositionProvider.Get();
  const Ref<QorvEffect> beam = SpawnEffect(*m_originPositionProvider, spawn);
  if (!beam) return;
  const Vector3 from = beam->Owner().Position();
  SetLine(beam,
          {from, m_targetPositionProvider->GetPosition(m_description->m_impactPointInfo.m_impactAttachToNode, from)});
}

bool LinePresentationEffect::IsComplete() {
  return m_elapsedTime >= m_description->m_frameStart + m_description->m_pointInfo.m_frameDuration;
}

// --- ProjectilePresentationEffect ---

ProjectilePresentationEffect::ProjectilePresentationEffect(PresentationEffectInfo& a_info,
                                                           GameEventParticipant& a_participant)
    : ImpactPointPresentationEffect(a_info, a_participant) {
  const auto* time = a_participant.GetDataByType<PositionSelectTimeData>();
  if (!time || !m_effectTimeData) m_bShouldBeDestroyed = true;
  IsHoming = time && time->PositionSelectTime == PositionSelectTime::Impact;
  m_spawnGroundImpactEffect = false;
}

void ProjectilePresentationEffect::OnStart() {
  SpawnInfo spawn = MainSpawn();
  spawn.parentToNode = false;
  spawn.duration.reset();
  m_mainEffect = SpawnEffect(*m_originPositionProvider, spawn);
  if (!m_mainEffect) return;
  spawn.templateID = m_description->m_projectileInfo.m_trailFXPrefabID;
  m_trailEffect = SpawnEffect(*m_originPositionProvider, spawn);

  SceneObject& main = m_mainEffect->Owner();
  m_originPos = main.Position();
  ComputeTargetPosition();
  main.SetRotation(Quaternion::Look(m_targetPos - m_originPos));
  if (m_trailEffect) {
    m_trailEffect->ToggleParticles(true);
    m_trailEffect->Owner().SetRotation(main.Rotation());
    m_mainEffect->AttachEffect(m_description->m_projectileInfo.m_trailAttachNode, *m_trailEffect);
  }
  SetLine(m_mainEffect, {m_originPos, m_originPos});
  m_groundImpactLocation = m_targetPositionProvider->GetGroundPosition();
}

void ProjectilePresentationEffect::ComputeTargetPosition() {
  m_targetPos = m_targetPositionProvider->GetPosition(m_description->m_impactPointInfo.m_impactAttachToNode,
                                                      m_originPositionProvider->GetStartPosition());
}

float ProjectilePresentationEffect::ComputeHeight(float a_distance, float a_heightPercent, float a_travelPercent) {
  const float top = a_distance * a_heightPercent;
  const float fromMiddle = 2 * (a_travelPercent - 0.5f);
  return top - top * fromMiddle * fromMiddle;
}

void ProjectilePresentationEffect::UpdateEffect() {
  if (!m_mainEffect) return ImpactPointPresentationEffect::UpdateEffect();
  const auto elapsed = static_cast<float>(m_elapsedTime - m_description->m_frameStart);
  const int32_t duration = m_effectTimeData->FrameDuration;
  const float travel = duration > 0 ? elapsed / static_cast<float>(duration) : 2;
  if (travel > 1) {
    Arrive();
  } else {
    Fly(travel);
  }
  if (m_description->m_projectileInfo.m_handleImpactsImediately) ImpactPointPresentationEffect::UpdateEffect();
}

void ProjectilePresentationEffect::Fly(float a_travel) {
  constexpr float c_moved = 0.0001f;  // minimum squared distance that changes the rotation
  const auto& point = m_description->m_pointInfo;
  const float lob = m_description->m_projectileInfo.m_lobHeightPercent;
  if (IsHoming) ComputeTargetPosition();
  Vector3 place = Between(m_originPos, m_targetPos, a_travel);
  if (lob > 0) place.y += ComputeHeight(Distance(m_originPos, m_targetPos), lob, a_travel);

  SceneObject& main = m_mainEffect->Owner();
  if (m_mainEffect->HasLineRenderer()) {
    const Vector3 end(place.x, 0.5f, place.z);
    SetLine(
        m_mainEffect,
        {point.m_parentToNode ? m_originPositionProvider->GetPosition(point.m_attachToNode, place) : m_originPos, end});
    main.SetPosition(end);
    return;
  }
  Vector3 way;
  if (point.m_alignType == PresentationEffectInfo::EffectAlignType::Trajectory) {
    way = place - main.Position();
    if (lob > 0) way.y *= 2;
  } else if (point.m_alignType == PresentationEffectInfo::EffectAlignType::Target && IsHoming) {
    way = (m_targetPos - place).Normalized();
  }
  if (way.SqrMagnitude() > c_moved) main.SetRotation(Quaternion::Look(way));
  main.SetPosition(place);
}

void ProjectilePresentationEffect::Arrive() {
  SetLine(m_mainEffect, {});
  const Ref<QorvEffect> main = std::exchange(m_mainEffect, nullptr);
  main->Collect(0);
  if (IsHoming) m_groundImpactLocation = m_targetPositionProvider->GetGroundPosition();
  SpawnAreaIndicatorEffect(m_groundImpactLocation);
  SpawnEffect(m_groundImpactLocation, m_description->m_projectileInfo.m_impactLocationPrefabID, ImpactSeconds());
  if (m_trailEffect) m_trailEffect->DestroyAfterParticlesComplete();
}

bool ProjectilePresentationEffect::IsComplete() {
  if (m_mainEffect) return false;
  const bool showsLanding = m_description->m_projectileInfo.m_impactLocationPrefabID > 0;
  return m_elapsedTime >= m_description->m_frameStart + m_effectTimeData->FrameDuration +
                              m_description->m_pointInfo.m_frameDuration +
                              (showsLanding ? m_description->m_impactPointInfo.m_impactTimeout : 0);
}

void ProjectilePresentationEffect::OnObjectReturnedToPool(QorvEffect* a_object) {
  ImpactPointPresentationEffect::OnObjectReturnedToPool(a_object);
  if (m_trailEffect == a_object) m_trailEffect = nullptr;
}

// --- ChainPresentationEffect ---

ChainPresentationEffect::ChainPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant)
    : ImpactPointPresentationEffect(a_info, a_participant) {
  m_spawnGroundImpactEffect = false;
  const bool startsAtVictim = a_info.m_pointInfo.m_attachTo == PresentationEffectInfo::Target::Victim;
  if (const auto* sides = a_participant.GetDataByType<CombatResultTargetData>()) {
    m_endTarget =
        sides->GetTarget(startsAtVictim ? CombatResultTargetSelector::Source : CombatResultTargetSelector::Primary);
  }
}
ChainPresentationEffect::~ChainPresentationEffect() = default;

void ChainPresentationEffect::OnStart() {
  if (m_description->m_pointInfo.m_destroyOnOwnerDeath) {
    if (m_target) {
      m_target->OnInstanceDied.Add(this, &ChainPresentationEffect::TargetHasDied);
      if (!m_target->IsAlive()) TargetHasDied(m_target.Get());
    }
    if (m_endTarget) {
      m_endTarget->OnInstanceDied.Add(this, &ChainPresentationEffect::EndTargetHasDied);
      if (!m_endTarget->IsAlive()) EndTargetHasDied(m_endTarget.Get());
    }
  }
  m_mainEffect = SpawnEffect(*m_originPositionProvider, MainSpawn());
  SetLine(m_mainEffect, {});
  if (m_mainEffect) m_startPosition = m_mainEffect->Owner().Position();
}

void ChainPresentationEffect::EndTargetHasDied(TargetableInstance* a_instance) {
  TargetHasDied(a_instance);
}
void ChainPresentationEffect::DestroyEarly() {
  if (m_endTarget) m_endTarget->OnInstanceDied.Remove(this, &ChainPresentationEffect::EndTargetHasDied);
  ImpactPointPresentationEffect::DestroyEarly();
}

void ChainPresentationEffect::UpdateEffect() {
  if (!m_mainEffect) return;
  const bool isDrawn = m_mainEffect->HasLineRenderer();
  if (isDrawn && m_description->m_pointInfo.m_parentToNode) MoveStart();
  SpawnNextImpacts();
  UpdateImpactTargets();
  if (!isDrawn || !m_mainEffect) return;
  std::vector<Vector3> points{m_startPosition};
  for (const ImpactTarget& impact : m_impactTargets) points.push_back(impact.m_lastValidPosition);
  SetLine(m_mainEffect, std::move(points));
}

// The start of the chain follows its owner. When the owner is gone, it moves to the first target.
void ChainPresentationEffect::MoveStart() {
  const bool isInPlace = m_target && m_target->CurrentResultPriority() < Enums::CombatResultPriority::Teleport;
  if (m_updatePosition && isInPlace && m_target->IsAlive()) {
    m_startPosition = m_mainEffect->GetLineRenderer()->Owner().Position();
    return;
  }
  m_updatePosition = false;
  if (m_ticksAtCollapse < 0) {
    if (!isInPlace) return;
    m_ticksAtCollapse = m_elapsedTime;
    m_collapsePosition = m_startPosition;
    return;
  }
  const int32_t remaining =
      m_description->m_frameStart + m_description->m_pointInfo.m_frameDuration - m_ticksAtCollapse;
  if (m_impactTargets.empty() || remaining < 0) return;
  const auto passed = static_cast<float>(m_elapsedTime - m_ticksAtCollapse);
  const float share = remaining > 0 ? std::min(passed / static_cast<float>(remaining), 1.0f) : 1;
  m_startPosition = Between(m_collapsePosition, m_impactTargets.front().m_lastValidPosition, share);
}

// Adds the targets to the chain: all at once, or one after another if the description contains a delay.
void ChainPresentationEffect::SpawnNextImpacts() {
  ++m_ticksSinceLastJump;
  const int32_t pause = m_description->m_chainInfo.m_minimumJumpTick;
  if (!m_effectTargetList || m_ticksSinceLastJump < pause) return;
  while (m_lastSpawnedImpactIndex + 1 < static_cast<int32_t>(m_effectTargetList->size())) {
    const Ref<TargetableInstance> target = (*m_effectTargetList)[static_cast<size_t>(++m_lastSpawnedImpactIndex)];
    if (!target) continue;
    if (m_mainEffect) SpawnImpactEffect(*target);
    m_ticksSinceLastJump = 0;
    if (pause > 0) return;
  }
}

bool ChainPresentationEffect::IsComplete() {
  if (!m_effectTargetList || !m_mainEffect) return true;
  const int32_t pause = m_description->m_chainInfo.m_minimumJumpTick;
  return m_elapsedTime > m_description->m_frameStart + m_description->m_pointInfo.m_frameDuration + pause &&
         m_ticksSinceLastJump >= pause + m_description->m_impactPointInfo.m_impactTimeout;
}

void ChainPresentationEffect::OnObjectReturnedToPool(QorvEffect* a_object) {
  if (m_mainEffect == a_object) SetLine(m_mainEffect, {});
  ImpactPointPresentationEffect::OnObjectReturnedToPool(a_object);
}

// --- WebPresentationEffect ---

WebPresentationEffect::WebPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant)
    : ImpactPointPresentationEffect(a_info, a_participant) {
  if (!a_info.m_webInfo.m_usePositionDataForOrigin) return;
  if (a_info.m_pointInfo.m_attachTo == PresentationEffectInfo::Target::Victim) {
    m_originData = a_participant.GetDataByType<TargetPositionData>();
  } else {
    m_originData = a_participant.GetDataByType<OriginPositionData>();
  }
  if (!m_originData) m_bShouldBeDestroyed = true;
}

Vector3 WebPresentationEffect::Origin() const {
  const auto& point = m_description->m_pointInfo;
  if (const auto* aim = As<TargetPositionData>(m_originData.Get()))
    return aim->Position().ToVector() + point.m_visualOffset;
  if (const auto* from = As<OriginPositionData>(m_originData.Get())) {
    return from->Position().ToVector() + point.m_visualOffset;
  }
  const Vector3 start = m_originPositionProvider->GetStartPosition();
  const SceneObject* node = m_originPositionProvider->GetTransform(point.m_attachToNode, start);
  return node ? node->PointToWorld(point.m_visualOffset) : start + point.m_visualOffset;
}

void WebPresentationEffect::UpdateEffect() {
  if (!m_effectTargetList) return;
  while (m_lastSpawnedImpactIndex + 1 < static_cast<int32_t>(m_effectTargetList->size())) {
    const Ref<TargetableInstance> target = (*m_effectTargetList)[static_cast<size_t>(++m_lastSpawnedImpactIndex)];
    if (target) HandleImpact(*target);
  }
  for (ImpactTarget& impact : m_impactTargets) {
    impact.Update();
    if (impact.m_connection) SetLine(impact.m_connection, {Origin(), impact.m_lastValidPosition});
  }
}

void WebPresentationEffect::HandleImpact(TargetableInstance& a_target) {
  ImpactTarget* impact = SpawnImpactEffect(a_target);
  const int32_t left = m_description->m_frameStart + GetFrameDuration() - m_elapsedTime;
  if (!impact || left <= 0) return;
  SpawnInfo spawn = MainSpawn();
  spawn.duration = static_cast<float>(left) / 30.0f;
  impact->m_connection = SpawnEffect(*m_originPositionProvider, spawn);
  SetLine(impact->m_connection, {});
}

void WebPresentationEffect::OnObjectReturnedToPool(QorvEffect* a_object) {
  ImpactPointPresentationEffect::OnObjectReturnedToPool(a_object);
  for (ImpactTarget& impact : m_impactTargets) {
    if (impact.m_connection != a_object) continue;
    SetLine(impact.m_connection, {});
    impact.m_connection = nullptr;
  }
}

}  // namespace qorv
