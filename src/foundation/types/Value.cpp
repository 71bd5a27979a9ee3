#include "foundation/types/Value.h"

#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

#include "foundation/text/Numbers.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Scratch.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

namespace {

// Can hold all values of int64_t and uint64_t.
__extension__ using Wide = __int128;

// Calls a_call with a zero of the C++ integer type for that kind.
template <class Call>
auto WithInteger(TypeKind a_kind, Call a_call) {
  switch (a_kind) {
    case TypeKind::Char:
      return a_call(char16_t());
    case TypeKind::SByte:
      return a_call(int8_t());
    case TypeKind::Byte:
      return a_call(uint8_t());
    case TypeKind::Short:
      return a_call(int16_t());
    case TypeKind::UShort:
      return a_call(uint16_t());
    case TypeKind::Int:
      return a_call(int32_t());
    case TypeKind::UInt:
      return a_call(uint32_t());
    case TypeKind::Long:
      return a_call(int64_t());
    default:
      return a_call(uint64_t());
  }
}

Wide ReadInteger(TypeKind a_kind, const void* a_value) {
  return WithInteger(a_kind, [&]<class T>(T value) -> Wide {
    std::memcpy(&value, a_value, sizeof value);
    return value;
  });
}

bool WriteInteger(TypeKind a_kind, Wide a_number, void* a_to) {
  return WithInteger(a_kind, [&]<class T>(T value) {
    if (a_number < std::numeric_limits<T>::min() || a_number > std::numeric_limits<T>::max()) return false;
    value = static_cast<T>(a_number);
    std::memcpy(a_to, &value, sizeof value);
    return true;
  });
}

double ReadFraction(TypeKind a_kind, const void* a_value) {
  return a_kind == TypeKind::Float ? *static_cast<const float*>(a_value) : *static_cast<const double*>(a_value);
}

void Assign(const TypeInfo& a_type, void* a_to, const void* a_from) {
  const ValueOperations& values = a_type.Values();
  if (values.assign) {
    values.assign(a_to, a_from);
  } else {
    std::memcpy(a_to, a_from, values.size);
  }
}

}  // namespace

Value::Value(Object* a_object) {
  if (!a_object) return;
  m_type = &a_object->Type();
  a_object->AddReference();
  std::memcpy(m_small, &a_object, sizeof a_object);
}

Value::Value(const TypeInfo& a_type, const void* a_address) {
  Copy(a_type, a_address);
}

Value::Value(const Value& a_other) {
  if (!a_other.m_type) return;
  if (a_other.IsObject()) {
    Object* object;
    std::memcpy(&object, a_other.m_small, sizeof object);
    object->AddReference();
    std::memcpy(m_small, a_other.m_small, sizeof m_small);
    m_type = a_other.m_type;
  } else {
    Copy(*a_other.m_type, a_other.Data());
  }
}

Value::Value(Value&& a_other) noexcept {
  if (!a_other.m_type) return;
  const ValueOperations& values = a_other.m_type->Values();
  if (a_other.m_large) {
    m_large = std::exchange(a_other.m_large, nullptr);
  } else if (a_other.IsObject() || !values.move) {
    std::memcpy(m_small, a_other.m_small, sizeof m_small);
  } else {
    values.move(m_small, a_other.m_small);
    values.destroy(a_other.m_small);
  }
  m_type = std::exchange(a_other.m_type, nullptr);
}

Value& Value::operator=(Value a_other) noexcept {
  if (this == &a_other) return *this;
  Reset();
  new (this) Value(std::move(a_other));
  return *this;
}

void Value::Copy(const TypeInfo& a_type, const void* a_address) {
  switch (a_type.Kind()) {
    case TypeKind::None:
      return;
    case TypeKind::Any:
      *this = *static_cast<const Value*>(a_address);
      return;
    case TypeKind::Class:
      *this = Value(static_cast<Object*>(const_cast<void*>(a_address)));
      return;
    case TypeKind::Reference:
      *this = Value(a_type.Reference().get(a_address));
      return;
    case TypeKind::Optional:
      if (const void* content = a_type.Optional().get(const_cast<void*>(a_address))) Copy(a_type.Element(), content);
      return;
    default:
      break;
  }
  const ValueOperations& values = a_type.Values();
  void* place = m_small;
  if (values.size > sizeof m_small || values.alignment > 16) {
    place = m_large = ::operator new(values.size, std::align_val_t(values.alignment));
  }
  if (values.copy) {
    values.copy(place, a_address);
  } else {
    std::memcpy(place, a_address, values.size);
  }
  m_type = &a_type;
}

void Value::Reset() noexcept {
  if (!m_type) return;
  if (IsObject()) {
    Object* object;
    std::memcpy(&object, m_small, sizeof object);
    object->DropReference();
  } else {
    const ValueOperations& values = m_type->Values();
    if (values.destroy) values.destroy(Data());
    if (m_large) ::operator delete(m_large, std::align_val_t(values.alignment));
  }
  m_large = nullptr;
  m_type = nullptr;
}

const TypeInfo& Value::Type() const {
  return m_type ? *m_type : TypeOf<void>();
}

bool Value::IsObject() const {
  return m_type && m_type->Kind() == TypeKind::Class;
}

Object* Value::GetObject() const& {
  if (!IsObject()) return nullptr;
  Object* object;
  std::memcpy(&object, m_small, sizeof object);
  return object->Destroyed() ? nullptr : object;
}

bool Value::FitsInto(const TypeInfo& a_type) const {
  switch (a_type.Kind()) {
    case TypeKind::Class:
    case TypeKind::Interface:
      return IsNone() || (IsObject() && m_type->Fits(a_type));
    case TypeKind::Reference:
      return FitsInto(a_type.Element());
    case TypeKind::Any:
      return true;
    default:
      break;
  }
  if (m_type == &a_type) return true;
  if (!m_type && a_type.Kind() != TypeKind::Optional) return false;
  Scratch scratch(a_type);
  return StoreTo(a_type, scratch.Get());
}

bool Value::StoreTo(const TypeInfo& a_type, void* a_address) const {
  switch (a_type.Kind()) {
    case TypeKind::Any:
      *static_cast<Value*>(a_address) = *this;
      return true;
    case TypeKind::Reference:
      return (IsNone() || IsObject()) && a_type.Reference().set(a_address, GetObject());
    case TypeKind::Optional: {
      if (!m_type) {
        a_type.Optional().reset(a_address);
        return true;
      }
      if (!FitsInto(a_type.Element())) return false;
      return StoreTo(a_type.Element(), a_type.Optional().emplace(a_address));
    }
    default:
      break;
  }
  if (!m_type || IsObject()) return false;
  if (m_type == &a_type) {
    Assign(a_type, a_address, Data());
    return true;
  }

  const TypeInfo& from = m_type->Kind() == TypeKind::Enumeration ? m_type->Underlying() : *m_type;
  const TypeInfo& to = a_type.Kind() == TypeKind::Enumeration ? a_type.Underlying() : a_type;
  if (from.IsInteger() && to.IsInteger()) return WriteInteger(to.Kind(), ReadInteger(from.Kind(), Data()), a_address);
  if (to.IsNumber() && from.IsNumber()) {
    double number =
        from.IsInteger() ? static_cast<double>(ReadInteger(from.Kind(), Data())) : ReadFraction(from.Kind(), Data());
    if (to.Kind() == TypeKind::Float) {
      *static_cast<float*>(a_address) = static_cast<float>(number);
    } else if (to.Kind() == TypeKind::Double) {
      *static_cast<double*>(a_address) = number;
    } else {
      constexpr double limit = 18446744073709551616.0;
      if (!(std::fabs(number) < limit) || number != std::trunc(number)) return false;
      return WriteInteger(to.Kind(), static_cast<Wide>(number), a_address);
    }
    return true;
  }
  if (to.Kind() == TypeKind::Decimal && from.IsNumber()) return to.Values().fromText(a_address, ToText());
  if (const std::string* text = Get<std::string>()) {
    if (a_type.Kind() == TypeKind::Enumeration) {
      const EnumMember* member = a_type.FindMember(*text);
      return member && WriteInteger(to.Kind(), member->value, a_address);
    }
    if (a_type.Values().fromText) return a_type.Values().fromText(a_address, *text);
  }
  return false;
}

std::string Value::ToText() const {
  if (!m_type) return "";
  if (Object* object = GetObject()) return object->ToString();
  switch (m_type->Kind()) {
    case TypeKind::Class:
      return "";
    case TypeKind::Bool:
      return qorv::ToText(*Get<bool>());
    case TypeKind::Char:
      return ToUtf8({Get<char16_t>(), 1});
    case TypeKind::Text:
      return *Get<std::string>();
    case TypeKind::Float:
      return qorv::ToText(*Get<float>());
    case TypeKind::Double:
      return qorv::ToText(*Get<double>());
    case TypeKind::Enumeration: {
      int64_t value = static_cast<int64_t>(ReadInteger(m_type->Underlying().Kind(), Data()));
      const EnumMember* member = m_type->FindMember(value);
      return member ? member->name : std::to_string(value);
    }
    default:
      break;
  }
  if (m_type->IsInteger()) {
    return m_type->Kind() == TypeKind::ULong
               ? std::to_string(*Get<uint64_t>())
               : std::to_string(static_cast<int64_t>(ReadInteger(m_type->Kind(), Data())));
  }
  return m_type->Values().toText ? m_type->Values().toText(Data()) : m_type->FullName();
}

bool Value::operator==(const Value& a_other) const {
  if (IsNone() || a_other.IsNone()) return IsNone() && a_other.IsNone();
  if (m_type != a_other.m_type) return false;
  if (IsObject()) return GetObject() == a_other.GetObject();
  const ValueOperations& values = m_type->Values();
  return values.equal && values.equal(Data(), a_other.Data());
}

void Value::ThrowCannotConvert(const TypeInfo& a_wanted) const {
  throw WrongType("Not a " + a_wanted.FullName() + ": " + ToText() + " (" + Type().FullName() + ")");
}

}  // namespace qorv
