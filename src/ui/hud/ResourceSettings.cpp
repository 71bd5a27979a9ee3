#include "ui/hud/ResourceSettings.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "serialization/ETLAttributes.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ResourceDisplayData) {
  QORV_FIELDS(m_resType, m_largeIcon, m_smallIcon);
}

QORV_DESCRIBE(ResourceSettings) {
  type.With(New<CreateETLObjectTypeAttribute>("ResourceSettings"));
  QORV_FIELDS(m_resourceDisplayDatas);
}

int32_t ResourceSettings::GetResourceIcon(Enums::RTYPE a_type, bool a_lowRes) const {
  const auto found = std::ranges::find(m_resourceDisplayDatas, a_type, &ResourceDisplayData::m_resType);
  if (found == m_resourceDisplayDatas.end()) return 0;
  return a_lowRes ? found->m_smallIcon : found->m_largeIcon;
}

int32_t ResourceSettings::GetResourceIcon(const Currency& a_currency, bool a_lowRes) const {
  if (a_currency.Tender() == TenderType::Premium) return GetResourceIcon(Enums::RTYPE::TP, a_lowRes);
  if (a_currency.Tender() != TenderType::Basic) return 0;
  if (a_currency.ID() == QorvCurrencyConverter::GOLD_BASIC_CURRENCY) {
    return GetResourceIcon(Enums::RTYPE::GOLD, a_lowRes);
  }
  return a_currency.ID() == QorvCurrencyConverter::DUST_BASIC_CURRENCY ? GetResourceIcon(Enums::RTYPE::DUST, a_lowRes)
                                                                       : 0;
}

}  // namespace qorv
