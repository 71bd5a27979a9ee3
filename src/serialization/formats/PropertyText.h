// Single values as the one piece of text that the stored list forms keep, and back. Numbers are written with 7 or 15
// digits and vectors with one decimal, so what is read back may differ a little from what was written.
#pragma once

#include <string>
#include <string_view>

#include "foundation/types/TypeInfo.h"

namespace qorv {

// Numbers, truth values, texts, enumerations, dates, and structures that have a text form. A structure without one is
// stored field by field, as classes are.
bool CanCastToString(const TypeInfo& a_type);

std::string CastPropertyToString(const Value& a_value);

// None for an empty text, for an enumeration member that there is not, and for a structure that refuses the text.
// Throws SerializerError when a number, date or vector is malformed.
Value CastPropertyToType(const TypeInfo& a_type, std::string_view a_text);

}  // namespace qorv
