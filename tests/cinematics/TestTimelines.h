// Timelines whose actions record their calls.
//
//   TestTimelines test;
//   test.AddSet(7, R"([{"m_sName": "A", "m_keyFrames": [...]}])");
//   test.behavior->ResetDefaultSet(7);
//   test.Start("A");
//   test.Seconds(1);
//   EXPECT_EQ(test.Calls(), "a b ");
#pragma once

#include "cinematics/timelines/ActionTimelineBehavior.h"
#include "driver/TestClock.h"

namespace qorv {

// Records "a" when it runs for the first time and "-a" when it is stopped. Completes after m_seconds.
class NotedAction final : public KeyFrameAction {
  QORV_TYPE(NotedAction, KeyFrameAction)
 public:
  static std::string s_calls;
  static TestClock* s_clock;

  bool Blocking() const override { return m_blocks; }
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;
  void Stop(ActionTimelineExecutionContext&) override { s_calls += "-" + m_name + " "; }
  void Reset() override { m_end = -1; }

 private:
  std::string m_name;
  float m_seconds = 0;
  bool m_blocks = false;
  double m_work = 0;  // seconds of real time for each call of Run
  float m_end = -1;
};

struct TestTimelines {
  TestTimelines();
  static void AddSet(int32_t a_id, const std::string& a_timelines);
  static ActionTimelineBehavior* NewBehavior();
  void Start(const char* a_name) const;  // records "end:name " at the end, or "none:name " if there is no such timeline
  static void Frames(int a_count = 1) { TestClock::Frames(a_count); }  // 8 frames per second
  static void Seconds(float a_seconds) { Frames(static_cast<int>(a_seconds * 8)); }
  static std::string Calls() { return std::exchange(NotedAction::s_calls, ""); }

  TestClock clock;
  ActionTimelineBehavior* behavior;
};

}  // namespace qorv
