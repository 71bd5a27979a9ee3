#include "engine/content/Build.h"

#include <gtest/gtest.h>

#include "engine/content/BoundEvent.h"
#include "engine/content/Content.h"
#include "engine/content/ContentReader.h"
#include "engine/content/TemplateObject.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

class Door final : public Component {
  QORV_TYPE(Door, Component)
 public:
  float width = 1;
  Ref<Door> next;
  BoundEvent<> opened;
  int walked = 0;
  void Walk(int a_steps) { walked = a_steps; }
};
QORV_DESCRIBE(Door) {
  QORV_FIELDS(width, next, opened);
  QORV_METHODS(Walk);
}

TEST(BuildTest, CreatesSameTreeAsFile) {
  const Ref<SceneObject> house = Build("House")
                                     .Id(5)
                                     .Inactive()
                                     .Member("place", Json::Object({{"at", Json::Array({1, 2, 3})}}))
                                     .With<Door>({{"width", 2.5}, {"next", "#Back/Door"}})
                                     .Child(Build("Back").With<Door>().Bind("opened", "#/Door", "Walk", 3))
                                     .Register();
  const Ref<Door> front = house->Get<Door>();
  EXPECT_TRUE(house->IsTemplate() && !house->Active());
  EXPECT_EQ(house->Get<TemplateID>()->TID(), 5);
  EXPECT_EQ(house->LocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(front->width, 2.5f);
  EXPECT_EQ(front->next, house->Child(0)->Get<Door>());
  front->next->opened.Raise();
  EXPECT_EQ(front->walked, 3);
  EXPECT_EQ(Content::Ids().at(5), "House");
  EXPECT_EQ(Content::Load<Door>("House"), front);
  EXPECT_THROW(Build("Hut").With<Door>({{"height", 1}}).Make(), ContentError);
}

}  // namespace
}  // namespace qorv
