// Random actions on the crystal screens, with a server whose responses are sometimes late or lost.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <random>

#include "assets/AssetFactory.h"
#include "client/start/QorvSimClient.h"
#include "driver/servers/LocalServer.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "serialization/json/QSJsonReader.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/town/TownData.h"
#include "tests/support/TestScreens.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/EquippedCrystalEntry.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

// Drives the real client UI against a local server through up to c_steps actions, then checks that
// both hold the same player state. ContentWithCrystals prepares the player files before the server
// starts, and the fixture's constructor brings the client up to a loaded player. Actions mark
// their target by renaming its scene node, so that screen paths such as "PickedBar/PickedPlace"
// can find it. A fault has to be set up before the press or drag that sends the call. At the end,
// both states are turned into text lines by Describe and compared.
constexpr int c_steps = 300;

// Copies the content and adds a player with four units, 30 crystals, and plenty of dust and gold.
std::string ContentWithCrystals() {
  const std::string folder = Folders::Files() + "/content";
  Files::MakeFolders(folder + "/players");
  // Everything but the players folder is linked, so the player files written below land in a real
  // folder and leave the source content untouched. The targets are absolute because a relative
  // link would be resolved from the link's own folder.
  for (const auto& entry : std::filesystem::directory_iterator("content")) {
    const std::string name = entry.path().filename();
    if (name != "players")
      std::filesystem::create_symlink(std::filesystem::absolute(entry.path()), folder + "/" + name);
  }
  std::string crystals;
  for (int32_t i = 0; i < 30; ++i) {
    // Doubled braces are fmt's escape for single ones. The fields cycle at different rates: i = 6
    // gives S 2, FAC 4 and RAR 3. Duplicates occur too, as i = 2 and i = 22 both give S 3, FAC -1
    // and RAR 3.
    crystals += fmt::format(
        R"({}{{"AttributeData":{{"S":{},"FAC":{},"RAR":{},"IDX":-1,"PMN":"HealthPercent","SMN":[],"FLG":0}},"Level":1}})",
        i ? "," : "", 1 + i % 5, i % 3 ? -1 : 4, 1 + i % 4);
  }
  std::string player = Files::Read("content/players/Trained.json");
  // Changes the first match only. ASSERT_NE leaves just this lambda, so later replacements still
  // run, but the failure is fatal and gtest then skips the test body.
  const auto replace = [&](const std::string& a_old, const std::string& a_new) {
    const size_t at = player.find(a_old);
    ASSERT_NE(at, std::string::npos) << a_old;
    player.replace(at, a_old.size(), a_new);
  };
  // The inserted text ends in a comma, so the list in Trained.json must already hold a unit for
  // the JSON to stay valid.
  replace(R"("AllCitizens": [)",
          R"("AllCitizens": [{"TID":2,"LVL":1,"TOK":0,"FLG":0},{"TID":4,"LVL":1,"TOK":0,"FLG":0},)");
  replace(R"("m_crystals": [])", R"("m_crystals": [)" + crystals + "]");
  replace(R"("HasRevievedCrystal": false)", R"("HasRevievedCrystal": true)");
  replace(R"("GOLD": 500, "TP": 20, "DUST": 5)", R"("GOLD": 90000, "TP": 20, "DUST": 90000)");
  Files::Replace(folder + "/players/Gems.json", player);
  Files::Replace(folder + "/players/Rival.json", Files::Read("content/players/Rival.json"));
  return folder;
}

// For instance, slot 2, faction 4, rarity 3 and level 1 give "2/4/3/1". Crystals with equal values
// look the same, since no identity is included.
std::string Describe(const CrystalInstance* a_crystal) {
  if (!a_crystal) return "-";
  const CrystalAttributeData& kind = *a_crystal->AttributeData;
  return fmt::format("{}/{}/{}/{}", kind.Slot, int32_t(kind.Faction), int32_t(kind.Rarity), a_crystal->Level);
}
// Lists all crystals with their places, and the balances of dust and gold.
std::vector<std::string> Describe(const PlayerData& a_player) {
  std::vector<std::string> lines;
  for (const auto type : {Enums::RTYPE::DUST, Enums::RTYPE::GOLD}) {
    lines.push_back(std::to_string(a_player.Info->GetResourceBalance(type)));
  }
  for (const Ref<CrystalInstance>& crystal : a_player.Info->CrystalInventory->AllCrystals()) {
    lines.push_back(Describe(crystal.Get()));
  }
  for (const Ref<CitizenData>& unit : a_player.Town->AllCitizens) {
    lines.push_back("unit " + std::to_string(unit->TemplateID()));
    // An empty slot still adds its "-" line, so a crystal in the wrong slot shows up as a
    // difference.
    for (int32_t i = 0; i < CrystalSlotData::c_slotCount; ++i) lines.push_back(Describe(unit->GetCrystalInSlot(i)));
  }
  return lines;
}

// Members are initialized in the order declared, before the constructor body, so the server
// already has its content when the client starts loading.
struct CrystalJourneyTest : testing::Test {
  const DateTime now = Clock::Utc();  // the server uses the real time
  TestClock clock;
  LocalServer server{{.players = {"Gems", "Rival"}, .content = ContentWithCrystals()}};
  // The fixed seed repeats the same number sequence in every run, though the state of the screens
  // decides which choice uses each number.
  std::mt19937 random{65};

  CrystalJourneyTest() {
    clock.SetUtc(now);
    Network::SetKind(NetworkKind::Local);
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    Content::SetFolder("content");
    AssetFactory::Instance();
    Scenes::Load("MainMenu");
    // Frames keeps running while its condition holds, here until the client exists and has a
    // player.
    TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
    TestGameServer::Pass(5);
  }

  // Returns 0 to a_count - 1. A count of 0 is raised to 1, which avoids a division by zero, but
  // PickOne still needs a list that isn't empty.
  size_t Random(size_t a_count) { return random() % std::max<size_t>(a_count, 1); }
  template <class T>
  T& PickOne(std::vector<T>& a_list) {
    return a_list[Random(a_list.size())];
  }
  template <class T>
  static TestScreen FindScreen() {
    const std::vector<T*> found = Scenes::All<T>();
    return TestScreen(found.empty() ? nullptr : found[0]);
  }
  static TestScreen Arsenal() { return TestScreen(ArsenalUI::Instance()); }

  static void OpenCrystals() {
    if (!ArsenalUI::Instance()) TestScreen(TownHUDUI::Instance()).Press("Arsenal");
    TestGameServer::Pass(2);
    Arsenal().Press("Tabs/Crystals");
    TestGameServer::Pass(2);
  }
  // Waits until all requests are answered and their effects have been shown. If a response about equipped crystals was
  // lost, the client reloads the player.
  void WaitUntilIdle() {
    // Gives the last action time to queue its request; otherwise the loop below could find nothing
    // waiting and end too early.
    TestGameServer::Pass(0.5f);
    TestGameServer::Frames([] { return !ServerActionManager::Get().WaitingRequests().empty(); });
    TestGameServer::Pass(3);
    if (!ClientPort::Get().ReconnectingPlayer()) return;
    FindScreen<QorvPlatformMessageBox>().Press("Go");
    TestGameServer::Frames([] { return ClientPort::Get().ReconnectingPlayer() || !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(3);
    // Later actions use CrystalInventoryUI::Instance() unchecked, so the screen has to be open
    // again after a reload.
    OpenCrystals();
  }
  // The two draws are independent: about 81% of calls get no fault, 9% only a loss, 9% only a
  // delay and 1% both.
  void Disturb(const char* a_call) {
    if (Random(10) == 0) server.Disturb({.call = a_call, .what = Fault::LoseResponse});
    if (Random(10) == 0) server.Disturb({.call = a_call, .what = Fault::Delay, .seconds = 0.1});
  }

  // --- Random actions ---
  bool PickCell() {
    auto cells = CrystalInventoryUI::Instance()->InventoryPanel()->Entries();
    if (cells.empty()) return false;
    // Clears the name left by an earlier pick, so that only one cell is called "PickedCell".
    for (const auto& cell : cells) cell->CullNode()->SetName("Cell");
    const auto& cell = PickOne(cells);
    cell->CullNode()->SetName("PickedCell");
    CrystalInventoryUI::Instance()->InventoryPanel()->ScrollToCrystal(cell->Data());
    TestGameServer::Pass(0.5f);
    return true;
  }
  // Names the crystal slots of a random unit, some of which may be empty.
  void PickSlot() {
    auto bars = CrystalInventoryUI::Instance()->UnitPanel()->Entries();
    for (const auto& bar : bars) {
      bar->CullNode()->SetName("Bar");
      for (const auto& place : bar->Entry->EquippedCrystals()) place->Owner().SetName("Place");
    }
    const auto& bar = PickOne(bars);
    bar->CullNode()->SetName("PickedBar");
    auto places = bar->Entry->EquippedCrystals();
    PickOne(places)->Owner().SetName("PickedPlace");
  }
  // A box may or may not appear. If it does, one answer in four cancels; either way the method
  // waits for open requests.
  void AnswerBox() {
    TestGameServer::Pass(1);
    const TestScreen box = FindScreen<ConfirmUI>();
    if (box.IsOpen()) box.Press(Random(4) == 0 ? "Cancel" : "Go");
    WaitUntilIdle();
  }
  void EquipCrystal() {
    if (!PickCell()) return;
    PickSlot();
    Disturb("CrystalAPI/EquipCrystal");
    Arsenal().DragTo("PickedCell", "PickedBar");
    AnswerBox();
  }
  void UnequipCrystal() {
    PickSlot();
    Disturb("CrystalAPI/UnEquipCrystal");
    Arsenal().DragTo("PickedBar/PickedPlace", "Normal/Crystals");
    AnswerBox();
  }
  // An empty slot or inventory opens no inspection, and the method returns early. Otherwise it
  // tries an upgrade four times in five if the button is usable, then closes the screen. Only a
  // crystal from the inventory may be sold instead, one time in eight.
  void Inspect(bool a_isWorn) {
    if (a_isWorn) {
      PickSlot();
      Arsenal().Press("PickedBar/PickedPlace");
    } else if (PickCell()) {
      Arsenal().Press("PickedCell");
    }
    TestGameServer::Pass(1);
    const TestScreen inspection = FindScreen<CrystalInspectionUI>();
    if (!inspection.IsOpen()) return;
    if (Random(5) > 0 && inspection.Find("Upgrade")->Get<Button>()->Usable()) {
      Disturb(a_isWorn ? "CrystalAPI/UpgradeSlotCrystal" : "CrystalAPI/UpgradeInventoryCrystal");
      inspection.Press("Upgrade");
      WaitUntilIdle();
    }
    if (!a_isWorn && Random(8) == 0) {
      inspection.Press("Sell");
      TestGameServer::Pass(1);
      FindScreen<QorvPlatformMessageBox>().Press("Go");
    } else {
      inspection.Press("Close");
    }
    TestGameServer::Pass(1.5f);
  }
  void SellSome() {
    if (!Arsenal().IsShown("Selling")) return;  // there is nothing to sell
    Arsenal().Press("Selling");
    TestGameServer::Pass(0.5f);
    // Presses up to two cells, possibly the same one twice, and stops early if the inventory is
    // empty. With no cell pressed there may be nothing to confirm, hence the check below.
    for (size_t i = Random(3); i > 0 && PickCell(); --i) Arsenal().Press("PickedCell");
    if (Arsenal().IsShown("CrystalBulkSellUI(Clone)")) Arsenal().Press("CrystalBulkSellUI(Clone)/Sell");
    TestGameServer::Pass(1);
    // The same button leaves sell mode, which must not stay on for the next action.
    if (CrystalInventoryUI::Instance()->IsSellMode()) Arsenal().Press("Selling");
    TestGameServer::Pass(1);
  }
  void ActRandomly() {
    // Out of 24: 1 sells, 4 inspect a worn crystal, 4 inspect one in the inventory, 6 unequip and
    // 9 equip. A draw of 12, for example, unequips.
    const size_t chance = Random(24);
    if (chance < 1) return SellSome();
    if (chance < 5) return Inspect(true);
    if (chance < 9) return Inspect(false);
    if (chance < 15) return UnequipCrystal();
    EquipCrystal();
  }

  std::vector<std::string> OnServer() {
    // Reads the server's own record back into a PlayerData, so both sides go through the same
    // Describe.
    QSJsonReader reader(server.Record(QorvUserManager::LocalPlayerHandleID()).ToText());
    return Describe(*New<PlayerData>(reader));
  }
};

}  // namespace

TEST_F(CrystalJourneyTest, KeepsClientAndServerInSync) {
  OpenCrystals();
  for (int i = 0; i < c_steps && !HasFailure(); ++i) ActRandomly();
  bool isDone = false;
  // Queued requests must reach the server before the comparison, or the client could be ahead of
  // it.
  ServerActionManager::Get().FlushImmediate([&] { isDone = true; });
  TestGameServer::Frames([&] { return !isDone; });
  EXPECT_EQ(Describe(*PlayerData::Current()), OnServer());
  for (const char* call : {"EquipCrystal", "UnEquipCrystal", "UpgradeInventoryCrystal", "UpgradeSlotCrystal"}) {
    // Requires at least 11 completed calls of each kind, so the test can't pass by having done
    // almost nothing.
    EXPECT_GT(server.Log(std::string("done CrystalAPI/") + call).size(), 10u) << call;
  }
  // The message is evaluated only on failure, so an empty log is never indexed.
  EXPECT_TRUE(server.Log("refused").empty()) << server.Log("refused")[0];
}

}  // namespace qorv
