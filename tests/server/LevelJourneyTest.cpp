// Raising the level of units and towers changes the server's record in the same way as the client's.
#include <filesystem>

#include "foundation/files/Files.h"
#include "foundation/json/JsonRecords.h"
#include "net/ServerActionManager.h"
#include "serialization/json/SerializerBridge.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tests/server/Journey.h"
#include "tests/support/Authored.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"

namespace qorv {
namespace {

constexpr int32_t c_mission = 121;
// Counts each new level of a unit or tower.
constexpr const char* c_results = R"({"m_results": [
    {"type": "ResIncrementMissionProgress", "m_progress": 1,
     "m_ResultRequirements": {"m_requirements": [{"type": "ReqUpgradeCitizen"}]}},
    {"type": "ResIncrementMissionProgress", "m_progress": 1,
     "m_ResultRequirements": {"m_requirements": [{"type": "ReqUpgradeTower"}]}}]})";

// Content() is static because it runs while the base Journey is still being constructed, before
// any member of this object may be used. It prepares a content folder in which one mission counts
// level-ups. The tests then raise levels through the real screen and call ExpectSameOnServer()
// with the number of levels raised so far.
struct LevelJourneyTest : Journey {
  LevelJourneyTest() : Journey({.players = {"Trained"}, .content = Content()}) {
    // Content() changes the manifest only in its own folder. The template that MissionManager
    // holds in this process gets the same list from c_results here, so that client and server
    // count by equal rules.
    MissionManager::Get().GetMissionTemplate(c_mission)->m_results = Authored<ServerShared::ResultList>(c_results);
  }

  // Adds the mission, and the tokens for a unit and a tower.
  static std::string Content() {
    namespace fs = std::filesystem;
    // Each entry names a player, a piece of the record and its replacement. The last one repeats
    // "DefenseSlotCount" at its end, so the tower list is put in front of that key and the key
    // survives.
    const std::string folder =
        ContentWith({{"Trained", R"("TID": 1, "LVL": 1, "TOK": 0)", R"("TID": 1, "LVL": 4, "TOK": 95)"},
                     {"Trained", R"("GOLD": 500, "TP": 20)", R"("GOLD": 1000, "TP": 900)"},
                     {"Trained", R"("DefenseSlotCount")",
                      R"("AllDefenseTowers": [{"TID": 1101, "LVL": 1, "TOK": 9}], "DefenseSlotCount")"}});
    const fs::path resources = folder + "/resources";
    // This takes away a link without touching its target, but throws if the path is a directory
    // with entries in it.
    fs::remove(resources);
    fs::create_directory(resources);
    // The iterator yields a directory before its entries, so the parent of each link already
    // exists when the link is made.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator("content/resources")) {
      const fs::path link = resources / fs::relative(entry.path(), "content/resources");
      // The target must be absolute, since a relative one would be looked up from the folder of
      // the link and not from the working directory. The cast to void gives both branches the same
      // type.
      entry.is_directory() ? void(fs::create_directory(link)) : fs::create_symlink(fs::absolute(entry.path()), link);
    }
    const std::string path = resources / "Manifests/MissionManifestContainer.data";
    Json manifest = Json::Parse(Files::Read(path));
    Json missions = Json::Array();
    // Each mission is a copy, so Set() on it does not reach the manifest. That is why the whole
    // list is built anew and put back below.
    for (Json mission : manifest["MissionTemplates"].Items()) {
      if (mission["m_templateID"].AsInt() == c_mission) mission.Set("m_results", Json::Parse(c_results));
      missions.Add(std::move(mission));
    }
    manifest.Set("MissionTemplates", std::move(missions));
    // At this point the path is a link to the shared manifest. Removing it first makes the new
    // text a file of its own and leaves the shared one as it was.
    fs::remove(path);
    Files::Replace(path, manifest.ToText());
    return folder;
  }

  static PlayerData& Data() { return *Game().Player->Data; }
  // Gives -1 if no group holds the mission, which differs from a mission that is there with no
  // progress yet. A mission without "PRG" counts as 0.
  static int32_t MissionProgress(const Json& a_missions) {
    for (const Json& group : a_missions["m_missionGroups"].Items()) {
      for (const Json& mission : group["SUB"].Items()) {
        if (mission["TID"].AsInt() == c_mission) return mission["PRG"].AsInt().value_or(0);
      }
    }
    return -1;
  }
  // The client counts older levels and finds quests when it loads the player, which the server does not record.
  void ExpectSameOnServer(int32_t a_levelsRisen) const {
    TestGameServer::Pass(3);
    // An action that the server turned down would leave its record behind, so this check names the
    // cause before the comparisons below fail.
    EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    // Brings a client object into the JSON form of the server's record; the fields stand under
    // "Obj".
    const auto here = [](const Value& a_object) { return Json::Parse(SerializerBridge::ToJson(a_object))["Obj"]; };
    const Json town = here(Data().Town);
    for (const char* part : {"AllDefenseTowers", "m_XP"}) {
      EXPECT_EQ(record["Town"][part].ToText(), town[part].ToText());
    }
    for (const char* part : {"TID", "LVL", "TOK"}) {
      EXPECT_EQ(record["Town"]["AllCitizens"][0][part].ToText(), town["AllCitizens"][0][part].ToText());
    }
    EXPECT_EQ(record["Info"]["ResourceAmount"], ToJson(Data().Info->Resources));
    // Both sides are compared with the expected number and not with each other, so the test also
    // fails if both miss a level in the same way.
    EXPECT_EQ(MissionProgress(record["Challenges"]["m_playerMissionData"]), a_levelsRisen);
    EXPECT_EQ(MissionProgress(here(Data().Challenges->m_playerMissionData)), a_levelsRisen);
  }
};

}  // namespace

// Raises a tower from level 1 to 2 and then a unit from 4 to 5 on the same open screen. The
// mission progress adds up over both, so the expected count is 1 after the tower and 2 after the
// unit.
TEST_F(LevelJourneyTest, KeepsSameRecordOnServer) {
  const TownData& town = *Data().Town;
  DefenseTowerUnitData& tower = *town.GetTowerDataByID(1101);
  CitizenData& unit = *town.GetCitizenDataByID(1);
  auto* screen = UIManager::Get().OpenUI<UnitDetailsUI>(GameSettings::Screens().UnitDetailsNoCharUITID());
  const TestScreen details(screen);
  screen->DisplayTower(&tower);
  TestGameServer::Pass(1);
  details.Press("Upgrade/Button");
  EXPECT_EQ(tower.Level, 2);
  ExpectSameOnServer(1);
  TestGameServer::Pass(4);
  details.Press("Tap");
  TestGameServer::Pass(4);

  // The player cannot afford this level without gems.
  screen->DisplayCitizen(&unit, false);
  TestGameServer::Pass(1);
  details.Press("Upgrade/Button");
  TestGameServer::Pass(1);
  // The upgrade button leads to this prompt instead of raising the level at once; the level rises
  // only after "Go".
  Seen<RMTPurchasePrompt>().Press("Go");
  EXPECT_EQ(unit.Level(), 5);
  // The gold in hand is used up first and gems pay for the rest, so nothing of the 1000 at the
  // start is left.
  EXPECT_EQ(Data().Info->GetResourceBalance(Enums::RTYPE::GOLD), 0);
  ExpectSameOnServer(2);
}

// The listener throws as soon as the experience changes, which breaks off the level-up in the
// middle. The screen must still react to its close button afterwards.
TEST_F(LevelJourneyTest, ClosesUnitDetailsAfterErrorDuringLevelUp) {
  Experience& experience = *Data().Town->XP;
  const EventToken listener = experience.Changed.Add(nullptr, [](Experience&, const Experience::ChangedEventArgs&) {
    throw MissingObject("The listener fails on purpose.");
  });
  auto* screen = UIManager::Get().OpenUI<UnitDetailsUI>(GameSettings::Screens().UnitDetailsNoCharUITID());
  const TestScreen details(screen);
  screen->DisplayTower(Data().Town->GetTowerDataByID(1101));
  TestGameServer::Pass(1);
  details.Press("Upgrade/Button");
  // The listener goes before more time passes, so that only the level-up fails and nothing later
  // in the test.
  experience.Changed.Remove(listener);
  TestGameServer::Pass(4);
  details.Press("Close");
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<UnitDetailsUI>().IsOpen());
}

// The screen shows a unit that belongs to the data being reloaded. Nothing presses "Close" here,
// so the reload alone has to close the screen.
TEST_F(LevelJourneyTest, ClosesUnitDetailsWhenPlayerIsReloaded) {
  auto* screen = UIManager::Get().OpenUI<UnitDetailsUI>(GameSettings::Screens().UnitDetailsNoCharUITID());
  screen->DisplayCitizen(Data().Town->GetCitizenDataByID(1), false);
  TestGameServer::Pass(1);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(3);
  EXPECT_FALSE(Seen<UnitDetailsUI>().IsOpen());
}

}  // namespace qorv
