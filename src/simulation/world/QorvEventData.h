// The live events of the player, as the server tells them.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class QSJsonReader;
class QorvEventInstanceIdentifier;
class QorvEventMapComponentInstance;

class QorvEventData : public Object {
  QORV_TYPE(QorvEventData, Object)
 public:
  QorvEventData();
  ~QorvEventData() override;
  explicit QorvEventData(QSJsonReader& a_reader);

  // --- Markets, by the template of the event's component ---
  bool HasActiveMarket(int32_t a_marketTID) const;
  void AddMarketCurrency(int32_t a_marketTID, int32_t a_amount);
  static int32_t MarketCurrencyIcon(int32_t a_marketTID);  // 0: none

  // Of one run of an event; none when it is over.
  QorvEventMapComponentInstance* FindMap(const QorvEventInstanceIdentifier& a_identifier, int32_t a_componentID) const;

  bool m_hasAccess = false;
  std::vector<Ref<QorvEventMapComponentInstance>> m_activeMaps;
};

}  // namespace qorv
