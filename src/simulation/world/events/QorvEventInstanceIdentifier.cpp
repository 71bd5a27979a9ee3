#include "simulation/world/events/QorvEventInstanceIdentifier.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(QorvEventInstanceIdentifier) {
  type.Add("TemplateId", &Self::TemplateId);
  type.Add("GMTActiveEndTime", &Self::GMTActiveEndTime);
}

QORV_DESCRIBE(CreatedEventInstanceData) {
  type.Add("GMTGracePeriodEndTime", &Self::GMTGracePeriodEndTime);
}

QorvEventInstanceIdentifier::QorvEventInstanceIdentifier(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "TemplateId") TemplateId = a_reader.ValueAsInt();
    if (a_name == "GMTActiveEndTime") GMTActiveEndTime = a_reader.ValueAsQorvTime();
  });
}

}  // namespace qorv
