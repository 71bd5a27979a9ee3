// Effects at a fixed place. PointPresentationEffect shows one object at its origin. ImpactPointPresentationEffect also
// shows one on each target that is hit, and marks the area. ConicalPresentationEffect points from its origin to the
// target.
#pragma once

#include <memory>
#include <vector>

#include "client/effects/PresentationEffect.h"

namespace qorv {

class CombatEffectPulseData;
class CombatEffectTimeData;
class CombatImpactTintCurveData;

class PointPresentationEffect : public PresentationEffect {
 public:
  PointPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);
  ~PointPresentationEffect() override;

  void OnStart() override;
  bool IsComplete() override;
  void DestroyEarly() override;

 protected:
  void OnObjectReturnedToPool(QorvEffect* a_object) override;
  void TargetHasDied(TargetableInstance* a_instance);
  float GetDurationInSeconds() const;
  int32_t GetFrameDuration() const;
  // True if the effect has no duration of its own and ends when its target dies.
  bool EndsWithOwner() const { return m_description->m_pointInfo.m_destroyOnOwnerDeath && m_target; }

  Ref<QorvEffect> m_mainEffect;
  Ref<CombatEffectTimeData> m_effectTimeData;
};

class ImpactPointPresentationEffect : public PointPresentationEffect {
 public:
  ImpactPointPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);
  ~ImpactPointPresentationEffect() override;

  void OnStart() override;
  void UpdateEffect() override;
  bool IsComplete() override;

 protected:
  // The effect on a target that was hit. It follows the target, and stays at the last position after the target has
  // died.
  struct ImpactTarget {
    Ref<TargetableInstance> m_target;
    Ref<QorvEffect> m_impactEffect;
    Ref<SceneObject> m_impactTransform;  // parent of m_impactEffect
    Vector3 m_lastValidPosition;
    Ref<QorvEffect> m_connection;  // for webs: the beam to this target

    void Update();
  };

  void OnObjectReturnedToPool(QorvEffect* a_object) override;
  QorvEffect* SpawnAreaIndicatorEffect() {
    return SpawnAreaIndicatorEffect(m_originPositionProvider->GetGroundPosition());
  }
  QorvEffect* SpawnAreaIndicatorEffect(Vector3 a_position);
  void ScaleToAreaRadius(QorvEffect* a_object, bool a_ignoreYScale) const;
  ImpactTarget* SpawnImpactEffect(TargetableInstance& a_target);
  void SpawnImpactEffects();
  void UpdateImpactTargets();
  float ImpactSeconds() const;

  // Targets that were hit; grows while the effect is active; may be null.
  std::shared_ptr<std::vector<Ref<TargetableInstance>>> m_effectTargetList;
  std::vector<ImpactTarget> m_impactTargets;
  int32_t m_lastSpawnedImpactIndex = -1;
  float areaRadius = -1;  // in world units; -1: no area
  Ref<CombatImpactTintCurveData> m_tintCurveData;
  bool m_spawnGroundImpactEffect = true;
  Ref<CombatEffectPulseData> m_pulseData;
};

class ConicalPresentationEffect final : public ImpactPointPresentationEffect {
 public:
  ConicalPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);

  void OnStart() override;
  void UpdateEffect() override;

 private:
  bool m_isHoming = false;
};

}  // namespace qorv
