// Creates the data managers before each test. A test that needs records creates its own managers.
#include "driver/TestManagers.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "foundation/files/Folders.h"

namespace qorv {
namespace {

class TestManagers : public testing::EmptyTestEventListener {
  void OnEnvironmentsSetUpStart(const testing::UnitTest&) override {
    Content::SetFolder(Folders::Files());
    CreateEmptyManagers();
    Content::SetFolder("content");
  }
};

[[maybe_unused]] const bool s_registered = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new TestManagers);
  return true;
}();

}  // namespace
}  // namespace qorv
