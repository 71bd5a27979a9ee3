#include "foundation/logging/Guarded.h"

#include <gmock/gmock.h>

#include "foundation/Ref.h"
#include "tests/support/Addr2line.h"
#include "tests/support/LogLines.h"

namespace qorv {

using testing::HasSubstr;
using testing::MatchesRegex;

[[gnu::noinline]] static void UseNullReference() {
  const Ref<Object> missing;
  missing->ToString();
}

TEST(GuardedTest, LogsWhereMissingObjectWasUsed) {
  const LogLines log;
  EXPECT_FALSE(Guarded(nullptr, "OnFrame", [] { UseNullReference(); }));
  EXPECT_THAT(log.Text(), MatchesRegex("\\[ERRO\\] Engine: OnFrame: The reference is null\\. \\[[^\n]+\\]\n"));
  EXPECT_THAT(OwnFunctionsIn(log.Text()), HasSubstr("UseNullReference"));
}

}  // namespace qorv
