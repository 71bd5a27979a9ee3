// What a class says in its description about its JSON form, beside the names of its fields:
//
//   type.With(JsonForm<FixedValue>([](const FixedValue& a_value) -> Json { ... },  // a form of its own
//                                  [](const Json& a_json) -> FixedValue { ... }));
//   type.With(New<JsonOptIn>());  // only the fields with InJson or JsonName
//   type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
//
// A single field may have a form of its own too. Errors thrown while reading fail the whole read.
#pragma once

#include "foundation/json/Json.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

class JsonConverter : public Mark {
  QORV_TYPE(JsonConverter, Mark)
 public:
  // Asked when the converter is not bound to a type or field but given along with a call.
  virtual bool Converts(const TypeInfo& /*a_type*/) const { return false; }
  // None is written as null without asking, unless this says otherwise.
  virtual bool WritesNone() const { return false; }
  virtual Json Write(const Value& a_value) const = 0;
  // Also called for null. The result must fit a_type.
  virtual Value Read(const Json& a_json, const TypeInfo& a_type) const = 0;
};

// The fields of the class go in only when they say so; a list class is written as an object with fields.
class JsonOptIn : public Mark {
  QORV_TYPE(JsonOptIn, Mark)
};

// On methods without arguments: run before an object is written, and once all its fields are read. Those of base
// classes run first.
class JsonBeforeWrite : public Mark {
  QORV_TYPE(JsonBeforeWrite, Mark)
};
class JsonAfterRead : public Mark {
  QORV_TYPE(JsonAfterRead, Mark)
};

// On a class or an interface: whether a text from outside may make such objects. Derived classes follow the nearest one
// that says so; everybody else may be made.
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
