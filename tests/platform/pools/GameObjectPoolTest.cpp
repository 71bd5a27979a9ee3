/*
 * Follows copies of templates as they are taken from a pool, released, unloaded after idle time
 * and carried across scene changes. PooledTemplates supplies the templates by id, the clock moves
 * time forward, and a callback notes the id of each unloaded pool. The tests mostly work through
 * the static functions and look at a pool's counters to see where a copy ended up. Copies held as
 * Ref turn false once destroyed, which shows whether destruction came at once or later.
 */
#include "platform/pools/GameObjectPool.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "tests/platform/pools/PooledTemplates.h"

namespace qorv {

// Releases its object to the pool when it is deactivated.
class SelfReleasing final : public Component {
  QORV_TYPE(SelfReleasing, Component)
 public:
  // Releasing an active object deactivates it, which brings control back here. The pool must
  // therefore cope with a second release inside the first.
  void OnDisabled() override { GameObjectPool::ReleaseToPool(this); }
};
QORV_DESCRIBE(SelfReleasing) {}

namespace {

struct GameObjectPoolTest : testing::Test {
  GameObjectPoolTest() {
    Runnable::Instance();
    GameObjectPool::OnPoolUnloaded = [this](int32_t a_tid) { unloaded.push_back(a_tid); };
  }
  SceneObject* Take() { return GameObjectPool::GetFromPool(unit); }
  GameObjectPool& Pool() { return *GameObjectPool::GetPool(unit); }

  TestClock clock;
  PooledTemplates templates;
  // Must stay below templates, because members are initialized in order of declaration and this
  // one calls it.
  const int32_t unit = templates.Add("unit");
  std::vector<int32_t> unloaded;
};

TEST_F(GameObjectPoolTest, UnloadsIdlePoolsAfterTimeLimit) {
  SceneObject* first = Take();
  SceneObject* second = Take();
  GameObjectPool::ReleaseToPool(first);
  GameObjectPool::ReleaseToPool(second);  // the time limit starts here
  clock.Frames(299, 1);
  // The copy released last is handed out first. Taking it also stops the running time limit.
  EXPECT_EQ(Take(), second);
  // Time since the first idle moment is now 299 + 11 = 310, past the limit, but a pool with a copy
  // in use is kept.
  clock.Frames(11, 1);
  GameObjectPool::ReleaseToPool(second);
  // The repeated release is ignored; otherwise the pool would count 3 idle copies and could hand
  // out the same one twice.
  GameObjectPool::ReleaseToPool(second);
  clock.Frames(299, 1);
  EXPECT_EQ(unloaded, std::vector<int32_t>());
  EXPECT_EQ(Pool().CountInactive(), 2);
  // Now 299 + 2 = 301 have passed since the last release, so the pool goes.
  clock.Frames(2, 1);
  EXPECT_EQ(unloaded, std::vector{unit});
  EXPECT_EQ(GameObjectPool::GetPool(unit), nullptr);
  EXPECT_NE(Take(), nullptr);
  EXPECT_EQ(Pool().CountAll(), 1);
}

TEST_F(GameObjectPoolTest, StartsTimeLimitAtFirstIdlePool) {
  const int32_t effect = templates.Add("effect"), marker = templates.Add("marker");
  SceneObject* shown = GameObjectPool::GetFromPool(marker);
  GameObjectPool::ReleaseToPool(Take());
  clock.Frames(200, 1);
  GameObjectPool::ReleaseToPool(GameObjectPool::GetFromPool(effect));
  GameObjectPool::ReleaseToPool(shown);
  EXPECT_EQ(GameObjectPool::GetPool(marker)->Get(), shown);  // taken from the pool directly, without GetFromPool
  Take();
  // 200 + 101 = 301 since the unit pool became idle. The effect pool is unloaded although it was
  // idle for only 101, while unit and marker stay because each has a copy in use.
  clock.Frames(101, 1);
  EXPECT_EQ(unloaded, std::vector{effect});
  EXPECT_EQ(GameObjectPool::GetPool(marker)->CountActive(), 1);
}

TEST_F(GameObjectPoolTest, ReturnsInactiveCopiesAtSceneRoot) {
  SceneObject* object = Take();
  EXPECT_FALSE(object->Active());
  EXPECT_EQ(object->Parent(), nullptr);
  EXPECT_EQ(object->Get<TemplateID>()->TID(), unit);
  object->SetActive(true);
  object->SetLocalPosition({1, 2, 3});
  GameObjectPool::ReleaseToPool(object->Get<TemplateID>());
  EXPECT_FALSE(object->Active());
  EXPECT_EQ(object->Parent(), GameObjectPool::PoolItemsParent());
  // Idle copies hang below an inactive parent, so activating one there would not show it.
  EXPECT_FALSE(GameObjectPool::PoolItemsParent()->Active());
  EXPECT_EQ(object->Flags() & ObjectFlags::NotUnloaded, ObjectFlags::NotUnloaded);
  // The pool does not reset the position, so whoever takes a copy has to place it.
  EXPECT_EQ(GameObjectPool::GetFromPool<TemplateID>(unit)->Owner().Position(), Vector3(1, 2, 3));
}

TEST_F(GameObjectPoolTest, IgnoresObjectsFromElsewhere) {
  EXPECT_EQ(GameObjectPool::GetFromPool(0), nullptr);
  EXPECT_EQ(GameObjectPool::GetFromPool(17), nullptr);
  EXPECT_EQ(GameObjectPool::GetPool(17), nullptr);
  EXPECT_EQ(GameObjectPool::GetFromPool<TemplateID>(17), nullptr);

  GameObjectPool::PrefillPool(unit, 3);
  // The count is a target and not an addition: 3 idle copies already satisfy a request for 2.
  GameObjectPool::PrefillPool(unit, 2);
  // The template lacks this component. The result is null, and no copy is lost from the pool.
  EXPECT_EQ(GameObjectPool::GetFromPool<SelfReleasing>(unit), nullptr);
  EXPECT_EQ(Pool().CountInactive(), 3);
  // This copy carries a valid template id but was not made by the pool, so releasing it must leave
  // it active.
  SceneObject* foreign = SceneObject::Clone(*templates.templates[unit]);
  GameObjectPool::ReleaseToPool(foreign);
  GameObjectPool::ReleaseToPool(SceneObject::New("plain"));
  // The cast selects the overload, since a bare nullptr would fit more than one pointer type.
  GameObjectPool::ReleaseToPool(static_cast<SceneObject*>(nullptr));
  EXPECT_TRUE(foreign->Active());
  EXPECT_EQ(Pool().CountAll(), 3);
}

TEST_F(GameObjectPoolTest, CountsDestroyedCopiesAsActive) {
  GameObjectPool::PrefillPool(unit, 2);
  const Ref<SceneObject> last = Pool().Instances()[1];
  // Destroys the copy that would be handed out next. Take() has to skip it and return the other
  // one.
  DestroyNow(last);
  EXPECT_EQ(Take(), Pool().Instances()[0]);
  GameObjectPool::ReleaseToPool(Pool().Instances()[0].Get());
  // Of 2 copies made, 1 is idle, so the destroyed one counts as in use. That keeps the pool from
  // being seen as empty and unloaded.
  EXPECT_EQ(Pool().CountActive(), 1);
  GameObjectPool::UnloadEmptyPools(true, true);
  EXPECT_EQ(unloaded, std::vector<int32_t>());
}

TEST_F(GameObjectPoolTest, DestroysCopiesInUseAndUnusedAssets) {
  const Ref<SceneObject> used = Take();
  GameObjectPool::PrefillPool(unit, 2);
  const Ref<SceneObject> idle = Pool().Instances()[1];
  Content::SetPriority(LoadPriority::High);
  GameObjectPool::UnloadPool(unit, true);
  // A repeated unload reports the id again, but the clean-up of unused assets is started just
  // once.
  GameObjectPool::UnloadPool(unit, true);
  EXPECT_EQ(unloaded, (std::vector{unit, unit}));
  EXPECT_FALSE(idle);
  // Loading priority is lowered while the clean-up runs and goes back to High when it ends.
  EXPECT_EQ(Content::Priority(), LoadPriority::Low);
  EXPECT_EQ(Runnable::TrackedCount("UnloadUnusedAssets"), 1);
  clock.Frames(3);
  EXPECT_FALSE(used);
  EXPECT_EQ(Content::Priority(), LoadPriority::High);

  const Ref<SceneObject> next = Take();
  GameObjectPool::ClearAll();
  clock.Frames(1);
  EXPECT_FALSE(next);
  // ClearAll() destroys copies in use as well, but does not report the pools as unloaded.
  EXPECT_EQ(unloaded.size(), 2u);
}

TEST_F(GameObjectPoolTest, HandlesObjectsThatReleaseThemselves) {
  // Added to the template, so that copies made from now on contain it.
  templates.templates[unit]->Add<SelfReleasing>();
  SceneObject* object = Take();
  object->SetActive(true);
  GameObjectPool::ReleaseToPool(object);
  EXPECT_EQ(Pool().CountInactive(), 1);
  object = Take();
  object->SetActive(true);
  object->SetActive(false);
  EXPECT_EQ(Pool().CountInactive(), 1);
}

TEST_F(GameObjectPoolTest, KeepsOnlyIdleCopiesWhenSceneChanges) {
  GameObjectPool::PrefillPool(unit, 3);
  const Ref<SceneObject> used = Take();
  Scenes::SetSource([](const std::string&) { return Scenes::Trees(); });
  Scenes::Load("next");
  clock.Frames(1);
  EXPECT_FALSE(used);
  EXPECT_EQ(Pool().CountInactive(), 2);
  SceneObject* object = Take();
  // The 2 surviving copies and the one destroyed with its scene still add up to 3; taking a copy
  // made no new one.
  EXPECT_EQ(Pool().CountAll(), 3);
  ASSERT_NE(object, nullptr);
  GameObjectPool::ReleaseToPool(object);
  EXPECT_EQ(object->Parent(), GameObjectPool::PoolItemsParent());
  EXPECT_EQ(Take(), object);
  GameObjectPool::ReleaseToPool(object);
  FrameLoop::Finish();
}

}  // namespace
}  // namespace qorv
