/*
 * Checks how an Event calls its subscribers: in the order of adding, with changes made during a
 * raise taking effect at the next one. Subscribers leave their numbers in the shared s_called, and
 * TakeCalled hands these over and empties it, so each expectation sees just the calls since the
 * last one. A test must therefore take what it recorded before it ends, or the next test would
 * find it.
 */
#include "foundation/events/Event.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<int> s_called;
std::vector<int> TakeCalled() {
  return std::exchange(s_called, {});
}

struct Listener : Object {
  explicit Listener(int a_number) : number(a_number) {}
  void Hear() { s_called.push_back(number); }
  // Adds the length of the text to the number, so one result shows both who was called and with
  // what: listener 1 and ten characters give 11.
  void HearValue(const std::string& a_value) { s_called.push_back(number + static_cast<int>(a_value.size())); }
  virtual int Answer(int a_question) const { return number * a_question; }
  int number;
};
struct Clever : Listener {
  using Listener::Listener;
  int Answer(int) const override { return 42; }
};

void Free() {
  s_called.push_back(0);
}

TEST(Event, IgnoresChangesDuringRaise) {
  Event<> event;
  Ref<Listener> second = New<Listener>(2), third = New<Listener>(3), fourth = New<Listener>(4);
  bool first = true;
  // A subscriber without an owner. It changes the event in the first raise only, since a repeated
  // raise would add the fourth listener again.
  event.Add(nullptr, [&] {
    s_called.push_back(1);
    if (!std::exchange(first, false)) return;
    event.Remove(second, &Listener::Hear);
    event.Add(fourth, &Listener::Hear);
  });
  event.Add(second, &Listener::Hear);
  event.Add(third, &Listener::Hear);
  event.Raise();
  // The second listener is still called although it was just removed, and the fourth is not called
  // yet.
  EXPECT_THAT(TakeCalled(), ElementsAre(1, 2, 3));
  event.Raise();
  EXPECT_THAT(TakeCalled(), ElementsAre(1, 3, 4));
}

TEST(Event, SkipsComponentsThatAreNotRunning) {
  struct Screen : Listener {
    using Listener::Listener;
    bool Running() const { return isRunning; }
    bool isRunning = false;
  };
  Event<> event;
  const Ref<Screen> first = New<Screen>(1), second = New<Screen>(2);
  event.AddWhileRunning(first.Get(), &Screen::Hear);
  event.AddWhileRunning(second.Get(), &Screen::Hear);
  // Has counts only subscribers that would be called now, so it is false although two are
  // registered.
  EXPECT_FALSE(event.Has());
  event.Raise();
  EXPECT_THAT(TakeCalled(), IsEmpty());
  second->isRunning = true;
  EXPECT_TRUE(event.Has());
  event.Raise();
  first->isRunning = true;
  event.Raise();
  // The first raise after the start of the second screen gives 2, the next one 1 and 2. Running is
  // asked at each raise, and the order of adding is kept.
  EXPECT_THAT(TakeCalled(), ElementsAre(2, 1, 2));
  // Hear is inherited, so &Screen::Hear and &Listener::Hear are the same member pointer and the
  // removal finds the subscription.
  event.Remove(first, &Listener::Hear);
  event.Raise();
  EXPECT_THAT(TakeCalled(), ElementsAre(2));
}

TEST(Event, RemovesNewestOfEqualSubscriptions) {
  Event<> event;
  Ref<Listener> one = New<Listener>(1), two = New<Listener>(2);
  event.Add(one, &Listener::Hear);
  event.Add(&Free);
  event.Add(one, &Listener::Hear);
  // This listener never subscribed; the same method on another object must not match.
  event.Remove(two, &Listener::Hear);
  event.Remove(one, &Listener::Hear);
  event.Remove(EventToken());  // an empty token: no effect
  event.Raise();
  // The later of the two equal subscriptions is gone. Removing the earlier one would have given 0,
  // 1.
  EXPECT_THAT(TakeCalled(), ElementsAre(1, 0));
  // A lambda cannot be named again for removal, so the returned token identifies it.
  EventToken token = event.Add(one.Get(), [] { s_called.push_back(7); });
  event.Remove(&Free);
  event.Raise();
  EXPECT_THAT(TakeCalled(), ElementsAre(1, 7));
  event.Remove(token);
  event.Remove(one, &Listener::Hear);
  EXPECT_FALSE(event.Has());
}

TEST(Event, CanBeCopiedJoinedAndAssigned) {
  Event<std::string> event;
  event.Add(New<Listener>(1), &Listener::HearValue);  // the event holds the only reference
  Event<std::string> before = event;
  event.Add(New<Listener>(2), &Listener::HearValue);
  // Joining appends the subscribers of the copy, so listener 1 is called a second time at the end.
  // The copy was made before listener 2 was added and does not contain it.
  event.Join(before);
  event.Raise("1234567890");
  EXPECT_THAT(TakeCalled(), ElementsAre(11, 12, 11));
  event = before;
  event.Raise("");
  EXPECT_THAT(TakeCalled(), ElementsAre(1));
  event.Clear();
  event.Raise("");
  EXPECT_THAT(TakeCalled(), IsEmpty());
  // Copies are independent: clearing one event leaves the other its subscriber.
  EXPECT_TRUE(before.Has());
}

TEST(Event, ReturnsResultOfLastSubscriber) {
  Event<int(int)> event;
  // Without subscribers the result is the default value, 0.
  EXPECT_EQ(event.Raise(2), 0);
  event.Add(New<Listener>(5), &Listener::Answer);
  EXPECT_EQ(event.Raise(2), 10);
  Ref<Listener> clever = New<Clever>(0);
  event.Add(clever, &Listener::Answer);
  // The member pointer calls the virtual method, so the override answers 42. The 10 of the earlier
  // subscriber is discarded.
  EXPECT_EQ(event.Raise(2), 42);
}

TEST(Event, PassesExceptionsToCallerOfRaise) {
  Event<> event;
  event.Add(nullptr, [] { throw std::runtime_error("on purpose"); });
  event.Add(&Free);
  EXPECT_THROW(event.Raise(), std::runtime_error);
  // The exception ends the raise at once, so the subscriber behind it is not called.
  EXPECT_THAT(TakeCalled(), IsEmpty());
}

TEST(Event, AddsAndRemovesOnSeveralThreads) {
  Event<> event;
  std::atomic<int> calls{0};
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      Ref<Listener> mine = New<Listener>(0);
      for (int round = 0; round < 300; ++round) {
        EventToken token = event.Add(mine.Get(), [&] { ++calls; });
        // Odd rounds take their subscription back, which leaves 150 of 300 for each thread.
        if (round % 2) event.Remove(token);
      }
    });
  }
  // Raises while the threads are still changing the event. How many calls this makes depends on
  // timing, so the counter is reset after joining and one last raise counts the 4 * 150
  // subscriptions left.
  for (int i = 0; i < 100; ++i) event.Raise();
  for (std::thread& thread : threads) thread.join();
  calls = 0;
  event.Raise();
  EXPECT_EQ(calls, 600);
}

}  // namespace
}  // namespace qorv
