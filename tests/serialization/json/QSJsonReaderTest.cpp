/*
 * Pins down how the reader walks JSON text through callbacks. ProcessObject hands over the reader
 * at a member's value together with the member's name, and the callback may read that value,
 * descend into it or leave it alone. Whatever is left unread has to be skipped before the next
 * member. The value methods are strict about the kind of token, with a few lenient cases for null
 * and lists.
 */
#include "serialization/json/QSJsonReader.h"

#include <gmock/gmock.h>

#include "foundation/json/QorvTime.h"

namespace qorv {
namespace {

using testing::ElementsAre;

// Reads itself from the object at which the reader stands, so it has to be constructed inside the
// callback for that member.
struct Timer {
  explicit Timer(QSJsonReader& a_reader) {
    a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
      if (a_name == "m_startTime") start = a_reader.ValueAsQorvTime()->AsDateTime();
      if (a_name == "m_length") TimeSpan::TryParse(a_reader.ValueAsString(), length);
    });
  }
  DateTime start;
  TimeSpan length;
};

// Reads the player from a response as the client does.
std::optional<Timer> ReadPlayer(std::string a_text) {
  QSJsonReader reader(std::move(a_text));
  std::optional<Timer> result;
  reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "Obj") result.emplace(a_reader);
  });
  return result;
}

// The time is in milliseconds and is accepted as a number with a fraction, while the same number
// without ".0" throws. A length of "1.02:03:04" is one day, 2:03:04, which leads from March 7,
// 18:00 to March 8, 20:03:04.
TEST(QSJsonReader, SkipsUnreadValues) {
  const auto timer = ReadPlayer(
      R"({"x":{"a":[1,{"b":2}]},"Obj":{"skip":[[1],2],"m_startTime":1772906400000.0,"m_length":"1.02:03:04"},"y":[]})");
  ASSERT_TRUE(timer);
  EXPECT_EQ(timer->start, DateTime(2026, 3, 7, 18, 0, 0));
  EXPECT_EQ(timer->start + timer->length, DateTime(2026, 3, 8, 20, 3, 4));

  EXPECT_THROW(ReadPlayer(R"({"Obj":{"m_startTime":1772906400000}})"), JsonError);
  EXPECT_FALSE(ReadPlayer(R"({"x":{}})"));
  // An array at the top is no error: the callback just doesn't see "Obj".
  EXPECT_FALSE(ReadPlayer(R"([{"Obj":{}}])"));
}

TEST(QSJsonReader, RejectsValuesOfOtherKinds) {
  // 4294967297 is 2^32 + 1, so its low 32 bits give 1.
  QSJsonReader wide("4294967297");
  EXPECT_EQ(wide.ValueAsInt(), 1);
  EXPECT_THROW(wide.ValueAsDouble(), JsonError);
  EXPECT_THROW(wide.ValueAsString(), JsonError);
  QSJsonReader fraction("2.0");
  EXPECT_EQ(fraction.ValueAsFloat(), 2.0F);
  EXPECT_THROW(fraction.ValueAsInt(), JsonError);
  QSJsonReader null("null");
  EXPECT_EQ(null.ValueAsString(), "");
  EXPECT_EQ(null.ValueAsQorvTime(), std::nullopt);
  EXPECT_EQ(null.ValueAsIntArray(), std::nullopt);
  EXPECT_THAT(null.ValueAsStringArray(), ElementsAre());
  EXPECT_THROW(null.ValueAsInt(), JsonError);
  EXPECT_THROW(null.ValueAsBool(), JsonError);
}

TEST(QSJsonReader, ReadsListsAndIgnoresOtherValues) {
  QSJsonReader reader(R"({"ints":[1,2],"texts":["a",null],"none":7,"part":[1,2,{"a":3}],"last":"/Date(1000)/"})");
  std::vector<std::string> names;
  reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    names.push_back(a_name);
    if (a_name == "ints") {
      EXPECT_THAT(a_reader.ValueAsIntList(), ElementsAre(1, 2));
    } else if (a_name == "texts") {
      EXPECT_THAT(a_reader.ValueAsStringList(), ElementsAre("a", ""));
    } else if (a_name == "none") {
      // A list read from a plain number is empty and leaves the number in place for the next read.
      EXPECT_THAT(a_reader.ValueAsIntList(), ElementsAre());
      EXPECT_EQ(a_reader.ValueAsInt(), 7);
    } else if (a_name == "part") {
      a_reader.Next();  // reads only the first item
    } else {
      EXPECT_EQ(a_reader.ValueAsDateTime(), DateTime(1970, 1, 1, 0, 0, 1));
      EXPECT_EQ(a_reader.ValueAsString(), "/Date(1000)/");  // a player may have entered this as the name of a town
    }
  });
  // The "a" within "part" is absent, as skipping the remaining items doesn't invoke the callback.
  EXPECT_THAT(names, ElementsAre("ints", "texts", "none", "part", "last"));
  QSJsonReader text(R"("2026-03-07T18:00:00Z")");
  EXPECT_EQ(text.ValueAsDateTime(), DateTime(2026, 3, 7, 18, 0, 0));
  EXPECT_THROW(QSJsonReader(R"("soon")").ValueAsDateTime(), JsonError);
}

}  // namespace
}  // namespace qorv
