#include "foundation/json/QorvTime.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"

namespace qorv {

// Also texts, and the object that older records hold. What is no number is 0.
static QorvTime ReadTime(const Json& a_json) {
  const Json& time = a_json.IsObject() ? a_json["m_epochTime"] : a_json;
  return QorvTime(time.GetKind() == Json::Kind::Bool ? 0 : time.AsNumber().value_or(0));
}

QORV_DESCRIBE_STRUCT(QorvTime) {
  type.Namespace("QorvSim.Common");
  type.Add("m_epochTime", &Self::m_epochTime);
  type.With(JsonForm<QorvTime>([](const QorvTime& a_time) -> Json { return a_time.m_epochTime; }, &ReadTime));
}

}  // namespace qorv
