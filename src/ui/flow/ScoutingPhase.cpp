#include "ui/flow/ScoutingPhase.h"

#include <limits>
#include <utility>

#include "assets/AssetCacher.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/CombatPreloader.h"
#include "client/start/LoadTimer.h"
#include "client/town/TownClientManager.h"
#include "client/world/POIInfoView.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/Busy.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/town/TownData.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/CombatMode.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/PowerButtons.h"
#include "ui/flow/StartProgress.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

static void CloseMap() {
  if (Screens::IsMapOpen()) WorldMapClientManager::Instance()->CloseMap();
}

static RegionInstance* CurrentRegion() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map ? map->CurrentRegion() : nullptr;
}

// --- Points of interest ---

void ScoutingPhase::ScoutButtonClickedPVE(Ref<POINode> a_node) {
  GameInstance* game = Current::Game();
  if (m_loadingScouting || !game || !a_node || !a_node->TemplatePOIData()) return;
  const Ref<TownData> town = POIData::MakeTownData(a_node->TemplatePOIData(), game, true);
  if (!town) return;
  POIInfoView::SetPOINode(a_node);
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInFromCurrentLocation();
  LoadTimer::BeginTimingLoadEvent(LoadEvent::RegionPOI);
  LoadingScreen::Show();
  m_flow.Start(ScoutButtonClickedPVELoadingScreen(a_node, town));
}

Routine ScoutingPhase::ScoutButtonClickedPVELoadingScreen(Ref<POINode> a_node, Ref<TownData> a_town) {
  const Busy loading(m_loadingScouting);
  const Ref<PlayerData> player = PlayerData::Current();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (StartProgress::StayHomeIfReloaded(player)) co_return;
  CloseMap();
  if (a_node) GenerateSupplyRunLocations(*a_node, a_town);
}

// Returns the army that the point of interest requires; null: the player's army without changes.
static Ref<TownArmyList> ArmyFor(const POIData& a_layout, const MapPOIData* a_point, const RegionInstance* a_region) {
  const PlayerInstance* player = Current::Player();
  const Ref<TownArmyList> army = player ? player->Army() : nullptr;
  if (!army) return nullptr;
  if (const auto locked = a_layout.LockedCitizenIDs()) return New<TownArmyLockedList>(*army, *locked);
  if (!a_region || !a_point || !a_region->POIDictionary.contains(a_point->TemplateID()) || !a_point->Template()) {
    return nullptr;
  }
  const int32_t exhaustion = a_point->Template()->m_exhaustionTemplateID;
  if (!ExhaustionTemplateManager::Find(exhaustion) || !player->Data) return nullptr;
  return New<TownArmyExhaustionList>(army, exhaustion, *player->Data);
}

static Location SupplyRunLocation(const POINode& a_node, TownData& a_town) {
  const POIData& layout = *a_node.TemplatePOIData();
  const MapPOIData* point = a_node.POIData();
  const MapPOITemplate* type = point ? point->Template() : nullptr;
  const RegionInstance* region = CurrentRegion();

  Location location;
  location.Type = SUPPLYRUN;
  location.Name = a_town.TownName;
  location.Tier = layout.Level;
  location.Towers = a_town.GetActiveTowers();
  location.InitialGoo = layout.InitialEnergy();
  location.GooRechargeTime = layout.EnergyRechargeTime();
  location.InitialCombatTime = layout.InitialCombatTime();
  location.MinVictoryStars = layout.MinStarsForVictory();
  location.m_poiTemplate = a_node.Template();
  location.MapRegionId = type ? type->m_regionID : 0;
  location.PlayerBestTime = std::numeric_limits<int64_t>::max();
  if (region && point) {
    location.POITemplateId = region->POIDictionary.contains(point->TemplateID()) ? point->TemplateID() : 0;
    location.PlayerHighScore = region->GetPOIHighScore(point->TemplateID());
    location.PlayerBestTime = region->GetPOIBestTime(point->TemplateID());
  }
  location.TownArmyOverride = ArmyFor(layout, point, region);
  location.CinematicsEnabled =
      !(point && point->StartCinematicViewed() && point->EndCinematicViewed() && type && type->m_isFarmable);
  return location;
}

void ScoutingPhase::GenerateSupplyRunLocations(POINode& a_node, const Ref<TownData>& a_town) {
  CombatManager* combat = Current::Combat();
  if (!combat || !a_town || !a_node.TemplatePOIData()) return;
  combat->AttackPOI(a_node.Template(), a_town, SupplyRunLocation(a_node, *a_town), true, false, a_node.POIData());
}

void ScoutingPhase::ScoutEventClicked(Ref<POINode> a_node) {
  if (m_loadingScouting || !a_node || !a_node->POIData()) return;
  POIInfoView::SetPOINode(a_node);
  LoadTimer::BeginTimingLoadEvent(LoadEvent::RegionPOI);
  LoadingScreen::Show();
  m_flow.Start(ScoutButtonClickedEventLoadingScreen(a_node));
}

Routine ScoutingPhase::ScoutButtonClickedEventLoadingScreen(Ref<POINode> a_node) {
  const Busy loading(m_loadingScouting);
  const Ref<PlayerData> player = PlayerData::Current();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (StartProgress::StayHomeIfReloaded(player)) co_return;
  CloseMap();
  CombatManager* combat = Current::Combat();
  const RegionInstance* region = CurrentRegion();
  if (!combat || !region || !a_node || !a_node->POIData()) co_return;
  combat->AttackEventPOI(region->EventComponent, a_node->POIData()->TemplateID(), false);
}

// --- Towns of other players, and retries ---

void ScoutingPhase::SetPVPTown(Ref<TownData> a_town) {
  m_lastPvPTown = std::move(a_town);
  if (CombatManager* combat = Current::Combat()) combat->ClearPOI();
}

void ScoutingPhase::ClearPvPTown() {
  m_lastPvPTown = nullptr;
}

static Location PvPLocation(TownData& a_town) {
  Location location;
  location.Type = PVPTOWNS;
  location.Name = a_town.TownName;
  location.Tier = a_town.XP ? a_town.XP->Level() : 0;
  location.Towers = a_town.GetActiveTowers();
  if (const CombatRulesTemplate* rules = CombatRulesManager::Get().GetGenericRules()) {
    location.InitialGoo = rules->m_startingEnergy;
    location.GooRechargeTime = rules->m_energyRenewalDuration.ToFloat();
    location.MinVictoryStars = rules->m_minStarsForVictory;
    location.InitialCombatTime = rules->m_initialCombatDuration;
  }
  return location;
}

bool ScoutingPhase::RetryLastLocation(CombatMode a_mode) {
  CombatManager* combat = Current::Combat();
  if (!combat) return false;
  const Ref<TownData> pointTown = combat->LastPOI() ? combat->LastPOITown() : nullptr;
  if ((a_mode == CombatMode::SUPPLYRUN || a_mode == CombatMode::TUTORIAL) && pointTown) {
    pointTown->PrepareForRetry();
    CloseMap();
    combat->AttackPOI(combat->LastPOI(), pointTown, combat->LastCombatLocation(), true, true, nullptr);
    return true;
  }
  if (a_mode == CombatMode::SUPPLYRUN && combat->Quest) {
    combat->AttackQuestPOI(nullptr, 0);  // continues the current quest
    return true;
  }
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (a_mode == CombatMode::OWN_TOWN && bar) {
    bar->OwnTownAttackButtonClicked();
    return true;
  }
  if (a_mode == CombatMode::PVP_ATTACKER && m_lastPvPTown) {
    const Ref<TownData> town = m_lastPvPTown;
    if (TownClientManager* client = TownClientManager::Instance()) client->PreviewTown(town);
    Screens::Fight()->ShowTheCombatHUD(false);
    SetupScoutingPhase(PvPLocation(*town));
    return true;
  }
  return false;
}

// --- Scouting ---

void ScoutingPhase::CombatSelected(const Location& a_location) {
  FightScreens& fight = *Screens::Fight();
  fight.SetCombatLocation(a_location);
  fight.SetUpForCombat();
  if (CombatManager* combat = Current::Combat()) combat->CombatSelected(fight.CombatLocation());
  fight.RegisterCombatEvents();
  fight.ShowTheCombatHUD(false);
  SetupScoutingPhase(Location(fight.CombatLocation()));
}

CombatMode ScoutingPhase::GetCombatModeForLocation(const Location& a_location) {
  switch (a_location.Type) {
    case SUPPLYRUN:
    case QUEST:
    case TUTORIAL:
    case EVENT:
      return CombatMode::SUPPLYRUN;
    case PVPTOWNS:
      return CombatMode::PVP_ATTACKER;
    case OWNTOWN:
      return CombatMode::OWN_TOWN;
    default:
      return CombatMode::REPLAY;
  }
}

static void FillScoutingPools() {
  PrefillHelper::CacheAndPrefillAsync(GameSettings::Screens().GooGainTID(), 10, 10);
  PrefillHelper::CacheAndPrefillAsync(GameSettings::Screens().FloatyTxtTID(), 10, 10);
  if (TownClientManager* town = TownClientManager::Instance()) {
    PrefillHelper::CacheAndPrefillAsync(town->GroundMarkerPrefabTID(), 2, 3);
    PrefillHelper::CacheAndPrefillAsync(town->RangeMarkerPrefabTID(), 2, 3);
    town->LoadCombatPrefabs(&CombatPreloader::Instance());
  }
  PrefillHelper::CacheAndPrefillAsync(CitizenInstance::CITIZEN_ANALYZER_BASE_TID, 1, 0);
}

void ScoutingPhase::SetupScoutingPhase(const Location& a_location) {
  FillScoutingPools();

  const CombatMode mode = GetCombatModeForLocation(a_location);
  FightScreens& fight = *Screens::Fight();
  fight.SetCombatLocation(a_location);
  const Location& location = fight.CombatLocation();
  CombatHUDUI* hud = fight.CombatHUD();
  if (hud) {
    hud->SetLocationInfo(location);
    hud->SetCombatType(mode);
    hud->ChangeHUDMode(CombatHUDUI::HUDMode::SCOUTING);
    hud->SetupOpponentPanelInfo(location);
    hud->PrepareArmy();
  }
  const PlayerInstance* player = Current::Player();
  if (player && player->Data && player->Data->Analytics) player->Data->Analytics->StartScouting();
  if (CinematicHUDUI* film = fight.CinematicHUD()) {
    film->CopyLocation(location);
    if (location.Type == PVPTOWNS) {
      film->SetupOpponentPanelInfo(location);
      film->CreateCombatTimer();
      film->StartPreCombatTimer();
    }
  }

  if (location.IsPointOfInterest()) {
    CinematicStage::CinematicCompleteEvent.Remove(m_introEnds);
    const CombatManager* combat = Current::Combat();
    if (combat && combat->LocationHasIntroCinematic()) {
      m_introEnds = CinematicStage::CinematicCompleteEvent.Add(
          &m_flow, [this](CinematicResponse a_response) { HandleIntroCinematicComplete(a_response); });
    } else {
      IntroduceQuest();
    }
  }
  fight.ShowDefenseLevels(hud && hud->Owner().LocalScale().x > 0.5f);
}

void ScoutingPhase::HandleIntroCinematicComplete(CinematicResponse) {
  CinematicStage::CinematicCompleteEvent.Remove(m_introEnds);
  IntroduceQuest();
}

// Shows the dialog of the quest's citizen and queues the quest's tutorial.
void ScoutingPhase::IntroduceQuest() {
  m_flow.Start(CreateDialogPanelAfterGooTransitionComplete());
  const QuestTemplate* quest = Current::CombatQuest();
  if (Screens::Fight()->CombatLocation().Type != QUEST || !quest || quest->TutorialSequenceTID < 1) return;
  const auto tutorial = AssetCacher::Get().CacheAsset<TutorialSequence>(quest->TutorialSequenceTID);
  TutorialManager* tutorials = TutorialManager::HasInstance() ? TutorialManager::Instance() : nullptr;
  if (tutorial && tutorials && !tutorials->IsTutorialComplete(tutorial->ID())) tutorials->QueueTutorial(tutorial);
}

Routine ScoutingPhase::CreateDialogPanelAfterGooTransitionComplete() {
  co_await While([] { return LoadingScreen::IsShown(); });
  FightScreens& fight = *Screens::Fight();
  if (fight.CombatLocation().Type == QUEST) fight.OpenQuestTutorialDialog(Current::CombatQuest());
}

void ScoutingPhase::ExitWhileInScouting() {
  Screens::DeselectObject();
  CombatManager* combat = Current::Combat();
  if (combat) combat->ExitWhileInScouting();
  FightScreens& fight = *Screens::Fight();
  fight.HideCombatHUD();
  fight.DestroyCinematicHUD();
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  const Location& location = fight.CombatLocation();
  if (location.Type == SUPPLYRUN && !location.LoadedFromCSR && bar) bar->EnteringMapHUD();
  fight.LeaveCombatLocation();
  fight.UnRegisterCombatEvents();
  if (combat) {
    combat->Powers().ClearPowers();
    if (combat->m_combatEffects) combat->m_combatEffects->DestroyEffects();
  }
  if (BattleSquadPanel* army = fight.ArmyBar()) {
    army->SetInScoutingMode(false);
    army->EnableArmyBar();
  }
  Screens::Powers()->DeactivatePowerButtons();
}

}  // namespace qorv
