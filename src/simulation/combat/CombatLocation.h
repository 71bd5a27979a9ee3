// The location of a battle, and the values with which the battle starts.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Object.h"
#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class DefenseTowerUnitData;
class POITemplate;
class TemplateObject;
class TownArmyList;

struct Location {
  enum class LOCATIONTYPE : int32_t { NONE, PVPTOWNS, SUPPLYRUN, QUEST, OWNTOWN, TUTORIAL, REPLAY, EVENT };

  LOCATIONTYPE Type = LOCATIONTYPE::NONE;
  std::string Name;  // name of the town
  bool CinematicsEnabled = false;
  int32_t Tier = 0;  // displayed level
  int32_t ELO = 0;   // displayed rating of the other player
  Ref<POITemplate> m_poiTemplate;
  int32_t POITemplateId = 0;
  int32_t MapRegionId = 0;  // -1 for quests
  Ref<TownArmyList> TownArmyOverride;
  std::vector<Ref<DefenseTowerUnitData>> Towers;
  float GooRechargeTime = 0;      // seconds per unit of energy
  int32_t InitialGoo = 0;         // energy at the start
  int32_t InitialCombatTime = 0;  // seconds
  int32_t MinVictoryStars = 0;
  int64_t PlayerHighScore = 0;  // best damage rating of the player at this location
  int64_t PlayerBestTime = 0;   // most remaining ticks of the player at this location
  bool LoadedFromCSR = false;

  // The following fields are not used.
  bool isKnown = false;
  Ref<TemplateObject> Icon;
  Vector3 Position;
  int32_t VictoryPoints = 0;
  int32_t Level = 0;
  bool isActive = false;
  int32_t NaturalDisasterId = 0;
  int32_t BookLoot = 0;
  int32_t CitizenCount = 0;

  bool ShouldDisplayCombatResults() const { return Type != LOCATIONTYPE::OWNTOWN && Type != LOCATIONTYPE::REPLAY; }
  bool IsPointOfInterest() const {
    return Type == LOCATIONTYPE::SUPPLYRUN || Type == LOCATIONTYPE::QUEST || Type == LOCATIONTYPE::EVENT;
  }
};

// Returns true if an attack must be declared to the server before it starts.
constexpr bool RequiresAttackDeclaration(Location::LOCATIONTYPE a_type) {
  return a_type != Location::LOCATIONTYPE::OWNTOWN && a_type != Location::LOCATIONTYPE::TUTORIAL &&
         a_type != Location::LOCATIONTYPE::REPLAY;
}

QORV_ENUM(Location::LOCATIONTYPE)

}  // namespace qorv
