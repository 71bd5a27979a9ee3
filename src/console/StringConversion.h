// Converts the arguments of console commands from text. To support another type, give it a static method
// "ConvertFromString" or "Parse" with a string parameter, or implement IStringConvertible.
#pragma once

#include <string>

#include "foundation/math/Vectors.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

class IStringConvertible {
  QORV_INTERFACE(IStringConvertible)
  virtual ~IStringConvertible() = default;
  virtual Value ConvertFromString(const std::string& a_string) = 0;
};

// If a conversion fails, the functions set a_error, and their result must not be used. The TryGetObjectUsing* functions
// return an empty Value without an error if they do not support the type.
class StringConversion {
 public:
  static Value TryGetObjectFromString(const TypeInfo& a_objectType, const std::string& a_inputString,
                                      std::string& a_error);
  static bool IsObjectOfType(const Value& a_object, const TypeInfo& a_type);

  static Value TryGetObjectUsingPrimitive(const TypeInfo& a_objectType, const std::string& a_inputString,
                                          std::string& a_error);
  static Value TryGetObjectUsingStringConvertible(const TypeInfo& a_objectType, const std::string& a_inputString,
                                                  std::string& a_error);
  static Value TryGetObjectUsingReflection(const TypeInfo& a_objectType, const std::string& a_inputString,
                                           std::string& a_error);
  static Value TryGetObjectUsingManualDefines(const TypeInfo& a_objectType, const std::string& a_inputString,
                                              std::string& a_error);
  static Value GetIStringConvertibleObject(const TypeInfo& a_objectType, const std::string& a_inputString,
                                           std::string& a_error);
  static Vector3 ConvertToVector3(const std::string& a_string, std::string& a_error);  // for example "(1, 2, 3)"
};

}  // namespace qorv
