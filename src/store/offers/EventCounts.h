// How often an account has posted each trigger on this device, in a small file of its own.
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace qorv {

struct EventCounts {
  using Counts = std::map<std::string, int32_t>;  // the number that the next post will have

  static constexpr const char* PREFIX = "EventCounts_";
  static constexpr int32_t FIRST_VALUE = 1;
  static constexpr int32_t NOT_PRESENT = -1;  // the account has no counts

  static int32_t GetCount(const std::string& a_cid, const std::string& a_event);
  static int32_t IncrementCount(const std::string& a_cid, const std::string& a_event);  // the number to post now
  // Below 1: forgets the event, if it was there.
  static bool SetCount(const std::string& a_cid, const std::string& a_event, int32_t a_count);
  static bool ResetAll(const std::string& a_cid);
  static Counts GetEventCounts(const std::string& a_cid);
};

}  // namespace qorv
