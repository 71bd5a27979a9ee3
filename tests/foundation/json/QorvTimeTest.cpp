#include "foundation/json/QorvTime.h"

#include <gtest/gtest.h>

#include "foundation/json/JsonRecords.h"

namespace qorv {

TEST(QorvTime, ReadsMillisecondsInAllStoredForms) {
  struct Case {
    const char* json;
    double milliseconds;
  };
  for (const Case& c : {Case{"1500.5", 1500.5}, Case{"1500", 1500}, Case{R"("1500")", 1500}, Case{R"("soon")", 0},
                        Case{"true", 0}, Case{"NaN", 0}, Case{R"({"m_epochTime":1500.0})", 1500}}) {
    EXPECT_EQ(FromJson<QorvTime>(c.json).AsEpochTime(), c.milliseconds) << c.json;
  }
  EXPECT_EQ(ToJson(QorvTime(1500.0)).ToText(), "1500.0");
}

}  // namespace qorv
