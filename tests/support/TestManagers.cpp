// Creates the data managers before each test, as at the start of the game. They have no records, because they are
// created without content. A test that needs records creates its own managers.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Types.h"
#include "simulation/game/CoreManager.h"

namespace qorv {
namespace {

class TestManagers : public testing::EmptyTestEventListener {
  void OnEnvironmentsSetUpStart(const testing::UnitTest&) override {
    const LogLevel level = CoreManager::SubSys.Level.exchange(LogLevel::Error);  // no warnings of missing manifests
    Content::SetFolder(Folders::Files());
    for (const TypeInfo* manager : Types::Derived(CoreManager::StaticType())) {
      if (manager->CanCreate()) manager->Create();  // CoreManager stores the instance
    }
    Content::SetFolder("content");
    CoreManager::SubSys.Level = level;
  }
};

[[maybe_unused]] const bool s_joined = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new TestManagers);
  return true;
}();

}  // namespace
}  // namespace qorv
