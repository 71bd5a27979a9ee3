#include <gtest/gtest.h>

#include <optional>
#include <stdexcept>

#include "foundation/ids/GUID.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/ids/tid.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/math/DataPointRef.h"

namespace qorv {
namespace {

constexpr const char* c_text = "00112233-4455-6677-8899-aabbccddeeff";

TEST(tid, ConvertsToTextAndGeneratesPositiveIds) {
  const tid id(static_cast<int32_t>(HashAlgorithms::DJBHash("abc")));
  EXPECT_EQ(id.GetTIDWithPrefix(), "TID:193485963");
  EXPECT_EQ(tid().GetTIDWithPrefix(), "TID:0");
  EXPECT_TRUE(tid().IsNull());
  for (int i = 0; i < 100; ++i) EXPECT_GT(tid::GenerateTemplateID(), 0);
}

TEST(GUID, KeepsTextAndComparesValue) {
  const std::string upper = "00112233-4455-6677-8899-AABBCCDDEEFF";
  const GUID kept(upper);
  EXPECT_EQ(kept.ToString(), upper);
  GUID parsed;
  ASSERT_TRUE(GUID::TryParse(upper, parsed));
  EXPECT_EQ(parsed.ToString(), c_text);
  EXPECT_EQ(parsed, kept);
  GUID itself(upper);
  ASSERT_TRUE(GUID::TryParse(itself.ToString(), itself));
  EXPECT_EQ(itself.ToString(), c_text);
  EXPECT_LT(parsed.CompareTo(GUID("00112234-0000-0000-0000-000000000000")), 0);
  EXPECT_EQ(parsed.ToByteArray(), (std::array<uint8_t, 16>{0x33, 0x22, 0x11, 0x00, 0x55, 0x44, 0x77, 0x66, 0x88, 0x99,
                                                           0xaa, 0xbb, 0xcc, 0xdd, 0xee, 0xff}));
}

TEST(GUID, ParsesAllStandardFormats) {
  GUID id;
  for (const char* text : {
           "00112233445566778899aabbccddeeff",
           " {00112233-4455-6677-8899-aabbccddeeff} ",
           "(00112233-4455-6677-8899-aabbccddeeff)",
           "{0x112233,0x4455,0x6677,{0x88,0x99,0xaa,0xbb,0xcc,0xdd,0xee,0xff}}",
       }) {
    EXPECT_TRUE(GUID::TryParse(text, id)) << text;
    EXPECT_EQ(id.ToString(), c_text) << text;
  }
  for (const char* format : {"D", "N", "B", "P"}) EXPECT_EQ(GUID(id.ToString(format)), id) << format;
  for (const char* text : {"", "{", "{}", "0011223344556677", "00112233-4455-6677-8899-aabbccddeefg",
                           "001122334-455-6677-8899-aabbccddeeff", "{00112233-4455-6677-8899-aabbccddeeff",
                           "{0x112233,0x4455,0x6677,{0x88,0x99,0xaa,0xbb,0xcc,0xdd,0xee}}"}) {
    EXPECT_FALSE(GUID::TryParse(text, id)) << text;
    EXPECT_EQ(id.ToString(), "") << text;
    EXPECT_THROW(GUID{text}, std::invalid_argument) << text;
  }
}

TEST(GUID, DistinguishesEmptyFromZeroGuid) {
  const GUID none;
  EXPECT_EQ(none, GUID::INVALID_GUID);
  EXPECT_FALSE(none.IsValid());
  EXPECT_FALSE(GUID::INVALID_GUID.IsValid());
  EXPECT_TRUE(GUID::IsNull(none));
  EXPECT_FALSE(GUID::IsNull(GUID::INVALID_GUID));

  GUID random;
  random.GenerateID();
  EXPECT_TRUE(random.IsValid());
  EXPECT_EQ(random.ToString()[14], '4');
  EXPECT_EQ(GUID(random.ToString()), random);
}

TEST(GUID, ConvertsToAndFromJson) {
  const std::string record = std::string(R"({"m_ID":")") + c_text + "\"}";
  EXPECT_EQ(ToJson(GUID(c_text)).ToText(), record);
  EXPECT_EQ(FromJson<GUID>(record).ToString(), c_text);
  EXPECT_TRUE(GUID::IsNull(FromJson<GUID>(R"({"m_ID":""})")));
  EXPECT_THROW(FromJson<GUID>(R"({"m_ID":"x"})"), std::invalid_argument);
  EXPECT_THROW(FromJson<GUID>(Json(c_text)), JsonError);

  GUID id;
  EXPECT_TRUE(GUID::FromJson(Json::Object({{"ID", c_text}}), id));
  EXPECT_EQ(id, GUID(c_text));
  EXPECT_FALSE(GUID::FromJson(Json::Object(), id));
  EXPECT_EQ(id.ToString(), GUID::INVALID_GUID.ToString());
  EXPECT_FALSE(GUID::FromJson(Json::Object({{"ID", "x"}}), id));
  EXPECT_TRUE(GUID::IsNull(id));
}

TEST(DataPointRef, ConvertsToNumber) {
  EXPECT_EQ(DataPointRef("") + 1, 1);
  EXPECT_EQ(DataPointRef("2.5").ToString(), "2.5");
  EXPECT_EQ(DataPointRef(2, "table").GetReference(), "table");
  EXPECT_THROW(DataPointRef("x"), std::invalid_argument);
}

}  // namespace
}  // namespace qorv
