// Tests EquipArtifactToUnitAction, and popups at crystals and crystal slots.
#include "tutorial/waiting/TownWaits.h"

#include "engine/screen/ScreenRect.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "tests/tutorial/Authored.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "tutorial/popups/ScreenPopups.h"

namespace qorv {
namespace {

using enum StatefulAction::ActionResult;

struct TownWaitsTest : TestCrystalScreens {
  std::string Fields(const char* a_rarity) const {
    return R"({"m_slotNum": 3, "m_modCat": "Instance", "m_modType": "Health", "m_rarity": ")" + std::string(a_rarity) +
           R"(", "m_citID": )" + std::to_string(tech.TemplateID()) + "}";
  }
};

}  // namespace

TEST_F(TownWaitsTest, EquipsCrystalAfterServerResponse) {
  Own(1);
  CrystalInstance* rare = Own(3, {.rarity = RARITY::RARE});
  Open();
  EXPECT_FALSE(Authored<EquipArtifactToUnitAction>(Fields("EPIC"))->CanStart());
  const auto step = Authored<EquipArtifactToUnitAction>(Fields("RARE"));
  ASSERT_TRUE(step->CanStart());
  step->Start();
  EXPECT_EQ(step->CheckResult(nullptr), InProgress);
  Agree(c_equip);
  EXPECT_EQ(step->CheckResult(nullptr), Succeeded);
  EXPECT_EQ(Worn(tech, 3), rare);
}

TEST_F(TownWaitsTest, PlacesPopupsAtCrystalAndSlot) {
  Own(1);
  CrystalInstance* crystal = Own(3);
  Own(3);
  Open();
  const auto hand = [this](StatefulAction& a_step) {
    EXPECT_TRUE(a_step.CanStart());
    a_step.Start();
    game.Settle();
    const SceneObject* found = Scenes::Find("TutorialHand(Clone)");
    const Vector2 place = found ? found->Position().XY() : Vector2();
    a_step.CleanUp();
    game.Settle();
    return place;
  };
  const auto middle = [this](const std::string& a_path) {
    const auto corners = screen.Find(a_path)->Rect()->Corners();
    return ((corners[0] + corners[2]) * 0.5f).XY();
  };
  const auto onCrystal = Authored<AttachPopupToCrystalAction>(
      R"({"m_popupTID": 7033002, "m_attachMode": "BOUNDS_CENTER", "m_slotNum": 3, "m_rarity": "NONE", "m_modCat": "Instance",
          "m_modType": "Health"})");
  EXPECT_LT((hand(*onCrystal) - middle(Cell(*crystal))).Magnitude(), 3);
  const auto onPlace = Authored<AttachPopupToUnitCrystalSlotAction>(
      R"({"m_popupTID": 7033002, "m_attachMode": "BOUNDS_CENTER", "m_slotID": 3, "m_unitID": )" +
      std::to_string(tech.TemplateID()) + "}");
  EXPECT_LT((hand(*onPlace) - middle(Place(tech, 3))).Magnitude(), 3);
}

}  // namespace qorv
