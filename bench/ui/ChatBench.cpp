// Measures new messages in a chat that already shows 2,000, and the memory that a channel needs for 100,000 messages.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bench/LongLists.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "services/chat/ChannelEntry.h"
#include "ui/base/UIManager.h"
#include "ui/chat/GlobalChatView.h"

namespace qorv {
namespace {

// Numbers the messages from a_first on and derives the id, the end of the text and the time from
// that number. Message 2000 has the id 2000 and a time 2000 seconds after the Unix epoch. Callers
// pass ranges that do not overlap, so ids stay unique and times rise.
QorvChat::Messages MakeMessages(int64_t a_first, int a_count) {
  QorvChat::Messages messages;
  for (int64_t i = a_first; i < a_first + a_count; ++i) {
    const auto message = New<Chat::Message>();
    message->Text = "I won a fight. Nobody was home, but still. " + std::to_string(i);
    message->ExternalID = std::to_string(i);
    message->ChannelName = "English-2";
    message->CreateTime = DateTime::FromUnixMilliseconds(i * 1000);
    messages.push_back(message);
  }
  return messages;
}

void AddTenMessagesToChatOf2000(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  const Ref<GlobalChatView> chat(UIManager::Get().OpenUI<GlobalChatView>(7027001));
  FrameLoop::Step(1 / 30.0f);
  chat->OnNewMessages(MakeMessages(0, 2000));
  // Two seconds of game time let the chat take in the first 2,000 messages before the timing
  // starts.
  for (int i = 0; i < 60; ++i) FrameLoop::Step(1 / 30.0f);
  // Continues after messages 0 to 1999: the first pass sends 2000 to 2009, the second 2010 to
  // 2019.
  int64_t next = 2000;
  for (auto _ : a_state) {
    chat->OnNewMessages(MakeMessages(next, 10));
    FrameLoop::Step(1 / 30.0f);
    next += 10;
  }
  DestroyNow(&chat->Owner());
}
// The chat is sent ten more messages in each pass. The fixed count limits this to 500, so that the
// passes stay comparable.
BENCHMARK(AddTenMessagesToChatOf2000)->Unit(benchmark::kMillisecond)->Iterations(50);

void ScrollChatOf5000Messages(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  MeasureList(a_state, [] {
    auto* chat = UIManager::Get().OpenUI<GlobalChatView>(7027001);
    FrameLoop::Step(1 / 30.0f);
    chat->OnNewMessages(MakeMessages(0, c_heavyMessages));
    return &chat->Owner();
  });
}
BENCHMARK(ScrollChatOf5000Messages)->Iterations(10)->Unit(benchmark::kMillisecond);

void Remember100000Messages(benchmark::State& a_state) {
  for (auto _ : a_state) {
    // Heap bytes in use before the channel exists. The second reading comes while the channel is
    // still alive and the lists of the polls are gone, so the difference is what the channel
    // retains. The counter is overwritten in each pass and shows the last one.
    const size_t before = ::mallinfo2().uordblks;
    const auto channel = New<ChannelEntry>();
    for (int64_t poll = 0; poll < 10000; ++poll) {
      QorvChat::Messages messages = MakeMessages(poll * 10, 10);
      channel->CacheNewMessages(messages);
    }
    a_state.counters["bytes"] = static_cast<double>(::mallinfo2().uordblks - before);
  }
}
BENCHMARK(Remember100000Messages)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
