// Views of towers that rotate: a single turret for all guns, a bunker with two floors and one gun each, and artillery
// that marks its target.
#pragma once

#include "client/combat/TowerClientData.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingInstance;

// Rotates a yaw node and its child, the pitch node. Angles are in degrees.
class Turret {
 public:
  void SetNodes(SceneObject* a_yaw, SceneObject* a_pitch);
  void Turn(float a_pitch, float a_yaw, int32_t a_degreesPerSecond);
  void UpdateTick();
  void Jump(float a_pitch, float a_yaw);
  void SetAngles(float a_pitch, float a_yaw) { m_currPitch = a_pitch, m_currYaw = a_yaw; }  // applied in the next tick

  bool IsTurning() const { return m_turnTime > 0; }
  float Yaw() const { return m_currYaw; }
  float Pitch() const { return m_currPitch; }
  Vector3 YawBase() const { return m_yawBase; }

 private:
  void Write() const;

  Ref<SceneObject> m_yawTransform;
  Ref<SceneObject> m_pitchTransform;
  Vector3 m_yawBase;  // original angles of the node
  Vector3 m_pitchBase;
  float m_turnTime = 0;  // duration of the rotation in seconds; 0: not moving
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
  void TurnTo(float a_pitch, float a_yaw);  // immediately

 protected:
  void OnStart() override;

 private:
  // Set by the .tree file.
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
  // The first gun is on the lower floor.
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

 private:
  struct ArtilleryTargetClientData {
    Ref<BuildingInstance> m_targetInstance;
    Ref<SceneObject> m_targetFxNode;
  };
  void TargetAcquired(TargetableInstance* a_target);
  Routine MarkWhenInRangeCR(Ref<TargetableInstance> a_target);
  void Mark(const TargetableInstance& a_target);

  int32_t m_targetIndicatorFXID = 0;  // set by the .tree file

  std::vector<ArtilleryTargetClientData> m_supportBuildings;
  Ref<TargetableInstance> m_currentTarget;
};

}  // namespace qorv
