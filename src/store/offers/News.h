// The news page. Each edition is shown once. For each account, the time of the last view is saved on the device.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Object.h"
#include "foundation/time/DateTime.h"

namespace qorv {

struct News {
  static constexpr const char* PREFIX = "DailyNews_";
  struct InternalData {  // the saved data
    QORV_STRUCT(InternalData)
    int64_t lastDailyEpochSecs = 0;  // seconds since 1970, UTC
  };

  static std::string GetNewsURL();
  // An edition that the player has seen counts as new again in the next year, or on the next day if a_showIfStale is
  // true.
  static bool IsNewsFresh(const std::string& a_cid, bool a_showIfStale);
  static void SaveViewed(const std::string& a_cid);
  static void SetViewedTime(const std::string& a_cid, const DateTime& a_time);
  // Makes the news count as new again; returns whether there was a record.
  static bool Delete(const std::string& a_cid);
};

}  // namespace qorv
