// Opens a deployment area around the target tile. Closes it when it runs again for the same effect.
#pragma once

#include "simulation/combat/deployment/DeploymentType.h"
#include "simulation/effects/results/CombatResultInterfaces.h"

namespace qorv {

class CombatResultCreateDeploymentArea : public Object, public IPreEffectResult, public IResultDisplayDataProvider {
  QORV_TYPE(CombatResultCreateDeploymentArea, Object)
 public:
  CombatResultCreateDeploymentArea() = default;
  CombatResultCreateDeploymentArea(int32_t a_width, int32_t a_height, DeploymentType a_deploymentType,
                                   int32_t a_priority)
      : m_width(a_width), m_height(a_height), m_deploymentType(a_deploymentType), m_priority(a_priority) {}

  bool IsDataValid() const { return m_width >= 1 && m_height >= 1; }
  void PreEffectExecute(CombatEffectParticipant& a_participant) override;  // moves the aim to the centre of the tile
  void RunResult(CombatEffectParticipant& a_participant);
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

 private:
  int32_t m_width = 0;  // in tiles
  int32_t m_height = 0;
  DeploymentType m_deploymentType = DeploymentType::Invalid;
  int32_t m_priority = 0;
};

}  // namespace qorv
