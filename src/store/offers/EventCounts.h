// Counts how often each account has sent each trigger event from this device. Saved in a file per account.
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace qorv {

struct EventCounts {
  using Counts = std::map<std::string, int32_t>;  // by event: the number for the next request

  static constexpr const char* PREFIX = "EventCounts_";
  static constexpr int32_t FIRST_VALUE = 1;
  static constexpr int32_t NOT_PRESENT = -1;  // returned if there is no data for the account

  static int32_t GetCount(const std::string& a_cid, const std::string& a_event);
  // Returns the number for the current request.
  static int32_t IncrementCount(const std::string& a_cid, const std::string& a_event);
  // If a_count is less than 1, removes the event and returns whether it existed.
  static bool SetCount(const std::string& a_cid, const std::string& a_event, int32_t a_count);
  static bool ResetAll(const std::string& a_cid);
  static Counts GetEventCounts(const std::string& a_cid);
};

}  // namespace qorv
