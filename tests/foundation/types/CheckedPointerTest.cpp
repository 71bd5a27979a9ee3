#include "foundation/CheckedPointer.h"

#include <gtest/gtest.h>

#include "foundation/Ref.h"

namespace qorv {
namespace {

TEST(CheckedPointerTest, ThrowsOnlyWhenNullIsUsed) {
  const Ref<Object> object = New<Object>();
  for (Object* value : {object.Get(), static_cast<Object*>(nullptr)}) {
    const CheckedPointer<Object> result = value;
    Object* const stored = result;
    const Ref<Object> kept = result;
    EXPECT_EQ(stored, value);
    EXPECT_EQ(kept, value);
    EXPECT_EQ(!result, !value);
    EXPECT_EQ(result == nullptr, !value);
    EXPECT_EQ(result == object, value != nullptr);
    if (value) {
      EXPECT_EQ(&*result, value);
      EXPECT_EQ(result->ToText(), value->ToText());
    } else {
      EXPECT_THROW(*result, MissingObject);
      EXPECT_THROW(result->ToText(), MissingObject);
    }
  }
}

}  // namespace
}  // namespace qorv
