#include "engine/animation/Curve.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Gradient.h"
#include "foundation/types/Describe.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

TEST(CurveTest, HoldsEndValuesAndMayOvershoot) {
  EXPECT_EQ(Curve().At(0.5f), 0);
  EXPECT_FLOAT_EQ(Curve::Line(2, 4, 2).At(0.5f), 2.5f);
  const Curve gentle{{{0, 0, 0, 0}, {1, 1, 0, 0}}};
  EXPECT_EQ(gentle.At(-1), 0);
  EXPECT_EQ(gentle.At(3), 1);
  EXPECT_FLOAT_EQ(gentle.At(0.25f), 0.15625f);
  const Curve swing{{{0, 0, 0, 6}, {1, 1, 0, 0}}};
  EXPECT_GT(swing.At(0.5f), 1);
}

class Fader final : public Component {
  QORV_TYPE(Fader, Component)
 public:
  Curve curve;
  Gradient gradient;
  float amount = 0;
  int calls = 0;
  std::function<void()> onChange;  // called once
  void Hit() { ++calls; }
  void Change() {
    if (onChange) std::exchange(onChange, nullptr)();
  }
};
QORV_DESCRIBE(Fader) {
  QORV_FIELDS(curve, gradient);
  type.Add("amount", &Self::amount).Then<&Self::Change>();
  QORV_METHODS(Hit);
}

TEST(CurveTest, ReadsInlineValuesAndFiles) {
  ContentFiles files{
      {"resources/Fade.curve", R"([[0, 0, 1, 1], [1, 1, 1, 1]])"},
      {"resources/Red.gradient", R"({"id": 4, "colors": [[0, [1, 0, 0]]], "opacities": [[0, 0], [1, 1]]})"},
      {"resources/A.tree", R"({"parts": [{"type": "Fader", "curve": "@Fade", "gradient": "@4"}]})"},
      {"resources/B.tree",
       R"({"parts": [{"type": "Fader", "curve": [[0, 2]], "gradient": {"opacities": [[0, 0.5]]}}]})"},
      {"resources/C.tree", R"({"parts": [{"type": "Fader", "curve": "@Red"}]})"},
      {"resources/D.tree", R"({"parts": [{"type": "Fader", "curve": [[1, 2], [0, 1]]}]})"}};
  const Ref<Fader> a = Content::Load<Fader>("A");
  EXPECT_FLOAT_EQ(a->curve.At(0.3f), 0.3f);
  EXPECT_EQ(a->gradient.At(0.5f), Color(1, 0, 0, 0.5f));
  const Ref<Fader> b = Content::Load<Fader>("B");
  EXPECT_EQ(b->curve.At(7), 2);
  EXPECT_EQ(b->gradient.At(7).a, 0.5f);
  EXPECT_FALSE(Content::Load<Fader>("C"));
  EXPECT_FALSE(Content::Load<Fader>("D"));
}

TEST(ClipPlayerTest, PlaysAClipByName) {
  TestClock clock;
  SceneObject* object = SceneObject::New("Gate");
  Fader* fader = object->Add<Fader>();
  SceneObject::New("Lamp", object);
  ClipPlayer* player = object->Add<ClipPlayer>();
  player->clips.push_back(New<Clip>());
  player->clips[0]->name = "GetHit";
  player->clips[0]->curves["#/Fader.amount"] = Curve::Line(0, 4);
  player->clips[0]->curves["#Lamp.at.x"] = player->clips[0]->curves["#Lamp.at.y"] = Curve::Line(0, 4);
  player->clips[0]->events = {{0, "Hit", {}}, {1, "Hit", {}}};
  player->clips[0]->OnAfterDeserialize();

  EXPECT_FALSE(player->Play("Select"));
  EXPECT_TRUE(player->Play("GetHit"));
  TestClock::Frames(1, 0.5f);
  EXPECT_FLOAT_EQ(fader->amount, 2);
  EXPECT_EQ(fader->calls, 1);
  EXPECT_TRUE(player->Playing());
  TestClock::Frames(2, 1);
  EXPECT_FLOAT_EQ(fader->amount, 4);
  EXPECT_EQ(fader->calls, 2);
  EXPECT_FALSE(player->Playing());

  // Applying the pose may start another clip.
  player->clips.push_back(New<Clip>());
  player->clips[1]->name = "Select";
  player->clips[1]->curves["#/Fader.amount"] = Curve::Line(8, 8);
  player->clips[1]->OnAfterDeserialize();
  fader->onChange = [&] { player->Play("Select"); };
  player->Play("GetHit");
  TestClock::Frames(2, 0.25f);
  EXPECT_EQ(fader->amount, 8);
  EXPECT_EQ(player->Playing(), player->clips[1]);
}

}  // namespace
}  // namespace qorv
