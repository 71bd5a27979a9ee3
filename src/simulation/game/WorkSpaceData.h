// Lists that frequent searches borrow, so that a tick allocates nothing. Whoever borrows one empties it first and calls
// nobody who borrows the same before being done with it.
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

  // The targets of a combat result.
  std::vector<TargetableInstance*> m_targetsInTileWork;
  std::vector<UnitInstance*> m_getInitialTargetsWork;
  // None before the first test of a target's requirements, which makes them together.
  Ref<CombatEffectParticipant> m_targetRequirementsParticipant;
  Ref<TargetEventData> m_targetRequirementsTED;
  Ref<CombatResultTargetData> m_targetRequirementsCRTD;
  // The marks of citizens with quests.
  std::vector<int32_t> m_citizensCurrentlyShowingQuests;
  std::vector<CitizenData*> m_citizensWithQuestWork;
};

}  // namespace qorv
