#include "serialization/ETLAttributes.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ETLObjectAttribute) {
  type.Add("Name", &Self::Name);
}
QORV_DESCRIBE(ETLDataAttribute) {
  type.Add("Name", &Self::Name);
}
QORV_DESCRIBE(CreateETLObjectTypeAttribute) {
  type.Add("ObjectType", &Self::ObjectType);
}
QORV_DESCRIBE(ETLVersionAttribute) {
  type.Add("m_version", &Self::m_version);
}
QORV_DESCRIBE(ETLCustomIDAttribute) {}
QORV_DESCRIBE_INTERFACE(IETLGenerator) {}

}  // namespace qorv
