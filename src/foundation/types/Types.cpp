#include "foundation/types/Types.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <stdexcept>
#include <unordered_map>

#include "foundation/text/Decimal.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

// `list` guards only the vectors and must not be held while calling other code, because types are registered during the
// initialisation of static variables. `describe` is held while a description runs.
struct Registry {
  std::mutex list;
  std::vector<TypeInfo*> named;
  std::vector<TypeInfo*> made;   // lists, maps, optional values and basic types; found by full name only
  std::atomic<size_t> count{0};  // of both vectors
  std::recursive_mutex describe;

  std::mutex index;
  size_t indexedNamed = 0;
  size_t indexedMade = 0;
  std::vector<const TypeInfo*> sorted;
  std::unordered_map<std::string_view, const TypeInfo*> byFullName;
  std::unordered_map<std::string_view, const TypeInfo*> byShortName;  // null if several types share the name
};

Registry& TheRegistry() {
  static Registry& registry = *new Registry;
  return registry;
}

std::string Join(const std::string& a_before, const char* a_between, const std::string& a_after) {
  return a_before.empty() ? a_after : a_before + a_between + a_after;
}

}  // namespace

TypeInfo& StartType(const char* a_name, bool a_abstract) {
  TypeInfo& type = *TypeMaker::New();
  std::string_view name = a_name;
  size_t colon = name.rfind("::");
  TypeMaker::SetName(type, std::string(colon == name.npos ? name : name.substr(colon + 2)), a_abstract);
  return type;
}

static const TypeInfo& Register(std::vector<TypeInfo*> Registry::* a_list, const TypeInfo& a_type) {
  Registry& registry = TheRegistry();
  std::lock_guard guard(registry.list);
  (registry.*a_list).push_back(const_cast<TypeInfo*>(&a_type));
  registry.count.fetch_add(1, std::memory_order_release);
  return a_type;
}

const TypeInfo& FinishType(TypeInfo& a_type) {
  return Register(&Registry::named, a_type);
}

TypeInfo* TypeMaker::New() {
  return new TypeInfo;
}

void TypeMaker::SetName(TypeInfo& a_type, std::string a_name, bool a_abstract) {
  a_type.m_name = std::move(a_name);
  a_type.m_abstract = a_abstract;
  a_type.m_ancestors = {&a_type};
}

const TypeInfo& TypeMaker::Basic(const char* a_name, TypeKind a_kind, const ValueOperations& a_values) {
  TypeInfo& type = *New();
  SetName(type, a_name, false);
  type.m_kind = a_kind;
  type.m_module = c_languageModule;
  type.m_values = a_values;
  return type;
}

static const TypeInfo& Put(TypeInfo& a_type) {
  return Register(&Registry::made, a_type);
}

const TypeInfo& TypeMaker::Reference(TypeGetter a_target, const ValueOperations& a_values,
                                     const ReferenceOperations& a_reference) {
  TypeInfo& type = const_cast<TypeInfo&>(Basic("Reference", TypeKind::Reference, a_values));
  type.m_findElement = a_target;
  type.m_reference = a_reference;
  return Put(type);
}

const TypeInfo& TypeMaker::List(const char* a_name, TypeGetter a_element, const ValueOperations& a_values,
                                const ListOperations& a_list) {
  TypeInfo& type = const_cast<TypeInfo&>(Basic(a_name, TypeKind::List, a_values));
  type.m_generic = a_name;
  type.m_findElement = a_element;
  type.m_list = a_list;
  return Put(type);
}

const TypeInfo& TypeMaker::Map(TypeGetter a_key, TypeGetter a_value, const ValueOperations& a_values,
                               const MapOperations& a_map) {
  TypeInfo& type = const_cast<TypeInfo&>(Basic("Dictionary", TypeKind::Map, a_values));
  type.m_generic = "Dictionary";
  type.m_findKey = a_key;
  type.m_findElement = a_value;
  type.m_map = a_map;
  return Put(type);
}

const TypeInfo& TypeMaker::Optional(TypeGetter a_element, const ValueOperations& a_values,
                                    const OptionalOperations& a_optional) {
  TypeInfo& type = const_cast<TypeInfo&>(Basic("Nullable", TypeKind::Optional, a_values));
  type.m_generic = "Nullable";
  type.m_findElement = a_element;
  type.m_optional = a_optional;
  return Put(type);
}

void TypeInfo::Describe() const {
  std::lock_guard guard(TheRegistry().describe);
  if (m_described.load(std::memory_order_relaxed) || m_describing) return;
  TypeInfo& type = const_cast<TypeInfo&>(*this);
  type.m_describing = true;
  try {
    type.DescribeSelf();
  } catch (...) {  // the next caller gets the same error instead of an incomplete description
    type.m_interfaces.clear();
    type.m_arguments.clear();
    type.m_fields.clear();
    type.m_methods.clear();
    type.m_statics.clear();
    type.m_members.clear();
    type.m_marks.clear();
    type.m_describing = false;
    throw;
  }
  type.m_describing = false;
  type.m_described.store(true, std::memory_order_release);
}

void TypeInfo::DescribeSelf() {
  if (m_module.empty()) m_module = c_gameModule;
  if (m_describe) m_describe(*this);
  for (TypeGetter argument : m_findArguments) m_arguments.push_back(&argument());
  if (m_arguments.empty()) {
    if (m_findKey) m_arguments.push_back(&m_findKey());
    if (m_findElement && !m_generic.empty()) m_arguments.push_back(&m_findElement());
  }
  std::string name = m_name;
  if (!m_arguments.empty()) {
    name += "`" + std::to_string(m_arguments.size()) + "[";
    for (const TypeInfo* argument : m_arguments) {
      // An argument may be a class that derives from this type and whose description is running.
      name += "[" + (argument->m_describing ? argument->m_name : argument->FullName());
      name += ", " + argument->m_module + "]";
      if (argument != m_arguments.back()) name += ",";
    }
    name += "]";
  }
  m_fullName = m_outer ? m_outer->FullName() + "+" + name : Join(m_namespace, ".", name);
  if (m_kind == TypeKind::Reference) {  // has the name of the type that it refers to
    m_fullName = m_findElement().FullName();
    m_module = m_findElement().Module();
  }
}

static void IndexNamed(Registry& a_registry, const std::vector<TypeInfo*>& a_named) {
  a_registry.sorted.assign(a_named.begin(), a_named.end());
  std::stable_sort(a_registry.sorted.begin(), a_registry.sorted.end(),
                   [](const TypeInfo* a, const TypeInfo* b) { return a->FullName() < b->FullName(); });
  a_registry.byFullName.clear();
  a_registry.byShortName.clear();
  for (const TypeInfo* type : a_registry.sorted) {
    a_registry.byFullName.emplace(type->FullName(), type);
    auto [place, isNew] = a_registry.byShortName.emplace(type->Name(), type);
    if (!isNew) place->second = nullptr;
  }
  a_registry.indexedNamed = a_named.size();
  a_registry.indexedMade = 0;
}

// Running a description often registers new list types and the like, but no named types. So only those are added to the
// index, unless named types were registered, too.
static void UpdateIndex(Registry& a_registry) {
  if (a_registry.indexedNamed + a_registry.indexedMade == a_registry.count.load(std::memory_order_acquire)) return;
  std::vector<TypeInfo*> named, made;
  {
    std::lock_guard guard(a_registry.list);
    if (a_registry.named.size() != a_registry.indexedNamed) named = a_registry.named;
    const size_t first = named.empty() ? a_registry.indexedMade : 0;
    made.assign(a_registry.made.begin() + static_cast<ptrdiff_t>(first), a_registry.made.end());
  }
  for (const TypeInfo* type : named) type->FullName();  // if a description throws, the old index remains valid
  for (const TypeInfo* type : made) type->FullName();
  if (!named.empty()) IndexNamed(a_registry, named);
  for (const TypeInfo* type : made) {
    if (type->Kind() != TypeKind::Reference) a_registry.byFullName.emplace(type->FullName(), type);
  }
  a_registry.indexedMade += made.size();
}

std::vector<const TypeInfo*> Types::All() {
  Registry& registry = TheRegistry();
  std::scoped_lock guard(registry.describe, registry.index);
  UpdateIndex(registry);
  return registry.sorted;
}

const TypeInfo* Types::FindByFullName(std::string_view a_fullName) {
  Registry& registry = TheRegistry();
  std::scoped_lock guard(registry.describe, registry.index);
  UpdateIndex(registry);
  auto found = registry.byFullName.find(a_fullName);
  return found == registry.byFullName.end() ? nullptr : found->second;
}

const TypeInfo* Types::Find(std::string_view a_name) {
  if (const TypeInfo* type = FindByFullName(a_name)) return type;
  size_t comma = a_name.rfind(", ");
  if (comma != a_name.npos && a_name.find(']', comma) == a_name.npos) {
    const TypeInfo* type = FindByFullName(a_name.substr(0, comma));
    return type && type->Module() == a_name.substr(comma + 2) ? type : nullptr;
  }
  Registry& registry = TheRegistry();
  std::lock_guard guard(registry.index);
  auto found = registry.byShortName.find(a_name);
  return found == registry.byShortName.end() ? nullptr : found->second;
}

std::vector<const TypeInfo*> Types::Derived(const TypeInfo& a_type) {
  std::vector<const TypeInfo*> all = All();
  std::erase_if(all, [&](const TypeInfo* type) { return type == &a_type || !type->Fits(a_type); });
  return all;
}

void Types::DescribeAll() {
  const TypeInfo* last = nullptr;
  for (const TypeInfo* type : All()) {
    if (last && last->FullName() == type->FullName()) {
      throw std::logic_error("Two types are called " + type->FullName() + ".");
    }
    last = type;
  }
}

#define QORV_BASIC(Cpp, Name, Kind)                                                             \
  template <>                                                                                   \
  const TypeInfo& TypeOf<Cpp>() {                                                               \
    static const TypeInfo& type =                                                               \
        Register(&Registry::made, TypeMaker::Basic(Name, TypeKind::Kind, OperationsOf<Cpp>())); \
    return type;                                                                                \
  }                                                                                             \
  [[maybe_unused]] static const TypeInfo& s_##Kind = TypeOf<Cpp>();

template <>
const TypeInfo& TypeOf<void>() {
  static const TypeInfo& type = TypeMaker::Basic("Void", TypeKind::None, {});
  return type;
}
QORV_BASIC(bool, "Boolean", Bool)
QORV_BASIC(char16_t, "Char", Char)
QORV_BASIC(signed char, "SByte", SByte)
QORV_BASIC(unsigned char, "Byte", Byte)
QORV_BASIC(short, "Int16", Short)
QORV_BASIC(unsigned short, "UInt16", UShort)
QORV_BASIC(int, "Int32", Int)
QORV_BASIC(unsigned int, "UInt32", UInt)
QORV_BASIC(long, "Int64", Long)
QORV_BASIC(unsigned long, "UInt64", ULong)
QORV_BASIC(float, "Single", Float)
QORV_BASIC(double, "Double", Double)
QORV_BASIC(std::string, "String", Text)
QORV_BASIC(Decimal, "Decimal", Decimal)
QORV_BASIC(DateTime, "DateTime", Date)
QORV_BASIC(TimeSpan, "TimeSpan", Span)
QORV_BASIC(Value, "Any", Any)

static_assert(sizeof(long) == 8);
template <>
const TypeInfo& TypeOf<long long>() {
  return TypeOf<long>();
}
template <>
const TypeInfo& TypeOf<unsigned long long>() {
  return TypeOf<unsigned long>();
}

}  // namespace qorv
