/*
 * Joins a player's data to the running game: the town, the world map and the requests for live
 * events. The constructor sets up the town, and PostConstructInit must follow, since it creates
 * the map and the event request manager that later methods work with. After that the class applies
 * level gains, keeps building and wall limits, records results at points of interest and passes
 * mission events on to the live events. Lasting changes go into Data; methods that need the
 * server's help send an action or ask the event request manager.
 */
#include "simulation/player/PlayerInstance.h"

#include <algorithm>
#include <map>

#include <fmt/format.h>

#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/math/CutToInt32.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/MapActions.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/ConvertDataUtility.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/PlayerSetUpPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TutorialPort.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/buildings/PlayerTownBuildingData.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/QorvEventRequestManager.h"
#include "storage/LocalData.h"

namespace qorv {

QORV_DESCRIBE(PlayerInstance) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& PlayerInstance::SubSys = LogSubSystem::Create("PlayerInstance", LogLevel::All);

// a_data is moved into the member before the body runs, so the body has to use Data. It must not
// be null.
PlayerInstance::PlayerInstance(Ref<PlayerData> a_data, GameInstance* a_game, std::string a_playerHandleID)
    : Game(a_game), Data(std::move(a_data)), PlayerHandleID(std::move(a_playerHandleID)) {
  // A player may have no town data. Town then stays null: TownLevel returns 0 and
  // PostConstructInit leaves out the town part, but the methods for building and wall limits
  // require a town.
  if (!Data->Town) return;
  Town = New<TownInstance>(Data->Town, Game);
  Data->Town->Grid->CreateGrid(*Data->Town);
  Game->UnitGrid->InitUnitGrid(*Data->Town);
}
PlayerInstance::~PlayerInstance() {
  // Stops the listeners before the manager goes away. It does nothing if the player was never
  // initialized or the listeners were not started.
  CancelAllQorvEventSyncListeners();
}

// Returns false if a step throws an exception. The order matters: town and map are ready before
// the client is given the player, and the event manager comes last. Until it exists, the methods
// for live events do nothing.
bool PlayerInstance::PostConstructInit() {
  // Used for both the lookup and the map, so the points of interest added at this stage belong to
  // this one controller.
  constexpr int32_t c_firstController = 1;
  try {
    if (Town) {
      Town->PostConstructInit();
      Town->Resize(TownData::c_maxTownTileWidth, TownData::c_maxTownTileHeight);
      CheckQuests();
    }
    // Fills the gap when the record holds no exhaustion data, before the client is given the
    // player.
    if (!Data->PlayerExhaustionData) Data->PlayerExhaustionData = New<PlayerExhaustionData>();
    Map = New<WorldMapInstance>(Data->MapData->RegionsData);
    Map->AddPeriodicPOIs(c_firstController,
                         Data->Challenges->m_limitedTimePOIData->GetActivePOIsForController(c_firstController));

    PlayerSetUpPort& client = PlayerSetUpPort::Get();
    client.InitializePlayer(*this);
    // Records the state at login. It is not updated in this method when the tutorial is finished
    // later.
    m_completedTutorialOnLogin = ScreensPort::Get().FinalInitialTutorialComplete();
    ConvertDataUtility::ConvertPNData();
    Data->Info->PurchaseStorage->LoadStorageToMailbox();
    // Offer screens list new items. Those in the mailbox must only be opened there.
    for (const Ref<StorageItem>& item : Data->Info->PurchaseStorage->GetNewItems()) item->m_isNew = false;
    // The player can be initialized without a currency manager; the ledger is then simply not set
    // up.
    if (QorvCurrencyManager* currencies = QorvCurrencyManager::Instance()) currencies->InitializeCurrencies(*Data);
    client.SetChatLastOpenTime(*Data->Info);
    // The next line replaces the manager. If this method runs a second time, the listeners of the
    // earlier manager would otherwise not be cancelled.
    CancelAllQorvEventSyncListeners();
    // Created even if the player has no access to live events yet, so that UnlockQorvEvents can
    // start the listeners later without further setup.
    m_eventRequestManager = New<QorvEventRequestManager>();
    if (Data->QorvEventData && Data->QorvEventData->m_hasAccess) {
      LocalData* local = ClientPort::Get().LocalDataContainer();
      // The local copy receives the events from the record before the listeners start.
      if (local) local->OnSyncEventData(Data->QorvEventData->m_events);
      StartAllQorvEventSyncListeners();
    }
    return true;
  } catch (const std::exception& error) {
    // The exception goes no further than the log, and the caller learns of it just through false.
    // Steps completed before it are not undone.
    log::Final(SubSys.Error() + "Cannot initialize the player: " + LogText(error));
    return false;
  }
}

void PlayerInstance::CheckQuests() {
  for (const Ref<CitizenData>& citizen : Data->Town->AllCitizens) {
    // Ids below 1 are not looked up. An id whose template no longer exists is cleared before the
    // search below, so the citizen does not enter it with a quest that cannot be found.
    if (citizen->CurrentQuestID >= 1 && !QuestManager::Get().GetQuestTemplate(citizen->CurrentQuestID)) {
      citizen->ClearCurrentQuest();
    }
    if (Data->Challenges) citizen->CheckForNewQuest(*Game);
  }
}

int32_t PlayerInstance::TownLevel() const {
  return Town ? Town->TownLevel() : 0;
}
TownArmyList* PlayerInstance::Army() const {
  // Can be called while Data or its Info is null, as can GoldBalance; both then return an empty
  // result.
  return Data && Data->Info ? Data->Info->Army.Get() : nullptr;
}

int32_t PlayerInstance::GoldBalance() const {
  // This is the balance including pending changes and payments, not the stored one.
  return Data && Data->Info ? Data->Info->GetResourceBalance(Enums::RTYPE::GOLD) : 0;
}

// --- Building limits ---

int32_t PlayerInstance::GetMaxBuildingCount(int32_t a_buildingTemplateID) const {
  // Asking does not create an entry. A building without one has a limit of 0.
  const PlayerTownBuildingData* building = Town->Data->GetPlayerTownBuildingData(a_buildingTemplateID);
  return building ? building->MaxInstances() : 0;
}

void PlayerInstance::IncrementMaxBuildingCount(int32_t a_buildingTemplateID, int32_t a_increase) {
  // The amount is added to the present limit and does not replace it. The entry is created on the
  // first increase.
  Town->Data->GetOrCreatePlayerTownBuildingData(a_buildingTemplateID).IncreaseMaxInstanceCount(a_increase);
}

void PlayerInstance::UnlockBuildingAppearance(int32_t a_buildingTemplateID, int32_t a_appearanceTemplateID) {
  // An appearance can be unlocked for a building that has no entry yet; the entry is created for
  // it.
  Town->Data->GetOrCreatePlayerTownBuildingData(a_buildingTemplateID).UnlockAppearance(a_appearanceTemplateID);
}

bool PlayerInstance::IsBuildingAppearanceUnlocked(int32_t a_buildingTemplateID, int32_t a_appearanceTemplateID) const {
  const PlayerTownBuildingData* building = Town->Data->GetPlayerTownBuildingData(a_buildingTemplateID);
  // A building without an entry has no unlocked appearance, and the question does not create one.
  return building && building->IsAppearanceUnlocked(a_appearanceTemplateID);
}

void PlayerInstance::IncreaseMaxWallCount(WallType a_shape, int32_t a_count) {
  if (a_shape == WallType::NotAWall) return;
  // There are two limits: gates have their own, and all other wall shapes share the second one.
  int32_t& count = a_shape == WallType::Gate ? Town->Data->MaxTownGates : Town->Data->MaxTownWalls;
  // Negative counts are treated as 0, so the limit cannot fall. The sum is formed in 64 bits
  // because, for example, 2147483640 + 20 no longer fits into an int32.
  count = CutToInt32(int64_t{count} + std::max(a_count, 0));
}

int32_t PlayerInstance::GetMaxWallCount(WallType a_shape) const {
  // Uses the same split as IncreaseMaxWallCount; the two must be changed together.
  if (a_shape == WallType::NotAWall) return 0;
  return a_shape == WallType::Gate ? Town->Data->MaxTownGates : Town->Data->MaxTownWalls;
}

void PlayerInstance::MarkQuestComplete(const QuestTemplate& a_quest) {
  // The id is appended without a search for an earlier entry.
  Data->Challenges->m_completedQuests.push_back(a_quest.TemplateID);
}

// Grants the gains of the levels after a_startingLevel up to and including a_endingLevel. From 3
// to 5 that is levels 4 and 5, as the gains of level 3 belong to the step before. Reward tokens
// are given level by level, while slots, walls, gates and building limits are summed up and
// applied once after the loop.
void PlayerInstance::UpdatePlayerDataForLevels(int32_t a_startingLevel, int32_t a_endingLevel) {
  const TownDataManager& levels = TownDataManager::Get();
  // The starting level is not compared with the unlock level, so later level gains come here
  // again. UnlockQorvEvents then returns at once because access has already been granted.
  if (a_startingLevel < a_endingLevel && levels.EventsUnlockLevel() <= a_endingLevel) UnlockQorvEvents();
  TownInstance& town = *Game->PlayerTown;
  int32_t slots = 0;
  int32_t walls = 0;
  int32_t gates = 0;
  std::vector<std::pair<int32_t, int32_t>> buildings;  // template id and additional count, in order of first occurrence
  for (int32_t level = a_startingLevel + 1; level <= a_endingLevel; ++level) {
    // Each level gets its own info and transaction number, so its token rewards can be told apart
    // from those of the next level.
    const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
    info->transactionReferenceNumber = GenerateTransactionID();
    info->gameDetails = fmt::format("Level Town from:{} to:{}", level - 1, level);
    const TownDataTemplate* gains = levels.FindTownData(level);
    // A level without data is skipped, and the levels after it still count.
    if (!gains) continue;
    // Negative values in the template count as 0 and cannot reduce what other levels add.
    slots += std::max(gains->m_additionalDefenseSlots, 0);
    walls += std::max(gains->m_additionalWallPieces, 0);
    gates += std::max(gains->m_additionalGatePieces, 0);
    for (const auto& building : gains->m_buildingTemplateDatas) {
      // Collects one entry for each building. If level 4 adds 1 and level 5 adds 2 of the same
      // building, its entry becomes 3 and the limit is raised in one call. Despite its name,
      // BuildingTemplateIndex is used as this count.
      const auto known =
          std::ranges::find(buildings, building->BuildingTemplateId, &std::pair<int32_t, int32_t>::first);
      if (known == buildings.end()) {
        buildings.emplace_back(building->BuildingTemplateId, building->BuildingTemplateIndex);
      } else {
        known->second += building->BuildingTemplateIndex;
      }
    }
    for (const int32_t id : gains->m_citizensAdded) town.ModifyCitizenRewardTokens(id, 1, info.Get(), true);
    for (const int32_t id : gains->m_towersAdded) town.ModifyDefenseTowerRewardTokens(id, 1, info.Get());
    // This value is a total and replaces the previous one, so the highest level with data decides.
    // The other gains are increments.
    town.Data->MaxActiveCitizens = gains->m_maxActiveCitizens;
  }
  // Has to follow the loop, which sets the new maximum of active citizens.
  town.RefreshActiveCitizens(true);
  town.UpdateTowerDeploymentAreaLevel(a_endingLevel);
  if (slots > 0) town.ExpandTowerSlots(slots);
  for (const auto& [id, count] : buildings) IncrementMaxBuildingCount(id, count);
  // Straight stands here for all walls that are not gates, since they share one limit.
  if (walls > 0) IncreaseMaxWallCount(WallType::Straight, walls);
  if (gates > 0) IncreaseMaxWallCount(WallType::Gate, gates);

  const TownDataTemplate* before = levels.FindTownData(a_startingLevel);
  const TownDataTemplate* after = levels.FindTownData(a_endingLevel);
  // Quests are activated just on the step from none displayed to some, for instance from 0 at
  // level 4 to 3 at level 5. If the starting level already displays quests, or one of the two
  // levels has no data, nothing happens here.
  if (before && after && before->m_maxQuestsDisplayed == 0 && after->m_maxQuestsDisplayed != 0) {
    town.ActivateCitizenQuests();
  }
}

// --- Points of interest ---

static PeriodicPOIControllerTemplate* ControllerOf(const MapPOITemplate& a_template) {
  // The group id in the template is the link to the controller. The result can be null, and both
  // callers check it.
  return WorldMapManager::Get().GetPeriodicPOIControllerByGroupID(a_template.m_periodicPOIControllerGroupID);
}

void PlayerInstance::HandlePOICompletion(int32_t a_starsAwarded, int32_t a_bestTime, int32_t a_poiID, int32_t,
                                         bool a_victory) {
  const MapPOITemplate* poi = WorldMapManager::Get().GetPOITemplate(a_poiID);
  // The periodic state is brought up to date before the world map is notified. A point of interest
  // that is unknown or not periodic skips this step but is still reported to the map.
  if (poi && IsActivePeriodicPOI(*poi)) UpdatePeriodicPOICompletionState(*poi, a_victory);
  WorldMapPort::Get().HandlePOICompletion(a_starsAwarded, a_bestTime, a_poiID, a_victory);
}

bool PlayerInstance::IsActivePeriodicPOI(const MapPOITemplate& a_template) const {
  const PeriodicPOIControllerTemplate* controller = ControllerOf(a_template);
  // Having a controller is not enough: the challenges must also list this point of interest as
  // active for it.
  return controller && Data->Challenges->IsActivePeriodicPOI(*controller, a_template.m_templateID);
}

// Updates the saved challenges first, then the map, then the server. It runs for defeats too, with
// a_victory telling them apart. Map must exist, so PostConstructInit has to come first.
void PlayerInstance::UpdatePeriodicPOICompletionState(const MapPOITemplate& a_template, bool a_victory) {
  const PeriodicPOIControllerTemplate* controller = ControllerOf(a_template);
  if (!controller) return;
  Data->Challenges->m_limitedTimePOIData->UpdatePeriodicPOICompletionState(*controller, a_template.m_templateID,
                                                                           a_victory);
  Map->UpdatePeriodicPOICompletionState(a_template.m_templateID);
  const auto action = New<UpdatePeriodicPOICompletionStateAction>();
  action->m_poiID = a_template.m_templateID;
  action->m_victory = a_victory;
  ServerActionManager::SendAction(action);
}

// --- Live events ---

void PlayerInstance::HandleQorvEventMissionEvent(ServerShared::EventParticipant& a_event) {
  // Events that arrive before the player has access, or before the final initial tutorial is
  // complete, are dropped and not kept for later.
  if (!Data || !Data->QorvEventData || !Data->QorvEventData->m_hasAccess) return;
  if (!Data->Challenges || !Data->Challenges->HasCompletedTutorial(TutorialPort::Get().FinalInitialTutorialID()))
    return;
  // The update carries the player and the server's time in and the need for a sync out. Events
  // that do not require a sync cause no request.
  QorvEventUpdateData update(Data, TimeUtility::Server());
  Data->QorvEventData->HandleMissionEvent(update, a_event);
  if (update.RequiresSync) RequestMissionEventSync();
}

void PlayerInstance::UnlockQorvEvents() {
  // The exchange grants access and returns the old value, so the listeners are started just on the
  // first unlock. Without event data nothing is granted.
  if (!Data->QorvEventData || std::exchange(Data->QorvEventData->m_hasAccess, true)) return;
  StartAllQorvEventSyncListeners();
}

void PlayerInstance::StartAllQorvEventSyncListeners() {
  // If the manager does not exist yet, nothing starts now. Access is already noted in the data by
  // then, and PostConstructInit starts the listeners when it finds it.
  if (m_eventRequestManager) m_eventRequestManager->StartAllQorvEventSyncListeners(Data);
}
void PlayerInstance::CancelAllQorvEventSyncListeners() {
  // The manager is asked first whether it has started, which makes repeated calls harmless, as
  // from PostConstructInit and the destructor.
  if (m_eventRequestManager && m_eventRequestManager->IsStarted()) {
    m_eventRequestManager->CancelAllQorvEventSyncListeners();
  }
}
void PlayerInstance::RequestMissionEventSync() {
  // Hands the wish for a sync to the manager, which decides about sending; nothing is sent from
  // here directly.
  if (m_eventRequestManager) m_eventRequestManager->RegisterMissionEventSyncRequest();
}
void PlayerInstance::PauseEventSyncRequests() {
  if (m_eventRequestManager) m_eventRequestManager->PauseEventRequests();
}
void PlayerInstance::ResumeEventSyncRequests() {
  if (m_eventRequestManager) m_eventRequestManager->ResumeEventRequests();
}
void PlayerInstance::CSRRequestForceEventActive(int32_t a_eventTemplateID, int32_t a_activeTimeInMin,
                                                int32_t a_graceTimeInMin) {
  // Both times are passed on in minutes, unchanged. Without a manager the request is dropped and
  // the caller is not told.
  if (!m_eventRequestManager) return;
  m_eventRequestManager->CSRRequestForceEventActive(a_eventTemplateID, a_activeTimeInMin, a_graceTimeInMin);
}
void PlayerInstance::CSRRequestModifyEventActiveTime(int32_t a_eventTemplateID, int32_t a_activeTimeInMin,
                                                     int32_t a_graceTimeInMin) {
  if (!m_eventRequestManager) return;
  m_eventRequestManager->CSRRequestModifyEventActiveTime(a_eventTemplateID, a_activeTimeInMin, a_graceTimeInMin);
}
void PlayerInstance::CSRForceDecreaseStartTime(int32_t a_eventTemplateID, int32_t a_days) {
  // Counts in days, unlike the two requests above, and is dropped in the same way when there is no
  // manager.
  if (m_eventRequestManager) m_eventRequestManager->CSRForceDecreaseStartTime(a_eventTemplateID, a_days);
}

}  // namespace qorv
