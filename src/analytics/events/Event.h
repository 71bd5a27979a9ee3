// An event for the logging service. In the backup file, it is a line:
//
//   v4;1700000000000;SAFEOPEN;31;{"safe_id":7,"time_bypassed":0,"time_waiting":12}
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/json/Json.h"

namespace qorv::Platform {

struct Event {
  enum class Source : uint8_t { InitialCreation, BackupFile };
  static constexpr std::string_view VERSION_PREFIX = "v";
  static constexpr uint16_t VERSION = 4;
  static constexpr char FIELD_SEPARATOR = ';';

  std::string ToString() const;
  // Also reads lines of older versions. Returns nullopt if the line is invalid.
  static std::optional<Event> FromString(std::string_view a_str, Source a_source);
  std::string GetJsonDataString() const { return m_jsonData.ToText(); }
  static std::string TimeStamp();  // the current time

  Json m_jsonData = Json::Object();  // the values by name
  std::string m_formatType;
  std::string m_timeStamp;   // milliseconds since 1970
  int32_t m_sequenceId = 0;  // the number of the event within the account; 0 without an account
  Source m_source = Source::InitialCreation;
};

}  // namespace qorv::Platform
