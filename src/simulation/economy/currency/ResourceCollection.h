// Amounts of resources by type. Types with the amount 0 are removed.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class QSJsonReader;

class ResourceCollection : public Object {
  QORV_TYPE(ResourceCollection, Object)
 public:
  using RTYPE = Enums::RTYPE;

  ResourceCollection() = default;
  ResourceCollection(const ResourceCollection& a_other) = default;
  ResourceCollection(RTYPE a_type, int32_t a_value) { Set(a_type, a_value); }
  explicit ResourceCollection(QSJsonReader& a_reader);  // ignores amounts below 1

  // The reference follows later changes, so copy the map before changing the collection while
  // walking it.
  const std::map<RTYPE, int32_t>& Contents() const { return m_resources; }
  // Returns 0 for a type that has no entry.
  int32_t Get(RTYPE a_type) const;
  // Replaces the old amount. 0 erases the entry, and negative amounts are kept.
  void Set(RTYPE a_type, int32_t a_value);
  // The sum must fit into int32_t. Adding -5 to 5 erases the type.
  void Add(RTYPE a_type, int32_t a_value) { Set(a_type, Get(a_type) + a_value); }
  void Subtract(RTYPE a_type, int32_t a_value) { Set(a_type, Get(a_type) - a_value); }  // may become negative
  void Add(const ResourceCollection& a_other);
  void Subtract(const ResourceCollection& a_other);  // removes existing types that would become negative
  static Ref<ResourceCollection> Subtract(const ResourceCollection& a_first, const ResourceCollection& a_second);
  void MultiplyAndDivide(int32_t a_multiplier, int32_t a_divider);
  // True also after all amounts have been set to 0, because such entries do not stay in the map.
  bool IsEmpty() const { return m_resources.empty(); }
  void Clear() { m_resources.clear(); }
  std::string ToString() const override;

 private:
  // Holds no entry with the amount 0, so changes must go through Set. The map's order also fixes
  // the order in ToString.
  std::map<RTYPE, int32_t> m_resources;
};

// One type with its amount. Unlike the collection, it can hold the amount 0.
class ResourceData : public Object {
  QORV_TYPE(ResourceData, Object)
 public:
  ResourceData() = default;
  ResourceData(Enums::RTYPE a_type, int32_t a_amount) : m_type(a_type), m_amount(a_amount) {}
  Enums::RTYPE ResourceType() const { return m_type; }
  int32_t Amount() const { return m_amount; }

 private:
  Enums::RTYPE m_type = Enums::RTYPE::NONE;
  int32_t m_amount = 0;
};

}  // namespace qorv
