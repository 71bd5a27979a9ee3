// The content that ships is read as a whole, against all classes of the program.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "support/LogLines.h"

namespace qorv {
namespace {

TEST(AuthoredContentTest, IsSound) {
  LogLines logged;
  Content::SetFolder("content");
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
}

}  // namespace
}  // namespace qorv
