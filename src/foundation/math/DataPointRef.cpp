#include "foundation/math/DataPointRef.h"

#include <stdexcept>

#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"

namespace qorv {

DataPointRef::DataPointRef(const std::string& a_Data) {
  if (!a_Data.empty() && !TryParse(a_Data, m_Data)) throw std::invalid_argument("Not a number: " + a_Data);
}

std::string DataPointRef::ToString() const {
  return ToText(m_Data);
}

QORV_DESCRIBE_STRUCT(DataPointRef) {
  QORV_FIELDS(m_Data, m_Reference);
}

}  // namespace qorv
