#include "simulation/combat/recording/PowerActivatedRecord.h"

#include <fmt/format.h>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/game/GameInstance.h"

namespace qorv {

QORV_DESCRIBE(PowerActivatedRecord) {
  type.Namespace("QorvSim.Common");
  type.Add("m_powerID", &Self::m_powerID).JsonName("PWR");
}

PowerActivatedRecord::PowerActivatedRecord(GameInstance* a_game, FixedVector3 a_position, int32_t a_powerID)
    : InputRecord(a_game), m_powerID(a_powerID) {
  m_position = a_position;
}

void PowerActivatedRecord::Playback() {
  Game->Combat->Powers().ReplayActivatePower(m_powerID, m_position);
}
std::string PowerActivatedRecord::PrintRecord() const {
  return fmt::format("PowerActivatedRecord : Power ID {}, Position {} (FrameNumber:{})", m_powerID,
                     m_position.ToString(), m_frameNumber);
}

}  // namespace qorv
