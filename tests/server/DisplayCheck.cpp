#include "tests/server/DisplayCheck.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "driver/screens/CoveredContent.h"
#include "driver/screens/TouchFaults.h"
#include "driver/screens/UnfilledTexts.h"
#include "driver/servers/TestGameServer.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Display.h"
#include "engine/window/Window.h"
#include "foundation/files/Files.h"

namespace qorv {

namespace {

const char* PictureFolder() {
  return std::getenv("QORV_PICTURES");
}

struct DisplayShape {
  int width;
  int height;
};
// By default, a place is tested on one of the displays only; tools/monkey/pairs tests all.
std::vector<DisplayShape> Shapes(const std::string& a_place) {
  const std::vector<DisplayShape> all = {{1280, 720},  {1280, 800},  {720, 1280}, {1080, 2340},
                                         {1024, 1366}, {2400, 1080}, {1840, 2208}};
  if (std::getenv("QORV_ALL_PAIRS")) return all;
  return {all[std::hash<std::string>()(a_place) % all.size()]};
}

void AddFrame(PixelRows& a_picture, const Rect& a_at) {
  constexpr int c_gap = 4;
  constexpr int c_wide = 2;
  const int left = static_cast<int>(a_at.x) - c_gap;
  const int low = static_cast<int>(a_at.y) - c_gap;
  const int right = static_cast<int>(a_at.Max().x) + c_gap;
  const int high = static_cast<int>(a_at.Max().y) + c_gap;
  for (int y = std::max(low, 0); y <= std::min(high, a_picture.height - 1); ++y) {
    for (int x = std::max(left, 0); x <= std::min(right, a_picture.width - 1); ++x) {
      const bool isEdge = std::min({x - left, right - x, y - low, high - y}) < c_wide;
      if (isEdge) a_picture.pixels[static_cast<size_t>(y * a_picture.width + x)] = {255, 0, 255};
    }
  }
}

void TakePicture(const std::string& a_name, const std::vector<CoveredContent>& a_faults) {
  Window::SetDrawing(true);
  FrameLoop::Step(0);
  Window::SetDrawing(false);
  PixelRows picture = Window::Screenshot();
  for (const CoveredContent& fault : a_faults) AddFrame(picture, fault.at);
  Files::Replace(fmt::format("{}/{}.png", PictureFolder(), a_name), PictureFile::WritePng(picture));
}

}  // namespace

DisplayCheck::DisplayCheck() {
  SetSize(1136, 640);
  Window::SetDrawing(false);  // except for the pictures of faults
}

void DisplayCheck::SetSize(int a_width, int a_height) {
  std::string fault;
  if (PictureFolder() && !Window::Open(a_width, a_height, "Qorv", true, fault)) ADD_FAILURE() << fault;
  Display::SetSize(a_width, a_height);
}

void DisplayCheck::ExpectAllVisible(const std::string& a_place) {
  const DisplayFacts before = Display::Facts();
  for (const std::string& fault : UnfilledTexts()) ADD_FAILURE() << a_place << ": " << fault;
  for (const auto& [width, height] : Shapes(a_place)) {
    SetSize(width, height);
    TestGameServer::Pass(0.5f);
    std::vector<CoveredContent> faults = CoveredContent::FindAll();
    std::ranges::move(FindTouchFaults(), std::back_inserter(faults));
    std::string name = fmt::format("{}-{}x{}", a_place, width, height);
    std::ranges::replace(name, '/', '-');
    for (const CoveredContent& covered : faults) ADD_FAILURE() << name << ": " << covered.fault;
    if (PictureFolder() && !faults.empty()) TakePicture(name, faults);
  }
  SetSize(before.width, before.height);
  TestGameServer::Pass(0.5f);
}

}  // namespace qorv
