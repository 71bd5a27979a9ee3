#include <gmock/gmock.h>

#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"

namespace qorv {

using testing::HasSubstr;

TEST(TextCheck, ReportsMissingLinesAndIncompleteMarkup) {
  LogLines logged;
  ContentFiles files({{"resources/Strings/Safes.txt", "Price\n%t$NUM$ {coin[1]|coins}\nNothing\n"},
                      {"resources/Strings/LocaleManifest.de-DE.xml", "<Objects></Objects>"}});
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();

  files.Write({{"resources/Strings/Safes.txt", "Price\n$NUM {coin[1]|coins}\nAn oak chest\nIron\nIron safe"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_THAT(logged.Text(), HasSubstr("Strings/Safes.txt: line 2: a $ or brace has no counterpart"));
  EXPECT_THAT(logged.Text(), HasSubstr("Strings/Safes.txt: line 3: expected a key"));
}

}  // namespace qorv
