#include "net/Outbox.h"

#include <gtest/gtest.h>

#include "foundation/files/Files.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "tests/support/NewProcess.h"

namespace qorv {

static void KeepFight() {
  InNewProcess([] {
    Outbox::Keep(
        New<VTSRequest>("AttackLedger/RegisterPvEBattle", QVServiceClient::Form(), nullptr, VTSRequest::Options()));
  });
}

TEST(Outbox, KeepsFightsWhenItsFileIsDamaged) {
  KeepFight();
  Files::Replace(OS::GetStableFilesDirectory() + "/Outbox.json", R"([{"id": "a)");
  InNewProcess([] { EXPECT_TRUE(Outbox::HasUnanswered("")); });
}

// Only counts starts at which the server answers other requests.
TEST(Outbox, DiscardsUnansweredFightsAfterSeveralStarts) {
  KeepFight();
  const auto start = [](bool a_isServerThere) {
    InNewProcess([=] {
      EXPECT_TRUE(Outbox::HasUnanswered(""));
      Runnable::Run(Outbox::ResendCR("", nullptr));
      if (a_isServerThere) Outbox::CountStart();
    });
  };
  for (int i = 0; i < 7; ++i) start(false);
  for (int i = 0; i < 5; ++i) start(true);
  InNewProcess([] { EXPECT_FALSE(Outbox::HasUnanswered("")); });
}

}  // namespace qorv
