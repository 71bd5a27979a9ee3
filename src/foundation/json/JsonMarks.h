// Marks for the description of a class that define its JSON form:
//
//   type.With(JsonForm<FixedValue>([](const FixedValue& a_value) -> Json { ... },  // a custom form
//                                  [](const Json& a_json) -> FixedValue { ... }));
//   type.With(New<JsonOptIn>());  // only the fields with InJson or JsonName
//   type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
//
// A single field may have a custom form, too. An exception from a converter or a hook ends the whole read, except
// within a class marked JsonMayBeUnknown.
#pragma once

#include "foundation/json/Json.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

class JsonConverter : public Mark {
  QORV_TYPE(JsonConverter, Mark)
 public:
  // Called for converters in JsonOptions::converters, to find the one for a type.
  virtual bool Converts(const TypeInfo& /*a_type*/) const { return false; }
  // If false, null references and empty optionals are written as JSON null without calling Write.
  virtual bool WritesNone() const { return false; }
  virtual Json Write(const Value& a_value) const = 0;
  // Also called for JSON null, unless the field is a std::optional. The result must be convertible to a_type.
  virtual Value Read(const Json& a_json, const TypeInfo& a_type) const = 0;
};

// Only fields with InJson or JsonName are written and read. A list class is written as an object with fields.
class JsonOptIn : public Mark {
  QORV_TYPE(JsonOptIn, Mark)
};

// Mark methods without arguments that run before an object is written (JsonBeforeWrite) or once all its fields are read
// (JsonAfterRead). Methods of base classes run first.
class JsonBeforeWrite : public Mark {
  QORV_TYPE(JsonBeforeWrite, Mark)
};
class JsonAfterRead : public Mark {
  QORV_TYPE(JsonAfterRead, Mark)
};

// Marks a class or an interface: whether reading JSON may create objects of it. Derived classes inherit the nearest
// mark. Classes without a mark may be created.
class JsonCreation : public Mark {
  QORV_TYPE(JsonCreation, Mark)
 public:
  JsonCreation() = default;
  explicit JsonCreation(bool a_isAllowed) : isAllowed(a_isAllowed) {}
  const bool isAllowed = false;
};

template <class T>
class JsonFormOf : public JsonConverter {
 public:
  using Kept = std::conditional_t<std::derived_from<T, Object>, Ref<T>, T>;

  JsonFormOf(Json (*a_write)(const T&), Kept (*a_read)(const Json&)) : m_write(a_write), m_read(a_read) {}

  Json Write(const Value& a_value) const override {
    if constexpr (std::derived_from<T, Object>) {
      return m_write(*a_value.GetObject<T>());
    } else {
      return m_write(*a_value.Get<T>());
    }
  }
  Value Read(const Json& a_json, const TypeInfo&) const override { return m_read(a_json); }

 private:
  Json (*m_write)(const T&);
  Kept (*m_read)(const Json&);
};

template <class T>
Ref<Mark> JsonForm(Json (*a_write)(const T&), typename JsonFormOf<T>::Kept (*a_read)(const Json&)) {
  return New<JsonFormOf<T>>(a_write, a_read);
}

}  // namespace qorv
