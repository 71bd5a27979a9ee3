// Tests of selling several crystals for dust, and of recycling them for the currency of an event.
#include <gmock/gmock.h>

#include "engine/screen/CellLayout.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "net/server_actions/CrystalActions.h"
#include "net/server_actions/MapActions.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventManager.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum Enums::RARITY;

class RecyclingEvent final : public MeteorMeltdownEventDetailsPanel {
  QORV_TYPE(RecyclingEvent, MeteorMeltdownEventDetailsPanel)
 public:
  void SetEvent(Ref<QorvEventInstance> a_event) { m_eventInstance = std::move(a_event); }
};
QORV_DESCRIBE(RecyclingEvent) {}

struct CrystalSaleTest : TestCrystalScreens {
  static void SetValue(RARITY a_rarity, int32_t a_dust) {
    CrystalLevelDataManager::Get().Manifest->LevelDatas[a_rarity]->m_refundAmount = {a_dust};
  }
  std::vector<int32_t> SoldPlaces() {
    std::vector<int32_t> places;
    for (const auto& action : Actions<SellCrystalInInventoryAction>())
      places.push_back(action->m_crystalInventoryIndex);
    return places;
  }
  static size_t Showers() { return Scenes::All<ResourceShower>().size(); }

  TestScreen top = game.Open("WorldRegionTownNameHUDUI");
  TestScreen bars = game.Open("ResourceHUD");
};

TEST_F(CrystalSaleTest, SellsMarkedCrystalsInReverseOrder) {
  SetValue(COMMON, 10);
  SetValue(RARE, 25);
  SetValue(EPIC, 40);
  CrystalInstance* a = Own(1, {.rarity = COMMON});
  CrystalInstance* b = Own(2, {.rarity = RARE});
  CrystalInstance* c = Own(3, {.rarity = EPIC});
  SetDust(5);
  Open(&tech);
  screen.Press("Selling");
  game.Settle();
  const CellLayout& cells = *screen.Find("Wide/Crystals/Content")->Get<CellLayout>();
  EXPECT_EQ(cells.FixedCount(), 6);
  for (const CrystalInstance* crystal : {c, a, b}) screen.Press(Cell(*crystal));
  EXPECT_EQ(screen.Text("CrystalBulkSellUI(Clone)/Count"), "3 marked");
  EXPECT_EQ(screen.Text("CrystalBulkSellUI(Clone)/Amount"), "75");
  screen.Press(Cell(*b));
  EXPECT_EQ(screen.Text("CrystalBulkSellUI(Clone)/Amount"), "50");
  screen.Press(Cell(*b));

  screen.Press("CrystalBulkSellUI(Clone)/Sell");
  EXPECT_THAT(SoldPlaces(), ElementsAre(1, 0, 0));
  EXPECT_EQ(Dust(), 80);
  EXPECT_EQ(Showers(), 1u);
  EXPECT_EQ(ResourceHUD::Get().GetResourceBar(DUST)->CurrentTextValue(), 5);
  game.Settle();
  EXPECT_EQ(ResourceHUD::Get().GetResourceBar(DUST)->CurrentTextValue(), 80);
  EXPECT_FALSE(Screen().IsSellMode());
  EXPECT_FALSE(screen.Find("Selling")->Get<Toggle>()->On());
  EXPECT_EQ(cells.FixedCount(), 3);
  EXPECT_TRUE(screen.IsShown("Normal/Crystals/Nothing"));
  EXPECT_TRUE(screen.IsShown("Units"));
  EXPECT_EQ(Units().CitizenBarSelected(), &tech);  // the selection of the unit is kept
}

TEST_F(CrystalSaleTest, CancellingKeepsTheMarkedCrystals) {
  CrystalInstance* crystal = Own(1);
  CrystalInstance* other = Own(2);
  Open();
  screen.Press("Selling");
  game.Settle();
  screen.Press(Cell(*crystal));
  screen.Press("CrystalBulkSellUI(Clone)/Cancel");
  game.Settle();
  EXPECT_FALSE(screen.IsShown("CrystalBulkSellUI(Clone)"));
  screen.Press(Cell(*other));
  EXPECT_EQ(screen.Text("CrystalBulkSellUI(Clone)/Count"), "1 marked");
  screen.Press("Selling");
  game.Settle();
  EXPECT_THAT(SoldPlaces(), IsEmpty());
  EXPECT_FALSE(screen.IsShown("CrystalBulkSellUI(Clone)"));
  EXPECT_FALSE(screen.IsShown(Cell(*other) + "/Check"));
  screen.Press("Selling");
  game.Settle();
  screen.Press(Cell(*crystal));
  screen.Press("CrystalBulkSellUI(Clone)/Sell");
  game.Settle();
  EXPECT_TRUE(Screen().IsSellMode());  // one crystal is left
  EXPECT_THAT(Cells(), ElementsAre(other));
}

TEST_F(CrystalSaleTest, DarkensCrystalsOfOtherFactionsExceptDuringASale) {
  const CrystalInstance* other = Own(1, {.faction = FACTION::ALIEN});
  Open(&tech);
  EXPECT_TRUE(screen.IsShown(Cell(*other) + "/Dark"));
  for (const bool isSelling : {true, false}) {
    screen.Press("Selling");
    game.Settle();
    EXPECT_NE(screen.IsShown(Cell(*other) + "/Dark"), isSelling);
  }
}

// --- Recycling for an event ---

// The grid of crystals in the details of an event, without the list of units and the toggle for selling.
struct CrystalRecyclingTest : CrystalSaleTest {
  static constexpr int32_t c_event = 5;

  CrystalRecyclingTest() {
    const auto kind = New<QorvEventTemplate>();
    kind->m_templateID = c_event;
    kind->m_recycleFlags = QorvEventTemplate::EventRecycleFlags::Crystal;
    QorvEventManager::Get().Manifest->EventTemplateMap[c_event] = kind;
    const DateTime now = TimeUtility::Server(), end = now + TimeSpan::FromHours(1);
    instance = New<QorvEventInstance>(*kind, now, end, end, "");
  }

  void OpenEvent() {
    screen = game.OpenTree(R"({"id": 9001, "name": "Events", "rect": {"anchors": [0, 0, 1, 1]},
        "parts": [{"type": "UIPrefab", "m_parentTag": "Screens"}, {"type": "RecyclingEvent"},
                  {"type": "ActiveEventsUI", "m_eventResourceBar": "#Bar/ResourceBarPanel"}],
        "children": [{"use": "@UI/Crystals/CrystalInventoryUI",
                      "set": {"#/CrystalInventoryUI.enabled": false, "#Units.active": false}},
                     {"name": "Bar", "rect": {}, "parts": [{"type": "ResourceBarPanel"}]}]})");
    auto& event = *screen.Get<RecyclingEvent>();
    event.SetEvent(instance);
    event.IsInSellMode = true;
    Grid().InitForEvents(&event);
    Grid().InitForSell(true);
    game.Settle();
  }
  std::vector<int32_t> RecycledPlaces() {
    std::vector<int32_t> places;
    for (const auto& action : Actions<QorvEventRecycleInventoryCrystalAciton>()) {
      places.push_back(action->m_crystalInventoryIndex);
    }
    return places;
  }

  Ref<QorvEventInstance> instance;
};

TEST_F(CrystalRecyclingTest, RecycledCrystalsLeaveTheGridTogether) {
  const std::vector<CrystalInstance*> marked = {Own(1, {.rarity = COMMON}), Own(1, {.rarity = RARE}),
                                                Own(1, {.rarity = EPIC}), Own(5, {.rarity = COMMON}),
                                                Own(5, {.rarity = LEGENDARY})};
  for (int32_t i = 0; i < 30; ++i) Own(3);
  OpenEvent();
  for (size_t i = marked.size(); i-- > 0;) screen.Press(Cell(*marked[i]));
  EXPECT_EQ(screen.Text("CrystalBulkSellUI(Clone)/Amount"), "24");
  game.Settle();

  screen.Press("CrystalBulkSellUI(Clone)/Sell");
  EXPECT_THAT(RecycledPlaces(), ElementsAre(0, 0, 0, 0, 0));
  EXPECT_EQ(Showers(), 1u);
  TestClock::Frames(1, 0.3f);
  EXPECT_EQ(Cells().size(), 35u);
  TestClock::Frames(1, 0.3f);
  EXPECT_EQ(Cells().size(), 30u);
  game.Settle();
  EXPECT_EQ(Bag().CrystalCount(), 30);
  for (const CrystalInventoryEntry* cell : screen.Top()->GetAllInChildren<CrystalInventoryEntry>()) {
    EXPECT_NEAR(TestScreen(cell).Find("Card")->LocalRotation().z, 0, 0.01f) << "left over from the animation";
  }
}

TEST_F(CrystalRecyclingTest, RecyclesCrystalsOfReloadedPlayer) {
  CrystalInstance* old = Own(1);
  OpenEvent();
  screen.Press(Cell(*old));
  const Ref<CrystalInventory> before = game.Player().Info->CrystalInventory;  // keeps the crystals alive
  game.Player().Info->CrystalInventory = New<CrystalInventory>();
  CrystalInstance* crystal = Own(1);
  game.Settle();
  EXPECT_THAT(Cells(), ElementsAre(crystal));
  EXPECT_EQ(screen.Text("CrystalBulkSellUI(Clone)/Amount"), "0");
  screen.Press(Cell(*crystal));
  screen.Press("CrystalBulkSellUI(Clone)/Sell");
  EXPECT_THAT(RecycledPlaces(), ElementsAre(0));
}

TEST_F(CrystalRecyclingTest, RefusesRecyclingAfterTheEvent) {
  CrystalInstance* crystal = Own(1);
  OpenEvent();
  screen.Press(Cell(*crystal));
  instance->GMTActiveEndTime = QorvTime(TimeUtility::Server() - TimeSpan::FromHours(1));
  screen.Press("CrystalBulkSellUI(Clone)/Sell");
  game.Settle();
  EXPECT_THAT(RecycledPlaces(), IsEmpty());
  EXPECT_THAT(Cells(), ElementsAre(crystal));
  EXPECT_EQ(Showers(), 0u);
  EXPECT_FALSE(screen.IsShown(Cell(*crystal) + "/Check"));
}

}  // namespace
}  // namespace qorv
