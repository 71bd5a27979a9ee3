// Plays a battle by simple rules, so that numbers can be tuned without a player.
//
//   Battle battle(town, Battle::Place::Point, ScriptedAttacker::Army());
//   ScriptedAttacker(battle, ScriptedAttacker::Manner::Patient, seed).Play();
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/math/IntVector2.h"
#include "simulation/state/RandomManager.h"

namespace qorv {

class Battle;

class ScriptedAttacker {
 public:
  enum class Manner {
    Patient,   // saves energy for groups, and sends them on the weak side to one star building after the other
    Careless,  // sends everybody at once to one corner of the strongest side
  };

  // The seed moves the places and times a little.
  ScriptedAttacker(Battle& a_battle, Manner a_manner, int32_t a_seed);

  static std::vector<int32_t> Army();  // one of each kind that players have

  void Play();  // from the arrival to the end
  void Act();   // before each tick
  int32_t Sent() const { return m_sent; }

 private:
  std::vector<IntVector2> StarBuildings() const;
  int32_t CostOfWay(IntVector2 a_from, IntVector2 a_to) const;
  int32_t CostFrom(IntVector2 a_tile) const;
  IntVector2 WeakPlace() const;
  IntVector2 StrongCorner() const;
  void Send(int32_t a_unit);

  Battle& m_battle;
  const Manner m_manner;
  const int32_t m_seed;
  Ref<RandomManager> m_random = New<RandomManager>();
  std::vector<int32_t> m_army;  // the cheapest first
  size_t m_next = 0;            // in the army
  IntVector2 m_place;
  size_t m_starsAtPlace = 0;  // that stood when it was chosen
  int32_t m_wait = 0;         // ticks until the next group
  int32_t m_sent = 0;
};

}  // namespace qorv
