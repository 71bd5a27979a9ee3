/*
 * Collects the fields of a class that are to be saved, for use in a fixed order or by name.
 * GetOrCreate() runs the constructor on the first request, which walks from the class up to its
 * bases and filters the fields by their flags. The constructor also registers the serialized name,
 * so this happens when a list is first requested.
 */
#include "serialization/formats/PropertyList.h"

#include <algorithm>
#include <memory>

#include "foundation/text/Utf16.h"
#include "serialization/formats/SerializedTypes.h"

namespace qorv {
namespace {

// Returns the first flags other than PF_NONE, or PF_NONE.
PropertyFlags FirstFlags(const Marks& a_marks) {
  for (const Ref<Mark>& mark : a_marks) {
    const auto* flags = As<PropertyFlagsAttribute>(mark.Get());
    if (flags && flags->m_nFlags != PropertyFlags::PF_NONE) return flags->m_nFlags;
  }
  return PropertyFlags::PF_NONE;
}

// Computed fields have no storage, and the list formats do not support maps.
bool CanBeStored(const FieldInfo& a_field) {
  return !a_field.IsComputed() && a_field.Stored().Kind() != TypeKind::Map;
}

}  // namespace

PropertyFlags PropertyList::GetPropertyFlags(const TypeInfo& a_type) {
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    // PF_NONE on a derived class does not end the search, so it cannot cancel the flags of a base.
    if (const PropertyFlags flags = FirstFlags(type->OwnMarks()); flags != PropertyFlags::PF_NONE) return flags;
  }
  return PropertyFlags::PF_NONE;
}

PropertyFlags PropertyList::GetPropertyFlags(const FieldInfo& a_member) {
  // An attribute on the field decides even if it says PF_NONE, which excludes the field from a
  // saved class. Without one, the declaring class counts, so flags on a derived class do not add
  // the fields of its bases.
  return a_member.FindMark<PropertyFlagsAttribute>() ? FirstFlags(a_member.OwnMarks())
                                                     : GetPropertyFlags(a_member.Declaring());
}

const PropertyList& PropertyList::GetOrCreate(const TypeInfo& a_type) {
  static std::unordered_map<const TypeInfo*, std::unique_ptr<PropertyList>> lists;
  std::unique_ptr<PropertyList>& list = lists[&a_type];
  if (!list) list.reset(new PropertyList(a_type));
  return *list;
}

PropertyList::PropertyList(const TypeInfo& a_type) : m_name(SerializedTypes::GetSerializedName(a_type)) {
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    for (const FieldInfo& field : type->Fields()) {
      if (!CanBeStored(field) || GetPropertyFlags(field) == PropertyFlags::PF_NONE) continue;
      // Derived classes come first in the walk, so their field wins and a base field of the same
      // name is left out.
      if (m_nameToFieldInfo.emplace(field.Name(), &field).second) m_fieldInfo.push_back(&field);
    }
  }
  SerializedTypes::RegisterType(m_name, a_type);
  // UTF-16 order differs from the byte order of UTF-8 for characters above U+FFFF: their
  // surrogates start at D800 and sort before U+E000.
  std::ranges::sort(m_fieldInfo,
                    [](const FieldInfo* a, const FieldInfo* b) { return CompareUtf16(a->Name(), b->Name()) < 0; });
}

const FieldInfo* PropertyList::GetFieldInfo(std::string_view a_name) const {
  const auto found = m_nameToFieldInfo.find(a_name);
  return found == m_nameToFieldInfo.end() ? nullptr : found->second;
}

}  // namespace qorv
