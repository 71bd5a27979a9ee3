#include "assets/BundleList.h"

#include <gmock/gmock.h>

#include "foundation/json/JsonRecords.h"

namespace qorv {
namespace {

using std::string_literals::operator""s;
using testing::ElementsAre;
using testing::IsEmpty;

Ref<BMList> List(std::initializer_list<std::pair<const char*, std::vector<std::string>>> a_entries) {
  Ref<BMList> list = New<BMList>();
  for (const auto& [name, required] : a_entries) {
    list->items.push_back(New<BMEntry>(uint8_t{1}, name, 3, 4000000000U, 5U));
    list->items.back()->m_requiredBundleNames = required;
  }
  return list;
}

TEST(BMList, AddsIndirectDependencies) {
  const Ref<BMList> list = List({{"A", {"B", "C"}}, {"B", {"D"}}, {"C", {"D"}}, {"D", {}}});
  list->FlattenRequiredBundles();
  const Ref<BMList> read = BMList::FromByteArray(list->ToByteArray());
  EXPECT_THAT(read->items[0]->m_requiredBundleNames, ElementsAre("B", "D", "C"));
  EXPECT_THAT(read->items[3]->m_requiredBundleNames, IsEmpty());
  EXPECT_EQ(read->items[0]->m_size, 4000000000U);

  const Ref<BMList> circle = List({{"A", {"B"}}, {"B", {"A"}}});
  circle->FlattenRequiredBundles();
  EXPECT_THAT(circle->items[0]->m_requiredBundleNames, ElementsAre("B", "A"));

  const Ref<BMList> broken = List({{"B", {"A"}}, {"A", {"X"}}});
  EXPECT_THAT([&] { broken->FlattenRequiredBundles(); },
              testing::ThrowsMessage<ManifestError>("Failed to find X required by A"));
  EXPECT_THAT(broken->items[0]->m_requiredBundleNames, ElementsAre("A"));
}

TEST(BMList, RejectsDamagedData) {
  std::string bytes = List({{"", {}}})->ToByteArray();
  ASSERT_EQ(bytes.size(), 37U);
  bytes[18] = 2;
  EXPECT_TRUE(BMList::FromByteArray(bytes)->items[0]->m_includedInPlayer);
  EXPECT_FALSE(BMList::FromByteArray("\0\0\0\0"s));
  EXPECT_THROW(BMList::FromByteArray(bytes.substr(0, 36)), ManifestError);
  bytes[3] = '\177';
  EXPECT_THROW(BMList::FromByteArray(bytes), ManifestError);
}

TEST(BMList, ReadsJSON) {
  const auto list = FromJson<Ref<BMList>>(
      "{\r\n\"items\": [{\"m_id\": 2, \"m_name\": \"L.ab\", \"m_zscenes\": null, \"m_zassets\": [\"a\"],"
      "\"m_alwaysLoaded\": true, \"m_loadedInMemory\": false, \"m_assetBundle\": null, \"m_new\": 1}]}"s);
  EXPECT_EQ(list->items[0]->m_name, "L.ab");
  EXPECT_THAT(list->items[0]->m_zassets, ElementsAre("a"));
  EXPECT_TRUE(list->items[0]->IsPredownloadEligible());
}

TEST(BMEntry, RequiresDownloadOfNewerVersion) {
  BMEntry entry(1, "A.ab", 6, 0, 0), shipped(1, "A.ab", 5, 0, 0);
  shipped.m_includedInPlayer = true;
  entry.SetRootBundleVersion(&shipped);  // m_includedInPlayer is not set yet, so this has no effect
  entry.m_includedInPlayer = true;
  EXPECT_FALSE(entry.IsPatchingRequired());
  entry.SetRootBundleVersion(&shipped);
  EXPECT_FALSE(entry.IsPlayerBundle());
  EXPECT_TRUE(entry.IsPatchingRequired());
}

TEST(BMEntry, RequiresDownloadIfNotShippedYet) {
  BMEntry entry(1, "A.ab", 6, 0, 0), before(1, "A.ab", 6, 0, 0);
  entry.m_includedInPlayer = true;
  for (const BMEntry* shipped : {static_cast<const BMEntry*>(nullptr), static_cast<const BMEntry*>(&before)}) {
    entry.SetRootBundleVersion(shipped);
    EXPECT_TRUE(entry.IsPatchingRequired());
  }
}

}  // namespace
}  // namespace qorv
