#include "engine/content/BoundEvent.h"

#include <gmock/gmock.h>

#include "foundation/types/Describe.h"

namespace qorv {
namespace {

using testing::ElementsAre;

std::vector<std::string> s_said;

class ScreenBase : public Component {
  QORV_TYPE(ScreenBase, Component)
 public:
  void OpenUI(int a_id) { s_said.push_back("open " + std::to_string(a_id)); }
  void OnToggled(bool a_on) { s_said.push_back(a_on ? "on" : "off"); }
  void OnAny() { s_said.push_back("any"); }
  void Fail() { throw MissingObject("lost"); }
};
QORV_DESCRIBE(ScreenBase) {
  QORV_METHODS(OpenUI, OnToggled, OnAny, Fail);
}
class Screen final : public ScreenBase {
  QORV_TYPE(Screen, ScreenBase)
};
QORV_DESCRIBE(Screen) {}

struct BoundEventTest : testing::Test {
  BoundEventTest() { s_said.clear(); }
  const Ref<Screen> screen = SceneObject::New("Screen")->Add<Screen>();
};

TEST_F(BoundEventTest, RunsBoundCallsBeforeListeners) {
  BoundEvent<> clicked;
  clicked.Add(nullptr, [] { s_said.push_back("code"); });
  clicked.calls.push_back({screen, "Fail", {}});
  clicked.calls.push_back({screen, "OpenUI", 7});
  clicked.calls.push_back({nullptr, "OpenUI", 8});
  clicked.Raise();
  EXPECT_THAT(s_said, ElementsAre("open 7", "code"));

  s_said.clear();
  clicked.calls[1].enabled = false;
  clicked.Raise();
  EXPECT_THAT(s_said, ElementsAre("code"));
}

TEST_F(BoundEventTest, PassesArgumentToMethodsThatAcceptIt) {
  BoundEvent<bool> toggled;
  toggled.calls = {{screen, "OnToggled", {}}, {screen, "OnToggled", true}, {screen, "OnAny", {}}};
  toggled.Raise(false);
  EXPECT_THAT(s_said, ElementsAre("off", "on", "any"));
}

}  // namespace
}  // namespace qorv
