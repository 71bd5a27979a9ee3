/*
 * Compares a stored time with the server clock and converts it from and to JSON, using the
 * conversions of QorvTime.
 */
#include "simulation/game/SyncedExpirationDate.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"

namespace qorv {

// Serialized as a number: milliseconds since 1970.
QORV_DESCRIBE(SyncedExpirationDate) {
  type.Namespace("QorvSim.Common");
  type.With(JsonForm<SyncedExpirationDate>(
      [](const SyncedExpirationDate& a_date) { return Json(QorvTime(a_date.GetExpirationTime()).AsEpochTime()); },
      [](const Json& a_json) -> Ref<SyncedExpirationDate> {
        if (a_json.IsNull()) return nullptr;
        // Accepts the time itself as well as an object that holds it under m_time.
        const Json* inner = a_json.Find("m_time");
        const auto* form = TypeOf<QorvTime>().FindMark<JsonConverter>();
        return New<SyncedExpirationDate>(form->Read(inner ? *inner : a_json, TypeOf<QorvTime>()).To<QorvTime>());
      }));
  // A reader value without a time becomes QorvTime(), whereas a JSON null above gives no object at
  // all.
  type.With(
      MadeBy<Self>([](QSJsonReader& a_reader) { return New<Self>(a_reader.ValueAsQorvTime().value_or(QorvTime())); }));
}

bool SyncedExpirationDate::IsExpired() const {
  // The moment of expiration itself already counts as expired, which matches a remaining time of
  // zero.
  return GetExpirationTime() <= TimeUtility::Server();
}

TimeSpan SyncedExpirationDate::GetRemainingTime() const {
  const TimeSpan left = GetExpirationTime() - TimeUtility::Server();
  return left > TimeSpan() ? left : TimeSpan();
}

TimeSpan SyncedExpirationDate::GetTimeFromDate(const SyncedExpirationDate& a_other) const {
  // Positive if this date is the later one, negative if it is the earlier one.
  return GetExpirationTime() - a_other.GetExpirationTime();
}

std::string SyncedExpirationDate::ToString() const {
  return GetExpirationTime().ToText();
}

}  // namespace qorv
