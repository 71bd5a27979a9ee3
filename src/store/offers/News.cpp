/*
 * Decides whether the news page should be offered, by comparing the saved time of the last view
 * with the time of the account's latest news update, both in seconds. SaveViewed writes that time,
 * and a handler registered at program start also does so when the account changes.
 */
#include "store/offers/News.h"

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/VTSServerTime.h"
#include "serialization/json/JsonCache.h"
#include "services/login/LoginData.h"
#include "services/login/LoginIDs.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(News::InternalData) {
  type.Name("DailyNewsRecord");
  QORV_FIELDS(lastDailyEpochSecs);
}

using NewsCache = JsonCache<News::InternalData>;
static constexpr int64_t c_perSecond = 1000;

std::string News::GetNewsURL() {
  return ClientConfig::Get().Get("DailyNewsURL");
}

// Uses the server's time if it is known, because the device's clock may be wrong.
static DateTime Now() {
  const VTSServerTime* clock = VTSServerTime::Instance();
  return clock && clock->TimeUpdatedAtLeastOnce() ? clock->GetServerTime() : Clock::Utc();
}

bool News::IsNewsFresh(const std::string& a_cid, bool a_showIfStale) {
  const auto account = LoginData::GetFromCID(a_cid);
  if (!account) return true;
  if (account->DailyNewsUpdateTimeSecs() == 0) return false;
  const NewsCache::Record record = NewsCache::LoadFromStorage(PREFIX, a_cid);
  // An edition newer than the last view is fresh: with an update at 1000, a view at 900 gives
  // true, while one at 1000 or 1100 goes on to the date checks.
  if (!record || record->lastDailyEpochSecs < account->DailyNewsUpdateTimeSecs()) return true;
  // The dates are compared in local time, so a view at 23:50 is a day old at 00:10.
  const DateTime seen = DateTime::FromUnixMilliseconds(record->lastDailyEpochSecs * c_perSecond).ToLocal();
  const DateTime now = Now().ToLocal();
  if (seen.Year() < now.Year()) return true;
  return a_showIfStale && seen.DayOfYear() < now.DayOfYear();
}

void News::SaveViewed(const std::string& a_cid) {
  SetViewedTime(a_cid, Now());
}
void News::SetViewedTime(const std::string& a_cid, const DateTime& a_time) {
  const auto record = std::make_shared<InternalData>();
  // The division drops the milliseconds: 5999 is saved as 5.
  record->lastDailyEpochSecs = a_time.ToUnixMilliseconds() / c_perSecond;
  NewsCache::SaveToStorage(record, PREFIX, a_cid);
}
bool News::Delete(const std::string& a_cid) {
  return NewsCache::Delete(PREFIX, a_cid);
}

static void OnAccountChanging() {
  News::SaveViewed(LoginIDs::CID());
}
[[maybe_unused]] static const bool s_subscribed = (Account::OnChanging.Add(&OnAccountChanging), true);

}  // namespace qorv
