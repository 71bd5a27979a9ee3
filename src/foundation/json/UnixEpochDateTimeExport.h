// A converter for JsonOptions::converters that writes dates as whole milliseconds since 1970-01-01 UTC, as the coin
// service expects them. Reading is not supported.
#pragma once

#include "foundation/json/JsonMarks.h"

namespace qorv {

class UnixEpochDateTimeExport final : public JsonConverter {
  QORV_TYPE(UnixEpochDateTimeExport, JsonConverter)
 public:
  bool Converts(const TypeInfo& a_type) const override;
  Json Write(const Value& a_value) const override;
  Value Read(const Json& a_json, const TypeInfo& a_type) const override;
};

}  // namespace qorv
