// Effects that connect two places: a beam, a projectile, a chain that jumps from one target to the next, and a web of
// beams to all targets.
#pragma once

#include "client/effects/PointEffects.h"
#include "simulation/effects/CombatEffectData.h"

namespace qorv {

// A beam that does not move after it was drawn.
class LinePresentationEffect final : public ImpactPointPresentationEffect {
 public:
  LinePresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);

  void OnStart() override;
  bool IsComplete() override;
};

// The simulation provides the flight time and may change it during the flight.
class ProjectilePresentationEffect final : public ImpactPointPresentationEffect {
 public:
  ProjectilePresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;

  // Returns the height of a point on the trajectory. a_heightPercent is the maximum height relative to a_distance,
  // a_travelPercent the travelled part of the distance; both from 0 to 1.
  static float ComputeHeight(float a_distance, float a_heightPercent, float a_travelPercent);

 private:
  void OnObjectReturnedToPool(QorvEffect* a_object) override;
  void ComputeTargetPosition();
  void Fly(float a_travel);
  void Arrive();

  bool IsHoming = false;
  Vector3 m_originPos;
  Vector3 m_targetPos;
  Vector3 m_groundImpactLocation;  // position of the impact effect
  Ref<QorvEffect> m_trailEffect;
};

class ChainPresentationEffect final : public ImpactPointPresentationEffect {
 public:
  ChainPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);
  ~ChainPresentationEffect() override;

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;
  void DestroyEarly() override;

 private:
  void OnObjectReturnedToPool(QorvEffect* a_object) override;
  void EndTargetHasDied(TargetableInstance* a_instance);
  void MoveStart();
  void SpawnNextImpacts();

  int32_t m_ticksSinceLastJump = 0;
  Ref<TargetableInstance> m_endTarget;  // the instance at the other end of the chain
  Vector3 m_startPosition;
  bool m_updatePosition = true;  // true while the start of the chain follows its owner
  // Time at which the start of the chain began to move to the first target; -1: not yet.
  int32_t m_ticksAtCollapse = -1;
  Vector3 m_collapsePosition;
};

class WebPresentationEffect final : public ImpactPointPresentationEffect {
 public:
  WebPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);

  void OnStart() override {}
  void UpdateEffect() override;

 private:
  void OnObjectReturnedToPool(QorvEffect* a_object) override;
  void HandleImpact(TargetableInstance& a_target);
  Vector3 Origin() const;

  // Origin position provided by the participant; if null, the position provider of the origin is used.
  Ref<CombatEffectData> m_originData;
};

}  // namespace qorv
