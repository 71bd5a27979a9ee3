// At each place of the game, the back key does what a close or cancel button would do.
#include <algorithm>
#include <array>
#include <cstdlib>

#include "driver/game/HomeState.h"
#include "driver/screens/DisplayDescription.h"
#include "tests/server/Situations.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {
namespace {

// Places where the back key does nothing: a building must be placed, and a new town must get a name.
constexpr std::array c_waits = {"BuildingHeld", "BuildingPlaced", "TownFirstNamed"};

struct BackKeyTest : SituationJourney, testing::WithParamInterface<Situation> {
  static void Press() {
    SeenScreen::PressBack();
    TestGameServer::Pass(4);
  }
  // Returns true if a message box without a close button waits for an answer.
  static bool IsAsked() {
    const auto* box = UIManager::Get().GetUI<QorvPlatformMessageBox>();
    return box && !box->CloseButtonEnabled() && !box->AllowBackButton();
  }
};

}  // namespace

TEST_P(BackKeyTest, ClosesEverythingThatIsOpen) {
  GetParam().open(*this);
  constexpr int c_longest = 12;
  for (int i = 0; i < c_longest && !HomeState::Blocker().empty(); ++i) {
    if (IsAsked()) return;
    const std::string before = DescribeDisplay();
    Press();
    if (DescribeDisplay() == before) Press();  // the first press may only have ended text input
    ASSERT_TRUE(DescribeDisplay() != before || HomeState::Blocker().empty()) << "the back key does nothing";
    if (HomeState::Blocker() == "a fight is running") return;  // the game asks whether to give up the fight
  }
  EXPECT_EQ(HomeState::Blocker(), "");
}

static std::vector<Situation> Situations() {
  std::vector<Situation> all = Situation::All();
  std::erase_if(all, [](const Situation& a) { return std::ranges::count(c_waits, a.name) > 0; });
  if (std::getenv("QORV_ALL_PAIRS")) return all;  // set by tools/monkey/pairs; by default only a selection runs
  std::erase_if(all, [next = 0](const Situation&) mutable { return next++ % 8 != 0; });
  return all;
}
INSTANTIATE_TEST_SUITE_P(, BackKeyTest, testing::ValuesIn(Situations()),
                         [](const auto& a_info) { return a_info.param.name + "_Back"; });

}  // namespace qorv
