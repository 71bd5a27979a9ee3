#include "foundation/json/UnixEpochDateTimeExport.h"

#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UnixEpochDateTimeExport) {
  type.Namespace("Platform.Utility");
}

bool UnixEpochDateTimeExport::Converts(const TypeInfo& a_type) const {
  return &a_type == &TypeOf<DateTime>();
}

Json UnixEpochDateTimeExport::Write(const Value& a_value) const {
  const DateTime* date = a_value.Get<DateTime>();
  if (!date) throw WrongType("Not a date: " + a_value.ToText());
  return date->ToUnixMilliseconds();
}

Value UnixEpochDateTimeExport::Read(const Json&, const TypeInfo&) const {
  throw NotSupported("Unexpected use as a reader, only meant for export!");
}

}  // namespace qorv
