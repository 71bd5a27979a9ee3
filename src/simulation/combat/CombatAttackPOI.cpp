// CombatManager: attacks on points of interest, which are on region maps, in quests and in live events.
#include "net/server_actions/MapActions.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/CameraPort.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventMapComponentInstance.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

POITemplate* CombatManager::LastPOI() const {
  return m_lastPOI.Get();
}
POIData* CombatManager::LastPOIData() const {
  return m_lastPOI ? m_lastPOI->POIData() : nullptr;
}
TownData* CombatManager::LastPOITown() const {
  return m_lastPOITown.Get();
}
MapPOIData* CombatManager::LastMapPOIData() const {
  return m_lastMapPOIData.Get();
}
void CombatManager::ClearPOI() {
  m_lastPOI = nullptr;
  m_lastPOITown = nullptr;
  m_lastMapPOIData = nullptr;
}

bool CombatManager::IsActivePeriodicPOI(const Location& a_loc) const {
  const MapPOITemplate* point = WorldMapManager::Get().GetPOITemplate(a_loc.POITemplateId);
  return point && a_loc.Type != QUEST && Game->Player && Game->Player->IsActivePeriodicPOI(*point);
}

void CombatManager::AttackPOI(Ref<POITemplate> a_poiTemplate, Ref<TownData> a_townData, Location a_location,
                              bool /*a_cinematicsEnabled*/, bool a_isRetry, Ref<MapPOIData> a_poiData) {
  Runnable::Run(AttackPOICR(this, std::move(a_poiTemplate), std::move(a_townData), std::move(a_location), a_isRetry,
                            std::move(a_poiData)),
                "AttackPOICR");
}

Routine CombatManager::AttackPOICR(Ref<CombatManager> a_self, Ref<POITemplate> a_poiTemplate, Ref<TownData> a_townData,
                                   Location a_location, bool a_isRetry, Ref<MapPOIData> a_poiData) {
  GameInstance& game = *a_self->Game;
  game.Input->ResetUnitIDs();
  a_self->m_lastPOI = a_poiTemplate;
  a_self->m_lastPOITown = a_townData;
  a_self->m_lastMapPOIData = a_poiData;
  TownViewPort::Get().SetMode(TownMode::SupplyRun);
  TownInstance::LoadNewTown(game, a_townData);
  while (TownViewPort::Get().IsLoadingTown()) co_await NextFrame();
  // False if the player's data was reloaded in the meantime, which returns the player to the home town.
  const auto isThere = [a_self, a_townData] { return a_self->Game->CurrentTown->Data == a_townData; };
  if (!isThere()) co_return;

  a_self->SetLocation(a_location);
  const Ref<POIData> poi = a_poiTemplate->POIData();
  CinematicPort& cinematics = CinematicPort::Get();
  if (poi->HasAnyCinematics() && a_self->CinematicsEnabled()) cinematics.PreloadHud();
  if (game.PlayerTown) {
    for (const Ref<POILockedCitizenData>& lent : poi->m_lockedUnits) lent->GrantLockedCitizen(*game.PlayerTown);
  }

  CombatHudPort& hud = CombatHudPort::Get();
  ScreensPort::Get().HideTownNameForCombat();
  hud.ShowHud(false);
  const bool playsIntro = a_self->CinematicsEnabled() && cinematics.IsAvailable(poi->m_introCinematic) &&
                          (!a_poiData || a_poiData->ShouldShowCinematic(false));
  a_self->m_playsIntro = playsIntro;
  hud.SetVisible(!playsIntro);
  if (!playsIntro) {
    CameraPort::Get().ZoomInToCurrentLocation();
    hud.InitEnergyBar();
  }
  CameraPort::Get().EnableSkybox(false);

  const bool isQuest = a_location.Type == QUEST;
  if (playsIntro) {
    const std::function<void()> play = [a_self, poi, isThere] {
      if (!isThere()) return;
      const CinematicHandler onComplete = [a_self](CinematicResponse a_response) {
        a_self->OnIntroCinematicComplete(a_response);
      };
      a_self->PlayCinematic(poi->m_introCinematic, *poi, onComplete, false, false);
    };
    Runnable::Run(WaitForCinematicUIToLoadThenAnimateAway(isQuest, a_isRetry, play), "WaitForCinematicToLoad");
    if (a_poiData && a_self->Player()) {
      POICinematicViewedAction::UpdateCinematicViewedState(*a_self->Player(), a_poiData->TemplateID(), false);
    }
  } else {
    if (!a_isRetry) ScreensPort::Get().EndLoadTimer(isQuest ? "QuestPOI" : "RegionPOI");
    ScreensPort::Get().ShowLoadingScreen(false);
    hud.SetVisible(true);
  }
  hud.SetupScoutingPhase(a_location);
}

// Returns null if the content has no point of interest with that name.
static POITemplate* FindPoint(const std::string& a_name) {
  const GameDataContainer* settings = GameDataContainer::Instance();
  const auto list = settings ? As<POIInfoListTemplate>(settings->POIInfoListTemplate()) : nullptr;
  return list ? list->GetPOIInfo(a_name) : nullptr;
}

static Location LocationOf(Location::LOCATIONTYPE a_type, POITemplate& a_point, TownData& a_town) {
  const POIData& poi = *a_point.POIData();
  Location location;
  location.Type = a_type;
  location.Name = a_town.TownName;
  location.Tier = a_town.XP->Level();
  location.m_poiTemplate = &a_point;
  location.Towers = a_town.GetActiveTowers();
  location.InitialGoo = poi.InitialEnergy();
  location.GooRechargeTime = poi.EnergyRechargeTime();
  location.InitialCombatTime = poi.InitialCombatTime();
  location.MinVictoryStars = poi.MinStarsForVictory();
  location.CinematicsEnabled = true;
  return location;
}

void CombatManager::AttackQuestPOI(Ref<QuestTemplate> a_quest, int32_t a_lockCitizenID) {
  if (a_quest) Quest = a_quest;  // null: attacks the last quest again
  const Ref<POITemplate> point = Quest ? FindPoint(Quest->POI) : nullptr;
  if (!point) return;
  POIData& poi = *point->POIData();
  if (poi.LayoutData) poi.LayoutData->PostLoad();
  const Ref<TownData> town = POIData::MakeTownData(&poi, Game, true);
  Location location = LocationOf(QUEST, *point, *town);
  location.POITemplateId = Quest->TemplateID;
  location.MapRegionId = -1;
  if (const TownArmyList* army = Game->Player ? Game->Player->Army() : nullptr) {
    location.TownArmyOverride = New<TownArmyLockedList>(*army, a_lockCitizenID);
  }
  AttackPOI(point, town, location, true, false, nullptr);
}

void CombatManager::AttackEventPOI(Ref<QorvEventMapComponentInstance> a_map, int32_t a_poiTemplateID,
                                   bool a_isFromCSR) {
  EventMapComponentInstance = a_map;
  const MapPOIData* mapPoint = a_map ? a_map->LookupPOIByID(a_poiTemplateID) : nullptr;
  const MapPOITemplate* mapTemplate = mapPoint ? mapPoint->Template() : nullptr;
  const Ref<POITemplate> point = mapTemplate ? FindPoint(mapTemplate->m_poiLocation) : nullptr;
  if (!point) return;
  POIData& poi = *point->POIData();
  if (poi.LayoutData) poi.LayoutData->PostLoad();
  if (WorldMapPort::Get().IsOpen()) {
    WorldMapPort::Get().Close();
    CameraPort::Get().ResetToDefaults();
    CameraPort::Get().ZoomInToDefaultLocation();
  }
  const Ref<TownData> town = POIData::MakeTownData(&poi, Game, true);
  Location location = LocationOf(EVENT, *point, *town);
  location.POITemplateId = mapTemplate->m_templateID;
  location.MapRegionId = mapTemplate->m_regionID;
  location.LoadedFromCSR = a_isFromCSR;
  const TownArmyList* army = Game->Player ? Game->Player->Army() : nullptr;
  if (const auto locked = poi.LockedCitizenIDs(); locked && army) {
    location.TownArmyOverride = New<TownArmyLockedList>(*army, *locked);
  }
  AttackPOI(point, town, location, true, false, nullptr);
}

}  // namespace qorv
