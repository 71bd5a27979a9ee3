/*
 * Checks that an event, and a copy made of it earlier, no longer calls a listener once its owner
 * is destroyed.
 */
#include <gtest/gtest.h>

#include "engine/scene/SceneObject.h"
#include "foundation/events/Event.h"

namespace qorv {
namespace {

TEST(Event, SkipsListenersOfDestroyedObjects) {
  Event<> event;
  int calls = 0;
  SceneObject* owner = SceneObject::New("owner");
  event.Add(owner, [&] { ++calls; });
  Event<> copy = event;
  event.Raise();
  DestroyNow(owner);
  event.Raise();
  copy.Raise();
  EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace qorv
