#include "assets/AssetManifest.h"

#include <gtest/gtest.h>

#include "engine/content/Asset.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

using std::string_literals::operator""s;

Ref<TextResource> TextOf(std::string a_bytes) {
  return New<TextResource>(std::move(a_bytes));
}

TEST(AssetManifest, ReadsBinaryAndJson) {
  AssetManifest manifest;
  manifest.Load(TextOf("\1\0\0\0\7\0\0\0\14UI/Title.png"s), ManifestType::BINARY);
  EXPECT_EQ(manifest[7], AssetPath("UI/Title.png"));
  manifest.Load(TextOf(R"({"items": [{"id": 8, "ap": "UI/a.png", "more": [1]}]})"), ManifestType::JSON);
  EXPECT_EQ(manifest.Count(), 1);
  EXPECT_EQ(manifest[AssetPath("UI/a.png")], 8);
  EXPECT_EQ(manifest[AssetPath("UI/A.png")], 0);
  EXPECT_EQ(manifest.IDOfObjectName("a"), 8);
  EXPECT_EQ(AMList::FromByteArray(AMList{{{-3, std::string(200, 'x')}}}.ToByteArray()).items[0].ap.size(), 200U);
}

TEST(AssetManifest, IsEmptyAfterDamagedData) {
  AssetManifest manifest;
  for (const std::string& empty : {""s, "\1\0\0"s, "\0\0\0\0"s}) {
    manifest.Load(TextOf(empty), ManifestType::BINARY);
    EXPECT_TRUE(manifest.IsEmpty());
  }
  for (const std::string& damaged : {"\377\377\377\377"s, "\2\0\0\0\7\0\0\0\1a"s, "\377\377\377\177\7\0\0\0\1a"s}) {
    EXPECT_THROW(manifest.Load(TextOf(damaged), ManifestType::BINARY), ManifestError);
    EXPECT_TRUE(manifest.IsEmpty());
    const ContentFiles files{{"resources/Common/AssetManifest.bytes", damaged}};
    manifest.Load();
    EXPECT_TRUE(manifest.IsEmpty());
  }
  EXPECT_ANY_THROW(manifest.Load(TextOf("{"), ManifestType::JSON));
}

TEST(AssetManifest, KeepsIdsOfReplacedPaths) {
  const ContentFiles files{{"resources/Common/AssetManifest.bytes", "\1\0\0\0\7\0\0\0\5UI/a1"s}};
  AssetManifest manifest;
  manifest.Remove(AssetPath("unknown"));  // loads the built-in manifest first
  EXPECT_EQ(manifest.Count(), 1);
  manifest.Add(7, AssetPath("UI/b.png"));
  EXPECT_EQ(manifest[7], AssetPath("UI/b.png"));
  EXPECT_EQ(manifest[AssetPath("UI/a1")], 7);
  manifest.Add(8, AssetPath("Other/b.png"));
  EXPECT_EQ(manifest.IDOfObjectName("b"), 8);
  manifest.Reassign(manifest[8], 9);
  EXPECT_FALSE(manifest.IsAssetAvailable(8));
  EXPECT_EQ(manifest.IDOfObjectName("b"), 9);

  AssetManifest::sm_OnAssetHashConflict = [](const AssetPath&, const AssetPath&) { return false; };
  manifest.Add(9, AssetPath("refused"));
  EXPECT_EQ(manifest[9], AssetPath("Other/b.png"));
  EXPECT_EQ(AssetManifest::GetAssetHashCode(AssetPath("UI/Title.png")), 1421368116);
  EXPECT_EQ(AssetManifest::GetAssetHashCode(AssetPath("UI/Title.txt")), 1421368116);
}

}  // namespace
}  // namespace qorv
