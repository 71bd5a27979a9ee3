// Creates type descriptions manually, for cases that the program's own types do not cover: generic definitions,
// properties, library classes and others.
#pragma once

#include <algorithm>
#include <deque>

#include "foundation/types/Types.h"
#include "serialization/metadata/Reflection.h"

namespace qorv::MetadataGen {

// Owns the descriptions it creates and returns references to them, which tests adjust afterwards.
// The descriptions point to one another, so this object has to outlive whatever uses them.
class MadeUpTypes {
 public:
  // Creates a class of the program, such as "Game.Unit". Its base is Object.
  ReflectedType& Class(const std::string& a_fullName) {
    ReflectedType& type = m_types.emplace_back();
    const size_t dot = a_fullName.rfind('.');
    // Without a dot, rfind returns npos, and npos + 1 wraps to 0, so the whole text becomes the
    // name and the namespace stays empty.
    type.name = a_fullName.substr(dot + 1);
    if (dot != a_fullName.npos) type.space = a_fullName.substr(0, dot);
    type.fullName = a_fullName;
    type.module = c_gameModule;
    type.base = &Reflect<Object>();
    return type;
  }
  ReflectedType& LanguageClass(const std::string& a_name) {
    ReflectedType& type = Class(std::string(c_languageNamespace) + "." + a_name);
    type.module = c_languageModule;
    return type;
  }
  // The full name of the declaring class also becomes the namespace: Gun in "Game.Unit" gets the
  // namespace "Game.Unit".
  ReflectedType& Nested(const ReflectedType& a_declaring, const std::string& a_name) {
    ReflectedType& type = Class(a_declaring.fullName + "." + a_name);
    type.declaring = &a_declaring;
    type.flags = TypeFlags::NestedPublic;
    return type;
  }
  // Literals are static fields of the enumeration's own type. Their values are kept as 64-bit
  // numbers so that tests can also describe ones that don't fit into 32 bits.
  ReflectedType& Enum(const std::string& a_fullName, std::vector<std::pair<std::string, int64_t>> a_literals) {
    ReflectedType& type = Class(a_fullName);
    type.kind = ReflectedType::Enumeration;
    std::vector<ReflectedMember> members;
    for (const auto& [name, value] : a_literals) {
      members.push_back(Field(name, type, FieldFlags::Public | FieldFlags::Static | FieldFlags::Literal));
      members.back().value = {&Reflect<int64_t>(), value};
    }
    type.members = [members] { return members; };
    return type;
  }
  ReflectedType& ArrayOf(const ReflectedType& a_element) {
    ReflectedType& type = Class(a_element.fullName + "[]");
    type.kind = ReflectedType::Array;
    type.element = &a_element;
    return type;
  }
  // Creates a generic definition with these parameter names.
  ReflectedType& Definition(const std::string& a_fullName, const std::vector<std::string>& a_parameters) {
    // "Game.Pair" with two parameters becomes "Game.Pair`2". The parameters themselves get a name
    // but no full name, which Made relies on.
    ReflectedType& type = Class(a_fullName + "`" + std::to_string(a_parameters.size()));
    type.isDefinition = true;
    for (const std::string& name : a_parameters) {
      ReflectedType& parameter = m_types.emplace_back();
      parameter.kind = ReflectedType::Parameter;
      parameter.name = name;
      type.arguments.push_back(&parameter);
    }
    return type;
  }
  ReflectedType& Made(const ReflectedType& a_definition, std::vector<const ReflectedType*> a_arguments) {
    // Copies the definition as it is now, including its module and members. Changes made to the
    // definition later don't reach the copy, so set it up first.
    ReflectedType& type = m_types.emplace_back(a_definition);
    type.isDefinition = false;
    type.definition = &a_definition;
    type.arguments = std::move(a_arguments);
    for (const ReflectedType* argument : type.arguments) {
      type.fullName += "[" + argument->fullName + ", " + argument->module + "]";
    }
    // An argument without a full name is a parameter or a type that still contains one. The result
    // then has no full name either, and this carries on to types made from it.
    if (std::ranges::count(type.arguments, "", &ReflectedType::fullName) > 0) type.fullName.clear();
    return type;
  }

  static ReflectedMember Field(const std::string& a_name, const ReflectedType& a_type,
                               uint32_t a_flags = FieldFlags::Public) {
    ReflectedMember member;
    member.name = a_name;
    member.type = &a_type;
    member.flags = a_flags;
    return member;
  }
  // Replaces earlier members. The function holds its own copy of the list, so the caller's may go
  // away.
  static void Fill(ReflectedType& a_type, std::vector<ReflectedMember> a_members) {
    a_type.members = [a_members] { return a_members; };
  }
  static void Attach(ReflectedType& a_type, ReflectedAttribute a_attribute) {
    a_type.attributes = [a_attribute] { return std::vector{a_attribute}; };
  }
  template <class T>
  static ReflectedValue ValueOf(T a_value) {
    return {&Reflect<T>(), Value(a_value)};
  }
  // An argument whose declared type is the type of the value.
  static ReflectedAttribute::Argument Argument(const ReflectedValue& a_value) { return {a_value.type, a_value}; }

 private:
  // A deque, because adding at its end leaves references to existing elements valid. A vector
  // would move them and break the pointers between descriptions.
  std::deque<ReflectedType> m_types;
};

}  // namespace qorv::MetadataGen
