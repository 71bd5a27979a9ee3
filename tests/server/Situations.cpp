#include "server/Situations.h"

#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "console/CSRCommandProcessor.h"
#include "net/ServerActionManager.h"
#include "server/GuildJourney.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "ui/base/QorvPlatformMessageBox.h"

namespace qorv {

namespace {

using Game = Journey&;

// Anything that stands on the display; the first of that path.
void Touch(const char* a_button) {
  TestScreen(&MainUICanvas::Instance()->Owner()).Press(a_button);
}
void Press(const char* a_button) {
  Touch(a_button);
  Journey::Wait([] { return false; });
}
void Run(const std::string& a_line) {
  CSRCommandProcessor::ProcessCommand(a_line);
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(3);
}

std::function<void(Game)> By(std::vector<const char*> a_buttons) {
  return [buttons = std::move(a_buttons)](Game) {
    for (const char* button : buttons) Press(button);
  };
}
std::function<void()> Last(const char* a_button) {
  return [a_button] { Touch(a_button); };
}

void OpenWorld(Game) {
  Press("Attack");
  Journey::Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
}
void OpenRegion(Game a_game) {
  OpenWorld(a_game);
  const WorldMapClientManager& map = *WorldMapClientManager::Instance();
  Journey::Tap(map.WorldMapObject()->GetRegion(1)->Owner().Position());
  Journey::Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
}
void TouchPoint() {
  const RegionMap& region = *WorldMapClientManager::Instance()->CurrentRegion()->RegionMap();
  Journey::Tap(region.GetPOINode(1)->Owner().FindChild("Touch")->Position());
}
void SendGold(Game a_game) {
  const Json gift = Json::Parse(R"({"consumed": {"Gift": false}, "Gift": {"QV-QS-BASIC-1": 50}})");
  a_game.server.Mail(
      QorvUserManager::LocalPlayerHandleID(),
      Json::Object({{"sender", "writer-2"}, {"subject", "Toll"}, {"body", "Change."}, {"action", gift}}));
  TestGameServer::Pass(12);
}

}  // namespace

const std::vector<Situation>& Situation::All() {
  static const std::vector<Situation> s_all = {
      {"Town", By({})},
      {"Arsenal", By({"Menu/Arsenal"})},
      {"Unit", By({"Menu/Arsenal", "Seats/Row/ArsenalSelectedUnitEntry(Clone)/Home"})},
      {"Missions", By({"Missions"})},
      {"Options", By({"Side/Options"})},
      {"Shop", By({"Menu/Shop"})},
      {"Editor", By({"Menu/Build"})},
      {"WorldMap", &OpenWorld},
      {"Region", &OpenRegion},
      {"BeforeFight",
       [](Game a_game) {
         OpenRegion(a_game);
         TouchPoint();
         Journey::Wait([] { return Journey::Game().Combat->CurrentStage != CombatManager::Stage::PreCombat; });
       }},
      {"SafeBought",
       [](Game) {
         Run("AddSafe 12");
         Press("Locksmith/Slots/1/Slot/Locked/Face");
       },
       Last("Locksmith/Info/Window/Foot/Now"),
       {"ProcessBatch"}},
      {"Letter",
       [](Game a_game) {
         SendGold(a_game);
         Press("Side/Friends");
         Press("Tabs/Mail");
         Press("Mails/Open");
       },
       Last("Foot/Collect"),
       {"RqCRCG", "deleteMessage"}},
  };
  return s_all;
}

}  // namespace qorv
