/*
 * Checks how requests to load templates and fill their pools are merged, queued and spread over
 * frames. A request carries two counts, one for each priority, and which of them is filled depends
 * on the current priority. Asynchronous requests wait until the test calls FinishLoading() on the
 * template provider, and filling then continues as the clock advances. The number of idle copies
 * shows how far the work has come.
 */
#include "platform/pools/PrefillHelper.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "driver/TestClock.h"
#include "foundation/types/Describe.h"
#include "platform/pools/PrecacheBehaviour.h"
#include "tests/platform/pools/PooledTemplates.h"

namespace qorv {

// A component whose OnPrecache fails.
class Careless final : public Component, public IPrecache {
  QORV_TYPE(Careless, Component)
 public:
  void OnPrecache(bool /*a_async*/) override { throw std::runtime_error("on purpose"); }
};
QORV_DESCRIBE(Careless) {}

namespace {

struct PrefillHelperTest : testing::Test {
  // Gives 0 both for an empty pool and for none; where the difference matters, ask GetPool()
  // itself.
  int32_t Idle(int32_t a_tid) {
    const GameObjectPool* pool = GameObjectPool::GetPool(a_tid);
    return pool ? pool->CountInactive() : 0;
  }

  TestClock clock;
  PooledTemplates templates;
  const int32_t unit = templates.Add("unit");
  const int32_t effect = templates.Add("effect");
};

TEST_F(PrefillHelperTest, IncludesPendingRequestsInImmediateOne) {
  PrefillHelper::CacheAndPrefillAsync(unit, 3, 10);
  // The pending request is merged in, so the pool gets the largest of 3, 10 and 5. When the load
  // completes later, nothing is added to the 10.
  PrefillHelper::CacheAndPrefill(unit, 5);
  EXPECT_EQ(Idle(unit), 10);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(unit), 10);
  templates.FinishLoading();
  PrefillHelper::SetCurrentPriority(PrefillHelper::Priority::Low);
  clock.Frames(3);
  EXPECT_EQ(Idle(unit), 10);
  EXPECT_FALSE(PrefillHelper::AsyncCaching());
  EXPECT_EQ(PrefillHelper::GetPrefillCount(effect), 0);
}

TEST_F(PrefillHelperTest, FillsOnlyLowPriorityCountsDuringFights) {
  PrefillHelper::CacheAndPrefillAsync(unit, 2, 4);
  PrefillHelper::CacheAndPrefillAsync(effect, 3, 3);
  PrefillHelper::CacheAndPrefillAsync(99, 1, 0);  // cannot be loaded
  // The first request starts loading at once, and the two made after it wait for the following
  // batch.
  EXPECT_EQ(templates.loading, std::vector{unit});
  PrefillHelper::SetCurrentPriority(PrefillHelper::Priority::Low);
  templates.FinishLoading();
  EXPECT_EQ(templates.loading, (std::vector{effect, 99}));  // the next batch
  templates.FinishLoading();
  // For unit the second count exceeds the first, so low priority fills it to 4. Effect has 3 in
  // both, leaving nothing extra to do now; its copies wait for high priority.
  clock.Frames(3);
  EXPECT_EQ(Idle(unit), 4);
  EXPECT_EQ(Idle(effect), 0);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(effect), 3);
  PrefillHelper::SetCurrentPriority(PrefillHelper::Priority::High);
  clock.Frames(1);
  EXPECT_EQ(Idle(effect), 3);
  // The failed id leaves neither a pool nor a pending count, so it does not hold up the others.
  EXPECT_EQ(GameObjectPool::GetPool(99), nullptr);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(99), 0);
}

TEST_F(PrefillHelperTest, KeepsTheLargerCounts) {
  PrefillHelper::DelayAsyncCacheAndPrefill(true);
  PrefillHelper::CacheAndPrefillAsync(unit, 5, 2);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(unit), 5);
  // Each count keeps its own maximum: 5 and 4 give 5, 2 and 8 give 8. The reported count is the
  // larger of the two results.
  PrefillHelper::CacheAndPrefillAsync(unit, 4, 8);
  EXPECT_EQ(PrefillHelper::GetPrefillCount(unit), 8);
  EXPECT_TRUE(templates.loading.empty());
  // A request that is held back counts as caching, even though no load has begun.
  EXPECT_TRUE(PrefillHelper::AsyncCaching());
  PrefillHelper::DelayAsyncCacheAndPrefill(false);
  EXPECT_EQ(templates.loading, std::vector{unit});
  templates.FinishLoading();
  EXPECT_EQ(Idle(unit), 5);
  PrefillHelper::SetCurrentPriority(PrefillHelper::Priority::Low);
  clock.Frames(1);
  EXPECT_EQ(Idle(unit), 8);
}

TEST_F(PrefillHelperTest, FillsWithinTimeLimitPerFrame) {
  std::vector<int32_t> ids;
  for (int i = 0; i < 6; ++i) ids.push_back(templates.Add("template"));
  // Marked as cached, so filling can begin without FinishLoading().
  templates.cached.insert(ids.begin(), ids.end());
  int passing = 30;  // time in milliseconds to load a template
  GameObjectPool::OnLoadAsset = [&](int32_t a_tid) {
    EXPECT_TRUE(PrefillHelper::Caching());
    // Loading uses up time on the test clock. After one template, at 30 ms, filling goes on; after
    // two, at 60 ms, it stops until the next frame.
    clock.Pass(passing / 1000.0);
    return templates.templates[a_tid];
  };
  const auto filled = [&] { return std::ranges::count_if(ids, [&](int32_t a_id) { return Idle(a_id) > 0; }); };

  PrefillHelper::CacheAndPrefillAsync(ids, 1, 2);  // starts immediately
  EXPECT_EQ(filled(), 2);
  clock.Frames(1);
  EXPECT_EQ(filled(), 4);
  EXPECT_EQ(Idle(ids[5]), 1);  // the newest request comes first
  PrefillHelper::SetCurrentPriority(PrefillHelper::Priority::Low);
  clock.Frames(1);
  EXPECT_EQ(Idle(ids[5]), 2);  // takes no time, because its pool already exists
  // At low priority one new pool is made per frame, going from 4 to 5 to 6, where high priority
  // made two.
  EXPECT_EQ(filled(), 5);
  clock.Frames(1);
  EXPECT_EQ(filled(), 6);
}

TEST_F(PrefillHelperTest, PrecachesDependentTemplates) {
  auto* precache = templates.templates[unit]->Add<PrecacheBehaviour>();
  // The list contains unit itself, which must not lead to endless precaching.
  precache->Type().FindField("m_precacheTIDs")->Set(precache, std::vector{effect, unit});
  PrefillHelper::CacheAndPrefill(unit, 1);
  EXPECT_EQ(Idle(effect), 1);
  EXPECT_FALSE(PrefillHelper::Caching());

  const int32_t other = templates.Add("other");
  auto* later = templates.templates[other]->Add<PrecacheBehaviour>();
  later->Type().FindField("m_precacheTIDs")->Set(later, std::vector{templates.Add("third")});
  // The template is passed as an object, so its pool is filled at once, without FinishLoading().
  // The cache then holds unit, effect, other and the third template.
  PrefillHelper::PrefillAsync(templates.templates[other].Get(), 2, 0, FlushMethod::Remove);
  EXPECT_EQ(templates.cached.size(), 4u);
  EXPECT_EQ(Idle(other), 2);
}

// Otherwise the batch would never finish, and all later requests would wait for it.
TEST_F(PrefillHelperTest, ContinuesAfterFailedPrecache) {
  templates.templates[effect]->Add<Careless>();
  PrefillHelper::CacheAndPrefillAsync(std::vector{effect, unit}, 2, 0);
  templates.FinishLoading();
  templates.FinishLoading();
  clock.Frames(2);
  // The exception costs neither the failing template its copies nor the other template its turn.
  EXPECT_EQ(Idle(effect), 2);
  EXPECT_EQ(Idle(unit), 2);
  EXPECT_FALSE(PrefillHelper::AsyncCaching());
}

TEST_F(PrefillHelperTest, FillsPoolsWithoutAssetCache) {
  // Replaces the fixture's port until the test ends. Templates now come from OnLoadAsset alone,
  // and the pool is filled without a loading step.
  const AssetPort::Installation none(AssetPort::None());
  GameObjectPool::OnLoadAsset = [&](int32_t a_tid) { return templates.templates[a_tid]; };
  PrefillHelper::CacheAndPrefillAsync(unit, 2, 0);
  EXPECT_EQ(Idle(unit), 2);
}

}  // namespace
}  // namespace qorv
