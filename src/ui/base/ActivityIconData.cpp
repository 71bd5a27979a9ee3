/*
 * Registers the fields of the icon records and of the object that holds them, so that they can be
 * reached by name.
 */
#include "ui/base/ActivityIconData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ActivityIconData::IconData) {
  type.Add("m_type", &Self::m_type);
  type.Add("m_icon", &Self::m_icon);
}

QORV_DESCRIBE(ActivityIconData) {
  type.Add("m_iconData", &Self::m_iconData);
  type.Add("m_factionsActivity", &Self::m_factionsActivity);
}

}  // namespace qorv
