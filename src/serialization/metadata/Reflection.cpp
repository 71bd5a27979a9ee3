/*
 * Builds and caches descriptions of run-time types, and derives the arrays, generic definitions
 * and language bases that belong to them. Reflect passes each request to one shared Reflection
 * object. Its Of function fills a description on the first request and follows bases, interfaces,
 * outer types and generic arguments recursively. Members and marks are read later, when the
 * functions stored in the description are called.
 */
#include "serialization/metadata/Reflection.h"

#include <deque>
#include <map>
#include <unordered_map>

#include "foundation/types/TypeInfo.h"
#include "foundation/types/Types.h"
#include "serialization/metadata/TypeTemplate.h"

namespace qorv::MetadataGen {

// A nested type is visible only if the types around it are visible too, so this climbs the
// declaring types until one is not nested. A nested public type without a declaring type counts as
// visible.
bool ReflectedType::IsVisible() const {
  const uint32_t visibility = flags & TypeFlags::Visibility;
  return visibility == TypeFlags::Public ||
         (visibility == TypeFlags::NestedPublic && (!declaring || declaring->IsVisible()));
}

namespace {

// Object and Mark are in the game's module, but the generator treats them as types of the language.
bool IsLanguage(const TypeInfo& a_type) {
  return a_type.Module() == c_languageModule || &a_type == &TypeOf<Object>() || &a_type == &TypeOf<Mark>();
}

// The references it returns stay valid forever, because its containers never move or remove elements.
class Reflection {
 public:
  const ReflectedType& Of(const TypeInfo& a_type) {
    // A reference shares the description of the type it refers to, so no description of kind
    // Reference is stored.
    if (a_type.Kind() == TypeKind::Reference) return Of(a_type.Element());
    const auto [place, isNew] = m_types.try_emplace(&a_type);
    // Describe can insert more types. A rehash of the map invalidates the iterator, but not this
    // reference to the element.
    ReflectedType& type = place->second;
    if (isNew) Describe(type, a_type);  // after the insertion, because a type can be an argument of its own base
    return type;
  }

  const ReflectedType& LanguageBase(const char* a_name) {
    // These keys have no dot, while DefinitionOf puts a dot into each of its keys, so the two
    // kinds of entries cannot collide.
    ReflectedType& type = m_named[a_name];
    // An empty name means that the lookup above has just created the entry.
    if (type.name.empty()) {
      type.name = a_name;
      type.space = c_languageNamespace;
      type.module = c_languageModule;
      type.fullName = type.space + "." + type.name;
      type.flags |= TypeFlags::Abstract;
      type.base = &Of(TypeOf<Object>());
    }
    return type;
  }

 private:
  void Describe(ReflectedType& a_type, const TypeInfo& a_info) {
    if (a_info.Generic() == "Array") return DescribeArray(a_type, Of(a_info.Element()));

    // Object and Mark get the language's namespace and module here, so later filters by name or
    // module see them as language types.
    const bool isLanguage = IsLanguage(a_info);
    a_type.name = a_info.Name();
    a_type.space = isLanguage ? c_languageNamespace : a_info.Namespace();
    a_type.fullName = isLanguage ? a_type.space + "." + a_info.FullName() : a_info.FullName();
    a_type.module = isLanguage ? c_languageModule : a_info.Module();
    a_type.flags = a_info.Outer() ? TypeFlags::NestedPublic : TypeFlags::Public;
    if (a_info.Outer()) a_type.declaring = &Of(*a_info.Outer());
    if (a_info.Base()) a_type.base = &Of(*a_info.Base());
    if (a_info.IsAbstract()) a_type.flags |= TypeFlags::Abstract;
    // The registry is only asked whether the class is abstract, so an abstract class counts as one
    // with abstract methods.
    a_type.hasAbstractMethod = a_info.IsClass() && a_info.IsAbstract();
    for (const TypeInfo* interface : a_info.Interfaces()) a_type.interfaces.push_back(&Of(*interface));

    switch (a_info.Kind()) {
      case TypeKind::Interface:
        a_type.flags |= TypeFlags::Interface;
        break;
      case TypeKind::Enumeration:
        a_type.kind = ReflectedType::Enumeration;
        // Replaces the base that was set from the registry above, as the structure case does too.
        a_type.base = &ReflectEnumerationBase();
        a_type.flags |= TypeFlags::Sealed | TypeFlags::Serializable;
        break;
      case TypeKind::Structure:
        a_type.base = &LanguageBase("Structure");
        a_type.flags |= TypeFlags::Sealed | TypeFlags::Serializable;
        break;
      default:
        a_type.flags |= TypeFlags::Serializable;
    }
    // Evaluated on demand, because fields can lead back to types that are still being described.
    // The lambdas hold a_info by reference, so it must outlive the description.
    a_type.members = [this, &a_info] { return MembersOf(a_info); };
    a_type.attributes = [this, &a_info] { return AttributesOf(a_info.OwnMarks()); };

    if (a_info.Generic().empty()) return;
    for (const TypeInfo* argument : a_info.Arguments()) a_type.arguments.push_back(&Of(*argument));
    // The arguments must be complete before the name is extended, and both before DefinitionOf,
    // which uses them. "List" with one argument becomes "List`1".
    a_type.name += "`" + std::to_string(a_type.arguments.size());
    a_type.definition = &DefinitionOf(a_type);
  }

  void DescribeArray(ReflectedType& a_type, const ReflectedType& a_element) {
    a_type.kind = ReflectedType::Array;
    a_type.space = a_element.space;
    const std::string element = TypeTemplate::GetFullName(a_element);
    // Cuts the namespace and its dot from the full name. With the namespace "Game", "Game.Town"
    // loses 5 characters and gives "Town[]".
    a_type.name = element.substr(a_type.space.empty() ? 0 : a_type.space.size() + 1) + "[]";
    // The full name stays empty if the element has none, which marks the array as containing a
    // generic parameter.
    if (!a_element.fullName.empty()) a_type.fullName = a_element.fullName + "[]";
    a_type.module = a_element.module;
    a_type.flags |= TypeFlags::Sealed | TypeFlags::Serializable;
    a_type.element = &a_element;
  }

  std::vector<ReflectedMember> MembersOf(const TypeInfo& a_info) {
    std::vector<ReflectedMember> members;
    for (const EnumMember& literal : a_info.Members()) {
      ReflectedMember& member = members.emplace_back();
      member.name = literal.name;
      // The type of a literal is the enumeration itself, not a number type.
      member.type = &Of(a_info);
      member.flags = FieldFlags::Public | FieldFlags::Static | FieldFlags::Literal;
      member.value = ValueOf(literal.value);
    }
    for (const FieldInfo& field : a_info.Fields()) {
      ReflectedMember& member = members.emplace_back();
      member.name = field.Name();
      member.type = &Of(field.Type());
      member.flags = field.IsPrivate() ? FieldFlags::Private : FieldFlags::Public;
      member.isProperty = field.IsComputed();
      member.isWritable = !field.IsReadOnly();
      member.attributes = [this, &field] { return AttributesOf(field.OwnMarks()); };
    }
    return members;
  }

  // The described fields of a mark become named values.
  std::vector<ReflectedAttribute> AttributesOf(const Marks& a_marks) {
    std::vector<ReflectedAttribute> attributes;
    for (const Ref<Mark>& mark : a_marks) {
      ReflectedAttribute& attribute = attributes.emplace_back();
      attribute.constructor = &Of(mark->Type());
      for (const FieldInfo* field : mark->Type().AllFields()) {
        attribute.named.emplace_back(field->Name(), ValueOf(field->Get(mark.Peek())));
      }
    }
    return attributes;
  }

  ReflectedValue ValueOf(Value a_value) {
    if (a_value.IsNone()) return {};
    // The type must be read before the value is moved away in the next line.
    const ReflectedType& type = Of(a_value.Type());
    return {&type, std::move(a_value)};
  }

  // The registry only has finished types. A generic definition is derived from the first type that was made from it, by
  // replacing its arguments with parameters.
  const ReflectedType& DefinitionOf(const ReflectedType& a_made) {
    ReflectedType& type = m_named[a_made.space + "." + a_made.name];
    // A later type with the same namespace, name and number of arguments reuses the definition
    // made from the first one.
    if (type.isDefinition) return type;
    // At this point a_made has no definition yet, so the copy has none either. The copied
    // arguments, base, interfaces and members still belong to the made type and are replaced
    // below.
    type = a_made;
    type.isDefinition = true;
    type.fullName = a_made.space.empty() ? a_made.name : a_made.space + "." + a_made.name;
    type.arguments.clear();
    for (size_t i = 0; i < a_made.arguments.size(); ++i) {
      ReflectedType& parameter = m_open.emplace_back();
      parameter.kind = ReflectedType::Parameter;
      // One argument gives "T", two give "T1" and "T2".
      parameter.name = a_made.arguments.size() == 1 ? "T" : "T" + std::to_string(i + 1);
      type.arguments.push_back(&parameter);
    }
    if (a_made.base) type.base = &Open(*a_made.base, a_made, type);
    for (const ReflectedType*& interface : type.interfaces) interface = &Open(*interface, a_made, type);
    // The lambda refers to a_made, which is safe to keep because it is an element of m_types. Its
    // members are read only on this call, and their types are opened each time.
    type.members = [this, &a_made, &type] {
      std::vector<ReflectedMember> members = a_made.members();
      for (ReflectedMember& member : members) member.type = &Open(*member.type, a_made, type);
      return members;
    };
    return type;
  }

  // Replaces the arguments of a_made inside a_type with the parameters of the definition, at any
  // depth of arrays and generic arguments. For Singleton<Safes>, Safes becomes T and an array of
  // Safes becomes "T[]". A type that contains none of the arguments is returned as it is.
  const ReflectedType& Open(const ReflectedType& a_type, const ReflectedType& a_made,
                            const ReflectedType& a_definition) {
    // Arguments are compared by address, which works because Of keeps one description for each
    // registered type.
    for (size_t i = 0; i < a_made.arguments.size(); ++i) {
      if (a_made.arguments[i] == &a_type) return *a_definition.arguments[i];
    }
    if (a_type.element) {
      const ReflectedType& element = Open(*a_type.element, a_made, a_definition);
      if (&element == a_type.element) return a_type;
      DescribeArray(m_open.emplace_back(), element);
      return m_open.back();
    }
    ReflectedType open = a_type;
    for (const ReflectedType*& argument : open.arguments) argument = &Open(*argument, a_made, a_definition);
    // Nothing was replaced, so the copy is dropped and the original keeps its identity.
    if (open.arguments == a_type.arguments) return a_type;
    open.fullName.clear();
    // Repeated calls can add equal types at different addresses, so compare open types by name,
    // not by address.
    return m_open.emplace_back(std::move(open));
  }

  std::unordered_map<const TypeInfo*, ReflectedType> m_types;
  std::map<std::string, ReflectedType> m_named;  // generic definitions, and types that only exist in the language
  std::deque<ReflectedType> m_open;              // generic parameters, and types that contain them
};

// The object is never deleted, so descriptions and their lambdas stay usable even while static
// objects are destroyed at exit.
Reflection& TheReflection() {
  static Reflection& reflection = *new Reflection;
  return reflection;
}

}  // namespace

const ReflectedType& Reflect(const TypeInfo& a_type) {
  return TheReflection().Of(a_type);
}
const ReflectedType& ReflectEnumerationBase() {
  return TheReflection().LanguageBase("Enumeration");
}

}  // namespace qorv::MetadataGen
