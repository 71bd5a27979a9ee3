// Checks at each place of the game, behind each of its tabs and after the action there, that nothing covers the
// content.
#include <cstdlib>

#include "driver/screens/TouchTarget.h"
#include "tests/server/DisplayCheck.h"
#include "tests/server/Situations.h"

namespace qorv {
namespace {

struct EveryPlaceTest : DisplayCheck, SituationJourney, testing::WithParamInterface<Situation> {};

}  // namespace

TEST_P(EveryPlaceTest, ShowsAllContent) {
  const Situation& situation = GetParam();
  situation.open(*this);
  ExpectAllVisible(situation.name);
  if (situation.act) {
    situation.act();
    TestGameServer::Pass(5);
    return ExpectAllVisible(situation.name + "Done");
  }
  std::vector<std::string> seen;
  while (const std::optional<TouchTarget> tab = TouchTarget::NextTab(seen)) {  // a tab may lead to another screen
    TapPixel(tab->at);
    TestGameServer::Pass(3);
    ExpectAllVisible(situation.name + std::to_string(seen.size()));
  }
}

static std::vector<Situation> Places() {
  std::vector<Situation> all = Situation::All();
  if (std::getenv("QORV_ALL_PAIRS"))
    return all;  // set by tools/monkey/pairs; by default, DisturbancesTest covers the other half
  std::erase_if(all, [next = 0](const Situation&) mutable { return next++ % 2 == 0; });
  return all;
}
INSTANTIATE_TEST_SUITE_P(, EveryPlaceTest, testing::ValuesIn(Places()),
                         [](const auto& a_info) { return a_info.param.name + "_Displays"; });

}  // namespace qorv
