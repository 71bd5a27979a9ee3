// Tests when key frames fire, and which timeline runs if several are started.
#include <gtest/gtest.h>

#include <cmath>

#include "engine/scene/SceneObject.h"
#include "tests/cinematics/TestTimelines.h"
#include "tests/support/Authored.h"

namespace qorv {
namespace {

struct ActionTimelineTest : testing::Test, TestTimelines {
  // Creates a key frame with one action.
  static std::string Frame(float a_time, const std::string& a_action) {
    return R"({"m_fTime": )" + std::to_string(a_time) + R"(, "m_editorActions": [{"type": "NotedAction", )" + a_action +
           "}]}";
  }
  static std::string Line(const char* a_name, const std::string& a_frames, const char* a_more = "") {
    return std::string(R"({"m_sName": ")") + a_name + R"(", )" + a_more + R"("m_keyFrames": [)" + a_frames + "]}";
  }
  void Use(const std::string& a_timelines) const {
    AddSet(7, "[" + a_timelines + "]");
    behavior->ResetDefaultSet(7);
  }
};

}  // namespace

TEST_F(ActionTimelineTest, SortsAndFindsKeyFrames) {
  const auto timeline = Authored<ActionTimeline>(
      R"({"m_keyFrames": [{"m_sName": "c", "m_fTime": 2}, {"m_sName": "a", "m_fTime": 0.5}, {"m_sName": "b", "m_fTime": 1},
          {"m_sName": "a", "m_fTime": 1}]})");
  for (int i = 0; i < 2; ++i) timeline->OnPostLoad();
  std::string order;
  for (const Ref<KeyFrame>& frame : timeline->GetKeyFrames()) order += frame->GetName();
  EXPECT_EQ(order, "abac");
  EXPECT_EQ(timeline->GetLastKeyFrameTime(), 2);
  EXPECT_EQ(timeline->FindKeyFrame("a")->GetTime(), 0.5f);
  EXPECT_FALSE(timeline->FindKeyFrame("d"));
}

TEST_F(ActionTimelineTest, FiresEachKeyFrameOnce) {
  Use(Line("A", Frame(0, R"("m_name": "a")") + "," + Frame(0, R"("m_name": "b")") + "," +
                    Frame(0.5f, R"("m_name": "c")") + "," + Frame(1, R"("m_name": "d")")));
  Start("A");
  EXPECT_EQ(Calls(), "");
  Frames();
  EXPECT_EQ(Calls(), "a b ");
  Frames(3);
  EXPECT_EQ(Calls(), "");
  Frames();
  EXPECT_EQ(Calls(), "c ");
  Seconds(1);
  EXPECT_EQ(Calls(), "d end:A ");
  EXPECT_FALSE(behavior->IsRunningAction());
  Frames(2);
  EXPECT_FALSE(ActionTimelineScheduler::IsRegistered(*behavior)) << "idle ones cost nothing";
  // A second run starts from the beginning.
  Start("A");
  Frames();
  EXPECT_EQ(Calls(), "a b ");
}

TEST_F(ActionTimelineTest, OnlyBlockingActionsStopTheClock) {
  Use(Line("A", Frame(0, R"("m_name": "side", "m_seconds": 9)") + "," +
                    Frame(1, R"("m_name": "hold", "m_seconds": 4, "m_blocks": true)") + "," +
                    Frame(1, R"("m_name": "same")") + "," + Frame(1.5f, R"("m_name": "next")")));
  Start("A");
  Seconds(1.125f);
  EXPECT_EQ(Calls(), "side hold ");
  Seconds(3.875f);
  EXPECT_EQ(Calls(), "");
  Frames();
  EXPECT_EQ(Calls(), "same ");
  Frames(3);
  EXPECT_EQ(Calls(), "");
  Frames();
  EXPECT_EQ(Calls(), "next ");
  Seconds(3.25f);
  EXPECT_EQ(Calls(), "");
  Frames(2);
  EXPECT_EQ(Calls(), "end:A ") << "only when the one at its side is through";
}

TEST_F(ActionTimelineTest, PausingStopsTheClock) {
  Use(Line("A", Frame(0.5f, R"("m_name": "hold", "m_seconds": 1, "m_blocks": true)") + "," +
                    Frame(1, R"("m_name": "next")")));
  Start("A");
  Frames(2);
  behavior->SetRuntimePause(true);
  Seconds(2);
  behavior->SetRuntimePause(false);
  EXPECT_EQ(Calls(), "");
  Frames(3);
  EXPECT_EQ(Calls(), "hold ");
  Seconds(1.375f);
  EXPECT_EQ(Calls(), "");
  Frames();
  EXPECT_EQ(Calls(), "next end:A ");
}

TEST_F(ActionTimelineTest, ReplacesRunningTimelineOfLowerPriority) {
  const std::string frame = Frame(0, R"("m_name": "x", "m_seconds": 1)");
  const auto named = [](const char* a_name) {
    return Frame(0, std::string(R"("m_seconds": 1, "m_name": ")") + a_name + '"');
  };
  Use(Line("Low", named("low"), R"("m_nPriorityLevel": 5, )") + "," +
      Line("Same", named("same"), R"("m_nPriorityLevel": 5, )") + "," +
      Line("High", named("high"), R"("m_nPriorityLevel": 3, )") + "," +
      Line("Force", named("force"), R"("m_nPriorityLevel": 9, "m_bForceRunImmediately": true, )"));
  Start("Low");
  Frames();
  Start("High");
  EXPECT_EQ(Calls(), "low -low end:Low ");
  Frames();
  EXPECT_EQ(Calls(), "high ");
  Start("Same");
  Start("Force");
  Frames();
  EXPECT_EQ(Calls(), "force ");
  Seconds(1.25f);
  EXPECT_EQ(Calls(), "end:High end:Force same ");
  Start("Low");
  Frames();
  EXPECT_EQ(Calls(), "") << "as urgent as what runs";
  behavior->Stop();
  EXPECT_EQ(Calls(), "-same end:Same end:Low ");
  Start("Nobody");
  EXPECT_EQ(Calls(), "none:Nobody ");
}

TEST_F(ActionTimelineTest, SearchesLastPushedSetFirst) {
  AddSet(8, "[" + Line("A", Frame(0, R"("m_name": "top")")) + "]");
  Use(Line("A", Frame(0, R"("m_name": "below")")) + "," + Line("B", Frame(0, R"("m_name": "b")")));
  behavior->PushSet(8);
  behavior->PushSet(99);  // does not exist
  Start("A");
  Frames(2);
  behavior->PopSet();
  behavior->PopSet();
  Start("A");
  Frames(2);
  EXPECT_EQ(Calls(), "top end:A below end:A ");
}

TEST_F(ActionTimelineTest, LimitsUpdatesToThreeMillisecondsPerFrame) {
  AddSet(7, "[" + Line("A", Frame(0, R"("m_seconds": 100, "m_work": 0.0002, "m_name": "")")) + "]");
  std::vector<ActionTimelineBehavior*> busy;
  for (int i = 0; i < 40; ++i) {
    busy.push_back(NewBehavior());
    busy.back()->ResetDefaultSet(7);
    busy.back()->StartAction({.m_actionName = "A"});
  }
  const auto running = [&] { return std::ranges::count_if(busy, &ActionTimelineBehavior::IsRunningAction); };
  Frames();
  EXPECT_GE(running(), 15);
  EXPECT_LE(running(), 16);
  Frames();
  EXPECT_GE(running(), 30);
  Frames();
  EXPECT_EQ(running(), 40) << "the others go first in the next frame";
}

TEST_F(ActionTimelineTest, FindsDataByClassAndOwner) {
  ActionTimelineExecutionContext context(&behavior->Owner(), New<ActionTimeline>());
  const auto action = New<NotedAction>();
  const auto other = New<NotedAction>();
  context.AddData(New<CinematicsAnimationData>(true), action.Get());
  EXPECT_TRUE(context.GetDataByType<ActionTimelineData>());
  EXPECT_TRUE(context.GetDataByType<CinematicsAnimationData>(action.Get()));
  EXPECT_FALSE(context.GetDataByType<CinematicsAnimationData>(other.Get()));
  EXPECT_FALSE(context.RemoveDataByType<ActionTimelineData>()) << "only of exactly that class";
  context.Start();
  EXPECT_FALSE(context.GetDataByType<ActionTimelineData>()) << "of the last run";

  const auto kept = New<ActionTimelineExtendedContextData>();
  context.AddExtendedData("Name", New<ActionTimelineExtendedContextData>());
  context.AddExtendedData("Name", kept);
  const int32_t id = ActionTimelineExtendedContextData::GenerateID("Name");
  EXPECT_EQ(context.GetExtendedDataByType<ActionTimelineExtendedContextData>(id), kept.Get());
  context.CleanUp();
  EXPECT_FALSE(kept->Owner());
}

}  // namespace qorv
