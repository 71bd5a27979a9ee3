#include "simulation/economy/safes/DustStorePriceTableTemplate.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DustStoreCostEntry) {
  QORV_FIELDS(m_tpValue, m_goldValue, m_dustValue);
}
QORV_DESCRIBE(DustStoreAttributeValueCollection) {
  QORV_FIELDS(m_name, m_notExposedValue, m_defaultValue);
}

template <class Builder, class Collection>
static void AddCosts(Builder& a_type, Collection*) {
  a_type.Add("m_costKeys", &Collection::m_costKeys);
  a_type.Add("m_costValues", &Collection::m_costValues);
}
QORV_DESCRIBE(DustStoreIntAttributeValueCollection) {
  AddCosts(type, static_cast<Self*>(nullptr));
}
QORV_DESCRIBE(DustStoreRarityAttributeValueCollection) {
  AddCosts(type, static_cast<Self*>(nullptr));
}
QORV_DESCRIBE(DustStoreFactionAttributeValueCollection) {
  AddCosts(type, static_cast<Self*>(nullptr));
}
QORV_DESCRIBE(DustStoreStringAttributeValueCollection) {
  AddCosts(type, static_cast<Self*>(nullptr));
}

QORV_DESCRIBE(DustStoreStringAttributeValueCollectionContainer) {
  QORV_FIELDS(m_attributeCollections);
}
QORV_DESCRIBE(DustStoreIntAttributeValueCollectionContainer) {
  QORV_FIELDS(m_attributeCollections);
}
QORV_DESCRIBE(DustStoreRarityAttributeValueCollectionContainer) {
  QORV_FIELDS(m_attributeCollections);
}
QORV_DESCRIBE(DustStoreFactionAttributeValueCollectionContainer) {
  QORV_FIELDS(m_attributeCollections);
}

QORV_DESCRIBE(DustStorePriceTableTemplate) {
  QORV_FIELDS(m_templateID, m_debugName, m_stringAttributeCollections, m_intAttributeCollections,
              m_rarityAttributeCollections, m_factionAttributeCollections);
}

FixedValue DustStoreCostEntry::TryGetCost(Enums::RTYPE a_resourceType, FixedValue a_default) const {
  switch (a_resourceType) {
    case Enums::RTYPE::TP:
      return m_tpValue;
    case Enums::RTYPE::GOLD:
      return m_goldValue;
    case Enums::RTYPE::DUST:
      return m_dustValue;
    default:
      return a_default;
  }
}

DustStorePriceTableTemplate::DustStorePriceTableTemplate()
    : m_stringAttributeCollections(New<DustStoreStringAttributeValueCollectionContainer>()),
      m_intAttributeCollections(New<DustStoreIntAttributeValueCollectionContainer>()),
      m_rarityAttributeCollections(New<DustStoreRarityAttributeValueCollectionContainer>()),
      m_factionAttributeCollections(New<DustStoreFactionAttributeValueCollectionContainer>()) {}

}  // namespace qorv
