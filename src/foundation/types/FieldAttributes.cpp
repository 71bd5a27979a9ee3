#include "foundation/types/FieldAttributes.h"

#include "foundation/types/Describe.h"

namespace qorv {

const DateTime DateTimeAttribute::UTC_EPOCH_START(1970, 1, 1, DateTimeKind::Utc);

QORV_DESCRIBE_ENUM(PropertyFlags) {
  QORV_MEMBERS(PropertyFlags, PF_NONE, PF_SAVE, PF_DEFAULT);
}
QORV_DESCRIBE(PropertyFlagsAttribute) {
  type.Add("m_nFlags", &Self::m_nFlags);
}
QORV_DESCRIBE(TagFieldAttribute) {
  type.Add("NoTagWarning", &Self::NoTagWarning);
  type.Add("WarnAsError", &Self::WarnAsError);
}
QORV_DESCRIBE(TimeAttribute) {
  type.Add("m_bInSeconds", &Self::m_bInSeconds);
}
QORV_DESCRIBE(EasingCurveFieldAttribute) {}
QORV_DESCRIBE(ReorderableListFieldAttribute) {}
QORV_DESCRIBE(ReorderableListButtonAttribute) {}
QORV_DESCRIBE(ReorderableListInfoPaneAttribute) {}
QORV_DESCRIBE(TabListFieldAttribute) {}
QORV_DESCRIBE(DateTimeAttribute) {}
QORV_DESCRIBE(UserTagFieldAttribute) {}
QORV_DESCRIBE(ObjectNameAttribute) {}
QORV_DESCRIBE(AutoPropertyBase) {}
QORV_DESCRIBE(FoldoutAutoProperty) {}
QORV_DESCRIBE(BoxFoldoutAutoProperty) {}
QORV_DESCRIBE(SingleLineAutoProperty) {}
QORV_DESCRIBE(INTKEYVALUE) {
  type.Add("m_key", &Self::m_key);
  type.Add("m_value", &Self::m_value);
}

}  // namespace qorv
