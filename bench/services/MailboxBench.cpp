#include <benchmark/benchmark.h>

#include "bench/LongLists.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "localisation/LocalizationText.h"
#include "services/mailbox/MailboxCache.h"
#include "services/mailbox/QorvMailFactory.h"
#include "services/mailbox/QorvMailboxManager.h"

namespace qorv {
namespace {

Ref<Mailbox::Message> Letter(int32_t a_number) {
  auto letter = New<Mailbox::Message>();
  letter->Key = "letter" + std::to_string(a_number);
  letter->Sender = "player" + std::to_string(a_number);
  letter->Subject = "Your ladder";
  letter->Body = "Your ladder is very good for apples. I enclose what I found up there. I have counted.";
  return letter;
}

// Saving one message rewrites the whole file.
void SaveMailAmong1000(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  Mailbox::LocalCache cache;
  for (int32_t i = 0; i < 1000; ++i) cache.Put("account", Letter(i));
  for (auto _ : a_state) {
    cache.Put("account", Letter(1000));
    if (!cache.SaveCurrentList()) a_state.SkipWithError("The mail cannot be saved.");
  }
}
BENCHMARK(SaveMailAmong1000)->Unit(benchmark::kMillisecond);

void ScrollInboxOf1000Letters(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  auto& mailbox = *QorvMailboxManager::InstanceAsQorvMailboxManager();
  for (int32_t i = 0; i < c_heavyLetters; ++i) {
    mailbox.AddMessage(New<MailFactory::CustomerSupportMessage>(*Letter(i)), nullptr);
  }
  MeasureList(a_state, [&] { return game.Open("MailboxPanel").Top(); });
}
BENCHMARK(ScrollInboxOf1000Letters)->Iterations(10)->Unit(benchmark::kMillisecond);

void OpenInboxOf500Letters(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  auto& mailbox = *QorvMailboxManager::InstanceAsQorvMailboxManager();
  for (int32_t i = 0; i < 500; ++i) mailbox.AddMessage(New<MailFactory::CustomerSupportMessage>(*Letter(i)), nullptr);
  for (auto _ : a_state) {
    const SeenScreen inbox = game.Open("MailboxPanel");
    FrameLoop::Step(1 / 30.0f);
    DestroyNow(inbox.Top());
  }
}
BENCHMARK(OpenInboxOf500Letters)->Unit(benchmark::kMillisecond);

void SecondWithInboxOf500Letters(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  auto& mailbox = *QorvMailboxManager::InstanceAsQorvMailboxManager();
  for (int32_t i = 0; i < 500; ++i) mailbox.AddMessage(New<MailFactory::CustomerSupportMessage>(*Letter(i)), nullptr);
  const SeenScreen inbox = game.Open("MailboxPanel");
  game.Settle();
  for (auto _ : a_state) {
    for (int32_t i = 0; i < 30; ++i) FrameLoop::Step(1 / 30.0f);
  }
  DestroyNow(inbox.Top());
}
BENCHMARK(SecondWithInboxOf500Letters)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
