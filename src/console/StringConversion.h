// Makes the arguments of console commands from what was typed. A type of its own joins by a static method
// "ConvertFromString" or "Parse" that takes a text, or by implementing IStringConvertible.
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

// All give a value or none, and write into a_error what was wrong. A step that does not know the type does neither.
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
  static Vector3 ConvertToVector3(const std::string& a_string, std::string& a_error);  // "(1, 2, 3)"
};

}  // namespace qorv
