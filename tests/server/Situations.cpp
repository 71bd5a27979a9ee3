#include "tests/server/Situations.h"

#include "analytics/marketing/QSMarketingManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "console/CSRCommandProcessor.h"
#include "engine/ports/NotificationPort.h"
#include "engine/screen/ScreenRect.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "store/catalog/CatalogManager.h"
#include "store/purchases/Purchasing.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"
#include "tests/server/EventJourney.h"
#include "tests/server/GuildJourney.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/CinematicDialogWindow.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/mailbox/MailboxMessageView.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/shop/ShopItemEntry.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

namespace {

using Game = Journey&;

constexpr const char* c_duringReload = "DuringReload";          // reloading the player closes everything but the town
constexpr const char* c_withPendingCalls = "WithPendingCalls";  // the fight has filled the slot that the safe needs
constexpr const char* c_seat = "Seats/Row/ArsenalSelectedUnitEntry(Clone)/Home";

void Touch(const char* a_button) {
  AllScreens().Press(a_button);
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

std::function<void(Game)> PressAll(std::vector<const char*> a_buttons) {
  return [buttons = std::move(a_buttons)](Game) {
    for (const char* button : buttons) Press(button);
  };
}
std::function<void()> PressLast(const char* a_button) {
  return [a_button] { Touch(a_button); };
}

void OpenWorld(Game) {
  Press("Attack");
  Journey::Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
}
void TouchRegion(int32_t a_region) {
  Journey::Tap(WorldMapClientManager::Instance()->WorldMapObject()->GetRegion(a_region)->Owner().Position());
}
void OpenRegion(Game a_game) {
  OpenWorld(a_game);
  TouchRegion(1);
  Journey::Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
}
// Opens the region after winning all points of the main path but the last one, which is far up on the map.
void OpenLastPoint(Game a_game) {
  const int32_t last = WorldMapManager::Get().GetLastMainlinePOI(1)->m_templateID;
  for (const Ref<MapPOIData>& point : Current::Player()->Map->GetRegion(1)->m_pois) {
    if (!point->Template()->m_isMainline || point->TemplateID() == last) continue;
    const auto action = New<CSRCompletePOIAction>();
    action->m_poiID = point->TemplateID();
    ServerActionManager::SendAction(action);
    point->SetHighestRewardCollected(3);
    point->SetIsUnlocked(true);
    point->IsAvailable = true;
    point->SetRegionPeriodicPOIViewed(true);
  }
  OpenRegion(a_game);
  TestGameServer::Pass(3);  // the camera shows the new point being opened
}
void TouchPoint() {
  const RegionMap& region = *WorldMapClientManager::Instance()->CurrentRegion()->RegionMap();
  Journey::Tap(region.GetPOINode(1)->Owner().FindChild("Touch")->Position());
}
void WaitFor(CombatManager::Stage a_stage) {
  Journey::Wait([=] { return Journey::Game().Combat->CurrentStage != a_stage; });
}
void Scout(Game a_game) {
  OpenRegion(a_game);
  TouchPoint();
  WaitFor(CombatManager::Stage::PreCombat);
}
void Fight(Game a_game) {
  Scout(a_game);
  Press("Scouting/Attack");
  Journey::Wait([] { return !Journey::Game().Combat->InCombat(); });
}
void OpenDuel(Game a_game) {
  OpenWorld(a_game);
  TouchRegion(0);
  TestGameServer::Pass(2);
}
void ScoutDuel(Game a_game) {
  OpenDuel(a_game);
  Press("ConfirmPvPBrochureUI(Clone)/Window/Go");
  WaitFor(CombatManager::Stage::PreCombat);
}
void FightDuel(Game a_game) {
  ScoutDuel(a_game);
  Press("Scouting/Attack");
  Journey::Wait([] { return !Journey::Game().Combat->InCombat(); });
}
void Win() {
  CSRCommandProcessor::ProcessCommand("DestroyAllBuildingsAndWin");
}

void OpenMail(Game) {
  Press("Side/Friends");
  Press("Mail");
  Press("Mails/Open");
}
void SendGold(Game a_game) {
  const Json gift = Json::Parse(R"({"consumed": {"Gift": false}, "Gift": {"QV-QS-BASIC-1": 50}})");
  a_game.server.Mail(
      QorvUserManager::LocalPlayerHandleID(),
      Json::Object({{"sender", "writer-2"}, {"subject", "Toll"}, {"body", "Change."}, {"action", gift}}));
  TestGameServer::Pass(12);
  Press("Side/Friends");
  Press("Mail");
  for (const MailboxMessageView* row : AllScreens().Top()->GetAllInChildren<MailboxMessageView>()) {
    if (row->Shown() && row->Shown()->Subject() == "Toll") TestScreen(row).Press("Open");
  }
  TestGameServer::Pass(1);
}
void GiveSafe(int32_t a_safe) {
  Run("AddSafe " + std::to_string(a_safe));
  Press("Locksmith/Slots/1/Slot/Locked/Face");
}

void OpenGuilds(Game) {
  Press("Buttons/Friends");
  TestGameServer::Pass(3);
}
void Join(Game a_game) {
  OpenGuilds(a_game);
  Press("Guilds/Join");
  TestGameServer::Pass(3);
}
void FillGuild(Game a_game) {
  OpenGuilds(a_game);
  Press("Search/Create");
  AllScreens().Type("Facts/Name/Field", "Oaks");
  AllScreens().Type("Facts/About/Field", "We grow.");
}
// Lets a guild member request tokens.
void ReceiveTokenRequest(Game a_game) {
  Join(a_game);
  const GuildMate mate(a_game.server, "mate", GuildJourney::Guilds().LocalPlayerGuildID());
  mate.PostTokenRequest(mate.RequestTokens(10));
  GuildJourney::UpdateGuild();
  TestGameServer::Pass(11);
}
void OpenAccount(Game) {
  Press("Side/Options");
  Press("Tabs/Makers/Other");
}
void LinkAccount(Game a_game) {
  OpenAccount(a_game);
  Press("Facebook/Button");
  Press("QorvPlatformMessageBox(Clone)/Go");
  TestGameServer::Pass(5);
}
// Opens the details of the first item for which `a_isSought` returns true.
template <class Sought>
void ChooseGoods(const char* a_tab, Sought a_isSought) {
  Press("Menu/Shop");
  Press(a_tab);
  for (const ShopItemEntry* card : AllScreens().Top()->GetAllInChildren<ShopItemEntry>()) {
    if (!card->StoreItem() || !a_isSought(card->StoreItem())) continue;
    TestScreen(card).Press("Price");
    break;
  }
  TestGameServer::Pass(2);
}
void ChooseTokens(Game) {
  ChooseGoods("Tabs/Tokens", [](const auto& a_item) { return As<QorvTokenStoreItem>(a_item) != nullptr; });
}
void ChooseMeteor(Game) {
  ChooseGoods("Tabs/Crystals", [](const auto& a_item) { return As<QorvDustStoreMeteorSlotItem>(a_item) != nullptr; });
}
void ChooseGold(Game) {
  ChooseGoods("Tabs/Gold", [](const auto& a_item) { return a_item->Sku() == "gold_small"; });
}
void VisitRival() {
  InterfaceRef<IPlatformUserProfile> rival;
  QorvUserManager::Get().FindUserByName("Rival", [&](const PlatformUsers& a_users) { rival = a_users.at(0); });
  TestGameServer::Frames([&] { return !rival; });
  WorldRegionTownNameHUDUI::Get().VisitFriendTownClicked(As<IAuthUser>(rival.Holder()), false);
}
// Drags a house from its card over the town, without confirming its place.
void HoldHouse(Game) {
  Press("Menu/Build");
  Press("Footer/Head/Buildings/Other");
  for (const Ref<TownEditEntry>& card : QorvUICentralizer::Get().TownEditHUD()->Cards()) {
    if (!card->CardTemplate() || card->CardTemplate()->TemplateID != 1) continue;
    const auto corners = card->Owner().Rect()->Corners();
    Journey::Drag(((corners[0] + corners[2]) * 0.5f).XY(), {568, 330});
  }
  TestGameServer::Pass(1);
}
void StartLesson(const char* a_lesson, const std::function<void()>& a_trigger) {
  Run(std::string("ResetTutorial ") + a_lesson);
  a_trigger();
  TestGameServer::Frames([] { return !TutorialManager::Instance()->ActiveTutorial(); });
  TestGameServer::Pass(2);
}
// Reaches the tutorial step in which a new player names his town.
void OpenTownNamer(Game) {
  Run("MarkTutorialComplete 1042");
  Press("TutorialDialogPopup(Clone)/Speech");
  AllScreens().Type("TownNamer(Clone)/Field", "Ada");
  TestGameServer::Pass(1);
}
void StartCinematic(Game) {
  CSRCommandProcessor::ProcessCommand("AttackPOI Fortress true");
  TestGameServer::Frames([] { return !CinematicDialogWindow::Current(); });
}
void StartOutro(Game a_game) {
  StartCinematic(a_game);
  Press("Skip");
  WaitFor(CombatManager::Stage::PreCombat);
  TestGameServer::Pass(3);
  Press("Scouting/Attack");
  Journey::Wait([] { return !Journey::Game().Combat->InCombat(); });
  Win();
  TestGameServer::Frames([] { return !CinematicDialogWindow::Current(); });
  ASSERT_TRUE(CinematicDialogWindow::Current());
}
// Gives the town as many points as the next level needs.
void AddLevelPoints(Game) {
  Run("SetLevel 4");
  Run("AddXP 5000");
  TestGameServer::Pass(5);
}
void OpenOffer(Game a_game, const char* a_group) {
  a_game.server.StartOffer(QorvUserManager::LocalPlayerHandleID(), a_group, 600);
  QSMarketingManager::Instance()->UpdateCatalog();
  Journey::Wait([] { return !DMOfferUI::InstanceOpen(); });
  ASSERT_TRUE(DMOfferUI::InstanceOpen());
}
void OpenEvent(Game a_game, const char* a_event) {
  a_game.server.StartEvent(a_event, 3600, 3600);
  EventJourney::Sync();
  EventJourney::Sync();
  Press("Buttons/Events");
  Press((std::string("Rows/") + a_event).c_str());
}
void SearchRival(Game) {
  Press("Side/Friends");
  Press("Tabs/Friends/Other");
  AllScreens().Type("Search/Field", "Rival");
  Press("Search/Go");
}
void LeaveDuel(Game a_game) {
  ScoutDuel(a_game);
  Press("Scouting/Leave/Retreat");
}
void LoseDuel(Game a_game) {
  LeaveDuel(a_game);
  Press("QorvPlatformMessageBox(Clone)/Go");
}
// Links an account that has its own town, which asks the player to choose one of them.
void CompareTowns(Game a_game) {
  OpenAccount(a_game);
  Press("GooglePlay/Button");
  Press("QorvPlatformMessageBox(Clone)/Go");
  TestGameServer::Pass(5);
}
void OpenAttackLog(Game a_game) {
  a_game.server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Journey::Game().PlayerTown->HasUnviewedBattleRecord(); });
  Press("Buttons/Defence");
  Press("Tabs/Attacks/Other");
}

// Attacks the town until it has lost a fight, which is required for revenge. The result is random.
void OpenLostDefence(Game a_game) {
  const auto isBeaten = [] {
    return std::ranges::any_of(Journey::Game().PlayerTown->PendingResults,
                               [](const auto& a_record) { return a_record->m_starsAwarded >= 2; });
  };
  for (int attack = 0; attack < 8 && !isBeaten(); ++attack) {
    a_game.server.Attack(QorvUserManager::LocalPlayerHandleID());
    const size_t known = Journey::Game().PlayerTown->PendingResults.size();
    TestGameServer::Frames([&] { return Journey::Game().PlayerTown->PendingResults.size() == known; });
  }
  Press("Buttons/Defence");
  Press("Tabs/Attacks/Other");
}

// Creates another town, which is linked to Anna's account.
void CreateOtherPlayer(const LocalServer& a_server) {
  const auto ask = [&](const std::string& a_call, const std::string& a_fields) {
    return Json::Parse(a_server.SendRequest("/mobile/rest/external/AuthService/" + a_call, a_fields));
  };
  const std::string other = ask("loginV2", "authenticator=ANONYMOUS&deviceId=other")["cid"].AsText().value_or("");
  ask("addAuthenticator", "cid=" + other + "&authenticator=GOOGLE&authenticatorCredentials=" +
                              Listener::Encode(R"({"accountId":"anna|1"})"));
}

}  // namespace

SituationJourney::SituationJourney()
    : EventJourney({{"Trained", "\"Version\": 1,",
                     "\"Version\": 1, \"TownName\": \"\", \"m_XP\": {\"m_level\": 5, \"m_points\": 3000},"},
                    {"Trained", "\"m_closeFriendsAvailableLvl\": 3", "\"m_closeFriendsAvailableLvl\": 1"},
                    {"Trained", "\"GOLD\": 500, \"TP\": 20, \"DUST\": 5", "\"GOLD\": 9000, \"TP\": 900, \"DUST\": 900"},
                    {"Trained", "\"IsNew\": true", "\"IsNew\": false"},  // new players start with default balances
                    {"Trained", "\"LVL\": 1, \"TOK\": 0", "\"LVL\":  1, \"TOK\": 90"},
                    {"Trained", "\"m_dmOffersEnabled\": false", "\"m_dmOffersEnabled\": true"},
                    {"Trained", "\"m_enabledDMOfferTypes\": \"\"", "\"m_enabledDMOfferTypes\": \"Single,Multiple\""},
                    {"Trained", "\"HasRevievedCrystal\": false", "\"HasRevievedCrystal\": true"},
                    {"Trained", "\"m_crystals\": []",
                     R"("m_crystals": [{"AttributeData": {"S": 1, "FAC": -1, "RAR": 1, "IDX": -1,
                          "PMN": "HealthPercent", "SMN": [], "FLG": 0}, "Level": 1}])"}}) {
  TestGameServer::Pass(20);  // the daily notifications appear and close
  CreateOtherPlayer(server);
}

const std::vector<Situation>& Situation::All() {
  static const std::vector<Situation> s_all = {
      // --- The town and its screens ---
      {"Town", PressAll({})},
      {"Arsenal", PressAll({"Menu/Arsenal"})},
      {"Unit", PressAll({"Menu/Arsenal", c_seat})},
      {"UnitLevelled", PressAll({"Menu/Arsenal", c_seat}), PressLast("Upgrade/Button"), {"ProcessBatch"}},
      {"Towers", PressAll({"Menu/Arsenal", "Tabs/Towers"})},
      {"Crystals", PressAll({"Menu/Arsenal", "Tabs/Crystals"})},
      {"CrystalSold",
       PressAll({"Menu/Arsenal", "Tabs/Crystals", "Crystal(Clone)", "CrystalInspectionUI(Clone)/Sell"}),
       PressLast("QorvPlatformMessageBox(Clone)/Go"),
       {}},
      {"CrystalRaised",
       PressAll({"Menu/Arsenal", "Tabs/Crystals", "Crystal(Clone)"}),
       PressLast("CrystalInspectionUI(Clone)/Upgrade"),
       {"UpgradeInventoryCrystal"}},
      {"CrystalWorn",
       PressAll({"Menu/Arsenal", "Tabs/Crystals", "EquippedCrystalEntry(Clone)", "Crystal(Clone)"}),
       PressLast("CrystalInspectionUI(Clone)/Equip"),
       {"EquipCrystal"}},
      {"CrystalsChosen", PressAll({"Menu/Arsenal", "Tabs/Crystals", "Selling", "Crystal(Clone)"})},
      {"Missions", PressAll({"Missions"})},
      {"Chat", PressAll({"Chat/Open"})},
      {"Defence", PressAll({"Buttons/Defence"})},
      {"DefenceSafes", PressAll({"Buttons/Defence", "Crates/Info"})},
      {"Newspaper", PressAll({"Side/Newspaper"})},
      {"Meteors", PressAll({"Side/Meteors"})},
      {"Ranks", PressAll({"Trophies"})},
      {"Boards",
       PressAll({"Buttons/Defence"}),
       PressLast("Pages/Crates/Averages/Boards"),
       {"getLeaderboardList", "load"}},
      {"Editor", PressAll({"Menu/Build"})},
      {"EditorClosed", PressAll({"Menu/Build"}), PressLast("Done"), {"ProcessBatch"}, c_duringReload},
      {"BuildingHeld", &HoldHouse},
      {"BuildingPlaced", &HoldHouse, PressLast("Accept"), {}, c_duringReload},
      {"TownTested", PressAll({"Menu/Build"}), PressLast("Tools/Test"), {}, c_duringReload},
      {"TownGrown", &AddLevelPoints, PressLast("Town/LevelUp"), {"ProcessBatch"}},
      // --- Lessons and cinematics ---
      {"Lesson", [](Game) { StartLesson("22", [] { Run("AddSafe 65"); }); }},
      {"LessonOnMap", [](Game a_game) { StartLesson("103", [&] { OpenWorld(a_game); }); }},
      {"Film", &StartCinematic},
      {"Outro", &StartOutro},
      {"TownFirstNamed", &OpenTownNamer, PressLast("TownNamer(Clone)/Accept"), {"setAvatarInfoV2"}, c_duringReload},
      // --- Options and accounts ---
      {"Options", PressAll({"Side/Options"})},
      {"Account", &OpenAccount},
      {"Language", PressAll({"Side/Options", "Language/Pick"})},
      {"Reminders",
       [](Game a_game) {
         static const NotificationPort::Installation shown(NotificationPort::None());
         PressAll({"Side/Options", "Reminders"})(a_game);
       }},
      {"Credits", PressAll({"Side/Options", "Credits"})},
      {"Privacy", PressAll({"Side/Options", "Privacy"})},
      {"News", PressAll({"Side/Options", "News"})},
      {"Rating", [](Game) { Run("RatePrompt"); }},
      {"Support", PressAll({"Side/Options", "Support"})},
      {"Faces", PressAll({"Side/Options", "Tabs/Makers/Other", "Account/Face"})},
      {"OtherDevice",
       [](Game a_game) {
         OpenAccount(a_game);
         Press("GooglePlay/Button");
         Press("QorvPlatformMessageBox(Clone)/Buttons/Other");  // the first account already has a town
         TestGameServer::Pass(5);
         SeenScreen::PressBack();
         TestGameServer::Pass(2);
         OpenAccount(a_game);
         Press("Device/Link");
       },
       nullptr,
       {},
       "OtherAccount"},
      {"AccountLinked",
       [](Game a_game) {
         OpenAccount(a_game);
         Press("Facebook/Button");
       },
       PressLast("QorvPlatformMessageBox(Clone)/Go"),
       {"addAuthenticator"}},
      {"AccountUnlinked",
       [](Game a_game) {
         LinkAccount(a_game);
         Press("Facebook/Button");
         Press("QorvPlatformMessageBox(Clone)/Go");
       },
       PressLast("QorvPlatformMessageBox(Clone)/Go"),
       {"removeAuthenticator", "loginV2"}},
      {"TownsCompared", &CompareTowns},
      {"TownNamed",
       [](Game a_game) {
         OpenAccount(a_game);
         Press("Account/Rename");
         AllScreens().Type("TownNamer(Clone)/Field", "Ada");
         TestGameServer::Pass(1);
       },
       PressLast("TownNamer(Clone)/Accept"),
       {"setAvatarInfoV2"}},
      // --- Safes and mail ---
      {"SafeUnlocked", [](Game) { GiveSafe(12); }, PressLast("Locksmith/Info/Window/Foot/Start"), {"ProcessBatch"}},
      {"SafeBought",
       [](Game) { GiveSafe(12); },
       PressLast("Locksmith/Info/Window/Foot/Now"),
       {"ProcessBatch"},
       c_withPendingCalls},
      {"MeteorOpened", [](Game) { GiveSafe(31); }, PressLast("Locksmith/Info/Window/Foot/Start"), {"ProcessBatch"}},
      {"Reveal",
       [](Game) {
         GiveSafe(12);
         Press("Locksmith/Info/Window/Foot/Now");
         TestGameServer::Pass(4);
       },
       nullptr,
       {},
       c_withPendingCalls},
      {"Letter", &SendGold},
      {"GoldCollected", &SendGold, PressLast("Foot/Collect"), {"RqCRCG", "deleteMessage"}},
      {"CrateCollected", &OpenMail, PressLast("Foot/Collect"), {"RqCrCrG", "deleteMessage"}},
      // --- The shop ---
      {"Shop", PressAll({"Menu/Shop"})},
      {"Offer", [](Game a_game) { OpenOffer(a_game, "Kite"); }},
      {"Offers", [](Game a_game) { OpenOffer(a_game, "Three"); }},
      {"OfferBought", [](Game a_game) { OpenOffer(a_game, "Kite"); }, PressLast("Offer/Buy"), {"RqCRC"}},
      {"GemsBought",
       [](Game) {
         Journey::Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
         Purchasing::Purchase("tp_small", [](const Purchasing::Response&) {});
         TestGameServer::Pass(2);
       },
       PressLast("QorvPlatformMessageBox(Clone)/Go"),
       {"verifyPurchase2", "fulfillOrderV2", "RqCRC"}},
      {"ShopSafeBought",
       PressAll({"Menu/Shop", "Tabs/Safes", "ShopItemEntry(Clone)/Price"}),
       PressLast("Foot/Buy"),
       {"RqCrStCr", "RqCrCr", "ProcessBatch"}},
      {"GoldBought", &ChooseGold, PressLast("CurrencyDetailsPopupUI(Clone)/Buy"), {"RqCRC", "RepPS"}},
      {"MeteorChosen", &ChooseMeteor},
      {"TokensBought", &ChooseTokens, PressLast("Buy"), {"RequestPurchasePvpStoreToken"}},
      // --- Friends and guilds ---
      {"GuildSearch", &OpenGuilds},
      {"Banners",
       [](Game a_game) {
         FillGuild(a_game);
         Press("Look/Choose");
       }},
      {"GuildFounded", &FillGuild, PressLast("Look/Create"), {"CreateGuild", "UpdatePlayerGuildState"}},
      {"GuildJoined", &OpenGuilds, PressLast("Guilds/Join"), {"AddMember"}},
      {"Guild", &Join},
      {"GuildMembers",
       [](Game a_game) {
         Join(a_game);
         Press("First/Members");
       }},
      {"GuildSafe",
       [](Game a_game) {
         Join(a_game);
         Press("Side/Safe");
       }},
      {"TokensAsked",
       [](Game a_game) {
         Join(a_game);
         Press("Tokens/Ask");
         Press("List/ArsenalTokenEntry(Clone)");
       },
       PressLast("Buttons/Ask"),
       {"MakeTokenRequest"}},
      {"TokensGiven", &ReceiveTokenRequest, PressLast("Request/Give/Donate"), {"UpdatePlayerGuildState"}},
      {"LineWritten",
       [](Game a_game) {
         Join(a_game);
         AllScreens().Type("Write/Field", "Me!");
       },
       PressLast("Write/Send"),
       {"postMessage"}},
      {"GuildLeft", &Join, [] { GuildJourney::Guilds().LeaveGuild(nullptr, nullptr); }, {"LeaveGuild"}},
      {"Friends", PressAll({"Side/Friends", "Tabs/Friends/Other"})},
      {"FriendAsked", &SearchRival, PressLast("FriendEntry(Clone)/Add"), {"inviteFriend"}},
      {"Profile",
       [](Game a_game) {
         SearchRival(a_game);
         Press("FriendEntry(Clone)/Words");
       }},
      {"CloseFriendInvited",
       PressAll({"Side/Friends", "Tabs/Friends/Other", "Free/Invite"}),
       PressLast("Invite/Window/Body/Column/SMS"),
       {"InviteCloseFriend"}},
      {"TownVisited", [](Game) {}, &VisitRival, {"GetSpecificPvPTarget"}},
      // --- Events ---
      {"Events",
       [](Game a_game) {
         for (const char* event : {"Raid", "Squatters"}) a_game.server.StartEvent(event, 3600, 3600);
         EventJourney::Sync();
         EventJourney::Sync();
         Press("Buttons/Events");
       }},
      {"Event", [](Game a_game) { OpenEvent(a_game, "Raid"); }},
      {"Booster",
       [](Game a_game) {
         OpenEvent(a_game, "Squatters");
         Press("About/Booster");
       }},
      {"BoosterBought",
       [](Game a_game) {
         OpenEvent(a_game, "Squatters");
         Press("About/Booster");
       },
       PressLast("AcceleratorPopupUI(Clone)/Buy"),
       {"RqCrEvBo"}},
      {"EventShop",
       [](Game a_game) {
         OpenEvent(a_game, "Meltdown");
         Press("About/Shop");
       }},
      {"EventGoodsBought",
       [](Game a_game) {
         OpenEvent(a_game, "Meltdown");
         Press("About/Shop");
         Run("AddEventCurrencyForAll 20");
       },
       PressLast("Strip/EventMarketItemEntry(Clone)"),
       {"RequestPurchaseEventItem"}},
      {"EventPrizeCollected",
       [](Game a_game) {
         a_game.server.StartEvent("Purse", 3600, 3600);
         EventJourney::Sync();
         EventJourney::Sync();
         Press("Menu/Arsenal");
         Press(c_seat);
         for (int level = 0; level < 3; ++level) {
           Press("Upgrade/Button");
           Press("UnitDetailsUI(Clone)/Tap");  // closes the display of the new level
         }
         for (int screen = 0; screen < 2; ++screen) {  // the event's progress is shown in the town
           SeenScreen::PressBack();
           TestGameServer::Pass(3);
         }
       },
       PressLast("TieredSpenderPopup(Clone)/Collect"),
       {"RequestCollectThermometerBreakpoint"}},
      // --- Maps and fights ---
      {"WorldMap", &OpenWorld},
      {"Region", &OpenRegion},
      {"LastPoint", &OpenLastPoint},
      {"Scouting", &Scout},
      {"FightBegun", &Scout, PressLast("Scouting/Attack"), {"DeclarePvEAttack"}, c_duringReload},
      {"Fight", &Fight},
      {"FightWon", &Fight, &Win, {"RegisterPvEBattle"}},
      {"Results",
       [](Game a_game) {
         Fight(a_game);
         Win();
         TestGameServer::Pass(12);
       }},
      {"Duel", &OpenDuel},
      {"DuelSought", &OpenDuel, PressLast("ConfirmPvPBrochureUI(Clone)/Window/Go"), {"GetRandomPvPTarget"}},
      {"DuelScouted", &ScoutDuel},
      {"DuelBegun", &ScoutDuel, PressLast("Scouting/Attack"), {"DeclarePvPAttack"}, c_duringReload},
      {"DuelWon", &FightDuel, &Win, {"RegisterPvPBattle"}},
      {"DuelLeft", &LeaveDuel, PressLast("QorvPlatformMessageBox(Clone)/Go"), {"RegisterPvPBattle"}, c_duringReload},
      {"DuelLost", &LoseDuel, PressLast("PVPMessageUI(Clone)/Window/Foot/Send")},
      {"Attacks", &OpenAttackLog},
      {"AttackWatched", &OpenAttackLog, PressLast("Buttons/Watch"), {"MarkBattleRecordWatched"}},
      {"Revenge", &OpenLostDefence, PressLast("Buttons/Revenge"), {"GetSpecificPvPTarget", "LogRevengeTaken"}},
  };
  return s_all;
}

}  // namespace qorv
