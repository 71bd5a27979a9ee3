/*
 * Collects type descriptions into templates and records the dependencies between them in Graph.
 * AddType is the entry point: it filters a type, registers its template, then loads the declaring
 * type, marks and contents, which call AddType again for the types they need. The recursion ends
 * because a template is in the graph before its contents are loaded. A null result means that a
 * type is left out, and each caller decides whether to drop the reference, the mark or the whole
 * type. Dependencies that need the complete set of types are left to
 * TypeGraph::BuildImplicitLinks.
 */
#include "serialization/metadata/TypeIndex.h"

#include <fmt/core.h>

#include <algorithm>

#include "foundation/Errors.h"
#include "foundation/types/Types.h"

namespace qorv::MetadataGen {

namespace {

// The compiler stores the value of an automatic property "Level" in a field "<Level>Backing".
constexpr std::string_view c_backingField = ">Backing";

// Joins name and module, as in "Game.Town, Module", so that one pattern can test either part.
// Types that contain a generic parameter have no full name of their own, so theirs is composed.
std::string GetAssemblyQualifiedName(const ReflectedType& a_type) {
  const std::string name = a_type.fullName.empty() ? TypeTemplate::GetFullName(a_type) : a_type.fullName;
  return a_type.module.empty() ? name : name + ", " + a_type.module;
}

bool AnyIsIn(const std::vector<Pattern>& a_patterns, const ReflectedType& a_type) {
  const std::string name = GetAssemblyQualifiedName(a_type);
  return std::ranges::any_of(a_patterns, [&](const Pattern& a_pattern) { return a_pattern.IsIn(name); });
}

// The leading "<" alone is not enough, because one of the markers must follow somewhere in the
// name.
bool IsAnonymousType(const ReflectedType& a_type) {
  if (!a_type.name.starts_with("<")) return false;
  return std::ranges::any_of(std::vector{"unnamed", "anonymous", "coroutine", "lambda", "initializer"},
                             [&](const char* a_marker) { return a_type.name.find(a_marker) != std::string::npos; });
}

TypeTemplate::TypeGroup GetGroup(const ReflectedType& a_type) {
  using enum TypeTemplate::TypeGroup;
  if (a_type.kind == ReflectedType::Array) return ARRAY;
  if (a_type.kind == ReflectedType::Enumeration) return ENUM;
  if (!a_type.IsGeneric()) return CLASS;
  // Must come before the test for parameters. The arguments of a definition are parameters
  // themselves, so List`1 would otherwise count as partial. After this, a list of numbers is
  // GENERIC_IMPL and List<T> inside another definition is GENERIC_IMPL_PARTIAL.
  if (a_type.isDefinition) return GENERIC_DEF;
  const bool isPartial = std::ranges::any_of(
      a_type.arguments, [](const ReflectedType* a_argument) { return a_argument->kind == ReflectedType::Parameter; });
  return isPartial ? GENERIC_IMPL_PARTIAL : GENERIC_IMPL;
}

bool IsAutoProperty(const ReflectedMember& a_property, const std::vector<ReflectedMember>& a_listing) {
  // The brackets make the match exact: the property "Level" finds "<Level>Backing", but not
  // "<LevelCap>Backing".
  return std::ranges::any_of(a_listing, [field = "<" + a_property.name + ">"](const ReflectedMember& a_member) {
    return a_member.name.find(field) != std::string::npos;
  });
}

// Records each stored value once. For an automatic property "Level", the property passes and its
// field "<Level>Backing" does not. A property that has no such field computes its value and is
// left out, as is one that cannot be written.
bool IsRecorded(const ReflectedMember& a_member, const std::vector<ReflectedMember>& a_listing) {
  if (!a_member.type) return false;
  if (!a_member.isProperty) return a_member.name.find(c_backingField) == std::string::npos;
  return a_member.isWritable && IsAutoProperty(a_member, a_listing);
}

// Tells whether a member's type is a parameter of its owner, which is then recorded by name only.
// The owner's GenericArguments must be filled before its members are read.
bool IsGenericArg(const TypeTemplate& a_owner, const ReflectedType& a_type) {
  return a_type.kind == ReflectedType::Parameter ||
         std::ranges::any_of(a_owner.GenericArguments, [&](const GenericArgTemplate& a_argument) {
           return a_argument.ArgName == a_type.name || a_argument.AliasName == a_type.name;
         });
}

// Only values of basic types can be written as constants.
std::optional<ReflectedValue> GetDefaultValue(const ReflectedMember& a_field) {
  const ReflectedType* type = a_field.value.type;
  // A member without a value has a null type here, so this also covers ordinary fields.
  if (!type || type->IsGeneric()) return std::nullopt;
  // The added dot keeps out namespaces that merely begin with the same word.
  const bool isLanguage = TypeTemplate::GetFullName(*type).starts_with(std::string(c_languageNamespace) + ".");
  return isLanguage ? std::optional(a_field.value) : std::nullopt;
}

}  // namespace

TypeIndex::TypeIndex() {
  m_allowExternal.emplace_back("^" + std::string(c_languageNamespace) + "\\.");
  m_modules.emplace_back("\\b" + std::string(c_gameModule) + "\\b");
  // The engine, its editor, third-party libraries, and the generator itself.
  for (const char* pattern : {"^Engine\\.", "^EngineEditor\\.", "^ParserGenerator\\.", "^Json\\.", "^JsonText\\.",
                              "SocialSdk", "^MetadataGen\\."}) {
    m_remove.emplace_back(pattern);
  }
}

bool TypeIndex::IsInternal(const ReflectedType& a_type) const {
  return AnyIsIn(m_modules, a_type);
}
bool TypeIndex::IsAllowedExternal(const ReflectedType& a_type) const {
  return AnyIsIn(m_allowExternal, a_type);
}
bool TypeIndex::IsStripped(const ReflectedType& a_type) const {
  return AnyIsIn(m_remove, a_type);
}

// Returns the template for a type, creating it on the first request, or null if the type is left
// out. Repeated calls give the same template, so callers may use this as a lookup.
TypeTemplatePtr TypeIndex::AddType(const ReflectedType* a_type) {
  if (!a_type || a_type->isDelegate || IsAnonymousType(*a_type)) return nullptr;
  const bool isExternal = IsAllowedExternal(*a_type);
  // A type must belong to the language or the game, and a match in the remove list overrides both.
  if ((!isExternal && !IsInternal(*a_type)) || IsStripped(*a_type)) return nullptr;
  std::string fullName = TypeTemplate::GetFullName(*a_type);
  if (fullName.empty()) return nullptr;
  // Looks up by full name, not by address, because Reflection can describe the same open generic
  // type more than once.
  if (TypeTemplatePtr known = FindType(fullName)) return known;

  const auto type = std::make_shared<TypeTemplate>();
  type->TypeName = a_type->name;
  type->ModuleName = a_type->module;
  type->FullName = std::move(fullName);
  // Keeps a plain pointer, so the description must live as long as the template.
  type->OriginalType = a_type;
  type->Attributes = a_type->flags;
  // A class that is both abstract and sealed can be neither created nor derived from, which leaves
  // only static use.
  type->IsStatic = a_type->IsAbstract() && a_type->IsSealed();
  type->IsSerializable = a_type->flags & TypeFlags::Serializable;
  type->IsVisible = a_type->IsVisible();
  type->IsInterface = a_type->IsInterface();
  type->IsExternal = isExternal;
  type->Group = GetGroup(*a_type);
  // Checked before the template enters the graph, because a template cannot be taken out of it
  // again here.
  if (!TemplateCanBeLoaded(*type)) return nullptr;
  // TemplateCanBeLoaded may have added this type, as a member of its element or definition.
  if (TypeTemplatePtr known = FindType(type->FullName)) return known;

  Graph.Add(type);  // added before its members, so that references back to this type find the template
  // From here on, each step can call AddType for other types. In a cycle, those get this template
  // with only the values set above, so they should rely on little more than its FullName.
  LoadDeclaringType(type);
  type->CustomAttributes = LoadCustomAttributes(type, a_type->attributes, type->FullName);
  switch (type->Group) {
    case TypeTemplate::TypeGroup::ARRAY:
      LoadArray(type);
      break;
    case TypeTemplate::TypeGroup::CLASS:
      LoadClass(type);
      break;
    case TypeTemplate::TypeGroup::ENUM:
      LoadEnum(*type);
      break;
    case TypeTemplate::TypeGroup::GENERIC_DEF:
      LoadGenericDef(type);
      break;
    case TypeTemplate::TypeGroup::GENERIC_IMPL:
    case TypeTemplate::TypeGroup::GENERIC_IMPL_PARTIAL:
      LoadGenericImpl(type);
      break;
  }
  return type;
}

bool TypeIndex::TemplateCanBeLoaded(const TypeTemplate& a_template) {
  const ReflectedType& type = *a_template.OriginalType;
  // AddType also registers the definition or element, so LoadGenericImpl and LoadArray can use the
  // result of their own call without a null check.
  if ((a_template.IsGenericImpl() || a_template.IsGenericImplPartial()) && !AddType(type.definition)) return false;
  if (a_template.IsArray() && !AddType(type.element)) return false;
  // Interfaces of the language are left out, so a member of such a type is recorded without a type
  // name.
  return !(a_template.IsInterface && a_template.IsExternal);
}

void TypeIndex::LoadDeclaringType(Template a_template) {
  const ReflectedType& type = *a_template->OriginalType;
  if (!type.declaring) {
    // Namespace is set only for types that are not recorded as nested. A nested type is located by
    // DeclaringTypeName.
    a_template->Namespace = type.space;
  } else if (const TypeTemplatePtr declaring = AddType(type.declaring)) {
    a_template->IsNested = true;
    a_template->DeclaringTypeName = declaring->FullName;
    // Runs once for each template, so the list gets no duplicates. The dependency on the declaring
    // type is added later by BuildImplicitLinks.
    declaring->NestedTypes.push_back(a_template->FullName);
  } else {
    // The outer type is left out, so its full name serves as the namespace: Inner in "Game.Outer"
    // gets the namespace "Game.Outer".
    a_template->Namespace = TypeTemplate::GetFullName(*type.declaring);
  }
}

void TypeIndex::LoadClass(Template a_template) {
  LoadBaseType(a_template);
  LoadInterfaces(a_template);
  EnumerateMembers(a_template);
}

void TypeIndex::LoadArray(Template a_template) {
  const TypeTemplatePtr element = AddType(a_template->OriginalType->element);
  // An array has no base of its own, so the field holds the element type. LoadGenericImpl uses it
  // for the definition in the same way.
  a_template->BaseTypeName = element->FullName;
  Graph.Add(a_template, element);
}

void TypeIndex::LoadEnum(TypeTemplate& a_template) {
  for (const ReflectedMember& literal : a_template.OriginalType->members()) {
    // Only the public static members are literals. Anything else in the listing is not a value of
    // the enumeration.
    if (!literal.IsStatic() || (literal.flags & FieldFlags::Visibility) != FieldFlags::Public) continue;
    a_template.EnumValues.emplace_back(literal.name, literal.value.value.To<int32_t>());
  }
}

void TypeIndex::LoadGenericDef(Template a_template) {
  LoadBaseType(a_template);
  LoadInterfaces(a_template);
  // Cuts the number of parameters, so "List`1" becomes "List". The name must contain the mark,
  // because resize throws if find returns npos. FullName is not changed.
  a_template->TypeName.resize(a_template->TypeName.find('`'));
  for (const ReflectedType* parameter : a_template->OriginalType->arguments) {
    a_template->GenericArguments.emplace_back().ArgName = parameter->name;
  }
  // Must follow the loop above, because IsGenericArg compares member types with these arguments.
  EnumerateMembers(a_template);
}

// The arguments are not added here, only if another type needs them.
void TypeIndex::LoadGenericImpl(Template a_template) {
  const ReflectedType& type = *a_template->OriginalType;
  const TypeTemplatePtr definition = AddType(type.definition);
  Graph.Add(a_template, definition);
  a_template->BaseTypeName = definition->FullName;
  // Pairs parameters with arguments by position. If a definition with parameters T1 and T2 has a
  // member List<T1>, the argument of that list gets the ArgName "T" and the AliasName "T1". A
  // concrete argument sets TypeName instead.
  for (size_t i = 0; i < definition->GenericArguments.size(); ++i) {
    GenericArgTemplate& argument = a_template->GenericArguments.emplace_back();
    argument.ArgName = definition->GenericArguments[i].ArgName;
    if (i >= type.arguments.size()) continue;
    const ReflectedType& given = *type.arguments[i];
    if (given.kind == ReflectedType::Parameter) {
      argument.AliasName = given.name;
    } else {
      argument.TypeName = TypeTemplate::GetFullName(given);
    }
  }
}

void TypeIndex::LoadBaseType(Template a_template) {
  const ReflectedType* base = a_template->OriginalType->base;
  if (!base) return;
  // Types are written without methods, so they cannot derive from an external class with abstract methods.
  if (!a_template->IsExternal && !IsInternal(*base) && base->IsAbstract() && base->hasAbstractMethod) return;
  if (const TypeTemplatePtr type = AddType(base)) {
    a_template->BaseTypeName = type->FullName;
    Graph.Add(a_template, type);
  }
}

void TypeIndex::LoadInterfaces(Template a_template) {
  for (const ReflectedType* interface : a_template->OriginalType->interfaces) {
    // Interfaces from outside the game are skipped before AddType, so they are neither listed nor
    // linked.
    if (!IsInternal(*interface)) continue;
    if (const TypeTemplatePtr type = AddType(interface)) {
      a_template->Interfaces.push_back(type->FullName);
      Graph.Add(a_template, type);
    }
  }
}

void TypeIndex::EnumerateMembers(Template a_template) {
  // For these types only the name and the relations to other types are needed.
  if (a_template->IsExternal || a_template->IsInterface) return;
  std::vector<ReflectedMember> listing;
  try {
    listing = a_template->OriginalType->members();
  } catch (const MissingLibrary&) {
    // The listing stays empty, so the type is still recorded, but without members.
    LogError(nullptr, a_template->FullName + " - Failed to load members");
  }

  for (const ReflectedMember& listed : listing) {
    if (!IsRecorded(listed, listing)) continue;
    MemberTemplate member;
    member.Name = listed.name;
    member.IsProperty = listed.isProperty;
    member.IsField = !listed.isProperty;
    if (member.IsField) {
      member.DefaultValue = GetDefaultValue(listed);
      member.Attributes = listed.flags;
      member.IsStatic = listed.IsStatic();
    }
    TypeTemplatePtr type;
    // Parameters are not passed to AddType. They have no template, so there is nothing to link
    // either.
    if (IsGenericArg(*a_template, *listed.type)) {
      member.TypeName = listed.type->name;
    } else if ((type = AddType(listed.type))) {
      member.TypeName = type->FullName;
    }
    // A static member is kept only as a constant. Without a value that can be written it is
    // dropped, before a dependency on its type is added.
    if (member.IsStatic && !member.DefaultValue) continue;
    if (type) Graph.Add(a_template, type);
    const std::string fullName = a_template->FullName + "." + member.Name;
    member.CustomAttributes = LoadCustomAttributes(a_template, listed.attributes, fullName);
    a_template->Members.push_back(std::move(member));
  }
}

// Loads the marks of a type or of one of its members. In both cases the dependencies go to
// a_template, the type. If the marks cannot be read, the error is logged and the owner is kept
// without them.
std::vector<AttributeTemplate> TypeIndex::LoadCustomAttributes(Template a_template,
                                                               const ReflectedAttributes& a_attributes,
                                                               const std::string& a_owner) {
  std::vector<ReflectedAttribute> listing;
  try {
    listing = a_attributes();
  } catch (const std::exception&) {
    LogError(nullptr, "Failed to load custom attributes for " + a_owner);
  }

  std::vector<AttributeTemplate> attributes;
  for (const ReflectedAttribute& listed : listing) {
    std::optional<AttributeTemplate> attribute = LoadCustomAttribute(listed);
    if (!attribute) continue;
    const auto linkValue = [&](const ReflectedValue& a_value) {
      // FindType is enough, because LoadCustomAttribute has already added the types of the values
      // it accepted.
      if (const TypeTemplatePtr type = FindType(TypeTemplate::GetFullName(*a_value.type))) Graph.Add(a_template, type);
    };
    for (const ReflectedValue& value : attribute->CTorArgs) linkValue(value);
    for (const auto& [name, value] : attribute->MemberValues) linkValue(value);
    Graph.Add(a_template, FindType(attribute->TypeName));
    attributes.push_back(*std::move(attribute));
  }
  return attributes;
}

// Returns nullopt if the mark cannot be written with all its arguments.
std::optional<AttributeTemplate> TypeIndex::LoadCustomAttribute(const ReflectedAttribute& a_attribute) {
  const TypeTemplatePtr type = AddType(a_attribute.constructor);
  if (!type) return std::nullopt;
  AttributeTemplate attribute;
  attribute.TypeName = type->FullName;
  // Named values come first, so that the constructor arguments below only take fields that are
  // still free. A named value that cannot be kept is skipped, while an argument that cannot be
  // kept rejects the whole mark.
  for (const auto& [name, given] : a_attribute.named) {
    if (!type->FindMember(name)) continue;
    if (const auto value = ReplicateAttributeValue(given)) attribute.MemberValues.emplace_back(name, *value);
  }

  if (type->IsExternal) {
    attribute.IsExternal = true;
    attribute.CTorInfo = a_attribute.constructor;
    for (const ReflectedAttribute::Argument& argument : a_attribute.arguments) {
      const auto value = ReplicateAttributeValue(argument.value);
      if (!value) return std::nullopt;
      attribute.CTorArgs.push_back(*value);
    }
    return attribute;
  }

  // The class of the mark is written with an empty constructor, so each argument is assigned to the first free field of
  // its type.
  for (const ReflectedAttribute::Argument& argument : a_attribute.arguments) {
    const TypeTemplatePtr argumentType = AddType(argument.declared);
    const auto value = ReplicateAttributeValue(argument.value);
    if (!argumentType || !value) return std::nullopt;
    // With the number fields A and B and the arguments 3 and 5, A gets 3. It then has a value, so
    // B gets 5. An argument without a free field rejects the mark.
    const auto field = std::ranges::find_if(type->Members, [&](const MemberTemplate& a_member) {
      return a_member.TypeName == argumentType->FullName && !attribute.HasMemberValue(a_member.Name);
    });
    if (field == type->Members.end()) return std::nullopt;
    attribute.MemberValues.emplace_back(field->Name, *value);
  }
  return attribute;
}

// Returns the value in a form that can be written: language types as they are, enumerations of the
// game as whole numbers. Any other value, or a missing one, gives nullopt.
std::optional<ReflectedValue> TypeIndex::ReplicateAttributeValue(const ReflectedValue& a_value) {
  const TypeTemplatePtr type = AddType(a_value.type);
  if (!type) return std::nullopt;
  if (type->IsExternal) {
    // A generic language type passes only if its arguments are recorded language types as well. A
    // type without arguments passes at once.
    const bool isPlain = std::ranges::all_of(type->GenericArguments, [&](const GenericArgTemplate& a_argument) {
      const TypeTemplatePtr argument = FindType(a_argument.TypeName);
      return argument && argument->IsExternal;
    });
    return isPlain ? std::optional(a_value) : std::nullopt;
  }
  if (!type->IsEnum()) return std::nullopt;
  const ReflectedType& whole = Reflect<int32_t>();
  // Registers the number type, so that linkValue finds it when it links the replaced value.
  AddType(&whole);
  try {
    return ReflectedValue{&whole, a_value.value.To<int32_t>()};
  } catch (const WrongType&) {
    return std::nullopt;
  }
}

// The error is optional. If given, its text follows the message on a line of its own.
void TypeIndex::LogError(const std::exception* a_error, std::string_view a_message) {
  fmt::print("{}\n", a_message);
  if (a_error) fmt::print("{}\n", a_error->what());
}

}  // namespace qorv::MetadataGen
