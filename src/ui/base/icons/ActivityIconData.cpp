#include "ui/base/icons/ActivityIconData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ActivityIconData::IconData) {
  QORV_FIELDS(m_type, m_icon);
}

QORV_DESCRIBE(ActivityIconData) {
  QORV_FIELDS(m_iconData, m_factionsActivity);
}

}  // namespace qorv
