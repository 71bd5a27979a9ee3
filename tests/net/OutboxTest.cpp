#include "net/Outbox.h"

#include "support/NewProcess.h"

namespace qorv {

// The server may have trouble with this one alone.
TEST(Outbox, LetsGoOfWhatGetsNoAnswerAtSeveralStarts) {
  InNewProcess([] {
    Outbox::Keep(
        New<VTSRequest>("AttackLedger/RegisterPvEBattle", QVServiceClient::Form(), nullptr, VTSRequest::Options()));
  });
  for (int start = 0; start < 7; ++start) {
    InNewProcess([start] { EXPECT_EQ(Outbox::HasLeft(""), start < 5) << start; });
  }
}

}  // namespace qorv
