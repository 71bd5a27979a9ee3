// The live events of the player, as the server tells them.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class QSJsonReader;

class QorvEventData : public Object {
  QORV_TYPE(QorvEventData, Object)
 public:
  QorvEventData() = default;
  explicit QorvEventData(QSJsonReader& a_reader);

  // --- Markets, by the template of the event's component ---
  bool HasActiveMarket(int32_t a_marketTID) const;
  void AddMarketCurrency(int32_t a_marketTID, int32_t a_amount);
  static int32_t MarketCurrencyIcon(int32_t a_marketTID);  // 0: none

  bool m_hasAccess = false;
};

}  // namespace qorv
