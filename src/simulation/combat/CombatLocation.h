// Where a battle takes place, and by what numbers it starts. A value: whoever keeps one has its own.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

struct Location {
  enum class LOCATIONTYPE : int32_t { NONE, PVPTOWNS, SUPPLYRUN, QUEST, OWNTOWN, TUTORIAL, REPLAY, EVENT };

  LOCATIONTYPE Type = LOCATIONTYPE::NONE;
  std::string Name;
  bool CinematicsEnabled = false;
  int32_t Tier = 0;
  int32_t ELO = 0;
  int32_t POITemplateId = 0;
  float GooRechargeTime = 0;      // in seconds
  int32_t InitialGoo = 0;         // energy
  int32_t InitialCombatTime = 0;  // in seconds
  int32_t MinVictoryStars = 0;
  int32_t MapRegionId = 0;

  bool ShouldDisplayCombatResults() const { return Type != LOCATIONTYPE::OWNTOWN && Type != LOCATIONTYPE::REPLAY; }
};

// Whether the server has to know about such a battle before it starts.
constexpr bool RequiresAttackDeclaration(Location::LOCATIONTYPE a_type) {
  return a_type != Location::LOCATIONTYPE::OWNTOWN && a_type != Location::LOCATIONTYPE::TUTORIAL &&
         a_type != Location::LOCATIONTYPE::REPLAY;
}

}  // namespace qorv
