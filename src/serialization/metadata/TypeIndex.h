// The first half of the type library generator: describes the program's data types and the types they depend on. The
// tool tools/type_library adds all types, sorts the graph and passes it to TypeWriter:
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

  // Returns the template of the type, which may already exist, or null if the type is excluded. Throws WrongType if a
  // member of an enumeration does not fit 32 bits.
  TypeTemplatePtr AddType(const ReflectedType* a_type);
  TypeTemplatePtr FindType(std::string_view a_name) const { return Graph.Find(a_name); }

  TypeGraph Graph;

  // Prints the message, and the text of the error on a separate line.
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
  std::vector<Pattern> m_modules;        // types of the program
  std::vector<Pattern> m_remove;         // types that are always excluded
};

}  // namespace qorv::MetadataGen
