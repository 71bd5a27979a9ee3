// Tests the overlays for the frame rate and the memory, and the start screen for developers.
#include <gmock/gmock.h>

#include "client/start/QorvSimClient.h"
#include "console/FPSDisplay.h"
#include "console/MemoryDisplay.h"
#include "console/OverlayColumn.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "engine/debug/DebugPanel.h"
#include "engine/device/Device.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Toggle.h"
#include "engine/screen/Visual.h"
#include "engine/view/DisplaySettings.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

using testing::AllOf;
using testing::Contains;

struct OverlaysTest : testing::Test {
  OverlaysTest() {
    DebugPanel::SetRecording(true);
    DisplaySettings::SetVerticalSync(0);
    FrameLoop::SetTargetRate(30);
  }
  static std::vector<std::string> Shown() {
    std::vector<std::string> texts;
    for (const DebugPanel::Item& item : DebugPanel::Recorded()) {
      if (item.kind == DebugPanel::Item::IsText) texts.push_back(item.text);
    }
    return texts;
  }
  static Color ColorOf(const std::string& a_start) {
    for (const DebugPanel::Item& item : DebugPanel::Recorded()) {
      if (item.text.starts_with(a_start)) return item.style.color;
    }
    return Color::Clear;
  }

  TestClock clock;
  LogLines lines{LogLevel::Status};
};

TEST_F(OverlaysTest, CountsEachDropBelowTargetOnce) {
  SceneObject::New("Frames")->Add<FPSDisplay>();
  TestClock::Frames(1, 1.0f / 20);
  EXPECT_THAT(Shown(), testing::ElementsAre("Scene = ", "CUR = ", "AVG = ", "LOW = ", "HIGH = ", "Times < 30 = 1"));
  TestClock::Frames(19, 1.0f / 20);
  EXPECT_THAT(Shown(), testing::ElementsAre("Scene = NOT FOUND", "CUR = 20.00", "AVG = 20.00", "LOW = 20.00",
                                            "HIGH = 20.00", "Times < 30 = 1"));
  EXPECT_EQ(ColorOf("CUR"), OverlayColumn::Yellow);
  EXPECT_EQ(ColorOf("Times"), OverlayColumn::Red);

  // Frames of a paused game, in which no time passes, are not counted.
  TestClock::Frames(3, 0);
  TestClock::Frames(30, 1.0f / 60);
  EXPECT_THAT(Shown(), AllOf(Contains("HIGH = 60.00"), Contains("CUR = 60.00"), Contains("Times < 30 = 1")));
  TestClock::Frames(1, 1.0f / 10);
  EXPECT_THAT(Shown(), Contains("Times < 30 = 2"));

  DebugPanel::Press("Reset");
  TestClock::Frames(1, 1.0f / 40);
  EXPECT_EQ(lines.Count("FPS: Scene[NOT FOUND] Average[43] Low[10] High[60] Under30[2]"), 1U) << lines.Text();
  TestClock::Frames(1, 1.0f / 40);
  EXPECT_THAT(Shown(), Contains("Times < 30 = 0"));
}

TEST_F(OverlaysTest, ColorsMemoryByThresholds) {
  DeviceFacts& device = Device::Facts();
  device.residentBytes = 200 * MemoryDisplay::MB;
  device.virtualBytes = 1234 * MemoryDisplay::MB + MemoryDisplay::MB / 2;
  SceneObject::New("Memory")->Add<MemoryDisplay>();
  TestClock::Frames(4);
  EXPECT_THAT(Shown(), AllOf(Contains("RM = 200.0"), Contains("VM = 1,234.5")));
  EXPECT_EQ(ColorOf("RM"), OverlayColumn::Yellow);
  EXPECT_EQ(ColorOf("VM"), OverlayColumn::Red);
  device.residentBytes = 100 * MemoryDisplay::MB;
  TestClock::Frames(4);
  EXPECT_THAT(Shown(), AllOf(Contains("RM = 100.0"), Contains("AVG = 150.0"), Contains("LOW = 100.0")));
  EXPECT_EQ(ColorOf("RM"), OverlayColumn::Green);

  DebugPanel::Press("Reset");
  TestClock::Frames(1);
  EXPECT_EQ(lines.Count("MEM: RM Average[144.4] Low[100.0] High[200.0] VM"), 1U) << lines.Text();
  TestClock::Frames(4);
  EXPECT_THAT(Shown(), Contains("AVG = 100.0"));

  DebugPanel::Press("Free");
  TestClock::Frames(1);
  MemoryDisplay::Free();  // ignored, since the previous call is still in progress
  TestClock::Frames(20);
  EXPECT_EQ(lines.Count("Before free = [ R: 97.7 MB / V: 1.2 GB ]"), 1U) << lines.Text();
  EXPECT_EQ(lines.Count("    diff = [ R: 0 / V: 0 ]"), 1U) << lines.Text();
  MemoryDisplay::Free();
  EXPECT_EQ(lines.Count("Before free"), 2U);
}

TEST(MemoryDisplay, AbbreviatesBytes) {
  const struct {
    int64_t bytes;
    bool suppressesNegative;
    const char* text;
  } cases[] = {{0, false, "0"},
               {-5, true, "0"},
               {1048576, false, "1 MB"},
               {157286400, false, "146.5 MB"},
               {1024, false, "1 KB"},
               {1023, false, "999 B"},
               {512, false, "500 B"},
               {-2097152, false, "-2 MB"},
               {std::numeric_limits<int64_t>::max(), false, "Max"},
               {std::numeric_limits<int64_t>::min(), false, "-7.8 EB"}};
  for (const auto& example : cases) {
    EXPECT_EQ(MemoryDisplay::ToAbbreviatedString(example.bytes, 1024, example.suppressesNegative), example.text);
  }
  EXPECT_EQ(MemoryDisplay::MemVal::MemToString(524288), ".5");
}

struct StartScreenTest : testing::Test {
  StartScreenTest() {
    Content::SetFolder("content");
    Scenes::Load("DebugStart");
    TestClock::Frames(1);
  }
  static Button& Find(const char* a_name) {
    return *Scenes::Find(std::string("Screen/Buttons/") + a_name)->Get<Button>();
  }
  TestClock clock;
};

TEST_F(StartScreenTest, StartsWithNewPlayerAfterPressingNew) {
  Find("New").Press();
  EXPECT_TRUE(QorvSimClient::ForceReset());
  EXPECT_TRUE(Find("New").Interactive());
  for (const char* other : {"Play", "Debug"}) {
    EXPECT_FALSE(Find(other).Interactive());
    EXPECT_EQ(Find(other).Get<Visual>()->GetColor(), Color(0.5f, 0.5f, 0.5f, 1));
  }
  Find("Debug").SetInteractive(true);
  Find("Debug").Press();
  EXPECT_FALSE(QorvSimClient::ForceReset());
}

TEST_F(StartScreenTest, StartsGameWhenDebuggerIsAttached) {
  TestClock::Frames(3);
  EXPECT_TRUE(Find("Play").Interactive());
  Device::Facts().debuggerAttached = true;
  TestClock::Frames(1);
  EXPECT_FALSE(Find("Play").Interactive());
}

TEST_F(StartScreenTest, ShowsMemoryIfToggleIsOn) {
  auto* memory = Scenes::Find("Memory")->Get<MemoryDisplay>();
  EXPECT_FALSE(memory->Enabled());
  Scenes::Find("Screen/Buttons/ShowMemory")->Get<Toggle>()->SetOn(true);
  EXPECT_TRUE(memory->Enabled());
}

}  // namespace
}  // namespace qorv
