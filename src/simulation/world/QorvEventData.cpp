#include "simulation/world/QorvEventData.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(QorvEventData) {
  type.Add("m_hasAccess", &Self::m_hasAccess);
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
