/*
 * Converts text to a value of a type known only at run time. TryGetObjectFromString tries four
 * ways in a fixed order: built-in scalars, the interface IStringConvertible, a static factory
 * method found by reflection, and types handled by hand. A way that does not apply returns an
 * empty Value and leaves a_error empty, which lets the next one run; a value or an error ends the
 * search. Failures are reported in a_error, so callers must check that text and not the returned
 * value.
 */
#include "console/StringConversion.h"

#include <algorithm>

#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IStringConvertible) {}

namespace {

// Sets a_error if the type supports this way of conversion, but the result is not an object of the type.
void ExpectObject(const Value& a_value, const TypeInfo& a_type, const char* a_way, std::string& a_error) {
  // Keeps the first message, so the text of an exception is not replaced by this more general one.
  if (!a_error.empty() || StringConversion::IsObjectOfType(a_value, a_type)) return;
  a_error = Fill("{0} supported for type[{1}] but object retrieved is not valid[{2}]", a_way, a_type.FullName(),
                 a_value.IsNone() ? "" : a_value.ToText());
}

// Ignores case. Other words, such as "yes" or "2", give an empty Value, not false.
Value ReadBool(const std::string& a_text) {
  const std::string word = ToLower(a_text);
  if (word == "1" || word == "t" || word == "true") return true;
  if (word == "0" || word == "f" || word == "false") return false;
  return {};
}

// An empty Value marks a failed parse, so that it can be told apart from a parsed 0.
template <class T>
Value ReadNumber(const std::string& a_text) {
  T number{};
  return TryParse(a_text, number) ? Value(number) : Value();
}

Value ReadScalar(TypeKind a_kind, const std::string& a_text) {
  switch (a_kind) {
    case TypeKind::Char: {
      // Accepts exactly one UTF-16 unit. Empty text fails, and so does a character such as an
      // emoji that takes two units.
      const std::u16string units = ToUtf16(a_text);
      return units.size() == 1 ? Value(units[0]) : Value();
    }
    case TypeKind::SByte:
      return ReadNumber<int8_t>(a_text);
    case TypeKind::Byte:
      return ReadNumber<uint8_t>(a_text);
    case TypeKind::Short:
      return ReadNumber<int16_t>(a_text);
    case TypeKind::UShort:
      return ReadNumber<uint16_t>(a_text);
    case TypeKind::Int:
      return ReadNumber<int32_t>(a_text);
    case TypeKind::UInt:
      return ReadNumber<uint32_t>(a_text);
    case TypeKind::Long:
      return ReadNumber<int64_t>(a_text);
    case TypeKind::ULong:
      return ReadNumber<uint64_t>(a_text);
    case TypeKind::Float:
      return ReadNumber<float>(a_text);
    case TypeKind::Double:
      return ReadNumber<double>(a_text);
    default:
      return {};
  }
}

}  // namespace

bool StringConversion::IsObjectOfType(const Value& a_object, const TypeInfo& a_type) {
  return !a_object.IsNone() && (&a_object.Type() == &a_type || a_object.Type().Fits(a_type));
}

Value StringConversion::TryGetObjectFromString(const TypeInfo& a_objectType, const std::string& a_inputString,
                                               std::string& a_error) {
  a_error.clear();
  if (a_objectType.Kind() == TypeKind::Text) return a_inputString;
  Value value;
  // For an Int and "12", the first step returns a value and the rest are skipped. A type without
  // any conversion passes all four and gets the "Unknown" error below.
  for (const auto step : {&TryGetObjectUsingPrimitive, &TryGetObjectUsingStringConvertible,
                          &TryGetObjectUsingReflection, &TryGetObjectUsingManualDefines}) {
    if (value.IsNone() && a_error.empty()) value = step(a_objectType, a_inputString, a_error);
  }
  if (a_error.empty() && !IsObjectOfType(value, a_objectType)) {
    a_error = Fill("Unknown - Object type retrieved[{0}] is not of type[{1}]", value.IsNone() ? "" : value.ToText(),
                   a_objectType.FullName());
  }
  return value;
}

Value StringConversion::TryGetObjectUsingPrimitive(const TypeInfo& a_objectType, const std::string& a_inputString,
                                                   std::string& a_error) {
  const TypeKind kind = a_objectType.Kind();
  // Relies on the order of TypeKind: the kinds from Bool to Double must be the scalars. One added
  // between them also needs a case in ReadScalar, or each of its conversions ends in an error.
  if (kind < TypeKind::Bool || kind > TypeKind::Double) return {};
  if (kind != TypeKind::Bool) {
    Value value = ReadScalar(kind, a_inputString);
    if (value.IsNone()) {
      a_error =
          Fill("IsPrimitive Exception - \"{0}\" is no {1}, or out of its range.", a_inputString, a_objectType.Name());
    }
    return value;
  }
  Value value = ReadBool(a_inputString);
  ExpectObject(value, a_objectType, "IsPrimitive", a_error);
  return value;
}

// Creates an object only to call ConvertFromString on it; the result is the returned Value, not
// this object. If Create returns null, the cast gives null too, and a_error is set.
Value StringConversion::GetIStringConvertibleObject(const TypeInfo& a_objectType, const std::string& a_inputString,
                                                    std::string& a_error) {
  const Ref<Object> object = a_objectType.Create();
  auto* convertible = dynamic_cast<IStringConvertible*>(object.Get());
  if (convertible) return convertible->ConvertFromString(a_inputString);
  a_error = Fill("Unable to create instance of IStringConvertible[{0}]", a_objectType.FullName());
  return {};
}

// If the type implements the interface, this step decides: it ends with a fitting value or an
// error, so the search does not go on to reflection. Exceptions not derived from std::exception
// pass through to the caller.
Value StringConversion::TryGetObjectUsingStringConvertible(const TypeInfo& a_objectType,
                                                           const std::string& a_inputString, std::string& a_error) {
  if (!a_objectType.Implements(TypeOf<IStringConvertible>())) return {};
  Value value;
  try {
    value = GetIStringConvertibleObject(a_objectType, a_inputString, a_error);
  } catch (const std::exception& error) {
    a_error = std::string("IStringConvertible Exception - ") + error.what();
  }
  ExpectObject(value, a_objectType, "IStringConvertible", a_error);
  return value;
}

// Looks for a static method with a single text parameter and prefers ConvertFromString to Parse.
// Without either, a_error stays empty and the search goes on.
Value StringConversion::TryGetObjectUsingReflection(const TypeInfo& a_objectType, const std::string& a_inputString,
                                                    std::string& a_error) {
  const auto findFactory = [&a_objectType](std::string_view a_name) -> const MethodInfo* {
    const auto found = std::ranges::find_if(a_objectType.Methods(), [a_name](const MethodInfo& a_method) {
      return a_method.IsStatic() && a_method.Name() == a_name && a_method.Parameters().size() == 1 &&
             a_method.Parameters()[0].type->Kind() == TypeKind::Text;
    });
    return found == a_objectType.Methods().end() ? nullptr : &*found;
  };
  const MethodInfo* factory = findFactory("ConvertFromString");
  if (!factory) factory = findFactory("Parse");
  if (!factory) return {};
  Value value;
  try {
    value = factory->Call(nullptr, Value(a_inputString));
  } catch (const std::exception& error) {
    a_error = "Reflection." + factory->Name() + " Exception - " + error.what();
  }
  ExpectObject(value, a_objectType, "Reflection.ConvertFromString", a_error);
  return value;
}

Value StringConversion::TryGetObjectUsingManualDefines(const TypeInfo& a_objectType, const std::string& a_inputString,
                                                       std::string& a_error) {
  if (&a_objectType != &TypeOf<Vector3>()) return {};
  return ConvertToVector3(a_inputString, a_error);
}

// a_error must be empty on entry, since the loop takes any text in it as a failed number. A
// failure still returns a Vector3, so only a_error reveals it.
Vector3 StringConversion::ConvertToVector3(const std::string& a_string, std::string& a_error) {
  if (a_string.empty()) {
    a_error = "ConvertToVector3 - String is null";
    return {};
  }
  constexpr const char* c_around = " ()";
  // Cuts spaces and parentheses off both ends: "(1,2,3)" gives first = 1 and a length of 5 + 1 - 1
  // = 5, so "1,2,3" remains. For "()", first is limited to the size, 2, which substr accepts; the
  // rest is empty, and the count check below reports it.
  const size_t first = std::min(a_string.find_first_not_of(c_around), a_string.size());
  const std::string inner = a_string.substr(first, a_string.find_last_not_of(c_around) + 1 - first);
  const std::vector<std::string> parts = String_Extension::Split(std::string(inner), ",");
  if (parts.size() != 3) {
    a_error = Fill("ConvertToVector3 - Splitting trimmedString[{0}] into args does not create 3 args, argCount[{1}]",
                   inner, parts.size());
    return {};
  }
  float numbers[3];
  for (int i = 0; i < 3; ++i) {
    const Value number = TryGetObjectUsingPrimitive(TypeOf<float>(), parts[i], a_error);
    if (!a_error.empty()) return {};
    numbers[i] = number.To<float>();
  }
  return {numbers[0], numbers[1], numbers[2]};
}

}  // namespace qorv
