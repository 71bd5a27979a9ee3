// Turns objects, structures, lists and maps of described types into JSON and back. Fields go by their JSON names, the
// base's first; unknown members of a text are passed over, missing ones leave what the constructor made. JsonMarks.h
// has what a class can say about its form.
//
//   const std::string text = ToJson(summary).ToText();
//   auto summary = FromJson<Ref<PlayerSummaryData>>(text);   // throws when the text does not fit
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
class Value;

// When an object says its class in a first member "$type".
enum class JsonTypeTags : uint8_t {
  None,
  WhereNeeded,  // where it is not the class that its place was declared with
  Everywhere,   // lists still only where needed
};

struct JsonOptions {
  JsonTypeTags tags = JsonTypeTags::None;
  // Finds the class that a tag names; none given: among all registered ones, whatever the module.
  std::function<const TypeInfo*(std::string_view a_module, std::string_view a_fullName)> findType{};
  std::vector<Ref<JsonConverter>> converters{};
  // An object that is being written already further up is left out; else it is an error.
  bool leaveOutLoops = false;
};

class JsonRecords {
 public:
  // The value of type a_type at a_address, in a place that was declared as a_declared.
  static Json Write(const TypeInfo& a_type, const void* a_address, const JsonOptions& a_options,
                    const TypeInfo* a_declared = nullptr);
  // Fills the value at a_address. Throws JsonError, and whatever a converter or a hook throws; the value may then be
  // filled in part.
  static void Read(const Json& a_json, const TypeInfo& a_type, void* a_address, const JsonOptions& a_options);

  // One object by its members, for converters that would take it themselves.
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

// T is a value or a Ref to a class.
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
