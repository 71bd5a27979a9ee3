#include "simulation/world/events/QorvEventInstanceIdentifier.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(QorvEventInstanceIdentifier) {
  QORV_FIELDS(TemplateId, GMTActiveEndTime);
}

QORV_DESCRIBE(CreatedEventInstanceData) {
  QORV_FIELDS(GMTGracePeriodEndTime);
}

QorvEventInstanceIdentifier::QorvEventInstanceIdentifier(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "TemplateId") TemplateId = a_reader.ValueAsInt();
    if (a_name == "GMTActiveEndTime") GMTActiveEndTime = a_reader.ValueAsQorvTime();
  });
}

}  // namespace qorv
