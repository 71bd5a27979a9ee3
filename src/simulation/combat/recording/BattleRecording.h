// A recorded battle: the army, the defenders, the random seed, and all inputs with their ticks. Together with the town
// it can be replayed with the same outcome. The client sends it to the game server with the battle record, and the
// server adds the town.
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

// A defender that was in the town when the battle started.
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

  // Each list is in the order of recording.
  std::vector<Ref<DeployCitizenRecord>> m_deployRecords;
  std::vector<Ref<BuildingDestroyedRecord>> m_destroyRecords;
  std::vector<Ref<InputRecord>> m_otherInputRecords;
  QorvTime m_combatStart;
  FixedValue m_combatDuration;                        // seconds
  std::optional<std::string> m_initialTownStateJSON;  // not set by the client
  int32_t m_rndSeed = 0;
  std::optional<std::vector<Ref<CitizenData>>> m_army;
  std::vector<Ref<StartingUnitInfo>> m_startingUnits;
  bool m_pvp = false;  // the battle was in a player's town
  bool m_adj = false;  // console commands or tutorials influenced the battle
  std::string m_version;

  // Only used for replays on this device, and not serialized. If empty, the generic rules define the energy.
  std::optional<int32_t> m_startingEnergy;
};

}  // namespace qorv
