/*
 * Records a deployment as an army index, a position and a unit id, and carries it out in Playback.
 * The live battle takes the same path, because the record is also executed when recorded.
 */
#include "simulation/combat/recording/DeployCitizenRecord.h"

#include <fmt/format.h>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE(DeployCitizenRecord) {
  type.Namespace("QorvSim.Common");
  type.Add("m_armyIndex", &Self::m_armyIndex).JsonName("I");
  type.Add("m_townID", &Self::m_townID).JsonName("ID");
}

// Draws the next citizen id on construction, so creating a record has a side effect even if it is
// never played.
DeployCitizenRecord::DeployCitizenRecord(GameInstance* a_game, FixedVector3 a_position, int32_t a_citizenTemplateID)
    : InputRecord(a_game),
      m_armyIndex(a_game->Input->GetArmyIndex(a_citizenTemplateID)),
      m_townID(a_game->Input->GetNextCitizenID()) {
  m_position = a_position;
}

void DeployCitizenRecord::Playback() {
  const CitizenData* citizen = Game->Input->GetArmyMember(m_armyIndex);
  if (citizen && citizen->Template()) {
    // Deploys a clone, so the army entry itself is not handed to the battle. The stored id gives
    // the unit the same identity in the replay.
    Game->Combat->DeployCitizen(m_position, citizen->Clone(), m_townID);
  } else {
    // Recordings from other releases may contain unknown units.
    log::Final(InputRecorder::SubSys.Warning() + "The army has no deployable unit at index " + m_armyIndex + ".");
  }
}

std::string DeployCitizenRecord::PrintRecord() const {
  // Tolerates a record without a game; the unit name is then empty.
  const CitizenData* citizen = Game ? Game->Input->GetArmyMember(m_armyIndex) : nullptr;
  const UnitTemplate* unit = citizen ? citizen->Template() : nullptr;
  return fmt::format("DeployCitizenRecord : Unit index {} ({}), Position {} (FrameNumber:{})", m_armyIndex,
                     unit ? unit->DebugName : "", m_position.ToString(), m_frameNumber);
}

}  // namespace qorv
