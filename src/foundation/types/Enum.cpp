/*
 * Searches, lists and formats the members of an enumeration through its TypeInfo alone, so the
 * same code serves every instance of Enum, which casts the results. Parse and Values go by
 * unsigned value, while Max compares signed values.
 */
#include "foundation/types/Enum.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EnumFlagAttribute) {}
QORV_DESCRIBE(BitEnumAttribute) {}

// The stable sort keeps members of equal value in their described order. The values -1, 0, 1 come
// out as 0, 1, -1.
static std::vector<const EnumMember*> InValueOrder(const TypeInfo& a_type) {
  std::vector<const EnumMember*> members;
  for (const EnumMember& member : a_type.Members()) members.push_back(&member);
  std::ranges::stable_sort(members, {}, [](const EnumMember* a) { return static_cast<uint64_t>(a->value); });
  return members;
}

const EnumMember* EnumTable::Parse(const TypeInfo& a_type, std::string_view a_text) {
  if (const EnumMember* member = a_type.FindMember(a_text)) return member;
  // If several members share a text, the one with the lowest unsigned value wins.
  for (const EnumMember* member : InValueOrder(a_type)) {
    if (!member->text.empty() && member->text == a_text) return member;
  }
  return nullptr;
}

std::vector<int64_t> EnumTable::Values(const TypeInfo& a_type) {
  std::vector<int64_t> values;
  for (const EnumMember* member : InValueOrder(a_type)) values.push_back(member->value);
  return values;
}

int64_t EnumTable::Max(const TypeInfo& a_type) {
  // The type must have at least one member. Here -1 is less than 0.
  return std::ranges::max_element(a_type.Members(), {}, &EnumMember::value)->value;
}

std::string EnumTable::Describe(const TypeInfo& a_type, int64_t a_value) {
  const EnumMember* member = a_type.FindMember(a_value);
  if (!member) return std::to_string(a_value);
  return member->text.empty() ? member->name : member->text;
}

uint64_t EnumTable::ToFlags(int64_t a_value) {
  if (a_value < 0) throw std::overflow_error("A negative value is not a set of flags.");
  return static_cast<uint64_t>(a_value);
}

}  // namespace qorv
