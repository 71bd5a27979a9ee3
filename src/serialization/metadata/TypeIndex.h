// First half of the type library generator: describes the program's data types and the types they need. A build step
// gives it every type to describe, orders the graph and hands it to TypeWriter:
//
//   TypeIndex index;
//   for (const TypeInfo* type : Types::All()) index.AddType(&Reflect(*type));
//   index.Graph.BuildImplicitLinks();
//   TypeWriter::Write("out/QVData.dll", index.Graph, index.Graph.Resolve());
#pragma once

#include <exception>
#include <string_view>
#include <vector>

#include "foundation/patterns/Pattern.h"
#include "serialization/metadata/TypeGraph.h"

namespace qorv::MetadataGen {

class TypeIndex {
 public:
  TypeIndex();

  // The type's template, new or known; none when the type is not to be described. Throws when a member of an
  // enumeration does not fit into 32 bits.
  TypeTemplatePtr AddType(const ReflectedType* a_type);
  TypeTemplatePtr FindType(std::string_view a_name) const { return Graph.Find(a_name); }

  TypeGraph Graph;

  // On the console, the error's text on a line of its own.
  static void LogError(const std::exception* a_error, std::string_view a_message);

 private:
  using Template = const TypeTemplatePtr&;

  bool IsInternal(const ReflectedType& a_type) const;
  bool IsAllowedExternal(const ReflectedType& a_type) const;
  bool IsStripped(const ReflectedType& a_type) const;

  bool TemplateCanBeLoaded(const TypeTemplate& a_template);
  void LoadDeclaringType(Template a_template);
  void LoadClass(Template a_template);
  void LoadArray(Template a_template);
  void LoadEnum(TypeTemplate& a_template);
  void LoadGenericDef(Template a_template);
  void LoadGenericImpl(Template a_template);
  void LoadBaseType(Template a_template);
  void LoadInterfaces(Template a_template);
  void EnumerateMembers(Template a_template);

  std::vector<AttributeTemplate> LoadCustomAttributes(Template a_template, const ReflectedAttributes& a_attributes,
                                                      const std::string& a_owner);
  std::optional<AttributeTemplate> LoadCustomAttribute(const ReflectedAttribute& a_attribute);
  std::optional<ReflectedValue> ReplicateAttributeValue(const ReflectedValue& a_value);

  std::vector<Pattern> m_allowExternal;  // types of the language that may be referred to
  std::vector<Pattern> m_modules;        // the program's own types
  std::vector<Pattern> m_remove;         // never described, whatever else matches
};

}  // namespace qorv::MetadataGen
