#include "assets/AssetCacher.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "engine/content/TemplateObject.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct AssetCacherTest : testing::Test {
  TestClock clock;
  ContentFiles files{{"resources/Units/A.tree", R"({"id": 1})"},
                     {"resources/Units/B.tree", R"({"id": 2})"},
                     {"resources/Units/C.tree", R"({"id": 3})"}};
  AssetCacher& cacher = AssetCacher::Get();
};

TEST_F(AssetCacherTest, RemovesEntriesAfterTheirLifetime) {
  cacher.CacheAsset(1, 5);
  cacher.CacheAsset("TID:1", 2);
  cacher.CacheAsset(2, 1, FlushMethod::NeverFlush);
  cacher.CacheAsset(2, 1, FlushMethod::Remove);
  const Ref<SceneObject> source = cacher.CacheAsset(3, 1, FlushMethod::Destroy);
  const Ref<SceneObject> copy = SceneObject::Clone(*source);
  cacher.ClearCache();
  EXPECT_TRUE(cacher.IsAssetCached(1) && cacher.IsAssetCached("2"));
  EXPECT_FALSE(cacher.IsAssetCached(3));
  cacher.ClearCache();
  EXPECT_FALSE(cacher.IsAssetCached(1));
  EXPECT_TRUE(cacher.IsAssetCached(2));
  TestClock::Frames(3);
  EXPECT_FALSE(source);
  EXPECT_TRUE(copy);
  EXPECT_TRUE(cacher.CacheAsset(3));  // loaded again

  cacher.CacheAsset(1, 4);
  cacher.ReduceCachedItemTTL(1, 3);
  EXPECT_TRUE(cacher.IsAssetCached(1));
  cacher.ReduceCachedItemTTL(1);
  EXPECT_FALSE(cacher.IsAssetCached(1));
}

TEST_F(AssetCacherTest, ReturnsTemplatesComponentsAndCopies) {
  const Ref<SceneObject> source = cacher.CacheAsset(1);
  EXPECT_EQ(cacher.CacheComponent<TemplateID>(1), source->Get<TemplateID>());
  EXPECT_EQ(cacher.CacheAsset<TemplateID>(1), source->Get<TemplateID>());
  SceneObject* parent = SceneObject::New("parent");
  EXPECT_EQ(cacher.InstantiateSceneObject(1, parent)->Parent(), parent);
  EXPECT_FALSE(cacher.InstantiateSceneObject(2, nullptr));
  EXPECT_FALSE(cacher.IsAssetCached(2));
  EXPECT_FALSE(cacher.InstantiateComponent<AssetCacher>(1, parent));
  EXPECT_EQ(parent->ChildCount(), 1);
  for (const std::string_view text : {"", "abc", "TID:abc", "0"}) EXPECT_FALSE(cacher.CacheAsset(text));
}

TEST_F(AssetCacherTest, ReportsEachItemOfBatchOnce) {
  using Call = std::tuple<int, bool, int, int>;
  std::vector<Call> calls;
  bool isComplete = false;
  LoadPriority during = LoadPriority::Normal;
  cacher.CacheAsset(2);
  cacher.CacheAssetsAsync(
      {1, 1, 0, 77, 2}, 2, [&] { isComplete = true; }, nullptr,
      [&](int a_id, EngineObject* a_object, int a_index, int a_count) {
        EXPECT_FALSE(isComplete);
        during = Content::Priority();
        calls.emplace_back(a_id, a_object != nullptr, a_index, a_count);
      },
      50, LoadPriority::High);
  EXPECT_TRUE(calls.empty());
  TestClock::Frames(6);
  EXPECT_THAT(calls, ElementsAre(Call(1, false, 1, 5), Call(0, false, 2, 5), Call(77, false, 3, 5), Call(2, true, 4, 5),
                                 Call(1, true, 5, 5)));
  EXPECT_TRUE(isComplete);
  EXPECT_EQ(during, LoadPriority::High);
  EXPECT_EQ(Content::Priority(), LoadPriority::Normal);
  cacher.ClearCache();
  EXPECT_TRUE(cacher.IsAssetCached(1));  // both have the lifetime of the batch
  EXPECT_TRUE(cacher.IsAssetCached(2));
}

TEST_F(AssetCacherTest, CompletesCancelledBatch) {
  int taken = 0, completed = 0;
  cacher.CacheAssetsAsync({1, 2, 3}, 1, [&] { ++completed; }, [&] { return ++taken > 1; });
  cacher.CacheAssetsAsync({}, 1, [&] { ++completed; });
  EXPECT_EQ(completed, 1);
  TestClock::Frames(6);
  EXPECT_EQ(completed, 2);
  EXPECT_TRUE(cacher.IsAssetCached(1));
  EXPECT_FALSE(cacher.IsAssetCached(2));
}

TEST_F(AssetCacherTest, LoadsSingleAssetAsynchronously) {
  std::string answers;
  const LoadDelegate note = [&](EngineObject* a_object) { answers += a_object ? a_object->Name() + ";" : "none;"; };
  cacher.Start(cacher.CacheAssetAsync(1, 2, note));
  cacher.Start(cacher.CacheAssetAsync(77, 2, note));
  cacher.Start(cacher.CacheAssetAsync("TID:2", 2, note));
  cacher.Start(cacher.CacheAssetAsync("abc", 2, note));  // an invalid id: the delegate is not called
  TestClock::Frames(6);
  EXPECT_EQ(answers, "none;A;B;");
  cacher.ClearCache(false);
  EXPECT_TRUE(cacher.IsAssetCached(1));
}

}  // namespace
}  // namespace qorv
