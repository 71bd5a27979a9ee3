// Tests steps that wait for a tap.
#include "tutorial/waiting/TapListeners.h"

#include "engine/content/TemplateObject.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/PointerTrigger.h"
#include "engine/screen/Toggle.h"
#include "engine/view/Camera.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "tests/tutorial/Authored.h"
#include "tests/ui/flow/TestFlow.h"
#include "tutorial/StatefulActionList.h"

namespace qorv {
namespace {

using enum StatefulAction::ActionResult;

struct TapListenersTest : testing::Test {
  TestFlow test;
  SceneObject* screen = &MainUICanvas::Instance()->OffsetTransform()->Owner();

  template <class Part>
  Part& AddPart(const char* a_name) const {
    return *SceneObject::New(a_name, screen)->Add<Part>();
  }
};

}  // namespace

TEST_F(TapListenersTest, KeepsPopupAtZoneUntilButtonIsTapped) {
  const auto zones = New<DeploymentZoneContainer>();
  zones->m_initialZones = {New<DeploymentZone>(IntRange(2, 6), IntRange(4, 10), DeploymentType::Deployable, 0, 1)};
  test.fight.town->Data->DeploymentZones = zones;
  auto* eye = SceneObject::New("Eye")->Add<Camera>();
  eye->main = true;
  const Ref<SceneObject> hand = SceneObject::NewTemplate("Hand");
  hand->MakeRect();
  TestFlow::Set(*hand->Add<TemplateID>(), "m_tid", tid(77));
  AssetCacher::Get().AddToCache(hand.Get(), FlushMethod::NeverFlush);

  const auto list = Authored<StatefulActionList>(R"({"m_operator": "AND", "m_actions": [
      {"type": "AttachPopupToDeploymentZone", "m_popupTID": 77},
      {"type": "ButtonListenAction", "m_objectNames": ["BattleButton", ""]}]})");
  EXPECT_FALSE(list->CanStart());
  const Ref<Button> button(&AddPart<Button>("BattleButton(Clone)"));
  ASSERT_TRUE(list->CanStart());
  button->onClick.Raise();
  list->Start();
  EXPECT_EQ(list->CheckResult(), InProgress);

  for (int i = 0; i < 3; ++i) {
    eye->Owner().SetPosition({44.0f + 10 * static_cast<float>(i), 100, -20});
    eye->Owner().LookAt({44, 0, 60});
    list->CheckResult();
    const Vector3 there = MainUICanvas::Instance()->WorldToCanvas({44, 0, 77});
    const SceneObject* popup = Scenes::Find("Hand(Clone)");
    ASSERT_TRUE(popup);
    EXPECT_NEAR(popup->LocalPosition().x, there.x, 0.01f);
    EXPECT_NEAR(popup->LocalPosition().y, there.y, 0.01f);
  }

  button->onClick.Raise();
  EXPECT_EQ(list->CheckResult(), Succeeded);
  list->CleanUp();
  TestClock::Frames(1);
  EXPECT_FALSE(Scenes::Find("Hand(Clone)"));
  EXPECT_FALSE(button->onClick.Has());
}

TEST_F(TapListenersTest, SucceedsAfterTapOnAnyControl) {
  const Ref<Button> button(&AddPart<Button>("A"));
  const Ref<Toggle> toggle(&AddPart<Toggle>("B"));
  const Ref<PointerTrigger> trigger(&AddPart<PointerTrigger>("C"));
  const auto step = Authored<ListenForAnyUITapAction>("{}");
  PointerData finger;
  const std::function<void()> taps[] = {[&] { button->onClick.Raise(); }, [&] { toggle->SetOn(!toggle->On()); },
                                        [&] { trigger->Raise(PointerEvent::PointerDown, finger); }};
  for (const auto& tap : taps) {
    ASSERT_TRUE(step->CanStart());
    tap();
    step->Start();
    EXPECT_EQ(step->CheckResult(nullptr), InProgress);
    tap();
    EXPECT_EQ(step->CheckResult(nullptr), Succeeded);
    step->CleanUp();
    EXPECT_EQ(step->CheckResult(nullptr), InProgress);
  }
  EXPECT_FALSE(button->onClick.Has() || toggle->onChanged.Has());
  EXPECT_TRUE(trigger->entries.empty());

  EXPECT_FALSE(Authored<ListenForAnyUITapAction>(R"({"m_panelType": "NoSuchScreen"})")->CanStart());
  EXPECT_TRUE(Authored<ListenForAnyUITapAction>(R"({"m_panelType": "Toggle"})")->CanStart());
  EXPECT_FALSE(Authored<ListenForAnyUITapAction>(R"({"m_panelType": "Slider"})")->CanStart()) << "none is shown";
}

}  // namespace qorv
