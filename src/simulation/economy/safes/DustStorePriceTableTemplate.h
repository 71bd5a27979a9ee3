// The prices of the dust store. Each attribute of an offer ("Rarity", "Faction", ...) has a collection with one factor
// for each value and currency. The price is the product of the factors of all attributes.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class DustStoreCostEntry : public Object {
  QORV_TYPE(DustStoreCostEntry, Object)
 public:
  DustStoreCostEntry() = default;
  DustStoreCostEntry(FixedValue a_tp, FixedValue a_gold, FixedValue a_dust)
      : m_tpValue(a_tp), m_goldValue(a_gold), m_dustValue(a_dust) {}
  FixedValue TryGetCost(Enums::RTYPE a_resourceType, FixedValue a_default) const;  // a_default for other resources

  FixedValue m_tpValue;
  FixedValue m_goldValue;
  FixedValue m_dustValue;
};

class DustStoreAttributeValueCollection : public Object {
  QORV_TYPE(DustStoreAttributeValueCollection, Object)
 public:
  FixedValue GetNonExposedValue(Enums::RTYPE a_resourceType, FixedValue a_default) const {
    return GetValueForEntry(m_notExposedValue.Get(), a_resourceType, a_default);
  }
  static FixedValue GetValueForEntry(const DustStoreCostEntry* a_entry, Enums::RTYPE a_resourceType,
                                     FixedValue a_default) {
    return a_entry ? a_entry->TryGetCost(a_resourceType, a_default) : a_default;
  }

  std::string m_name;
  Ref<DustStoreCostEntry> m_notExposedValue;  // used if the attribute is hidden
  Ref<DustStoreCostEntry> m_defaultValue;     // used for values that are not in m_costKeys

 protected:
  DustStoreAttributeValueCollection() = default;
};

template <class T>
class GenericDustStoreAttributeValueCollection : public DustStoreAttributeValueCollection {
 public:
  FixedValue GetValue(Enums::RTYPE a_resourceType, const T& a_exposedValue, FixedValue a_default) const {
    const auto index = static_cast<size_t>(std::ranges::find(m_costKeys, a_exposedValue) - m_costKeys.begin());
    const Ref<DustStoreCostEntry>& entry = index < m_costValues.size() ? m_costValues[index] : m_defaultValue;
    return GetValueForEntry(entry.Get(), a_resourceType, a_default);
  }

  std::vector<T> m_costKeys;
  std::vector<Ref<DustStoreCostEntry>> m_costValues;  // in the order of m_costKeys
};

class DustStoreIntAttributeValueCollection final : public GenericDustStoreAttributeValueCollection<int32_t> {
  QORV_TYPE(DustStoreIntAttributeValueCollection, DustStoreAttributeValueCollection)
};
class DustStoreRarityAttributeValueCollection final : public GenericDustStoreAttributeValueCollection<Enums::RARITY> {
  QORV_TYPE(DustStoreRarityAttributeValueCollection, DustStoreAttributeValueCollection)
};
class DustStoreFactionAttributeValueCollection final : public GenericDustStoreAttributeValueCollection<Enums::FACTION> {
  QORV_TYPE(DustStoreFactionAttributeValueCollection, DustStoreAttributeValueCollection)
};
class DustStoreStringAttributeValueCollection final : public GenericDustStoreAttributeValueCollection<std::string> {
  QORV_TYPE(DustStoreStringAttributeValueCollection, DustStoreAttributeValueCollection)
};

template <class T>
class DustStoreAttributeValueCollectionContainer : public Object {
 public:
  T* FindCollection(std::string_view a_attributeName) const {  // may return null
    for (const Ref<T>& collection : m_attributeCollections) {
      if (collection->m_name == a_attributeName) return collection.Get();
    }
    return nullptr;
  }
  FixedValue GetNonExposedValue(std::string_view a_attributeName, Enums::RTYPE a_resourceType,
                                FixedValue a_default) const {
    const T* collection = FindCollection(a_attributeName);
    return collection ? collection->GetNonExposedValue(a_resourceType, a_default) : a_default;
  }
  template <class V>
  FixedValue GetValue(std::string_view a_attributeName, const V& a_value, Enums::RTYPE a_resourceType,
                      FixedValue a_default) const {
    const T* collection = FindCollection(a_attributeName);
    return collection ? collection->GetValue(a_resourceType, a_value, a_default) : a_default;
  }

  std::vector<Ref<T>> m_attributeCollections;
};

class DustStoreStringAttributeValueCollectionContainer final
    : public DustStoreAttributeValueCollectionContainer<DustStoreStringAttributeValueCollection> {
  QORV_TYPE(DustStoreStringAttributeValueCollectionContainer, Object)
};
class DustStoreIntAttributeValueCollectionContainer final
    : public DustStoreAttributeValueCollectionContainer<DustStoreIntAttributeValueCollection> {
  QORV_TYPE(DustStoreIntAttributeValueCollectionContainer, Object)
};
class DustStoreRarityAttributeValueCollectionContainer final
    : public DustStoreAttributeValueCollectionContainer<DustStoreRarityAttributeValueCollection> {
  QORV_TYPE(DustStoreRarityAttributeValueCollectionContainer, Object)
};
class DustStoreFactionAttributeValueCollectionContainer final
    : public DustStoreAttributeValueCollectionContainer<DustStoreFactionAttributeValueCollection> {
  QORV_TYPE(DustStoreFactionAttributeValueCollectionContainer, Object)
};

// All functions return a_default if there is no collection for the attribute.
class DustStorePriceTableTemplate : public Object {
  QORV_TYPE(DustStorePriceTableTemplate, Object)
 public:
  using RTYPE = Enums::RTYPE;

  DustStorePriceTableTemplate();

  FixedValue GetValueForExposedAtribute(std::string_view a_attributeName, int32_t a_attributeValue,
                                        RTYPE a_resourceType, FixedValue a_default) const {
    return m_intAttributeCollections->GetValue(a_attributeName, a_attributeValue, a_resourceType, a_default);
  }
  FixedValue GetValueForExposedAtribute(std::string_view a_attributeName, Enums::RARITY a_attributeValue,
                                        RTYPE a_resourceType, FixedValue a_default) const {
    return m_rarityAttributeCollections->GetValue(a_attributeName, a_attributeValue, a_resourceType, a_default);
  }
  FixedValue GetValueForExposedAtribute(std::string_view a_attributeName, Enums::FACTION a_attributeValue,
                                        RTYPE a_resourceType, FixedValue a_default) const {
    return m_factionAttributeCollections->GetValue(a_attributeName, a_attributeValue, a_resourceType, a_default);
  }
  FixedValue GetValueForExposedAtribute(std::string_view a_attributeName, const std::string& a_attributeValue,
                                        RTYPE a_resourceType, FixedValue a_default) const {
    return m_stringAttributeCollections->GetValue(a_attributeName, a_attributeValue, a_resourceType, a_default);
  }

  FixedValue GetNotExposedIntValue(std::string_view a_attributeName, RTYPE a_type, FixedValue a_default) const {
    return m_intAttributeCollections->GetNonExposedValue(a_attributeName, a_type, a_default);
  }
  FixedValue GetNotExposedRarityValue(std::string_view a_attributeName, RTYPE a_type, FixedValue a_default) const {
    return m_rarityAttributeCollections->GetNonExposedValue(a_attributeName, a_type, a_default);
  }
  FixedValue GetNotExposedFactionValue(std::string_view a_attributeName, RTYPE a_type, FixedValue a_default) const {
    return m_factionAttributeCollections->GetNonExposedValue(a_attributeName, a_type, a_default);
  }
  FixedValue GetNotExposedStringValue(std::string_view a_attributeName, RTYPE a_type, FixedValue a_default) const {
    return m_stringAttributeCollections->GetNonExposedValue(a_attributeName, a_type, a_default);
  }

  int32_t m_templateID = 0;
  std::string m_debugName;
  Ref<DustStoreStringAttributeValueCollectionContainer> m_stringAttributeCollections;
  Ref<DustStoreIntAttributeValueCollectionContainer> m_intAttributeCollections;
  Ref<DustStoreRarityAttributeValueCollectionContainer> m_rarityAttributeCollections;
  Ref<DustStoreFactionAttributeValueCollectionContainer> m_factionAttributeCollections;
};

}  // namespace qorv
