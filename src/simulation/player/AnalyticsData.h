// Counters for analytics: how long the player scouts a town, how often buildings of the home town are changed, and what
// each unit and tower does in a battle. Part of the player's record. GameReports updates and reports most of them.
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
    int32_t m_id = 0;           // template id
    int32_t m_rank = 0;         // level of the first deployed unit
    int32_t m_quantity = 0;     // number of deployed units
    int32_t m_totalDamage = 0;  // including damage by summoned units
    int32_t m_powerUsages = 0;  // -1 if the unit has no power
  };
  struct TowerAnalytics {
    QORV_STRUCT(TowerAnalytics)
    int32_t m_id = 0;  // instance id
    int32_t m_rank = 0;
    int32_t m_destroyed = 0;
    int32_t m_templateID = 0;
  };

  AnalyticsData() = default;
  explicit AnalyticsData(QSJsonReader& a_reader);  // reads m_tutorialTime only

  // Reset the counters when the player starts to edit the town or to scout another one.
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
  void TryLogExternalDamage(int32_t a_citizenTemplateId, int32_t a_damage);  // of summoned units
  void TowerDestroyed(const BuildingInstance& a_tower);
  void TowerEngaged() { ++m_towersEngaged; }

  float m_tutorialTime = 0;  // seconds
  float m_moveModeTime = 0;  // always 0: this time is not measured
  int32_t m_towerChanges = 0;
  int32_t m_fodderChanges = 0;  // changes of fodder buildings and walls
  float m_scoutingTime = 0;     // seconds
  int32_t m_armySwaps = 0;
  int32_t m_usedRecommeded = 0;  // recommended army: 0 not used, 1 used, 2 used and then changed
  int32_t m_towersEngaged = 0;   // in the current tick
  int32_t m_fodderEngaged = 0;
  std::map<int32_t, TroopAnalytics> m_troops;  // of the last battle, by template id
  std::map<int32_t, TowerAnalytics> m_towers;  // by instance id
};

}  // namespace qorv
