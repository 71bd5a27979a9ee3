// Effects that go from somewhere to somewhere: a beam, a shot that flies, a chain that leaps from one hit target to the
// next, and a web of beams to all of them.
#pragma once

#include "client/effects/PointEffects.h"
#include "simulation/effects/CombatEffectData.h"

namespace qorv {

// Drawn once, and not moved.
class LinePresentationEffect final : public ImpactPointPresentationEffect {
 public:
  LinePresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);

  void OnStart() override;
  bool IsComplete() override;
};

// The simulation tells how long it flies, and may change that on the way.
class ProjectilePresentationEffect final : public ImpactPointPresentationEffect {
 public:
  ProjectilePresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;

  // Of an arc over a distance, in shares of both.
  static float ComputeHeight(float a_distance, float a_heightPercent, float a_travelPercent);

 private:
  void OnObjectReturnedToPool(QorvEffect* a_object) override;
  void ComputeTargetPosition();
  void Fly(float a_travel);
  void Arrive();

  bool IsHoming = false;
  Vector3 m_originPos;
  Vector3 m_targetPos;
  Vector3 m_groundImpactLocation;  // where the landing is shown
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
  void Leap();

  int32_t m_ticksSinceLastJump = 0;
  Ref<TargetableInstance> m_endTarget;  // on the other side
  Vector3 m_startPosition;
  bool m_updatePosition = true;    // it still follows its owner
  int32_t m_ticksAtCollapse = -1;  // when the start began to slide to the first target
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

  Ref<CombatEffectData> m_originData;  // a place that the participant names; none: the side where it starts
};

}  // namespace qorv
