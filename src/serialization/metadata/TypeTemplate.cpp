#include "serialization/metadata/TypeTemplate.h"

#include <algorithm>

namespace qorv::MetadataGen {

bool AttributeTemplate::HasMemberValue(std::string_view a_name) const {
  return std::ranges::any_of(MemberValues, [&](const auto& a_value) { return a_value.first == a_name; });
}

std::string MemberTemplate::ToString() const {
  return TypeName + " " + Name + (DefaultValue ? " = " + DefaultValue->value.ToText() : "");
}

const MemberTemplate* TypeTemplate::FindMember(std::string_view a_name) const {
  const auto found = std::ranges::find(Members, a_name, &MemberTemplate::Name);
  return found == Members.end() ? nullptr : &*found;
}

std::string TypeTemplate::GetFullName(const ReflectedType& a_type) {
  std::string before = a_type.space;
  if (a_type.declaring) {
    before = GetFullName(*a_type.declaring);
    if (before.empty()) return "";
  }
  std::string name = a_type.name;
  if (a_type.IsGeneric()) {
    const size_t arity = name.find('`');
    if (arity == name.npos) return "";
    name.resize(arity);
    if (a_type.isDefinition) name += "~";
    name += GetGenericParams(a_type.arguments);
  }
  return before.empty() ? name : before + "." + name;
}

std::string TypeTemplate::GetGenericParams(const std::vector<const ReflectedType*>& a_types) {
  std::string text = "<";
  for (const ReflectedType* type : a_types) {
    if (text.size() > 1) text += ", ";
    text += type->fullName.empty() ? type->name : GetFullName(*type);
  }
  return text + ">";
}

}  // namespace qorv::MetadataGen
