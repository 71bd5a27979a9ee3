/*
 * Describes the marks and record bases of FieldAttributes.h for the type system and defines the
 * one static date. An empty description registers a type without listing its fields, as for
 * DateTimeAttribute and its Calendar.
 */
#include "foundation/types/FieldAttributes.h"

#include "foundation/types/Describe.h"

namespace qorv {

const DateTime DateTimeAttribute::UTC_EPOCH_START(1970, 1, 1, DateTimeKind::Utc);

// PF_SAVE and PF_DEFAULT are both 1, so the number alone does not tell them apart.
QORV_DESCRIBE_ENUM(PropertyFlags) {
  QORV_MEMBERS(PropertyFlags, PF_NONE, PF_SAVE, PF_DEFAULT);
}
QORV_DESCRIBE(PropertyFlagsAttribute) {
  QORV_FIELDS(m_nFlags);
}
QORV_DESCRIBE(TagFieldAttribute) {
  QORV_FIELDS(NoTagWarning, WarnAsError);
}
QORV_DESCRIBE(TimeAttribute) {
  QORV_FIELDS(m_bInSeconds);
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
  QORV_FIELDS(m_key, m_value);
}

}  // namespace qorv
