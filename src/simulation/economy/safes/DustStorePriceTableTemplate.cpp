#include "simulation/economy/safes/DustStorePriceTableTemplate.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DustStoreCostEntry) {
  type.Add("m_tpValue", &Self::m_tpValue);
  type.Add("m_goldValue", &Self::m_goldValue);
  type.Add("m_dustValue", &Self::m_dustValue);
}
QORV_DESCRIBE(DustStoreAttributeValueCollection) {
  type.Add("m_name", &Self::m_name);
  type.Add("m_notExposedValue", &Self::m_notExposedValue);
  type.Add("m_defaultValue", &Self::m_defaultValue);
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
  type.Add("m_attributeCollections", &Self::m_attributeCollections);
}
QORV_DESCRIBE(DustStoreIntAttributeValueCollectionContainer) {
  type.Add("m_attributeCollections", &Self::m_attributeCollections);
}
QORV_DESCRIBE(DustStoreRarityAttributeValueCollectionContainer) {
  type.Add("m_attributeCollections", &Self::m_attributeCollections);
}
QORV_DESCRIBE(DustStoreFactionAttributeValueCollectionContainer) {
  type.Add("m_attributeCollections", &Self::m_attributeCollections);
}

QORV_DESCRIBE(DustStorePriceTableTemplate) {
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_debugName", &Self::m_debugName);
  type.Add("m_stringAttributeCollections", &Self::m_stringAttributeCollections);
  type.Add("m_intAttributeCollections", &Self::m_intAttributeCollections);
  type.Add("m_rarityAttributeCollections", &Self::m_rarityAttributeCollections);
  type.Add("m_factionAttributeCollections", &Self::m_factionAttributeCollections);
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
