// Effects that stand at a place: one object at their origin; with it one on everything that is hit, and a mark of the
// area; and those that open towards their target. The travelling kinds build on them.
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
  // It has no end of its own, but ends with whom it belongs to.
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
  // The object on one that was hit; it stays where that one was last.
  struct ImpactTarget {
    Ref<TargetableInstance> m_target;
    Ref<QorvEffect> m_impactEffect;
    Ref<SceneObject> m_impactTransform;  // that the object hangs on
    Vector3 m_lastValidPosition;
    Ref<QorvEffect> m_connection;  // of webs: the beam that leads to it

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

  std::shared_ptr<std::vector<Ref<TargetableInstance>>> m_effectTargetList;  // grows while it goes on; may be none
  std::vector<ImpactTarget> m_impactTargets;
  int32_t m_lastSpawnedImpactIndex = -1;
  float areaRadius = -1;  // in world units; -1: none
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
