// At each place of the game, behind each tab there, and after what one does there, nothing lies over what is to be
// seen.
#include "screens/Reach.h"
#include "server/AllInSight.h"
#include "server/Situations.h"

namespace qorv {
namespace {

struct EveryPlaceTest : AllInSight, SituationJourney, testing::WithParamInterface<Situation> {
  static std::vector<Reach> Tabs() {
    std::vector<Reach> found = Reach::Controls();
    std::erase_if(found, [](const Reach& a) { return !a.isUsable || a.Name().find("/Tabs/") == std::string::npos; });
    return found;
  }
};

}  // namespace

TEST_P(EveryPlaceTest, ShowsAllThatItHas) {
  const Situation& situation = GetParam();
  situation.arrive(*this);
  Expect(situation.name);
  if (situation.act) {
    situation.act();
    TestGameServer::Pass(5);
    return Expect(situation.name + "Done");
  }
  int number = 0;
  for (const Reach& tab : Tabs()) {
    if (!tab.object->Shown()) continue;
    TapPixel(tab.at);
    TestGameServer::Pass(3);
    Expect(situation.name + std::to_string(++number));
  }
}

INSTANTIATE_TEST_SUITE_P(, EveryPlaceTest, testing::ValuesIn(Situation::All()),
                         [](const auto& a_info) { return a_info.param.name; });

}  // namespace qorv
