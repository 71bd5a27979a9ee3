#include "simulation/combat/AttackDeclaration.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/missions/PlayerMissionData.h"

namespace qorv {

QORV_DESCRIBE(AttackDeclarationMessage) {
  type.Add("ArmyTemplateList", &Self::ArmyTemplateList);
  type.Add("LocationName", &Self::LocationName);
  type.Add("m_initialTownStateJSON", &Self::m_initialTownStateJSON);
  type.Add("m_guid", &Self::m_guid);
}
QORV_DESCRIBE(AttackDeclarationResponse) {
  type.Add("IsValid", &Self::IsValid);
  type.Add("MissionSyncData", &Self::MissionSyncData);
}

AttackDeclarationResponse::AttackDeclarationResponse() = default;
AttackDeclarationResponse::~AttackDeclarationResponse() = default;

}  // namespace qorv
