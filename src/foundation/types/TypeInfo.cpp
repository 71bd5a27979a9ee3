#include "foundation/types/TypeInfo.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <stdexcept>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Mark) {}

const TypeInfo& Object::StaticType() {
  static const TypeInfo& type = []() -> const TypeInfo& {
    TypeInfo& root = StartType("Object", false);
    TypeMaker::MakeRoot(root);
    return FinishType(root);
  }();
  return type;
}
const TypeInfo& Object::Type() const {
  return StaticType();
}
std::string Object::ToString() const {
  return Type().FullName();
}

void ThrowMissingObject(const Object* a_shell) {
  throw MissingObject(a_shell ? "The object was destroyed: " + a_shell->Type().FullName() : "The reference is null.");
}
void ThrowWrongType(const TypeInfo& a_wanted, const Object* a_object) {
  throw WrongType("Not a " + a_wanted.FullName() + ": " + (a_object ? a_object->Type().FullName() : "null"));
}

void TypeMaker::MakeRoot(TypeInfo& a_type) {
  a_type.m_kind = TypeKind::Class;
  a_type.m_values.size = sizeof(Object);
  a_type.m_create = []() -> Object* { return new Object(); };
}

void TypeInfo::SetBase(const TypeInfo& a_base) {
  m_base = &a_base;
  m_depth = a_base.m_depth + 1;
  m_ancestors = a_base.m_ancestors;
  m_ancestors.push_back(this);
}

bool TypeInfo::Implements(const TypeInfo& a_interface) const {
  if (a_interface.m_kind != TypeKind::Interface) return false;
  for (const TypeInfo* type = this; type; type = type->m_base) {
    for (const TypeInfo* own : type->Interfaces()) {
      if (own == &a_interface || own->Implements(a_interface)) return true;
    }
  }
  return false;
}

Ref<Object> TypeInfo::Create() const {
  return m_create ? Ref<Object>::Adopt(m_create()) : nullptr;
}

template <class T>
static const T* FindNamed(const std::vector<T>& a_list, std::string_view a_name) {
  auto found = std::find_if(a_list.begin(), a_list.end(), [&](const T& a_item) {
    if constexpr (requires { a_item.Name(); }) {
      return a_item.Name() == a_name;
    } else {
      return a_item.name == a_name;
    }
  });
  return found == a_list.end() ? nullptr : &*found;
}

const FieldInfo* TypeInfo::FindField(std::string_view a_name) const {
  for (const TypeInfo* type = this; type; type = type->m_base) {
    if (const FieldInfo* field = FindNamed(type->Fields(), a_name)) return field;
  }
  return nullptr;
}

const MethodInfo* TypeInfo::FindMethod(std::string_view a_name) const {
  for (const TypeInfo* type = this; type; type = type->m_base) {
    if (const MethodInfo* method = FindNamed(type->Methods(), a_name)) return method;
  }
  return nullptr;
}

const MethodInfo* TypeInfo::FindMethod(std::string_view a_name, std::span<const Value> a_arguments) const {
  for (const TypeInfo* type = this; type; type = type->m_base) {
    for (const MethodInfo& method : type->Methods()) {
      if (method.Name() == a_name && method.Accepts(a_arguments)) return &method;
    }
  }
  return nullptr;
}

const StaticInfo* TypeInfo::FindStatic(std::string_view a_name) const {
  for (const TypeInfo* type = this; type; type = type->m_base) {
    if (const StaticInfo* found = FindNamed(type->Statics(), a_name)) return found;
  }
  return nullptr;
}

const Mark* TypeInfo::FindMark(const TypeInfo& a_kind) const {
  for (const TypeInfo* type = this; type; type = type->m_base) {
    for (const Ref<Mark>& mark : type->OwnMarks()) {
      if (mark->Type().Is(a_kind)) return mark.Get();
    }
  }
  return nullptr;
}

const std::vector<const FieldInfo*>& TypeInfo::AllFields() const {
  if (const auto* fields = m_allFields.load(std::memory_order_acquire)) return *fields;
  auto fields = std::make_unique<std::vector<const FieldInfo*>>();
  if (m_base) {
    for (const FieldInfo* field : m_base->AllFields()) {
      if (!FindNamed(Fields(), field->Name())) fields->push_back(field);
    }
  }
  for (const FieldInfo& field : Fields()) fields->push_back(&field);
  const std::vector<const FieldInfo*>* expected = nullptr;
  if (m_allFields.compare_exchange_strong(expected, fields.get(), std::memory_order_acq_rel)) return *fields.release();
  return *expected;
}

const EnumMember* TypeInfo::FindMember(std::string_view a_name, bool a_ignoreCase) const {
  if (const EnumMember* exact = FindNamed(Members(), a_name); exact || !a_ignoreCase) return exact;
  auto lower = [](char a_letter) { return a_letter >= 'A' && a_letter <= 'Z' ? char(a_letter + 32) : a_letter; };
  for (const EnumMember& member : Members()) {
    if (std::ranges::equal(member.name, a_name, {}, lower, lower)) return &member;
  }
  return nullptr;
}

const EnumMember* TypeInfo::FindMember(int64_t a_value) const {
  auto found = std::ranges::find(Members(), a_value, &EnumMember::value);
  return found == Members().end() ? nullptr : &*found;
}

[[noreturn]] static void ThrowMisdescribed(const TypeInfo& a_type, const std::string& a_member, const char* a_fault) {
  throw std::logic_error("The description of " + a_type.Name() + "." + a_member + " is wrong: " + a_fault);
}

FieldInfo& TypeInfo::AddField(const char* a_name, const TypeInfo& (*a_stored)(), ptrdiff_t a_offset) {
  if (FindNamed(m_fields, a_name)) ThrowMisdescribed(*this, a_name, "it is described twice.");
  FieldInfo& field = m_fields.emplace_back();
  field.m_name = a_name;
  field.m_declaring = this;
  field.m_stored = a_stored;
  field.m_offset = a_offset;
  return field;
}

FieldInfo& TypeInfo::AddProperty(const char* a_name, const TypeInfo& (*a_stored)(),
                                 std::function<Value(const void*)> a_get,
                                 std::function<void(void*, const Value&)> a_set) {
  FieldInfo& field = AddField(a_name, a_stored, -1);
  field.m_get = std::move(a_get);
  field.m_set = std::move(a_set);
  field.m_readOnly = !field.m_set;
  return field;
}

MethodInfo& TypeInfo::AddMethod(const char* a_name) {
  MethodInfo& method = m_methods.emplace_back();
  method.m_name = a_name;
  method.m_declaring = this;
  return method;
}

const TypeInfo& FieldInfo::Type() const {
  const TypeInfo& stored = Stored();
  return stored.Kind() == TypeKind::Reference ? stored.Element() : stored;
}

void* FieldInfo::Address(void* a_object) const {
  return m_offset < 0 ? nullptr : static_cast<std::byte*>(a_object) + m_offset;
}

Value FieldInfo::Get(const void* a_object) const {
  return m_get ? m_get(a_object) : Value(Stored(), Address(a_object));
}

bool FieldInfo::Set(void* a_object, const Value& a_value) const {
  if (m_readOnly) return false;
  if (m_set) {
    try {
      m_set(a_object, a_value);
    } catch (const WrongType&) {
      return false;
    }
  } else if (!a_value.StoreTo(Stored(), Address(a_object))) {
    return false;
  }
  if (m_then) m_then(a_object);
  return true;
}

MethodInfo& MethodInfo::Parameter(std::string a_name, std::optional<Value> a_default) {
  if (m_named == m_parameters.size()) ThrowMisdescribed(*m_declaring, m_name, "it has fewer parameters.");
  ParameterInfo& parameter = m_parameters[m_named++];
  parameter.name = std::move(a_name);
  parameter.byDefault = std::move(a_default);
  return *this;
}

bool MethodInfo::Accepts(std::span<const Value> a_arguments) const {
  if (a_arguments.size() > m_parameters.size()) return false;
  for (size_t i = 0; i < m_parameters.size(); ++i) {
    if (i < a_arguments.size() ? !a_arguments[i].FitsInto(*m_parameters[i].type) : !m_parameters[i].byDefault) {
      return false;
    }
  }
  return true;
}

Value MethodInfo::Call(Object* a_target, std::span<const Value> a_arguments) const {
  if (!Accepts(a_arguments)) throw WrongType("Wrong arguments for " + m_declaring->FullName() + "." + m_name);
  if (!m_static && (!a_target || !a_target->Type().Is(*m_declaring))) ThrowWrongType(*m_declaring, a_target);
  if (a_arguments.size() == m_parameters.size()) return m_caller(m_pointer, a_target, a_arguments.data());
  std::vector<Value> arguments(a_arguments.begin(), a_arguments.end());
  for (size_t i = arguments.size(); i < m_parameters.size(); ++i) arguments.push_back(*m_parameters[i].byDefault);
  return m_caller(m_pointer, a_target, arguments.data());
}

}  // namespace qorv
