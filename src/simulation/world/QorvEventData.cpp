/*
 * Reads the player's access to live events from JSON and finds the map of one event run. The JSON
 * constructor takes in m_hasAccess alone, so m_activeMaps starts out empty and FindMap returns
 * null until other code has filled it.
 */
#include "simulation/world/QorvEventData.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/world/QorvEventInstanceIdentifier.h"
#include "simulation/world/QorvEventMapComponentInstance.h"

namespace qorv {

QORV_DESCRIBE(QorvEventData) {
  type.Add("m_hasAccess", &Self::m_hasAccess);
}

QorvEventData::QorvEventData() = default;
QorvEventData::~QorvEventData() = default;

QorvEventMapComponentInstance* QorvEventData::FindMap(const QorvEventInstanceIdentifier& a_identifier,
                                                      int32_t a_componentID) const {
  for (const Ref<QorvEventMapComponentInstance>& map : m_activeMaps) {
    // Both parts must fit, since a component id alone doesn't tell two runs of an event apart. An
    // identifier without an end time finds no map.
    if (map->m_componentId == a_componentID && map->m_instanceIdentifier->Matches(a_identifier)) return map.Get();
  }
  return nullptr;
}

QorvEventData::QorvEventData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_hasAccess") m_hasAccess = a_reader.ValueAsBool();
  });
}

bool QorvEventData::HasActiveMarket(int32_t) const {
  return false;
}
void QorvEventData::AddMarketCurrency(int32_t, int32_t) {}
int32_t QorvEventData::MarketCurrencyIcon(int32_t) {
  return 0;
}

}  // namespace qorv
