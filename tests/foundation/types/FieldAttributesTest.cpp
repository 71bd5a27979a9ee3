#include "foundation/types/FieldAttributes.h"

#include <gtest/gtest.h>

namespace qorv {

TEST(FieldAttributes, TreatsOnlyDefaultTagAsNone) {
  EXPECT_TRUE(TagFieldAttribute::IsNullOrDefault("Untagged"));
  EXPECT_TRUE(TagFieldAttribute::IsNullOrDefault(""));
  EXPECT_FALSE(TagFieldAttribute::IsNullOrDefault("untagged"));
}

TEST(FieldAttributes, MakesButtonListsEditable) {
  ReorderableListButtonAttribute list("m_errorMessages", "Guild Error Messages", "", false, 1);
  EXPECT_TRUE(list.m_draggable && list.m_displayAddButton && list.m_displayRemoveButton);
  EXPECT_FALSE(list.m_displayIndices);
}

}  // namespace qorv
