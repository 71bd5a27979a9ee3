// The page of news. Each edition is shown once; the account remembers on this device when it has seen the news last.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Object.h"
#include "foundation/time/DateTime.h"

namespace qorv {

struct News {
  static constexpr const char* PREFIX = "DailyNews_";
  struct InternalData {  // as it is stored
    QORV_STRUCT(InternalData)
    int64_t lastDailyEpochSecs = 0;  // since 1970, UTC
  };

  static std::string GetNewsURL();
  // a_showIfStale: also an edition that he knows, once a day.
  static bool IsNewsFresh(const std::string& a_cid, bool a_showIfStale);
  static void SaveViewed(const std::string& a_cid);
  static void SetViewedTime(const std::string& a_cid, const DateTime& a_time);
  static bool Delete(const std::string& a_cid);  // the news is fresh again. Whether there was a record
};

}  // namespace qorv
