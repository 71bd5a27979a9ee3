#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "foundation/files/Files.h"
#include "foundation/patterns/Pattern.h"

namespace qorv {

// GCC 12 destroys copies twice that are created inside an awaited statement for the captures of a lambda or the fields
// of an aggregate. The error is not visible until the memory is reused, so this test searches the sources for such
// statements.
TEST(AwaitedStatements, ContainNoLambdaCopiesOrAggregates) {
  const Pattern copies(
      R"(\bco_await\b(?:[^;{}]|(\{(?:[^{}]|(?1))*+\}))*?)"  // the statement so far, skipping nested braces
      R"((?:[(,]\s*\[(?!(?:(?:&\w*|this)(?:,\s*)?)*\])|\{\s*\.\w+ = ))");
  for (const char* code :
       {"co_await While([done] {", "co_await Run(Load([=] {", "co_await Run(Ask([&] { a; }, [&b, c] {",
        "co_await Run(Ask(1,\n  [x]", "co_await Run(Post({.text = "}) {
    EXPECT_TRUE(copies.IsIn(code)) << code;
  }
  for (const char* code :
       {"co_await While([&] {", "co_await Run(Load([this, &a] {", "co_await a[i]", "co_await x; F([=] {"}) {
    EXPECT_FALSE(copies.IsIn(code)) << code;
  }
  for (const char* folder : {"src", "tests"}) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      const std::string path = entry.path();
      if (!entry.is_regular_file() || path.ends_with("AwaitedStatementsTest.cpp")) continue;
      const std::string text = Files::Read(path);
      for (auto found = copies.Find(text); found; found = copies.Find(text, found->End())) {
        ADD_FAILURE() << path << ":"
                      << 1 + std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(found->End()), '\n')
                      << ": name the lambda or the record first, in a statement of its own";
      }
    }
  }
}

}  // namespace qorv
