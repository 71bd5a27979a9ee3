// Runs the program to draw a scene to a file, and compares the picture with the layout of the same scene without a
// window.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <algorithm>
#include <cstdio>

#include "driver/TestClock.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Camera.h"
#include "engine/view/Texture.h"
#include "tests/app/ProgramFile.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

constexpr const char* c_scene = R"([
  {"name": "Camera", "place": {"at": [0, 0, -10]},
   "parts": [{"type": "Camera", "main": true, "background": [0, 0, 0, 1]}]},
  {"name": "Model", "place": {"at": [-3, 2, 0]},
   "parts": [{"type": "MeshHolder", "mesh": "@Square"}, {"type": "MeshDrawn", "material": "@Red"}]},
  {"name": "Burst", "place": {"at": [3, 2, 0]},
   "parts": [{"type": "Particles", "burst": 50, "startSpeed": 0, "startSize": 2}]},
  {"name": "Canvas", "parts": [{"type": "Canvas"}], "children": [
    {"name": "Picture", "rect": {"at": [-80, -40], "size": [40, 20]}, "parts": [{"type": "Picture", "color": [0, 0, 1, 1]}]},
    {"name": "Label", "rect": {"at": [80, -40], "size": [80, 40]},
     "parts": [{"type": "Label", "text": "HHH", "size": 30, "color": [0, 1, 0, 1]}]}]}])";

struct ScreenshotTest : testing::Test {
  ContentFiles files{{"resources/Fonts/DejaVuSans.ttf", Files::Read("content/resources/Fonts/DejaVuSans.ttf")},
                     {"scenes/MainMenu.scene", c_scene},
                     {"data/PrivacyPolicySettings.txt", ""},
                     {"resources/Red.material", R"({"colors": {"_Color": [1, 0, 0, 1]}})"},
                     {"resources/Square.mesh", R"({"vertices": [[-1, -1, 0], [-1, 1, 0], [1, 1, 0], [1, -1, 0]],
                                                   "triangles": [0, 1, 2, 0, 2, 3]})"}};
  const std::string picture = Folders::Files() + "/out.png";
  std::string said;

  // Returns the exit code of the program.
  int Run(const std::string& a_options) {
    // Disable the leak check, since threads of the display driver may outlive the program.
    const std::string command = "ASAN_OPTIONS=detect_leaks=0 '" + ProgramFile() + "' --content " + files.folder +
                                " --data " + Folders::Cache() + " --size 300x200 --frames 30 --screenshot " + picture +
                                a_options;
    FILE* program = popen((command + " 2>&1").c_str(), "r");
    for (char line[500]; fgets(line, sizeof line, program);) said += line;
    return WEXITSTATUS(pclose(program));
  }
};

TEST_F(ScreenshotTest, MatchesHeadlessLayout) {
  ASSERT_EQ(Run(""), 0) << said;
  const Ref<Texture> shot = Texture::Decode(Files::Read(picture));
  ASSERT_TRUE(shot) << said;

  TestClock clock;
  Display::SetSize(300, 200);
  Scenes::Load("MainMenu");
  TestClock::Frames(2);
  auto count = [&](Vector3 a_low, Vector3 a_high, Color32 a_color) {
    int found = 0;
    for (int y = static_cast<int>(a_low.y) + 1; y < static_cast<int>(a_high.y); ++y) {
      for (int x = static_cast<int>(a_low.x) + 1; x < static_cast<int>(a_high.x); ++x) {
        found += shot->Pixels()[static_cast<size_t>(y * shot->Width() + x)] == a_color;
      }
    }
    return found;
  };
  auto inWorld = [&](const char* a_name, Color32 a_color) {
    const Vector3 at = Scenes::Find(a_name)->Position();
    const Vector3 half(0.5f, 0.5f, 0);
    return count(Camera::Main()->WorldToPixel(at - half), Camera::Main()->WorldToPixel(at + half), a_color);
  };
  auto onScreen = [&](const char* a_name, Color32 a_color) {
    const auto corners = Scenes::Find(a_name)->Rect()->Corners();
    return count(corners[0], corners[2], a_color);
  };
  EXPECT_GT(inWorld("Model", {255, 0, 0}), 200);
  EXPECT_GT(inWorld("Burst", {255, 255, 255}), 100);
  EXPECT_EQ(onScreen("Canvas/Picture", {0, 0, 255}), 39 * 19);
  EXPECT_GT(onScreen("Canvas/Label", {0, 255, 0}), 50);
}

}  // namespace
}  // namespace qorv
