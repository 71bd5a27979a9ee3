/*
 * Tests the options of a crystal against data that the event participant carries about the crystal
 * so far.
 */
#include "simulation/economy/crystals/CrystalRequirements.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeGenerator.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

QORV_DESCRIBE(ReqCrystalSlot) {
  QORV_FIELDS(m_validSlots);
}
QORV_DESCRIBE(ReqCrystalPropertyModifierSelected) {
  QORV_FIELDS(m_category, m_modifierType, m_operatorType);
}

bool ReqCrystalSlot::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* crystal = a_participant.GetDataByType<CrystalAttributeGeneratorSlotData>();
  // An empty slot list is never met, nor is a participant without slot data.
  return crystal && std::ranges::count(m_validSlots, crystal->Slot) > 0;
}

bool ReqCrystalPropertyModifierSelected::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* chosen = a_participant.GetDataByType<CrystalPropertyModifierData>();
  // Without modifier data the result is false, which a NOT turns into true.
  return chosen && chosen->ContainsType({m_category, m_modifierType, m_operatorType});
}

}  // namespace qorv
