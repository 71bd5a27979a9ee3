// Converts objects, structures, lists and maps of described types to JSON and back. Fields are written under their JSON
// names, those of the base class first. When reading, unknown members are ignored, and fields without a member keep the
// value from the constructor. See JsonMarks.h for custom forms.
//
//   const std::string text = ToJson(summary).ToText();
//   auto summary = FromJson<Ref<PlayerSummaryData>>(text);   // throws if the text does not fit
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/Json.h"
#include "foundation/types/TypeOf.h"

namespace qorv {

class JsonConverter;

// When the class of an object is written, as a first member "$type".
enum class JsonTypeTags : uint8_t {
  None,
  WhereNeeded,  // if the class differs from the declared one
  Everywhere,   // for all objects; for lists only if the class differs
};

struct JsonOptions {
  JsonTypeTags tags = JsonTypeTags::None;
  // Finds the class for a tag. If empty, all registered classes are searched, whatever the module.
  std::function<const TypeInfo*(std::string_view a_module, std::string_view a_fullName)> findType{};
  std::vector<Ref<JsonConverter>> converters{};
  // If an object contains itself: true leaves out the inner occurrence, false throws JsonError.
  bool leaveOutLoops = false;
};

class JsonRecords {
 public:
  // Writes the value of type a_type at a_address. a_declared is the declared type of the variable that holds it; null:
  // the type of the value itself.
  static Json Write(const TypeInfo& a_type, const void* a_address, const JsonOptions& a_options,
                    const TypeInfo* a_declared = nullptr);
  // Fills the value at a_address. Throws JsonError, and whatever a converter or a hook throws; the value may then be
  // partly filled.
  static void Read(const Json& a_json, const TypeInfo& a_type, void* a_address, const JsonOptions& a_options);

  // Write and read an object member by member, ignoring the converter of its class. For use by that converter.
  static Json WriteObject(const Object& a_object, const JsonOptions& a_options);
  static Ref<Object> ReadObject(const Json& a_json, const TypeInfo& a_declared, const JsonOptions& a_options);
};

template <class T>
Json ToJson(const T& a_value, const JsonOptions& a_options = {}) {
  if constexpr (std::derived_from<T, Object>) {
    return ToJson(Ref<T>(const_cast<T*>(&a_value)), a_options);
  } else {
    return JsonRecords::Write(TypeOf<T>(), &a_value, a_options);
  }
}

// T is a value type or a Ref to a class.
template <class T>
T FromJson(const std::same_as<Json> auto& a_json, const JsonOptions& a_options = {}) {
  T result{};
  JsonRecords::Read(a_json, TypeOf<T>(), &result, a_options);
  return result;
}
template <class T>
T FromJson(std::string a_text, const JsonOptions& a_options = {}) {
  return FromJson<T>(Json::Parse(std::move(a_text)), a_options);
}

}  // namespace qorv
