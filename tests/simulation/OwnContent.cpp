// The tests of single rules bring the small content that they need, and find nothing else. Those of the content that
// ships say so: Content::SetFolder("content"). The ledger's worker ends with them.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "foundation/files/Folders.h"
#include "simulation/economy/currency/Currency.h"

namespace qorv {
namespace {

struct NoContent : testing::Environment {
  void SetUp() override { Content::SetFolder(Folders::Files() + "/no-content"); }
  void TearDown() override { Exchange::Stop(); }
};
[[maybe_unused]] const auto* const s_noContent = testing::AddGlobalTestEnvironment(new NoContent);

}  // namespace
}  // namespace qorv
