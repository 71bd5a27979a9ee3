/*
 * Lists the fields through which identifiers of event instances are read from JSON records, and
 * adds the grace period's end for instances created by the server.
 */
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
  a_reader.ReadRecord(*this);
}

}  // namespace qorv
