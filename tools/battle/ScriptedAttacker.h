// Plays a battle by simple rules, so that numbers can be tuned without a player.
//
//   Battle battle(town, Battle::Place::Point, ScriptedAttacker::Army());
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

// How somebody plays. The plain one is a player who thinks.
struct WayOfPlaying {
  enum class Side { Weak, Strong, North, East, South, West };
  enum class Powers { WellPlaced, Wasted, None };

  static WayOfPlaying Careless() { return {"careless", Side::Strong, false, Powers::None, {}}; }
  // Somebody's first fight: now and then any unit, anywhere on the ground that the camera shows first.
  static WayOfPlaying Newcomer() { return {"newcomer", Side::Weak, false, Powers::None, {}, {}, 90}; }

  std::string name = "thoughtful";
  Side side = Side::Weak;  // anew for each star building
  bool inGroups = true;    // nobody walks alone; otherwise sends everybody as soon as there is energy
  Powers powers = Powers::WellPlaced;
  std::vector<int32_t> units = {};     // sends these alone; none: the whole army
  std::vector<int32_t> powersOf = {};  // uses the powers of these units alone; none: of all
  int32_t pause = 0;                   // ticks that a newcomer looks on between two units
};

class ScriptedAttacker {
 public:
  // The seed moves the places and times a little.
  ScriptedAttacker(Battle& a_battle, WayOfPlaying a_way, int32_t a_seed);

  static std::vector<int32_t> Army();  // one of each kind that players have

  void Play();  // from the arrival to the end
  void Act();   // before each tick
  int32_t Sent() const { return m_sent; }
  int32_t PowersUsed() const { return m_powersUsed; }

 private:
  struct Aim {
    FixedVector3 place;
    int32_t worth = 0;  // how many it reaches that matter
  };

  void SendUnits();
  void SendSomebody();
  int32_t EnergyInField() const;
  void Send(int32_t a_unit);
  std::vector<IntVector2> StarBuildings() const;
  int32_t CostOfWay(IntVector2 a_from, IntVector2 a_to) const;
  int32_t CostFrom(IntVector2 a_tile) const;
  bool IsOnSide(IntVector2 a_tile) const;
  IntVector2 WeakPlace() const;
  IntVector2 StrongCorner() const;
  IntVector2 NearestOpen(IntVector2 a_tile) const;

  void UsePowers();
  Aim BestAim(const CombatPower& a_power) const;
  std::vector<TargetableInstance*> FightingTowers() const;  // those that reach somebody
  std::vector<TargetableInstance*> UnitsUnderFire() const;

  Battle& m_battle;
  const WayOfPlaying m_way;
  const int32_t m_seed;
  Ref<RandomManager> m_random = New<RandomManager>();
  std::vector<int32_t> m_army;  // the toughest first
  size_t m_next = 0;            // in the army
  IntVector2 m_place;
  size_t m_starsAtPlace = 0;  // that stood when it was chosen
  int32_t m_wait = 0;         // ticks until the first group
  int32_t m_sent = 0;
  int32_t m_powersUsed = 0;
};

}  // namespace qorv
