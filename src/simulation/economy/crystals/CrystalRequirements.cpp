#include "simulation/economy/crystals/CrystalRequirements.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeGenerator.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

QORV_DESCRIBE(ReqCrystalSlot) {
  type.Add("m_validSlots", &Self::m_validSlots);
}
QORV_DESCRIBE(ReqCrystalPropertyModifierSelected) {
  type.Add("m_category", &Self::m_category);
  type.Add("m_modifierType", &Self::m_modifierType);
  type.Add("m_operatorType", &Self::m_operatorType);
}

bool ReqCrystalSlot::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* crystal = a_participant.GetDataByType<CrystalAttributeGeneratorSlotData>();
  return crystal && std::ranges::count(m_validSlots, crystal->Slot) > 0;
}

bool ReqCrystalPropertyModifierSelected::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* chosen = a_participant.GetDataByType<CrystalPropertyModifierData>();
  return chosen && chosen->ContainsType({m_category, m_modifierType, m_operatorType});
}

}  // namespace qorv
