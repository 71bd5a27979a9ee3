#include "net/Outbox.h"

#include "platform/tasks/Runnable.h"
#include "support/NewProcess.h"

namespace qorv {

// Only starts at which the server answers other requests count.
TEST(Outbox, DiscardsUnansweredFightsAfterSeveralStarts) {
  InNewProcess([] {
    Outbox::Keep(
        New<VTSRequest>("AttackLedger/RegisterPvEBattle", QVServiceClient::Form(), nullptr, VTSRequest::Options()));
  });
  const auto start = [](bool a_isServerThere) {
    InNewProcess([=] {
      EXPECT_TRUE(Outbox::HasLeft(""));
      Runnable::Run(Outbox::SendLeftCR("", nullptr));
      if (a_isServerThere) Outbox::CountStart();
    });
  };
  for (int i = 0; i < 7; ++i) start(false);
  for (int i = 0; i < 5; ++i) start(true);
  InNewProcess([] { EXPECT_FALSE(Outbox::HasLeft("")); });
}

}  // namespace qorv
