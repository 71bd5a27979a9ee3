/*
 * Counts what units and towers do in a battle and describes the counters for serialization.
 * StartBattle empties both maps; RegisterTower and DeployUnit then create the entries that the
 * later calls update. An event for a unit or tower without an entry is dropped silently, so the
 * order of these calls matters. All units of one template share an entry, while each tower
 * instance has its own.
 */
#include "simulation/player/AnalyticsData.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(AnalyticsData::TroopAnalytics) {
  QORV_FIELDS(m_id, m_rank, m_quantity, m_totalDamage, m_powerUsages);
}
QORV_DESCRIBE_STRUCT(AnalyticsData::TowerAnalytics) {
  QORV_FIELDS(m_id, m_rank, m_destroyed, m_templateID);
}
QORV_DESCRIBE(AnalyticsData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_tutorialTime, m_moveModeTime, m_towerChanges, m_fodderChanges, m_scoutingTime, m_armySwaps,
              m_usedRecommeded, m_towersEngaged, m_fodderEngaged, m_troops, m_towers);
  type.With(MadeBy<Self>());
}

AnalyticsData::AnalyticsData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_tutorialTime") a_reader.ReadMember(*this, a_name);  // the other counters start at 0
  });
}

void AnalyticsData::StartBattle() {
  m_troops.clear();
  m_towers.clear();
}

void AnalyticsData::RegisterTower(const BuildingInstance& a_tower) {
  const int32_t id = a_tower.InstanceID();
  // A second call for the same instance changes nothing, so the level and m_destroyed of the first
  // call are kept.
  m_towers.try_emplace(id, TowerAnalytics{id, a_tower.Level(), 0, a_tower.TemplateID()});
}

void AnalyticsData::DeployUnit(const CitizenInstance& a_citizen) {
  const int32_t id = a_citizen.TemplateID();
  const auto [entry, isFirst] = m_troops.try_emplace(id);
  if (isFirst) {
    const UnitTemplate* unit = a_citizen.Template();
    // The quantity starts at 0 because the increment below counts this unit, too. Deploying levels
    // 5, 7 and 7 of one template gives m_rank 5 and m_quantity 3.
    entry->second = {id, a_citizen.Level(), 0, 0, unit && unit->ActivePowerTID >= 1 ? 0 : -1};
  }
  ++entry->second.m_quantity;
}

void AnalyticsData::InvokePower(const CitizenInstance& a_citizen) {
  const auto found = m_troops.find(a_citizen.TemplateID());
  if (found != m_troops.end()) ++found->second.m_powerUsages;
}

void AnalyticsData::InflictDamage(const CitizenInstance& a_citizen, int32_t a_damage) {
  TryLogExternalDamage(a_citizen.TemplateID(), a_damage);
}

// Takes a template id because no CitizenInstance is needed to credit the damage. The id must be
// that of a deployed unit.
void AnalyticsData::TryLogExternalDamage(int32_t a_citizenTemplateId, int32_t a_damage) {
  const auto found = m_troops.find(a_citizenTemplateId);
  if (found != m_troops.end()) found->second.m_totalDamage += a_damage;
}

void AnalyticsData::TowerDestroyed(const BuildingInstance& a_tower) {
  const auto found = m_towers.find(a_tower.InstanceID());
  if (found != m_towers.end()) ++found->second.m_destroyed;
}

}  // namespace qorv
