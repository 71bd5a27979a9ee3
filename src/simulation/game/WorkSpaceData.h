// Reusable buffers for frequent searches, which avoid allocations in each tick. Clear a buffer before you use it, and
// do not call functions that use the same buffer until you are done.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class CitizenData;
class CombatEffectParticipant;
class CombatResultTargetData;
class TargetEventData;
class TargetableInstance;
class UnitInstance;

class WorkSpaceData : public Object {
  QORV_TYPE(WorkSpaceData, Object)
 public:
  WorkSpaceData();
  ~WorkSpaceData() override;

  // Used to find the targets of combat results.
  std::vector<TargetableInstance*> m_targetsInTileWork;
  std::vector<UnitInstance*> m_getInitialTargetsWork;
  // Used to test a target's requirements. Null before the first test.
  Ref<CombatEffectParticipant> m_targetRequirementsParticipant;
  Ref<TargetEventData> m_targetRequirementsTED;
  Ref<CombatResultTargetData> m_targetRequirementsCRTD;
  // Used to mark citizens with quests.
  std::vector<int32_t> m_citizensCurrentlyShowingQuests;
  std::vector<CitizenData*> m_citizensWithQuestWork;
};

}  // namespace qorv
