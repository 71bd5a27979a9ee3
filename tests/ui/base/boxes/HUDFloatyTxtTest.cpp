#include "ui/base/boxes/HUDFloatyTxt.h"

#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/ScreenRect.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/icons/IconIdentifier.h"

namespace qorv {
namespace {

using testing::IsEmpty;
using MsgType = HUDFloatyTxt::MsgType;

struct HUDFloatyTxtTest : testing::Test {
  static std::vector<HUDFloatyTxt*> Shown() { return Scenes::All<HUDFloatyTxt>(); }
  static std::string TextOf(const HUDFloatyTxt* a_floaty) { return TestScreen(a_floaty).Text("Text"); }

  TestGame game;
};

TEST_F(HUDFloatyTxtTest, ShowsOneMessagePerLimitedType) {
  const auto emit = [](const char* a_text, int a_seconds, MsgType a_type) {
    HUDFloatyTxt::EmitFloatyTextFromObject(a_text, nullptr, {}, a_seconds, a_type);
  };
  emit("First", 2, MsgType::GENERIC_LIMITER);
  emit("Second", 2, MsgType::GENERIC_LIMITER);
  emit("Other", 4, MsgType::GOT_RESOURCE);
  std::vector<std::string> texts;
  for (const HUDFloatyTxt* floaty : Shown()) texts.push_back(TextOf(floaty));
  EXPECT_THAT(texts, testing::UnorderedElementsAre("Second", "Other"));
  for (const HUDFloatyTxt* floaty : Shown()) {
    EXPECT_FLOAT_EQ(floaty->GetAnimator()->speed, TextOf(floaty) == "Other" ? 0.25f : 0.5f);
  }
  emit("Free", 1, MsgType::DONT_LIMIT);
  emit("Free", 0, MsgType::DONT_LIMIT);  // 0 counts as one second
  EXPECT_EQ(Shown().size(), 4u);
  TestClock::Frames(10);
  EXPECT_EQ(Shown().size(), 2u);
  TestClock::Frames(24);
  EXPECT_THAT(Shown(), IsEmpty());
  HUDFloatyTxt::RemoveFloatTextType(MsgType::GOT_RESOURCE);
}

TEST_F(HUDFloatyTxtTest, StaysOnTheCanvas) {
  const float half = game.Canvas().OffsetTransform()->Width() / 2;
  for (const float side : {-1.0f, 1.0f}) {
    SceneObject* icon = SceneObject::New("Icon", &game.Canvas().OffsetTransform()->Owner());
    icon->MakeRect().SetAt({side * half, 0});
    auto* identifier = icon->Add<IconIdentifier>();
    identifier->EmitTooltipCustomText(New<LocalizationText>("Screens", "NeedMoreGoldPrompt"), nullptr);
    TestClock::Frames(1);
    ASSERT_EQ(Shown().size(), 1u);
    const auto corners = TestScreen(Shown()[0]).Find("Text")->Rect()->Corners();
    const auto edges = game.Canvas().OffsetTransform()->Corners();
    EXPECT_NEAR(side < 0 ? corners[0].x : corners[2].x, side < 0 ? edges[0].x : edges[2].x, 0.5f);
  }
}

}  // namespace
}  // namespace qorv
