#include "foundation/json/QorvTime.h"

#include <algorithm>
#include <cmath>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"

namespace qorv {

// Also reads strings, and the object {"m_epochTime": ...} of older records. Anything else that is not a number reads as
// 0, and times before the year 1 as its start.
static QorvTime ReadTime(const Json& a_json) {
  const Json& time = a_json.IsObject() ? a_json["m_epochTime"] : a_json;
  const double read = time.GetKind() == Json::Kind::Bool ? 0 : time.AsNumber().value_or(0);
  return std::max(QorvTime(std::isnan(read) ? 0 : read), QorvTime(DateTime(0, DateTimeKind::Utc)));
}

QORV_DESCRIBE_STRUCT(QorvTime) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_epochTime);
  type.With(JsonForm<QorvTime>([](const QorvTime& a_time) -> Json { return a_time.m_epochTime; }, &ReadTime));
}

}  // namespace qorv
