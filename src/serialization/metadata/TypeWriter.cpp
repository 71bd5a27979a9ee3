#include "serialization/metadata/TypeWriter.h"

#include <algorithm>
#include <functional>
#include <stdexcept>

#include "foundation/files/Files.h"
#include "serialization/metadata/TypeIndex.h"
#include "serialization/metadata/TypeLibrary.h"

namespace qorv::MetadataGen {

namespace {

constexpr uint32_t c_standardCall = 1;

// Runs a step for a single type. A LibraryError is reported and does not affect other types.
void Try(const std::string& a_failure, const std::function<void()>& a_step) {
  try {
    a_step();
  } catch (const LibraryError& error) {
    TypeIndex::LogError(&error, a_failure);
  }
}

// The build has several phases, each over all types. If a phase needs something that an earlier phase did not build, it
// is left out.
class State {
 public:
  State(const std::string& a_baseName, TypeGraph& a_graph, const std::vector<TypeTemplatePtr>& a_types)
      : m_namespace(a_baseName + "."), m_graph(a_graph), m_types(a_types), m_library(*a_graph.Library) {
    std::erase(m_namespace, '-');
  }

  void CreateAllTypes() {
    for (const TypeTemplatePtr& type : m_types) {
      if (type->DynamicType) continue;
      const bool isMade = type->IsGenericImpl() || type->IsGenericImplPartial();
      if (type->IsExternal && !isMade) {
        type->DynamicType = &m_library.Refer(*type->OriginalType);
      } else if (type->IsArray() || isMade || type->IsNested) {
        continue;  // nested types are created with the enclosing type
      } else if (type->IsEnum()) {
        AddEnum(m_library.DefineEnum(GetRelativeName(*type), TypeFlags::Public), *type);
      } else {
        Try("Failed to create type " + type->FullName,
            [&] { AddType(m_library.DefineType(GetRelativeName(*type), type->Attributes), *type); });
      }
    }
  }

  void ImplementGenerics() {
    for (const TypeTemplatePtr& type : m_types) {
      if (!IsBuilder(type->DynamicType) || !type->IsGenericType()) continue;
      const TypeTemplatePtr base = FindBaseDefinition(*type);
      if (!base) continue;
      LibraryType* parent = base->DynamicType;
      if (parent && base->IsGenericType()) {
        std::vector<LibraryType*> own;
        for (const GenericArgTemplate& argument : type->GenericArguments) own.push_back(argument.DynamicType);
        parent = &m_library.Instantiate(*parent, std::move(own));
      }
      type->DynamicType->SetParent(parent);
    }
    for (const TypeTemplatePtr& type : m_types) {
      if (type->DynamicType || !type->IsGenericImpl()) continue;
      const TypeTemplatePtr definition = FindBaseDefinition(*type);
      if (!definition || !definition->DynamicType) continue;
      std::vector<LibraryType*> arguments;
      for (GenericArgTemplate& argument : type->GenericArguments) {
        if (!argument.DynamicType) argument.DynamicType = FindBuiltType(argument.TypeName);
        if (!argument.DynamicType) break;
        arguments.push_back(argument.DynamicType);
      }
      if (arguments.size() != type->GenericArguments.size()) continue;
      type->DynamicType = &m_library.Instantiate(*definition->DynamicType, std::move(arguments));
    }
  }

  void HookupInheritance() {
    for (const TypeTemplatePtr& type : m_types) {
      if (!IsBuilder(type->DynamicType) || type->IsGeneric()) continue;
      if (const TypeTemplatePtr base = m_graph.Find(type->BaseTypeName)) {
        Try("Failed to set type " + type->FullName + " parent to " + base->FullName,
            [&] { type->DynamicType->SetParent(base->DynamicType); });
      }
      for (const std::string& name : type->Interfaces) {
        if (LibraryType* interface = FindBuiltType(name)) type->DynamicType->interfaces.push_back(interface);
      }
    }
  }

  void HookupArrays() {
    for (const TypeTemplatePtr& type : m_types) {
      if (!type->IsArray()) continue;
      LibraryType* element = FindBuiltType(type->BaseTypeName);
      if (IsBuilder(element)) type->DynamicType = &m_library.MakeArray(*element);
    }
  }

  void BindAllMembers() {
    for (const TypeTemplatePtr& type : m_types) {
      if (!IsBuilder(type->DynamicType) || type->IsEnum()) continue;
      for (MemberTemplate& member : type->Members) {
        LibraryType* fieldType = FindFieldType(*type, member.TypeName);
        if (!fieldType) continue;
        LibraryField& field = type->DynamicType->DefineField(member.Name, *fieldType, FieldFlags::Public);
        member.DynamicInfo = &field;
        if (member.DefaultValue) field.constant = LibraryValue::Of(*member.DefaultValue);
        field.attributes = BuildAttribs(type->FullName + "." + member.Name, member.CustomAttributes);
      }
    }
  }

  void BindClassAttributes() {
    for (const TypeTemplatePtr& type : m_types) {
      if (!IsBuilder(type->DynamicType)) continue;
      type->DynamicType->attributes = BuildAttribs(type->FullName, type->CustomAttributes);
    }
  }

  void Finalize() {
    for (const TypeTemplatePtr& type : m_types) {
      const bool isDefined = IsBuilder(type->DynamicType) ||
                             (type->DynamicType && type->DynamicType->kind == LibraryType::Kind::Enumeration);
      if (isDefined) Try("Failed to create type " + type->FullName, [&] { type->DynamicType->Complete(); });
    }
  }

 private:
  static bool IsBuilder(const LibraryType* a_type) { return a_type && a_type->IsOpenClass(); }

  LibraryType* FindBuiltType(const std::string& a_name) const {
    const TypeTemplatePtr type = m_graph.Find(a_name);
    return type ? type->DynamicType : nullptr;
  }

  // Returns the base, or its definition if it was made with generic parameters.
  TypeTemplatePtr FindBaseDefinition(const TypeTemplate& a_type) const {
    TypeTemplatePtr base = m_graph.Find(a_type.BaseTypeName);
    while (base && base->IsGenericImplPartial()) base = m_graph.Find(base->BaseTypeName);
    return base;
  }

  // The name of a type in the library: without the name of the enclosing type, and with the number of generic
  // parameters.
  std::string GetRelativeName(const TypeTemplate& a_type) const {
    std::string name = m_namespace + a_type.FullName;
    if (a_type.IsGeneric()) {
      std::erase(name, '~');
      if (const size_t arguments = name.find('<'); arguments != name.npos) {
        name.resize(arguments);
        name += "`" + std::to_string(a_type.GenericArguments.size());
      }
    }
    if (a_type.IsNested) {
      const std::string outer = m_namespace + a_type.DeclaringTypeName;
      if (name.starts_with(outer)) name.erase(0, outer.size() + 1);
    }
    return name;
  }

  void AddType(LibraryType& a_built, TypeTemplate& a_type) {
    a_type.DynamicType = &a_built;
    if (a_type.IsGenericType()) {
      for (GenericArgTemplate& argument : a_type.GenericArguments) {
        argument.DynamicType = &m_library.DefineParameter(a_built, argument.ArgName);
      }
    }
    for (const std::string& name : a_type.NestedTypes) {
      const TypeTemplatePtr nested = m_graph.Find(name);
      if (!nested || nested->IsGenericImpl() || nested->IsGenericImplPartial()) continue;
      if (nested->IsEnum()) {
        LibraryType& built =
            m_library.DefineType(GetRelativeName(*nested), TypeFlags::NestedPublic | TypeFlags::Sealed, &a_built);
        built.SetParent(&m_library.Refer(ReflectEnumerationBase()));
        AddEnum(built, *nested);
      } else {
        const uint32_t flags = (nested->Attributes & ~3u) | TypeFlags::NestedPublic;
        AddType(m_library.DefineType(GetRelativeName(*nested), flags, &a_built), *nested);
      }
    }
    if (!a_type.IsInterface) {
      a_type.DynamicCTor = &a_built.constructors.emplace_back(LibraryConstructor{FieldFlags::Public, c_standardCall});
    }
  }

  void AddEnum(LibraryType& a_built, TypeTemplate& a_type) {
    a_type.DynamicType = &a_built;
    const ReflectedType& whole = Reflect<int32_t>();
    a_built.DefineField("value__", m_library.Refer(whole), FieldFlags::Private | FieldFlags::SpecialName);
    for (const auto& [name, value] : a_type.EnumValues) {
      const uint32_t flags = FieldFlags::Public | FieldFlags::Static | FieldFlags::Literal;
      a_built.DefineField(name, a_built, flags).constant = LibraryValue::Of({&whole, value});
    }
  }

  // Returns null for a type that could not be built.
  LibraryType* FindFieldType(const TypeTemplate& a_owner, const std::string& a_name) {
    const auto parameter = std::ranges::find(a_owner.GenericArguments, a_name, &GenericArgTemplate::ArgName);
    if (parameter != a_owner.GenericArguments.end()) return parameter->DynamicType;
    const TypeTemplatePtr type = m_graph.Find(a_name);
    if (!type || type->DynamicType || !type->IsGenericImplPartial()) return type ? type->DynamicType : nullptr;

    LibraryType* definition = FindBuiltType(type->BaseTypeName);
    if (!definition) return nullptr;
    std::vector<LibraryType*> arguments;
    for (const GenericArgTemplate& argument : type->GenericArguments) {
      LibraryType* built = argument.DynamicType;
      if (!built) {
        const auto own = std::ranges::find(a_owner.GenericArguments, argument.AliasName, &GenericArgTemplate::ArgName);
        if (own != a_owner.GenericArguments.end()) built = own->DynamicType;
      }
      if (!built) return nullptr;
      arguments.push_back(built);
    }
    return &m_library.Instantiate(*definition, std::move(arguments));
  }

  std::vector<LibraryAttribute> BuildAttribs(const std::string& a_parentName,
                                             const std::vector<AttributeTemplate>& a_attributes) {
    std::vector<LibraryAttribute> built;
    for (const AttributeTemplate& attribute : a_attributes) {
      const TypeTemplatePtr type = m_graph.Find(attribute.TypeName);
      if (!type || !type->DynamicType) continue;
      if (attribute.IsExternal ? !attribute.CTorInfo : !type->DynamicCTor) continue;
      Try("Failed to create attribute of type " + type->FullName + " for " + a_parentName, [&] {
        LibraryAttribute made{type->DynamicType, {}, {}};
        for (const ReflectedValue& value : attribute.CTorArgs) made.arguments.push_back(LibraryValue::Of(value));
        for (const auto& [name, value] : attribute.MemberValues) {
          const MemberTemplate* member = type->FindMember(name);
          if (member && member->DynamicInfo) made.fields.emplace_back(name, LibraryValue::Of(value));
        }
        built.push_back(std::move(made));
      });
    }
    return built;
  }

  std::string m_namespace;  // prefix of all type names
  TypeGraph& m_graph;
  const std::vector<TypeTemplatePtr>& m_types;
  TypeLibrary& m_library;
};

// Resets earlier results, so that writing the same types again gives an identical file.
void ForgetBuiltTypes(const TypeGraph& a_graph) {
  for (const TypeGraph::Node& node : a_graph.Nodes()) {
    TypeTemplate& type = *node.Template;
    type.DynamicType = nullptr;
    type.DynamicCTor = nullptr;
    for (GenericArgTemplate& argument : type.GenericArguments) argument.DynamicType = nullptr;
    for (MemberTemplate& member : type.Members) member.DynamicInfo = nullptr;
  }
}

}  // namespace

void TypeWriter::Write(std::string_view a_dllName, TypeGraph& a_graph, const std::vector<TypeTemplatePtr>& a_types) {
  std::string path(a_dllName);
  std::ranges::replace(path, '\\', '/');
  const size_t nameStart = path.rfind('/') + 1;  // 0 if there is no folder
  const size_t ending = path.rfind('.');
  if (ending == path.npos || ending < nameStart) throw std::invalid_argument("The file name has no extension: " + path);
  const std::string folder = nameStart == 0 ? "./" : path.substr(0, nameStart);
  const std::string baseName = path.substr(nameStart, ending - nameStart);
  if (!Files::Exists(folder)) Files::MakeFolders(folder);

  ForgetBuiltTypes(a_graph);
  a_graph.Library = std::make_shared<TypeLibrary>(baseName);
  State state(baseName, a_graph, a_types);
  state.CreateAllTypes();
  state.ImplementGenerics();
  state.HookupInheritance();
  state.HookupArrays();
  state.BindAllMembers();
  state.BindClassAttributes();
  state.Finalize();
  a_graph.Library->Save(folder + baseName + ".dll");
}

}  // namespace qorv::MetadataGen
