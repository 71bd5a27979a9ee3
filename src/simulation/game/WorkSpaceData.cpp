#include "simulation/game/WorkSpaceData.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"

namespace qorv {

QORV_DESCRIBE(WorkSpaceData) {
  type.Namespace("QorvSim.Common");
}

WorkSpaceData::WorkSpaceData() {
  constexpr size_t c_units = 100, c_targetsOnTile = 15, c_quests = 25;
  m_getInitialTargetsWork.reserve(c_units);
  m_targetsInTileWork.reserve(c_targetsOnTile);
  m_citizensCurrentlyShowingQuests.reserve(c_quests);
  m_citizensWithQuestWork.reserve(c_units);
}
WorkSpaceData::~WorkSpaceData() = default;

}  // namespace qorv
