/*
 * Registers the export marks and the generator interface with the type system, including the data
 * fields of the marks that have one.
 */
#include "serialization/ETLAttributes.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ETLObjectAttribute) {
  QORV_FIELDS(Name);
}
QORV_DESCRIBE(ETLDataAttribute) {
  QORV_FIELDS(Name);
}
QORV_DESCRIBE(CreateETLObjectTypeAttribute) {
  QORV_FIELDS(ObjectType);
}
QORV_DESCRIBE(ETLVersionAttribute) {
  QORV_FIELDS(m_version);
}
QORV_DESCRIBE(ETLCustomIDAttribute) {}
QORV_DESCRIBE_INTERFACE(IETLGenerator) {}

}  // namespace qorv
