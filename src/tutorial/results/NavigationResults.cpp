#include "tutorial/results/NavigationResults.h"

#include "client/camera/QorvSimCamera.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMapPOI.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/events/LiveEvents.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/FriendsUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/mailbox/MailboxPanel.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

QORV_DESCRIBE(LoadAlternateTownResult) {
  QORV_FIELDS(m_townLocation, m_unitIDs, m_noTownName);
}
QORV_DESCRIBE(LoadPvPTownResult) {
  QORV_FIELDS(m_POIName, m_forceReturnToTown);
}
QORV_DESCRIBE(CloseWorldMapResult) {}
QORV_DESCRIBE(ResEnterWorldMap) {}
QORV_DESCRIBE(ResOpenDefenseRewardsUI) {
  QORV_FIELDS(m_showDefenseLogs);
}
QORV_DESCRIBE(ResOpenEventUI) {}
QORV_DESCRIBE(ResOpenFriendRequest) {}
QORV_DESCRIBE(OpenSocialPanelResult) {
  QORV_FIELDS(m_tabToOpen);
}
QORV_DESCRIBE(ResOpenUI) {
  QORV_FIELDS(m_uiTid);
}
QORV_DESCRIBE(ResOpenGuildUI) {}
QORV_DESCRIBE(ResOpenGuildRequest) {}
QORV_DESCRIBE(ResOpenReadySafe) {}

// --- Tutorial towns and fights ---

static POIData* FindLayout(POITemplate* a_poi) {
  return a_poi && a_poi->POIInfo() ? a_poi->POIInfo()->m_poiData.Get() : nullptr;
}

bool LoadAlternateTownResult::RunResult(Participant&) {
  POIData* layout = FindLayout(WorldMapPOI::SearchForFileByName(m_townLocation, 0));
  TownClientManager* towns = TownClientManager::Instance();
  if (!layout || !towns || !Current::Game()) return true;

  // Allows units that are not citizens to appear in the town while it is created.
  const struct ForceNonCitizens {
    ForceNonCitizens() { Set(true); }
    ~ForceNonCitizens() { Set(false); }
    static void Set(bool a_isForced) {
      if (TutorialManager::HasInstance()) TutorialManager::Instance()->ForceNonCitizensInTown = a_isForced;
    }
  } forceNonCitizens;

  const Ref<TownData> town = POIData::MakeTownData(layout, Current::Game(), true);
  if (m_noTownName) town->TownName.clear();
  town->MaxActiveCitizens = static_cast<int32_t>(m_unitIDs.size());
  for (const int32_t id : m_unitIDs) town->CreateCitizen(id);
  towns->SetTownMode(TownMode::Home);
  towns->LoadNewTown(town);
  if (TownRenderer* view = towns->Renderer()) {
    view->HideDeploymentZones(false);
    view->SetTileGridActive(false, false);
  }
  UIUtils::SetActive(towns->m_Skybox, true);
  return true;
}

static Location LocationOf(POITemplate& a_poi, POIData& a_layout, TownData& a_town, const PlayerData* a_player) {
  Location location;
  location.Type = Location::LOCATIONTYPE::TUTORIAL;
  location.Name = a_town.TownName;
  location.Tier = a_town.XP->Level();
  location.MapRegionId = a_layout.RegionID;
  location.m_poiTemplate = &a_poi;
  location.Towers = a_town.GetActiveTowers();
  location.InitialCombatTime = a_layout.InitialCombatTime();
  location.InitialGoo = a_layout.InitialEnergy();
  location.GooRechargeTime = a_layout.EnergyRechargeTime();
  const auto lent = a_layout.LockedCitizenIDs();
  if (lent && a_player) location.TownArmyOverride = New<TownArmyLockedList>(*a_player->Info->Army, *lent);
  location.MinVictoryStars = a_layout.MinStarsForVictory();
  location.CinematicsEnabled = true;
  return location;
}

static Routine LoadTownCR(std::string a_poiName, Ref<GameInstance> a_game, bool a_forceReturnToTown) {
  const Ref<POITemplate> poi = WorldMapPOI::SearchForFileByName(a_poiName, 0);
  const Ref<POIData> layout = FindLayout(poi.Get());
  if (!layout || !a_game) co_return;
  const Ref<TownData> town = POIData::MakeTownData(layout.Get(), a_game.Get(), true);
  const PlayerData* player = a_game->Player ? a_game->Player->Data.Get() : nullptr;
  const Location location = LocationOf(*poi, *layout, *town, player);

  while (!LoadingScreen::IsShown()) co_await NextFrame();
  a_game->Combat->ForceReturnToTown = a_forceReturnToTown;
  a_game->Combat->AttackPOI(poi, town, location, true, false, nullptr);
}

bool LoadPvPTownResult::RunResult(Participant& a_participant) {
  const auto* event = dynamic_cast<GameEventParticipant*>(&a_participant);
  Runnable::Run(LoadTownCR(m_POIName, event ? event->Game : nullptr, m_forceReturnToTown), TutorialManager::c_loadTown);
  return true;
}

// --- Map and screens ---

bool CloseWorldMapResult::RunResult(Participant&) {
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!map || !Screens::TopBar() || !camera || !TutorialManager::HasInstance()) return false;
  map->CloseMap();
  LoadingScreen::Hide();
  camera->ResetCameraToDefaults();
  camera->ZoomInToDefaultLocation();
  if (TownHUDUI* hud = Screens::TownHUD()) hud->ExitMapToHUD();
  return true;
}

bool ResEnterWorldMap::TestConditions(Participant& a_participant) {
  return Screens::TownHUD() && Result::TestConditions(a_participant);
}
bool ResEnterWorldMap::RunResult(Participant&) {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->EnterMap();
  return true;
}

bool ResOpenDefenseRewardsUI::TestConditions(Participant& a_participant) {
  return Screens::TopBar() && Result::TestConditions(a_participant);
}
bool ResOpenDefenseRewardsUI::RunResult(Participant&) {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->OpenDefenseScreen(!m_showDefenseLogs);
  return true;
}

static std::string IdOf(const Participant& a_participant) {
  const auto* data = a_participant.GetDataByType<IdData>();
  return data ? data->m_id : "";
}

// Returns the id of the event from the link, or 0 if the player cannot open that event.
static int32_t FindEvent(const Participant& a_participant) {
  int32_t id = 0;
  if (!TryParse(IdOf(a_participant), id)) return 0;
  const PlayerData* player = PlayerData::Current();
  const QorvEventData* events = player ? player->QorvEventData.Get() : nullptr;
  return LiveEvents::AreEnabled() && events && events->FindActiveOrGraceEventWithID(id) ? id : 0;
}
bool ResOpenEventUI::TestConditions(Participant& a_participant) {
  return FindEvent(a_participant) != 0 && Result::TestConditions(a_participant);
}
bool ResOpenEventUI::RunResult(Participant& a_participant) {
  const int32_t event = FindEvent(a_participant);
  if (event != 0 && Screens::Inspection()) Screens::Inspection()->OpenEvents(event);
  return false;
}

// A function of MailboxPanel that opens a request of the given player.
using OpenRequest = void (MailboxPanel::*)(const std::string& a_playerHandleID);
static Routine WaitForOpenMailboxCR(std::string a_playerHandleID, OpenRequest a_open) {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->OpenSocial(TownHUDUI::SocialTab::Mailbox, true);
  // The mailbox creates its entries in its first frame.
  do co_await NextFrame();
  while (!MailboxPanel::Instance());
  (MailboxPanel::Instance()->*a_open)(a_playerHandleID);
}
static bool OpenMailbox(const Participant& a_participant, OpenRequest a_open) {
  const std::string id = IdOf(a_participant);
  if (id.empty()) return false;
  Runnable::Run(WaitForOpenMailboxCR(id, a_open), "WaitForOpenMailboxCR");
  return true;
}
bool ResOpenFriendRequest::TestConditions(Participant& a_participant) {
  return !IdOf(a_participant).empty() && Screens::TownHUD() && Result::TestConditions(a_participant);
}
bool ResOpenFriendRequest::RunResult(Participant& a_participant) {
  return OpenMailbox(a_participant, &MailboxPanel::OpenFriendRequest);
}
bool ResOpenGuildRequest::TestConditions(Participant& a_participant) {
  return !IdOf(a_participant).empty() && Screens::TownHUD() && Result::TestConditions(a_participant);
}
bool ResOpenGuildRequest::RunResult(Participant& a_participant) {
  return OpenMailbox(a_participant, &MailboxPanel::OpenGuildRequest);
}

bool OpenSocialPanelResult::RunResult(Participant&) {
  switch (m_tabToOpen) {
    case TownHUDUI::SocialTab::Guild: {
      const bool hasGuild = QorvGuildManager::HasInstance() && QorvGuildManager::Instance()->LocalGuildInfo();
      return OpenScreen(hasGuild ? &QorvUISettings::GuildChatTID : &QorvUISettings::GuildSearchUITID);
    }
    case TownHUDUI::SocialTab::Mailbox: {
      FriendsUI* friends = OpenScreen<FriendsUI>(&QorvUISettings::FriendsUITID);
      if (friends) friends->MailboxTabClicked();
      return friends;
    }
    case TownHUDUI::SocialTab::Friends:
      return OpenScreen(&QorvUISettings::FriendsUITID);
  }
  return true;
}

bool ResOpenUI::TestConditions(Participant& a_participant) {
  return UIManager::HasInstance() && Result::TestConditions(a_participant);
}
bool ResOpenUI::RunResult(Participant&) {
  if (m_uiTid == IdOfScreen(&QorvUISettings::ArsenalUITID)) return ArsenalUI::OpenArsenalUI(true);
  return UIManager::HasInstance() && UIManager::Instance()->OpenUI(m_uiTid, false);
}

bool ResOpenGuildUI::TestConditions(Participant& a_participant) {
  return Screens::TownHUD() && Result::TestConditions(a_participant);
}
bool ResOpenGuildUI::RunResult(Participant&) {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->OpenSocial(TownHUDUI::SocialTab::Guild, true);
  return Screens::TownHUD();
}

bool ResOpenReadySafe::TestConditions(Participant& a_participant) {
  return Screens::TownHUD() && Result::TestConditions(a_participant);
}
bool ResOpenReadySafe::RunResult(Participant&) {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->ForceOpenNextSafe();
  return Screens::TownHUD();
}

}  // namespace qorv
