/*
 * Checks small helpers for text, durations, bytes, server times and lenient Java-style values. Bad
 * input is treated differently by each: some return an empty optional, 0 or false, others throw.
 * Times pass through milliseconds since 1970, with a test clock setting the zone, and JSON export
 * uses the same conversion.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "driver/TestClock.h"
#include "foundation/Errors.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/json/UnixEpochDateTimeExport.h"
#include "foundation/math/Int32_Extension.h"
#include "foundation/text/JavaArray_Extension.h"
#include "foundation/text/JavaBool_Extension.h"
#include "foundation/text/NumberFormat.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/EpochTimeConversion_Extension.h"

namespace qorv {
namespace {

using Parts = std::vector<std::string_view>;

TEST(String_Extension, ChecksForEmptyText) {
  EXPECT_EQ(String_Extension::NullIfEmpty(""), std::nullopt);
  EXPECT_EQ(String_Extension::NullIfEmpty(" "), " ");
  EXPECT_EQ(String_Extension::NullIfWhitespace(" \t "), std::nullopt);
  EXPECT_EQ(String_Extension::NullIfWhitespace("  x "), "  x ");
  // Empty text contains nothing, not even empty text, though "a" does. Case counts unless the
  // third argument is true.
  EXPECT_FALSE(String_Extension::Contains("", ""));
  EXPECT_TRUE(String_Extension::Contains("a", ""));
  EXPECT_FALSE(String_Extension::Contains("Straße", "ASS"));
  EXPECT_TRUE(String_Extension::Contains("Über", "üB", true));
}

TEST(String_Extension, SplitsTexts) {
  // At each position the separators are tried in the order given. With the comma first, the blank
  // stays with b; with the longer one first, it is removed.
  EXPECT_EQ(String_Extension::Split("a, b,,c", {",", ", "}), (Parts{"a", " b", "", "c"}));
  EXPECT_EQ(String_Extension::Split("a, b,,c", {", ", ","}), (Parts{"a", "b", "", "c"}));
  EXPECT_EQ(String_Extension::Split("--a--b", "--", SplitOptions::DropEmpty), (Parts{"a", "b"}));
  EXPECT_EQ(String_Extension::Split("", ","), (Parts{""}));
  EXPECT_EQ(String_Extension::Split("ab", ""), (Parts{"ab"}));
  // The joined text is a temporary that ends with this statement, so the result must keep the text
  // its pieces show. 201 characters are too long for storage inside a string object.
  const auto ofNoText = String_Extension::Split(std::string(100, 'a') + "," + std::string(100, 'b'), ",");
  EXPECT_EQ(ofNoText.at(1), std::string(100, 'b'));
  // Turns a written backslash and n into a line break and leaves real breaks alone.
  EXPECT_EQ(String_Extension::ConvertNewLineCharacters("a\\nb\n\\n"), "a\nb\n\n");

  const auto lines = [](std::string a_text) {
    std::vector<std::string> found;
    // Copies each line, because the views must not outlive the split text.
    for (const std::string_view line : String_Extension::SplitToLines(std::move(a_text))) found.emplace_back(line);
    return found;
  };
  // \r\n, \n and a lone \r each end a line. A break at the very end adds no empty line, so "\n" is
  // one line and "" none.
  EXPECT_EQ(lines("a\r\n\nb\rc\n"), (std::vector<std::string>{"a", "", "b", "c"}));
  EXPECT_EQ(lines("\n"), std::vector<std::string>{""});
  EXPECT_EQ(lines(""), std::vector<std::string>());
  // Writes the UTF-16 units with the low byte first: U+20AC becomes ac20.
  EXPECT_EQ(String_Extension::AsHex("abc€"), "610062006300ac20");
}

TEST(String_Extension, FormatsDurations) {
  struct Case {
    float seconds;
    const char* nice;
    const char* plain;
  };
  constexpr float c_day = 86400;
  // The nice form shows the two largest units, the plain one all from the first that is needed.
  // 59.9996 is rounded to the millisecond and becomes a full minute, while 59.9 is cut to 59.
  for (const Case& one : {Case{7, "7s", ":07"},
                          {65, "1m 05s", "1:05"},
                          {754, "12m 34s", "12:34"},
                          {59.9996f, "1m 00s", "1:00"},
                          {59.9f, "59s", ":59"},
                          {3600, "1h 00m", "1:00:00"},
                          {45296, "12h 34m", "12:34:56"},
                          {c_day, "1d 00h", "1:00:00:00"},
                          {12 * c_day + 3 * 3600 + 245, "12d 03h", "12:03:04:05"},
                          {123 * c_day, "123d 00h", "123:00:00:00"},
                          {-5, "-5s", ":-5"}}) {
    EXPECT_EQ(String_Extension::FormatTime(one.seconds, true), one.nice);
    EXPECT_EQ(String_Extension::FormatTime(one.seconds, false), one.plain);
  }
  EXPECT_THROW(String_Extension::FormatTime(NAN, true), std::invalid_argument);
  EXPECT_THROW(String_Extension::FormatTime(INFINITY, true), std::overflow_error);

  EXPECT_EQ(String_Extension::ToShortTimeString("2d 05h"), "2d 05h");
  // Drops the second unit if it is zero. It reads the number to decide, so a missing one throws.
  EXPECT_EQ(String_Extension::ToShortTimeString("2d 00h"), "2d");
  EXPECT_EQ(String_Extension::ToShortTimeString("9s"), "9s");
  EXPECT_THROW(String_Extension::ToShortTimeString("2d h"), FormatError);
}

TEST(Int32_Extension, WritesLittleEndian) {
  // The nines mark bytes that must not change. 258 is 0x0102, which gives 2, 1, 0, 0 from offset
  // 1.
  std::array<uint8_t, 6> bytes{9, 9, 9, 9, 9, 9};
  Int32_Extension::CopyToBytes(258, bytes, 1);
  EXPECT_EQ(bytes, (std::array<uint8_t, 6>{9, 2, 1, 0, 0, 9}));
  EXPECT_EQ(Int32_Extension::IntAtOffset(bytes, 1), 258);
  // Four bytes from offset 3 would end one past the array. INT32_MAX checks that the range test
  // doesn't overflow when it adds the length.
  for (const int32_t offset : {3, -1, INT32_MAX}) {
    EXPECT_THROW(Int32_Extension::CopyToBytes(-1, bytes, offset), IndexOutOfRange);
    EXPECT_THROW(Int32_Extension::IntAtOffset(bytes, offset), IndexOutOfRange);
  }
  // The failed write at offset 3 would have covered this byte, so it must not write part of the
  // number.
  EXPECT_EQ(bytes[5], 9);
}

TEST(EpochTimeConversion, ConvertsServerTimes) {
  using Epoch = EpochTimeConversion_Extension;
  const DateTime start(1970, 1, 1, DateTimeKind::Utc);
  for (const char* text : {"0", "", "abc"}) EXPECT_EQ(Epoch::TryParseUTC(text), start) << text;
  // A tick is 100 ns, so 1000.5 ms are 10,005,000 ticks.
  EXPECT_EQ(Epoch::TryParseUTC(" 1,000.5 "), start + TimeSpan(10'005'000));
  EXPECT_EQ(Epoch::ToUnixMS(Epoch::TryParseUTC(1000.5)), 1000);
  // Parts of a millisecond are cut towards zero: 0.9 gives 0 and -1.5 gives -1.
  EXPECT_EQ(Epoch::ToUnixMS(start + TimeSpan(9'000)), 0);
  EXPECT_EQ(Epoch::ToUnixMS(start - TimeSpan(15'000)), -1);
  EXPECT_THROW(Epoch::TryParseUTC(1e15), std::out_of_range);

  TestClock clock;
  // Fixes the local zone at two hours ahead, so one second after the start of 1970 is 2 o'clock.
  clock.SetZone(TimeSpan::FromHours(2));
  const DateTime local = Epoch::TryParseLocalTime("1000");
  EXPECT_EQ(local.Kind(), DateTimeKind::Local);
  EXPECT_EQ(local.Hour(), 2);
  EXPECT_EQ(Epoch::ToUnixMS(local), 1000);
  // A time without a kind is taken as local.
  EXPECT_EQ(Epoch::ToUnixMS(local.WithKind(DateTimeKind::None)), 1000);

  JsonOptions options;
  options.converters = {New<UnixEpochDateTimeExport>()};
  EXPECT_EQ(ToJson(std::vector{local, start}, options).ToText(), "[1000,0]");
  // The converter just writes, so reading a date through it is refused.
  EXPECT_THROW(FromJson<DateTime>(Json(1000), options), NotSupported);
}

TEST(JavaForms, ParsesLeniently) {
  using Ranges = std::vector<std::pair<int64_t, int64_t>>;
  const auto read = &JavaArray_Extension::TryParseJavaIndexes;
  EXPECT_EQ(read("[3-7, 10, 12-12]"), (Ranges{{3, 7}, {10, 10}, {12, 12}}));
  // Unreadable numbers count as 0, and an item with more than one dash keeps its first number as
  // both ends. A blank between the brackets gives an empty list, but nothing between them gives
  // none.
  EXPECT_EQ(read("[x-y]"), (Ranges{{0, 0}}));
  EXPECT_EQ(read("[1-2-3]"), (Ranges{{1, 1}}));
  EXPECT_EQ(read("[ ]"), Ranges());
  EXPECT_EQ(read("[]"), std::nullopt);

  EXPECT_TRUE(JavaBool_Extension::TryParseJavaBool("TRUE"));
  // Case is ignored, blanks are not, and "1" is no true value.
  for (const char* text : {"", " true", "1", "yes"}) EXPECT_FALSE(JavaBool_Extension::TryParseJavaBool(text)) << text;
}

}  // namespace
}  // namespace qorv
