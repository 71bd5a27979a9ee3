// By default, the tests find no content, and each test adds what it needs. Tests of the shipped content call
// Content::SetFolder("content"). After the last test, the ledger's worker is stopped.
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
