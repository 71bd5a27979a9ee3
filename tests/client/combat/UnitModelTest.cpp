#include <set>

#include "client/combat/UnitOffsetSettings.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "client/sound/SoundGroup.h"
#include "driver/TestClock.h"
#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/view/Drawn.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {
namespace {

struct AttachNodes : testing::Test {
  Ref<SceneObject> model = SceneObject::New("Model");
  AttachNodeInfo::List list;

  SceneObject* Node(const char* a_name, Vector3 a_place) {
    SceneObject* node = SceneObject::New(a_name, model.Get());
    node->SetPosition(a_place);
    return node;
  }
  SceneObject* Find(const char* a_name, int32_t a_index, Vector3 a_near = {}) const {
    return AttachNodeInfo::GetAttachNodeFromList(list, a_name, a_index, a_near);
  }
};

}  // namespace

TEST_F(AttachNodes, FindsNodeByIndexNameAndDistance) {
  SceneObject* left = Node("ImpactNode_L", {-5, 0, 0});
  SceneObject* right = Node("ImpactNode_R", {5, 0, 0});
  SceneObject* gun = Node("Gun", {0, 9, 0});
  ASSERT_TRUE(AttachNodeInfo::UpdateAttachNodeInfo(list, {"ImpactNode", "Gun", "Missing"}, model.Get()));
  ASSERT_EQ(list.size(), 2u);
  AttachNodeInfo::StaticType().FindField("m_effectIndex")->Set(list[1].Get(), Value(7));

  EXPECT_EQ(Find("ImpactNode", -1, {4, 0, 0}), right);
  EXPECT_EQ(Find("ImpactNode", -1), left);  // the first one if the distances are equal
  EXPECT_EQ(Find("ImpactNode", 1), right);
  EXPECT_EQ(Find("ImpactNode", 7), gun);
  EXPECT_EQ(Find("ImpactNode", 9, {4, 0, 0}), right);
  EXPECT_EQ(Find("", -1), nullptr);
  DestroyNow(left);
  EXPECT_EQ(Find("ImpactNode", -1), right);
}

TEST_F(AttachNodes, ShieldOverridesNodes) {
  SceneObject* node = Node("ImpactNode", {});
  SceneObject* shield = Node("Shield", {0, 20, 0});
  AttachNodeInfo::UpdateAttachNodeInfo(list, {"ImpactNode"}, model.Get());
  AttachNodeInfo::RegisterOverrideTransforms(list, "ImpactNode", {shield});
  EXPECT_EQ(Find("ImpactNode", -1), shield);
  AttachNodeInfo::RegisterOverrideTransforms(list, "ImpactNode", {});
  EXPECT_EQ(Find("ImpactNode", -1), node);
  AttachNodeInfo::UnregisterOverrideTransforms(list, "ImpactNode");
  EXPECT_EQ(Find("ImpactNode", -1), node);
}

// Returns the sound that a model plays for an animation event.
static std::string SoundOf(const UnitOffsetSettings& a_model, std::string_view a_event) {
  using Sounds = AnimationEventSoundBehavior;
  const Value all = Sounds::StaticType().FindField("m_eventSounds")->Get(a_model.Get<Sounds>());
  for (const Sounds::EventSound& entry : all.To<std::vector<Sounds::EventSound>>()) {
    if (entry.m_eventName == a_event && !entry.m_globalSoundsToPlay.empty())
      return entry.m_globalSoundsToPlay[0]->GroupName();
  }
  return "";
}

// All shipped unit models have the required nodes and their own voice, and hide their shadow when they die.
TEST(UnitModels, HaveRequiredNodesSoundsAndShadow) {
  TestClock clock;
  Content::SetFolder("content");
  std::set<std::string> voices;
  for (const char* name : {"Brawler", "Caller", "Marksman", "Kite", "Spark", "Runner", "Keg", "Strider", "Parasol",
                           "Catapult", "Dazzler", "Giant", "Balloon", "TownBrawler"}) {
    const auto* model =
        SceneObject::Clone(*Content::Load<SceneObject>(std::string("Looks/Units/") + name))->Get<UnitOffsetSettings>();
    ASSERT_NE(model, nullptr) << name;
    EXPECT_NE(model->GetAttachNode("ImpactNode", -1, {}), nullptr) << name;
    ASSERT_TRUE(model->GetChatNodePosition()) << name;
    EXPECT_GT(model->GetChatNodePosition()->y, 5) << name;
    EXPECT_NE(SoundOf(*model, "Cheer"), "") << name;
    voices.insert(SoundOf(*model, "Cheer"));
    model->ObjectAnimator()->Play("Death");
    clock.Frames(20);
    EXPECT_FALSE(model->ShadowRenderer()->Owner().Active()) << name;
    model->ObjectAnimator()->Trigger("Respawn");
    clock.Frames(2);
    EXPECT_TRUE(model->ShadowRenderer()->Owner().Active()) << name;
  }
  EXPECT_EQ(voices.size(), 13u) << "a Brawler in the town is one, too";
}

}  // namespace qorv
