// Converts single values to the text used by the list formats (see Serializer.h), and back. Numbers are written with 7
// or 15 digits and vectors with one decimal place, so some precision is lost.
#pragma once

#include <string>
#include <string_view>

#include "foundation/types/TypeInfo.h"

namespace qorv {

// True for numbers, bool, texts, enumerations, dates, and structures with a text form. Other structures are stored
// field by field, like classes.
bool CanCastToString(const TypeInfo& a_type);

std::string CastPropertyToString(const Value& a_value);

// Returns an empty Value for an empty text, for an unknown enumeration member, and for a structure that rejects the
// text. Throws SerializerError for an invalid number, date or vector, unless a_type is optional.
Value CastPropertyToType(const TypeInfo& a_type, std::string_view a_text);

}  // namespace qorv
