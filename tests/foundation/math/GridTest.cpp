#include <gtest/gtest.h>

#include <vector>

#include "foundation/json/JsonRecords.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/Point2D.h"
#include "foundation/math/Range.h"
#include "foundation/math/Rectangle.h"

namespace qorv {
namespace {

TEST(IntVector2, ParsesText) {
  const struct {
    const char* text;
    IntVector2 value;
  } cases[] = {{"3,4", {3, 4}}, {" 3 , -4 ", {3, -4}}, {"a,4", {0, 4}}, {"3,4,5", {}}, {"3", {}}, {"", {}}};
  for (const auto& test : cases) EXPECT_EQ(IntVector2(test.text), test.value) << test.text;
  EXPECT_EQ(IntVector2(3, -4).ToString(), "3, -4");
}

TEST(IntVector2, WrapsSumsAndCalculatesHash) {
  EXPECT_EQ(IntVector2(INT32_MAX, 0) + IntVector2(1, 2), IntVector2(INT32_MIN, 2));
  EXPECT_EQ(IntVector2(1 << 30, -1) * 4, IntVector2(0, -4));
  EXPECT_EQ(IntVector2(-1, 0).GetHashCode(), 65535);
  EXPECT_EQ(IntVector2(3, -4).GetHashCode(), 3 | -(4 << 16));
}

TEST(Range, KeepsBoundsInOrder) {
  IntRange range(5, 2);
  EXPECT_EQ(range, IntRange(2, 5));
  EXPECT_EQ(range.Length(), 4);
  EXPECT_EQ(FloatRange(1, 3).Length(), 2);
  EXPECT_TRUE(range.Contains(2) && range.Contains(5) && !range.Contains(6));
  EXPECT_EQ(range.Clamp(7), 5);
  EXPECT_EQ(range.Clamp(-1), 2);

  range.Set(4);
  EXPECT_EQ(range, IntRange(4, 5));
  range.Set(9);
  EXPECT_EQ(range, IntRange(4, 9));
  EXPECT_EQ(IntRange(std::vector{IntRange(2, 5), IntRange(0, 3)}), IntRange(0, 5));
  EXPECT_THROW(IntRange(std::vector<IntRange>()), IndexOutOfRange);
}

TEST(Rectangle, CalculatesSizeAndMovesEdges) {
  Rectangle zone(IntVector2(4, 2), IntVector2(1, 6));
  EXPECT_EQ(zone.Width(), 4);
  EXPECT_EQ(zone.Height(), 5);
  EXPECT_EQ(zone.Length(), 5);
  EXPECT_EQ(zone.Area(), 20);
  EXPECT_EQ(zone[2], IntVector2(4, 6));
  EXPECT_EQ(zone.Point(1), IntVector2(1, 2));

  zone.SetWidth(3);
  EXPECT_EQ(zone.Width(), 4);
  zone.SetLeft(9);
  EXPECT_EQ(zone, Rectangle(IntRange(4, 9), IntRange(2, 6)));
  zone.Translate({-4, 1});
  EXPECT_EQ(zone, Rectangle(IntRange(0, 5), IntRange(3, 7)));
}

TEST(Rectangle, ThrowsForInvalidCorners) {
  const auto message = [](auto a_call) -> std::string {
    try {
      a_call();
    } catch (const IndexOutOfRange& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(message([] { return Rectangle()[4]; }), "4 used: Valid range is 0 - 3.");
  EXPECT_EQ(message([] { return Rectangle().Point(0); }), "0 used: Valid range is 1 - 4.");
}

TEST(IntVector2, ConvertsToAndFromJson) {
  EXPECT_EQ(ToJson(IntVector2(3, -4)), Json("3,-4"));
  EXPECT_EQ(FromJson<IntVector2>(Json("7, 8 ,9")), IntVector2(7, 8));
  EXPECT_EQ(FromJson<IntVector2>(R"({"X":1,"Y":2})"), IntVector2(1, 2));
  for (const char* damaged : {R"("7")", "7", "null", R"({"X":1})"}) {
    EXPECT_THROW(FromJson<IntVector2>(std::string(damaged)), JsonError) << damaged;
  }
}

TEST(Rectangle, ConvertsToAndFromJson) {
  Rectangle zone(IntVector2(1, 2), IntVector2(4, 6));
  EXPECT_EQ(ToJson(zone), Json("1,4,2,6"));
  EXPECT_EQ(FromJson<Rectangle>(Json("4,1,6,2")), zone);
  EXPECT_EQ(FromJson<Rectangle>(Json("1,4,2")), Rectangle());
  EXPECT_EQ(FromJson<Rectangle>(R"({"m_rangeX":{"m_min":1,"m_max":4},"m_rangeY":{"m_min":2,"m_max":6}})"), zone);
  EXPECT_EQ(FromJson<Rectangle>(R"({"m_rangeX":null,"m_rangeY":{"m_min":2,"m_max":6}})").Right(), 0);
  EXPECT_THROW(FromJson<Rectangle>(R"({"m_rangeX":null})"), JsonError);
  EXPECT_THROW(FromJson<Rectangle>(R"({"m_rangeX":{"m_min":1},"m_rangeY":null})"), JsonError);
  zone.Translate({2, -1});
  EXPECT_EQ(ToJson(zone), Json("3,6,1,5"));

  const std::optional<Rectangle> none;
  EXPECT_EQ(ToJson(none), Json("null"));
  EXPECT_EQ(FromJson<std::optional<Rectangle>>(ToJson(none)), Rectangle());
}

TEST(Point2D, CalculatesPerComponent) {
  EXPECT_EQ(IntPoint2D(1, 2) + IntPoint2D(3, 4), IntPoint2D(4, 6));
  EXPECT_EQ(IntPoint2D(1, 2).GetHashCode(), 399);
  EXPECT_EQ(IntPoint2D(1, -2).ToString(), "1, -2");
  EXPECT_EQ(IntPoint2D::Divide(-7, 2), -3);
  EXPECT_THROW(IntPoint2D::Divide(1, 0), std::domain_error);
}

}  // namespace
}  // namespace qorv
