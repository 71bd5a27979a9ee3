#include <gtest/gtest.h>

#include "foundation/text/Decimal.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {
namespace {

TEST(AmountsAndDates, HaveTheirOwnTypes) {
  EXPECT_EQ(TypeOf<Decimal>().Kind(), TypeKind::Decimal);
  EXPECT_EQ(TypeOf<DateTime>().Kind(), TypeKind::Date);
  EXPECT_EQ(TypeOf<TimeSpan>().Kind(), TypeKind::Span);

  EXPECT_EQ(Value(Decimal(5) / 2).ToText(), "2.5");
  EXPECT_EQ(Value("9.99").To<Decimal>(), Decimal(9.99));
  EXPECT_EQ(Value(0.1).To<Decimal>(), Decimal(0.1));
  EXPECT_EQ(Value("2017-01-02").To<DateTime>(), DateTime(2017, 1, 2));
  EXPECT_EQ(Value("1.02:03:04").To<TimeSpan>(), TimeSpan(1, 2, 3, 4));
  EXPECT_THROW(Value("soon").To<DateTime>(), WrongType);
}

}  // namespace
}  // namespace qorv
