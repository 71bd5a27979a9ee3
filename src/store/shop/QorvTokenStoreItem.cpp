/*
 * Answers the shop's questions about a token slot from the unit or tower behind it, which may be
 * missing.
 */
#include "store/shop/QorvTokenStoreItem.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/units/ITokenResourceObject.h"

namespace qorv {

QORV_DESCRIBE(QorvTokenStoreItem) {}

std::string QorvTokenStoreItem::Title() const {
  return m_resourceObject ? m_resourceObject->ResourceTitle() : "";
}
// Replaces the empty name of the base class, and does not depend on the resource object.
std::string QorvTokenStoreItem::CurrencyName() const {
  return QorvCurrencyConverter::GOLD_BASIC_CURRENCY;
}
// Available needs both a resource object and room for more tokens; a default-constructed item has
// no object and is therefore not available.
Item::Availability QorvTokenStoreItem::Availability() const {
  return m_resourceObject && !m_atMax ? Item::Availability::Available : Item::Availability::NotAvailable;
}

}  // namespace qorv
