// A rectangle of tiles where an attacker may, or may not, place units. If zones overlap, the one with the highest
// priority counts (see DeploymentGrid). Activatable zones open during a battle when buildings are destroyed.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/Rectangle.h"
#include "simulation/combat/deployment/DeploymentType.h"

namespace qorv {

class BuildingInstance;
class CombatEffectParticipant;
class CombatManager;
class LogSubSystem;
class TownInstance;

class DeploymentZone : public Object {
  QORV_TYPE(DeploymentZone, Object)
 public:
  using DeploymentType = qorv::DeploymentType;
  static constexpr int32_t DefaultDepth = 4;  // depth in tiles of a zone along the edge of a town
  static LogSubSystem& SubSys;

  DeploymentZone() = default;
  DeploymentZone(IntVector2 a_point1, IntVector2 a_point2, DeploymentType a_type, int32_t a_priority, int32_t a_id)
      : DeploymentZone(qorv::Rectangle(a_point1, a_point2), a_type, a_priority, a_id) {}
  DeploymentZone(IntRange a_x, IntRange a_y, DeploymentType a_type, int32_t a_priority, int32_t a_id)
      : DeploymentZone(qorv::Rectangle(a_x, a_y), a_type, a_priority, a_id) {}

  const qorv::Rectangle& Rectangle() const { return m_rectangle; }
  DeploymentType GetDeploymentType() const { return m_type; }
  int32_t GetPriority() const { return m_priority; }

  qorv::Rectangle m_rectangle;  // in tiles, relative to the centre of the town
  int32_t ID = 0;               // unique in its container; -1 for zones of buildings and combat results
  DeploymentType m_type = DeploymentType::Deployable;
  int32_t m_priority = 0;
  std::string DebugName;

 private:
  DeploymentZone(qorv::Rectangle a_rectangle, DeploymentType a_type, int32_t a_priority, int32_t a_id)
      : m_rectangle(a_rectangle), ID(a_id), m_type(a_type), m_priority(a_priority) {}
};

class ActivatableDeploymentZone : public DeploymentZone {
  QORV_TYPE(ActivatableDeploymentZone, DeploymentZone)
 public:
  using DeploymentZone::DeploymentZone;

  virtual void Register(CombatManager& /*a_combat*/) {}  // called when a battle starts
  virtual void Clear() {}                                // called when it ends
  void AddZone(TownInstance& a_town);
};

// Opens once per battle, when the first building is destroyed.
class BuildingDestroyedDeploymentZone : public ActivatableDeploymentZone {
  QORV_TYPE(BuildingDestroyedDeploymentZone, ActivatableDeploymentZone)
 public:
  using ActivatableDeploymentZone::ActivatableDeploymentZone;

  void Register(CombatManager& a_combat) override;
  void Clear() override;
  virtual void OnBuildingDestroyed(BuildingInstance& a_building);

 private:
  void OnEvent(CombatEffectParticipant& a_participant);

  CombatManager* m_combat = nullptr;
};

// Opens when one of the buildings with these instance ids is destroyed.
class BuildingIDDeploymentZone : public BuildingDestroyedDeploymentZone {
  QORV_TYPE(BuildingIDDeploymentZone, BuildingDestroyedDeploymentZone)
 public:
  void OnBuildingDestroyed(BuildingInstance& a_building) override;

  std::vector<int32_t> m_buildinInstanceIDs;
};

// Opens when a building with one of these identifiers is destroyed.
class BuildingIdentifierDeploymentZone : public BuildingDestroyedDeploymentZone {
  QORV_TYPE(BuildingIdentifierDeploymentZone, BuildingDestroyedDeploymentZone)
 public:
  void OnBuildingDestroyed(BuildingInstance& a_building) override;

  std::vector<std::string> m_buildingIdentifiers;
};

// Replaces the default zone of a building. Closes when the building is destroyed.
class BuildingAliveDeploymentZone : public DeploymentZone {
  QORV_TYPE(BuildingAliveDeploymentZone, DeploymentZone)
 public:
  int32_t m_buildinInstanceID = 0;
};

// Updates the deployment zones that the town view displays.
void RefreshShownDeploymentZones();

}  // namespace qorv
