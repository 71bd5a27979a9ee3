// Towers that turn: one turret for all guns, two floors with a gun each, and artillery that marks where it will strike.
#pragma once

#include "client/combat/TowerClientData.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingInstance;

// A yaw node and the pitch node on it. Angles are degrees; the way from one aim to the next follows the town's curve.
class Turret {
 public:
  void SetNodes(SceneObject* a_yaw, SceneObject* a_pitch);
  void Turn(float a_pitch, float a_yaw, int32_t a_degreesPerSecond);
  void UpdateTick();
  void Jump(float a_pitch, float a_yaw);
  void SetAngles(float a_pitch, float a_yaw) { m_currPitch = a_pitch, m_currYaw = a_yaw; }  // seen with the next tick

  bool IsTurning() const { return m_turnTime > 0; }
  float Yaw() const { return m_currYaw; }
  float Pitch() const { return m_currPitch; }
  Vector3 YawBase() const { return m_yawBase; }

 private:
  void Write() const;

  Ref<SceneObject> m_yawTransform;
  Ref<SceneObject> m_pitchTransform;
  Vector3 m_yawBase;  // as the nodes were authored
  Vector3 m_pitchBase;
  float m_turnTime = 0;  // seconds; 0: it stands
  float m_curvePos = 0;
  float m_currYaw = 0;
  float m_initYaw = 0;
  float m_deltaYaw = 0;
  float m_currPitch = 0;
  float m_initPitch = 0;
  float m_deltaPitch = 0;
};

class GunTowerClientData : public TowerClientData {
  QORV_TYPE(GunTowerClientData, TowerClientData)
 public:
  void EndCombat() override;
  void ResetRotation() override { m_turret.SetAngles(0, 0); }
  void TurnToTarget(int32_t a_gunIndex, float a_yaw, float a_pitch) override;
  void UpdateTick() override { m_turret.UpdateTick(); }
  void TurnTo(float a_pitch, float a_yaw);  // at once

 protected:
  void OnStart() override;

 private:
  // Set in the content.
  float m_minPitch = -15;
  float m_maxPitch = 45;

  Turret m_turret;
  Ref<SceneObject> m_projNode;
};

class BunkerTowerClientData final : public TowerClientData {
  QORV_TYPE(BunkerTowerClientData, TowerClientData)
 public:
  enum class GunFloor { Top, Bottom };

  void Fire(int32_t a_gunIndex) override;
  void TurnToTarget(int32_t a_gunIndex, float a_yaw, float a_pitch) override;
  void UpdateTick() override;

 private:
  void OnStart() override;
  // The first gun stands below.
  static GunFloor FloorOf(int32_t a_gunIndex) { return a_gunIndex == 0 ? GunFloor::Bottom : GunFloor::Top; }

  Turret m_top;
  Turret m_bottom;
};

class ArtilleryTowerClientData final : public GunTowerClientData {
  QORV_TYPE(ArtilleryTowerClientData, GunTowerClientData)
 public:
  ArtilleryTowerClientData();
  ~ArtilleryTowerClientData() override;

  void Initialize(TowerControl& a_tower) override;
  void StartCombat() override;
  void EndCombat() override;
  void OnDestroyed() override;

 private:
  struct ArtilleryTargetClientData {
    Ref<BuildingInstance> m_targetInstance;
    Ref<SceneObject> m_targetFxNode;
  };
  void TargetAcquired(TargetableInstance* a_target);
  Routine MarkWhenInRangeCR(Ref<TargetableInstance> a_target);
  void Mark(const TargetableInstance& a_target);

  int32_t m_targetIndicatorFXID = 0;  // set in the content

  std::vector<ArtilleryTargetClientData> m_supportBuildings;
  Ref<TargetableInstance> m_currentTarget;
};

}  // namespace qorv
