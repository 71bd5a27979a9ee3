// A recorded battle: the army, the defenders, the seed of its chance and every input with its tick. Together with the
// town it is played back to the same end. The game server gets it with the battle's record, and adds the town.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/json/QorvTime.h"
#include "foundation/math/FixedVectors.h"

namespace qorv {

class BuildingDestroyedRecord;
class CitizenData;
class DeployCitizenRecord;
class InputRecord;

// A defender who stood in the town when the battle began.
class StartingUnitInfo : public Object {
  QORV_TYPE(StartingUnitInfo, Object)
 public:
  int32_t m_templateID = 0;
  FixedVector3 m_position;
  int32_t m_rotation = 0;
  bool m_wandering = false;
  bool m_useRoads = false;
  int32_t m_level = 0;
};

class BattleRecording : public Object {
  QORV_TYPE(BattleRecording, Object)
 public:
  BattleRecording();
  ~BattleRecording() override;

  // Each in the order in which they were made.
  std::vector<Ref<DeployCitizenRecord>> m_deployRecords;
  std::vector<Ref<BuildingDestroyedRecord>> m_destroyRecords;
  std::vector<Ref<InputRecord>> m_otherInputRecords;
  QorvTime m_combatStart;
  FixedValue m_combatDuration;                        // in seconds
  std::optional<std::string> m_initialTownStateJSON;  // only the server fills it
  int32_t m_rndSeed = 0;
  std::optional<std::vector<Ref<CitizenData>>> m_army;
  std::vector<Ref<StartingUnitInfo>> m_startingUnits;
  bool m_pvp = false;  // in a player's town
  bool m_adj = false;  // the console had a hand in it
  std::string m_version;

  // For replays of this device; not stored. None: as the rules of all places have it.
  std::optional<int32_t> m_startingEnergy;
};

}  // namespace qorv
