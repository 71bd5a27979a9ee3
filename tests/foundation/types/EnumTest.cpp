#include "foundation/types/Enum.h"

#include <gtest/gtest.h>

#include "foundation/types/Describe.h"
#include "foundation/types/Enums.h"

namespace qorv {

enum class Provider : int32_t { Phone, Mail, Letter, Old = -1 };
QORV_ENUM(Provider)
QORV_DESCRIBE_ENUM(Provider) {
  type.Member("Letter", Provider::Letter).Text("by post");
  type.Member("Phone", Provider::Phone);
  type.Member("Mail", Provider::Mail).Text("by post").With(New<EnumFlagAttribute>());
  type.Member("Old", Provider::Old).Obsolete();
}

namespace {

using RARITY = Enums::RARITY;
using BuildingType = Enums::BuildingType;

template <class Sequence>
auto List(Sequence&& a_sequence) {
  std::vector<std::ranges::range_value_t<Sequence>> list;
  for (auto item : a_sequence) list.push_back(item);
  return list;
}

TEST(Enum, ParsesOnlyExactNamesAndDescriptions) {
  RARITY rarity = RARITY::EPIC;
  for (const char* text : {"common", " COMMON", "1", "COMMON,RARE", ""}) {
    EXPECT_FALSE(Enum<RARITY>::TryParse(text, rarity)) << text;
    EXPECT_EQ(rarity, RARITY::STARTER);
  }
  EXPECT_TRUE(Enum<RARITY>::TryParse("COMMON", rarity));
  EXPECT_EQ(rarity, RARITY::COMMON);

  // Two members have this text. The one with the lower value is returned.
  Provider provider = Provider::Phone;
  EXPECT_TRUE(Enum_Extension::TryParse("by post", provider));
  EXPECT_EQ(provider, Provider::Mail);
}

TEST(Enum, SortsNegativeValuesLast) {
  using enum Enums::RARITY;
  EXPECT_EQ(Enum<RARITY>::Values(), (std::vector{STARTER, COMMON, RARE, EPIC, LEGENDARY, NONE}));
  EXPECT_EQ(Enum_Extension::Max<RARITY>(), 4);
  EXPECT_THROW(Enum_Extension::Max<int>(), std::invalid_argument);
}

TEST(Enum, SplitsFlagsIncludingCombinedMembers) {
  using enum Enums::BuildingType;
  EXPECT_EQ(List(Enum<BuildingType>::GetFlags(7)), (std::vector{TOWER, FODDER, STAR, BUILDING}));
  EXPECT_EQ(List(Enum_Extension::GetFlags(ALL)), (std::vector{TOWER, FODDER, STAR, BUILDING, WALL, ALL}));
  EXPECT_TRUE(List(Enum<BuildingType>::GetFlags(0u)).empty());

  size_t seen = 0;
  EXPECT_THROW(for ([[maybe_unused]] RARITY rarity : Enum<RARITY>::GetFlags(-1))++ seen, std::overflow_error);
  EXPECT_EQ(seen, 4u);
  EXPECT_THROW(Enum<RARITY>::GetFlags(RARITY::NONE), std::overflow_error);
}

TEST(Enum, ReturnsDescriptionsAndMarks) {
  EXPECT_EQ(Enum_Extension::GetDescription(Provider::Letter), "by post");
  EXPECT_EQ(Enum_Extension::GetDescription(Provider::Phone), "Phone");
  EXPECT_EQ(Enum_Extension::GetDescription(static_cast<Provider>(9)), "9");
  EXPECT_NE(Enum_Extension::GetAttribute<EnumFlagAttribute>(Provider::Mail), nullptr);
  EXPECT_EQ(Enum_Extension::GetAttribute<EnumFlagAttribute>(static_cast<Provider>(9)), nullptr);
  EXPECT_TRUE(Enum_Extension::IsNameObsolete<Provider>("Old"));
  EXPECT_FALSE(Enum_Extension::IsNameObsolete<Provider>("old"));
}

TEST(Enums, KeepsValuesKnownToServers) {
  EXPECT_EQ(static_cast<int>(Enums::DAMAGEMODCAT::NONE), 9);
  EXPECT_EQ(static_cast<int>(Enums::StatBlockType::PowerDeploymentRadius), 48);
  EXPECT_EQ(static_cast<int>(Enums::LOOTSORTORDER::BOOSTER_LEGENDARY), 18);
  EXPECT_EQ(TypeOf<Enums::RARITY>().FullName(), "Enums+RARITY");
}

}  // namespace
}  // namespace qorv
