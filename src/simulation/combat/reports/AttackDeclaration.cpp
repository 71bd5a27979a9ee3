#include "simulation/combat/reports/AttackDeclaration.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/missions/PlayerMissionData.h"

namespace qorv {

QORV_DESCRIBE(AttackDeclarationMessage) {
  QORV_FIELDS(ArmyTemplateList, LocationName, m_initialTownStateJSON, m_guid);
}
QORV_DESCRIBE(AttackDeclarationResponse) {
  QORV_FIELDS(IsValid, MissionSyncData);
}

AttackDeclarationResponse::AttackDeclarationResponse() = default;
AttackDeclarationResponse::~AttackDeclarationResponse() = default;

}  // namespace qorv
