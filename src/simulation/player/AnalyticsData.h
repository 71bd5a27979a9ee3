// What is counted for the analytics while the player plays: how long he changes his town and looks at another one, and
// what each kind of unit and each tower does in a battle. The record is stored with the player; whoever reports
// something reads it from here.
#pragma once

#include <cstdint>
#include <map>

#include "foundation/Ref.h"

namespace qorv {

class BuildingInstance;
class CitizenInstance;
class QSJsonReader;

class AnalyticsData : public Object {
  QORV_TYPE(AnalyticsData, Object)
 public:
  struct TroopAnalytics {
    QORV_STRUCT(TroopAnalytics)
    int32_t m_id = 0;           // of the template
    int32_t m_rank = 0;         // the level when the first one was deployed
    int32_t m_quantity = 0;     // deployed
    int32_t m_totalDamage = 0;  // with that of what they have brought
    int32_t m_powerUsages = 0;  // -1: it has no power
  };
  struct TowerAnalytics {
    QORV_STRUCT(TowerAnalytics)
    int32_t m_id = 0;  // of the instance
    int32_t m_rank = 0;
    int32_t m_destroyed = 0;
    int32_t m_templateID = 0;
  };

  AnalyticsData() = default;
  explicit AnalyticsData(QSJsonReader& a_reader);  // begins anew, but for the tutorial's time

  // The player begins to change his town, or to look at the one that he will attack.
  void StartMoveMode() { m_moveModeTime = 0, m_towerChanges = m_fodderChanges = 0; }
  void StartScouting() { m_scoutingTime = 0, m_armySwaps = m_usedRecommeded = 0; }
  void UseRecommendedArmy() { m_usedRecommeded = 1; }
  void LogArmySwap() {
    ++m_armySwaps;
    if (m_usedRecommeded == 1) m_usedRecommeded = 2;
  }

  // --- Battles ---
  void StartBattle();
  void TickStart() { m_towersEngaged = m_fodderEngaged = 0; }
  void TickEnd() {}
  void RegisterTower(const BuildingInstance& a_tower);
  void DeployUnit(const CitizenInstance& a_citizen);
  void InvokePower(const CitizenInstance& a_citizen);
  void InflictDamage(const CitizenInstance& a_citizen, int32_t a_damage);
  void TryLogExternalDamage(int32_t a_citizenTemplateId, int32_t a_damage);  // of what such a unit has brought
  void TowerDestroyed(const BuildingInstance& a_tower);
  void TowerEngaged() { ++m_towersEngaged; }

  // Seconds, which the screens count.
  float m_tutorialTime = 0;
  float m_moveModeTime = 0;
  int32_t m_towerChanges = 0;
  int32_t m_fodderChanges = 0;  // other buildings
  float m_scoutingTime = 0;
  int32_t m_armySwaps = 0;
  int32_t m_usedRecommeded = 0;  // the proposed army: 1 taken, 2 taken and then changed
  int32_t m_towersEngaged = 0;   // in this tick
  int32_t m_fodderEngaged = 0;
  std::map<int32_t, TroopAnalytics> m_troops;  // of the last battle, by template
  std::map<int32_t, TowerAnalytics> m_towers;  // by instance
};

}  // namespace qorv
