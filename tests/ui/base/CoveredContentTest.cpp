// Tests CoveredContent::FindAll, which finds widgets that overlap by mistake.
#include "driver/screens/CoveredContent.h"

#include <gmock/gmock.h>

#include "engine/screen/Display.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct CoveredContentTest : testing::Test {
  TestGame game;

  std::vector<std::string> Faults(const std::string& a_children) {
    const TestScreen screen = game.OpenTree(
        R"({"name": "Screen", "rect": {"anchors": [0, 0, 1, 1], "size": [0, 0]}, "children": [)" + a_children + "]}");
    TestClock::Frames(2);
    std::vector<std::string> faults;
    for (const CoveredContent& covered : CoveredContent::FindAll()) faults.push_back(covered.fault);
    return faults;
  }
};

constexpr const char* c_text =
    R"({"name": "Text", "rect": {"size": [200, 40]}, "parts": [{"type": "Label", "text": "A long name", "size": 30}]})";

std::string Field(const std::string& a_name, const std::string& a_size, float a_opacity) {
  return R"({"name": ")" + a_name + R"(", "rect": {"at": [50, 0], "size": )" + a_size +
         R"(}, "parts": [{"type": "Picture", "color": [1, 0, 0, )" + std::to_string(a_opacity) + "]}]}";
}

TEST_F(CoveredContentTest, FindsPartlyHiddenText) {
  EXPECT_THAT(Faults(std::string(c_text) + "," + Field("Cross", "[100, 60]", 1)),
              ElementsAre(HasSubstr("Text \"A long name\" is covered by")));
}

TEST_F(CoveredContentTest, IgnoresIntendedOverlaps) {
  const std::string text = std::string(c_text) + ",";
  EXPECT_THAT(Faults(text + Field("Badge", "[100, 60]", 1)), ElementsAre());
  EXPECT_THAT(Faults(text + Field("New", "[100, 60]", 1)), ElementsAre());
  EXPECT_THAT(Faults(text + Field("News", "[100, 60]", 1)), ElementsAre(HasSubstr("is covered by")));
  EXPECT_THAT(Faults(text + Field("Veil", "[100, 60]", 0.5f)), ElementsAre());
  EXPECT_THAT(Faults(text + Field("Room", "[9000, 9000]", 1)), ElementsAre());
  EXPECT_THAT(Faults(Field("Ground", "[100, 60]", 1) + "," + c_text), ElementsAre());
}

TEST_F(CoveredContentTest, FindsTextThatExceedsItsPlate) {
  const auto plate = [](const std::string& a_width) {
    return R"({"name": "Plate", "rect": {"size": [)" + a_width +
           R"(, 60]}, "parts": [{"type": "Picture", "sprite": "@Stock/Plate"}], "children": [)" + c_text + "]}";
  };
  EXPECT_THAT(Faults(plate("240")), ElementsAre());
  EXPECT_THAT(Faults(plate("100")), ElementsAre(HasSubstr("Text \"A long name\" extends beyond its background")));
}

TEST_F(CoveredContentTest, FindsWidgetOutsideItsWindow) {
  const std::string window = R"({"use": "@Stock/Window", "name": "Window", "children": {"#Body": [)";
  EXPECT_THAT(Faults(window + Field("Panel", "[600, 100]", 1) + "]}}"), ElementsAre());
  EXPECT_THAT(Faults(window + Field("Panel", "[800, 100]", 1) + "]}}"),
              ElementsAre(HasSubstr("Panel extends beyond its window")));
}

}  // namespace
}  // namespace qorv
