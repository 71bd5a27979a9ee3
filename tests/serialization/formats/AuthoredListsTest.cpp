// Lists in content files whose items are of different classes.
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "serialization/formats/SerializedList.h"
#include "serialization/formats/SerializedListBridge.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

class Reward : public Object {
  QORV_TYPE(Reward, Object)
 public:
  int amount = 1;
};
QORV_DESCRIBE(Reward) {
  QORV_FIELDS(amount);
}

class TextReward final : public Reward {
  QORV_TYPE(TextReward, Reward)
 public:
  Ref<Label> text;
};
QORV_DESCRIBE(TextReward) {
  QORV_FIELDS(text);
}

class RewardSteps final : public Component {
  QORV_TYPE(RewardSteps, Component)
 public:
  // An item without a "type" is read as the type given here, Reward. An item that names a type
  // must name Reward or a class derived from it.
  SerializedList m_steps{TypeOf<Reward>()};
  // Starts out null, so the loader has to create the list itself before it can add the number 5
  // and the text "x".
  Ref<SerializedListBridge> m_anything;
};
QORV_DESCRIBE(RewardSteps) {
  QORV_FIELDS(m_steps, m_anything);
}

TEST(AuthoredLists, LoadsListsFromContentFiles) {
  LogLines logged;
  ContentFiles files{
      {"resources/Steps.tree", R"({"name": "Steps", "parts": [{"type": "Label"}, {"type": "RewardSteps",
      "m_steps": [{"amount": 2}, {"type": "TextReward", "text": "#/Label"}, null], "m_anything": [5, "x"]}]})"},
      {"resources/Bad.tree", R"({"parts": [{"type": "RewardSteps", "m_steps": [{}, {"type": "Label"}]}]})"}};
  const Ref<SceneObject> tree = Content::Load<SceneObject>("Steps");
  ASSERT_TRUE(tree) << logged.Text();
  EXPECT_EQ(tree->Get<RewardSteps>()->m_steps.At(0).GetObject<Reward>()->amount, 2);
  EXPECT_EQ(tree->Get<RewardSteps>()->m_anything->ToArray(), (std::vector<Value>{5, "x"}));

  // The check on the clone shows that references inside list items are carried over to the copy:
  // the item's text must be the copy's own Label, not the one in the loaded tree. The null item
  // keeps its place, which makes the count 3.
  SceneObject* copy = SceneObject::Clone(*tree);
  SerializedList& steps = copy->Get<RewardSteps>()->m_steps;
  ASSERT_EQ(steps.Count(), 3u);
  EXPECT_EQ(steps.At(1).GetObject<TextReward>()->text, copy->Get<Label>());

  // The empty first item is a valid Reward, but one wrong item makes the whole load return null.
  // The log names the field and the index, which counts from 0.
  EXPECT_FALSE(Content::Load<SceneObject>("Bad"));
  EXPECT_THAT(logged.Text(), testing::HasSubstr("m_steps[1]: Label is not of type Reward"));
}

}  // namespace
}  // namespace qorv
