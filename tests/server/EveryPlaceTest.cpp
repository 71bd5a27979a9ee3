// Checks at each place of the game, behind each of its tabs and after the action there, that nothing covers the
// content.
#include <cstdlib>

#include "driver/screens/TouchTarget.h"
#include "tests/server/DisplayCheck.h"
#include "tests/server/Situations.h"

namespace qorv {
namespace {

struct Place {
  const Situation* situation;
  bool isOpenedUpright;

  std::string Name() const { return situation->name + (isOpenedUpright ? "Upright" : ""); }
  friend void PrintTo(const Place& a_place, std::ostream* a_out) { *a_out << a_place.Name(); }
};

struct EveryPlaceTest : DisplayCheck, SituationJourney, testing::WithParamInterface<Place> {};

}  // namespace

TEST_P(EveryPlaceTest, ShowsAllContent) {
  const Situation& situation = *GetParam().situation;
  const std::string name = GetParam().Name();
  if (GetParam().isOpenedUpright) {
    SetSize(800, 1280);
    TestGameServer::Pass(1);
  }
  situation.open(*this);
  ExpectAllVisible(name);
  if (situation.act) {
    situation.act();
    TestGameServer::Pass(5);
    return ExpectAllVisible(name + "Done");
  }
  std::vector<std::string> seen;
  while (const std::optional<TouchTarget> tab = TouchTarget::NextTab(seen)) {  // a tab may lead to another screen
    TapPixel(tab->at);
    TestGameServer::Pass(3);
    ExpectAllVisible(name + std::to_string(seen.size()));
  }
}

// tools/monkey/pairs sets QORV_ALL_PAIRS and opens each place in both orientations. By default, each place is opened in
// one of them, and DisturbancesTest covers the other half of the places.
static std::vector<Place> Places() {
  const std::vector<Situation>& situations = Situation::All();
  std::vector<Place> places;
  for (size_t i = 0; i < situations.size(); ++i) {
    for (const bool isOpenedUpright : {false, true}) {
      if (std::getenv("QORV_ALL_PAIRS") || i % 4 == (isOpenedUpright ? 3 : 1)) {
        places.push_back({&situations[i], isOpenedUpright});
      }
    }
  }
  return places;
}
INSTANTIATE_TEST_SUITE_P(, EveryPlaceTest, testing::ValuesIn(Places()),
                         [](const auto& a_info) { return a_info.param.Name() + "_Displays"; });

}  // namespace qorv
