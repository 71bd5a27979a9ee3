#include "foundation/time/QorvTime.h"

#include "engine/types/Describe.h"
#include "serialization/json/JsonMarks.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(QorvTime) {
  type.Namespace("QorvSim.Common");
  type.Add("m_epochTime", &Self::m_epochTime);
  type.With(JsonForm<QorvTime>([](const QorvTime& a_time) -> Json { return a_time.m_epochTime; },
                               [](const Json& a_json) {  // also texts, and the object that older records hold
                                 return QorvTime(
                                     (a_json.IsObject() ? a_json["m_epochTime"] : a_json).AsNumber().value_or(0));
                               }));
}

}  // namespace qorv
