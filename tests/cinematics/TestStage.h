// Plays cinematics that are defined by the test, in a town with a player from the content.
//
//   TestStage test;
//   test.Play(R"([{"m_fTime": 0.5, "m_editorActions": [{"type": "CinematicEndAction"}]}])");
//   test.Seconds(1);
//   EXPECT_EQ(test.ends, 1);
#pragma once

#include "cinematics/stage/QorvCinematicsStage.h"
#include "tests/support/TestScreens.h"

namespace qorv {

struct TestStage {
  TestStage();
  ~TestStage();
  // The actors are called "Hero" and "Friend".
  void Play(const std::string& a_keyFrames);
  static void Seconds(float a_seconds) { TestClock::Frames(static_cast<int>(a_seconds * 16), 1 / 16.0f); }

  static void WaitForTown();

  TestGame game{"Trained"};
  Ref<QorvCinematicsStage> stage;
  int ends = 0;  // the number of CinematicCompleteEvents

 private:
  int32_t m_lastSet = 9710;
};

}  // namespace qorv
