// Plays a battle by simple rules, to balance the game without a human player.
//
//   Battle battle(town, Battle::Place::Point, ScriptedAttacker::AllUnits());
//   ScriptedAttacker(battle, {}, seed).Play();
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/game/RandomManager.h"

namespace qorv {

class Battle;
class CombatPower;
class TargetableInstance;

// The strategy of a ScriptedAttacker. The default is a player who plans his attack.
struct AttackStrategy {
  enum class Side { Weak, Strong, North, East, South, West };
  enum class Powers { WellPlaced, Wasted, None };

  static AttackStrategy Careless() { return {"careless", Side::Strong, false, Powers::None, {}}; }
  // A player in his first fight, who now and then deploys any unit anywhere in the initial view of the camera.
  static AttackStrategy Newcomer() { return {"newcomer", Side::Weak, false, Powers::None, {}, {}, 90}; }

  std::string name = "thoughtful";
  Side side = Side::Weak;  // chosen again for each star building
  bool inGroups = true;    // false: deploys each unit as soon as there is enough energy
  Powers powers = Powers::WellPlaced;
  std::vector<int32_t> units = {};     // units to deploy; empty: the whole army
  std::vector<int32_t> powersOf = {};  // units whose powers are used; empty: all
  int32_t pause = 0;                   // ticks between two units of a newcomer
};

class ScriptedAttacker {
 public:
  // The seed varies the positions and times slightly.
  ScriptedAttacker(Battle& a_battle, AttackStrategy a_strategy, int32_t a_seed);

  static std::vector<int32_t> AllUnits();  // one unit of each kind that players can have

  void Play();  // from scouting to the end of the fight
  void Act();   // must be called before each tick
  int32_t DeployedCount() const { return m_deployedCount; }
  int32_t PowersUsed() const { return m_powersUsed; }

 private:
  struct PowerTarget {
    FixedVector3 position;
    int32_t score = 0;  // number of relevant targets in reach
  };

  void DeployUnits();
  void DeployRandomUnit();
  int32_t EnergyInField() const;
  void DeployUnit(int32_t a_unit);
  std::vector<IntVector2> StarBuildings() const;
  int32_t PathCost(IntVector2 a_from, IntVector2 a_to) const;
  int32_t LowestCostFrom(IntVector2 a_tile) const;
  bool IsOnSide(IntVector2 a_tile) const;
  IntVector2 FindWeakestTile() const;
  IntVector2 FindStrongestCorner() const;
  IntVector2 FindNearestOpenTile(IntVector2 a_tile) const;

  void UsePowers();
  PowerTarget FindPowerTarget(const CombatPower& a_power) const;
  std::vector<TargetableInstance*> FightingTowers() const;  // towers with an enemy in range
  std::vector<TargetableInstance*> UnitsUnderFire() const;

  Battle& m_battle;
  const AttackStrategy m_strategy;
  const int32_t m_seed;
  Ref<RandomManager> m_random = New<RandomManager>();
  std::vector<int32_t> m_army;  // the toughest unit first
  size_t m_next = 0;            // index into m_army
  IntVector2 m_tile;
  size_t m_starsAtTile = 0;  // number of star buildings left when m_tile was chosen
  int32_t m_wait = 0;        // ticks until the first group
  int32_t m_deployedCount = 0;
  int32_t m_powersUsed = 0;
};

}  // namespace qorv
