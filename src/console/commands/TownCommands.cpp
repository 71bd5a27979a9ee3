#include "console/commands/TownCommands.h"

#include <algorithm>

#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "console/commands/SafeCommands.h"
#include "console/commands/StoreCommands.h"
#include "foundation/text/Fill.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalRequests.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/QuestPrompt.h"

namespace qorv {

QORV_DESCRIBE(TownCommands) {
  Command(type, "ModifyLocalName", &Self::ModifyLocalName, "ModifyLocalName <name>").Parameter("a_name");
  Command(type, "ResetCitizens", &Self::ResetCitizens);
  Command(type, "AddCitizen", &Self::AddCitizen, "AddCitizen <template id>").Parameter("a_id", 1);
  Command(type, "AddDefenseTower", &Self::AddDefenseTower, "AddDefenseTower <tower data template id>")
      .Parameter("a_id", 1);
  Command(type, "AddCitizenRewardTokens", &Self::AddCitizenRewardTokens,
          "AddCitizenRewardTokens <citizenID> <amount> <addToWorld>")
      .Parameter("a_citizenID", 1)
      .Parameter("a_amount", 1)
      .Parameter("a_addToWorld", true);
  Command(type, "CompleteQuest", &Self::CompleteQuest,
          "CompleteQuest <citizenID> - marks a quest as complete but uncollected")
      .Parameter("a_citizenID", 1);
  Command(type, "ResetQuests", &Self::ResetQuests,
          "ResetQuests <citizenID> - sets all quests for this citizen as incomplete")
      .Parameter("a_citizenID", 1);
  Command(type, "RemoveCitizen", &Self::RemoveCitizen, "RemoveCitizen <citizenID>").Parameter("a_citizenID", 1);
  Command(type, "AddDefenseRewardTokens", &Self::AddDefenseRewardTokens,
          "AddDefenseRewardTokens <tower data template ID> <amount>")
      .Parameter("a_towerID", 1)
      .Parameter("a_amount", 1);
  Command(type, "RemoveDefenseTower", &Self::RemoveDefenseTower, "RemoveDefenseTower <tower data template ID>")
      .Parameter("a_towerID");
  Command(type, "ListDefenseTowers", &Self::ListDefenseTowers, "ListDefenseTowers");
  Command(type, "AddCrystal", &Self::AddCrystal, "AddCrystal <AttributeGeneratorID> <Count>")
      .Parameter("a_id", 1)
      .Parameter("a_count", 1);
  Command(type, "AddFactionCrystals", &Self::AddFactionCrystals, "AddFactionCrystals <faction:0-4>").Parameter("a_id");
  Command(type, "AddAllCitizens", &Self::AddAllCitizens, "AddAllCitizens <amount> <disableDMOffers>")
      .Parameter("a_amount", 1)
      .Parameter("a_disableDMOffers", true);
  Command(type, "SetUnitLevel", &Self::SetUnitLevel, "SetUnitLevel <TID> <Level>")
      .Parameter("a_templateID")
      .Parameter("a_level");
  Command(type, "AddAllTowers", &Self::AddAllTowers, "AddAllTowers <tokenAmount> <disableDMOffers>")
      .Parameter("a_amount", 1)
      .Parameter("a_disableDMOffers", true);
  Command(type, "SetMaxGoonLevel", &Self::SetMaxGoonLevel, "SetMaxGoonLevel <id> (-1 for all goons)")
      .Parameter("a_citizenTemplateID")
      .Parameter("a_disableDMOffers");
  Command(type, "SetMaxTowerLevel", &Self::SetMaxTowerLevel, "SetMaxTowerLevel <id> (-1 for all towers)")
      .Parameter("a_towerId")
      .Parameter("a_disableDMOffers");
  Command(type, "SellAllCrystals", &Self::SellAllCrystals);
}

void TownCommands::ModifyLocalName(const std::string& a_name) {
  ConsoleGame::PlayerTown().Data->TownName = a_name;
  Ref(WorldRegionTownNameHUDUI::Instance())->TownNameplate()->SyncDisplayToPlayerTownName();
}

// --- Tokens ---

// Limits the change so that the player has between 0 and a_most tokens afterwards.
static int32_t TokensToAdd(int32_t a_asked, int64_t a_most, int32_t a_owned) {
  return static_cast<int32_t>(std::max<int64_t>(std::min<int64_t>(a_asked, a_most - a_owned), -a_owned));
}

static int32_t Overflow(const LevelInfoManager& a_levels, Enums::RARITY a_rarity) {
  const RarityInfoTemplate* info = a_levels.GetInfoForRarity(a_rarity);
  return info ? info->m_overflowAmount : 0;
}

void TownCommands::AddCitizenRewardTokens(int32_t a_citizenID, int32_t a_amount, bool a_addToWorld) {
  TownInstance& town = ConsoleGame::PlayerTown();
  const LevelInfoManager& levels = LevelInfoManager::Get();
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_citizenID);
  const CitizenData* owned = town.Data->GetCitizenDataByID(a_citizenID);
  const int32_t cost = levels.GetCitizenTokenCostToMax(unit->Rarity, owned ? owned->Level() : 1);
  const int64_t most = int64_t{std::max(cost, 0)} + Overflow(levels, unit->Rarity);
  if (!unit->IsResourceObject()) return CSR::Error(Fill("Invalid Citizen ID:{0}", a_citizenID));

  const auto action = New<CSRSyncCitizenTokensAction>();
  action->m_citizenID = a_citizenID;
  action->m_amount = TokensToAdd(a_amount, most, owned ? owned->RewardTokens() : 0);
  ConsoleGame::Send(action);
  town.ModifyCitizenRewardTokens(a_citizenID, action->m_amount,
                                 ConsoleGame::CreatePurchaseInfo("Csr", "CSR AddCitizenRewardTokens").Get(),
                                 a_addToWorld);
  TellMissions({TownOfPlayer()}, ToldTo::Missions);
}

void TownCommands::AddDefenseRewardTokens(int32_t a_towerID, int32_t a_amount) {
  const LevelInfoManager& levels = LevelInfoManager::Get();
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_towerID);
  const DefenseTowerUnitData* owned = ConsoleGame::PlayerTown().Data->GetTowerDataByID(a_towerID);
  const int32_t cost = levels.GetTowerTokenCostToMax(tower->m_rarity, owned ? owned->Level : 1);
  const int64_t most = int64_t{cost} + Overflow(levels, tower->m_rarity);
  if (!tower->IsResourceObject()) return CSR::Error(Fill("Invalid Tower ID:{0}", a_towerID));

  const auto action = New<CSRSyncDefenseTokensAction>();
  action->m_towerID = a_towerID;
  action->m_amount = TokensToAdd(a_amount, most, owned ? owned->UpgradeTokens : 0);
  ConsoleGame::Send(action);
  ConsoleGame::CurrentTown().ModifyDefenseTowerRewardTokens(
      a_towerID, action->m_amount, ConsoleGame::CreatePurchaseInfo("Csr", "CSR AddDefenseRewardTokens").Get());
  TellMissions({TownOfPlayer()}, ToldTo::Missions);
}

void TownCommands::AddAllCitizens(int32_t a_amount, bool a_disableDMOffers) {
  TownInstance& town = ConsoleGame::PlayerTown();
  StoreCommands::EnableDMPopups(!a_disableDMOffers);
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    if (unit->IsCitizen) AddCitizenRewardTokens(unit->UnitTemplateID, a_amount, false);
  }
  town.RefreshActiveCitizens(false);
}

void TownCommands::AddAllTowers(int32_t a_amount, bool a_disableDMOffers) {
  ConsoleGame::PlayerTown();
  StoreCommands::EnableDMPopups(!a_disableDMOffers);
  for (const Ref<TowerDataTemplate>& tower : BuildingManager::Get().GetTowers()) {
    if (tower->m_lootLevel >= 0) AddDefenseRewardTokens(tower->TemplateID, a_amount);
  }
}

// --- Maximum levels ---

static void MaxCitizenLevel(int32_t a_citizenId) {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_citizenId);
  if (!unit) return;
  TownInstance& town = ConsoleGame::CurrentTown();
  const TownInstance& home = ConsoleGame::PlayerTown();
  const CitizenData* owned = home.Data->GetCitizenDataByID(a_citizenId);
  const int32_t highest = unit->GetMaxLevel();
  const bool rises = (owned || &town == &home) && (owned ? owned->Level() : 1) < highest;
  if (rises) {  // sent first, since the call below may add a new unit to the army and report that to the server
    const auto action = New<CSRLevelCitizenMaxAction>();
    action->m_citizenTemplateID = a_citizenId;
    ConsoleGame::Send(action);
  }
  town.ModifyCitizenRewardTokens(a_citizenId, 1,
                                 ConsoleGame::CreatePurchaseInfo("Csr", "CSR AddCitizenRewardTokens").Get(), true);
  if (rises) home.Data->GetCitizenDataByID(a_citizenId)->SetLevel(highest, ConsoleGame::Game());
}
void TownCommands::SetMaxGoonLevel(int32_t a_citizenTemplateID, bool a_disableDMOffers) {
  StoreCommands::EnableDMPopups(!a_disableDMOffers);
  if (a_citizenTemplateID != -1) return MaxCitizenLevel(a_citizenTemplateID);
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    if (unit->IsCitizen) MaxCitizenLevel(unit->UnitTemplateID);
  }
}

static void MaxTowerLevel(int32_t a_towerId) {
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_towerId);
  if (!tower || !tower->IsResourceObject()) return;
  ConsoleGame::CurrentTown().ModifyDefenseTowerRewardTokens(
      a_towerId, 1, ConsoleGame::CreatePurchaseInfo("Csr", "CSR AddDefenseRewardTokens").Get());
  DefenseTowerUnitData* owned = ConsoleGame::PlayerTown().Data->GetTowerDataByID(a_towerId);
  const int32_t highest = tower->GetMaxLevel();
  if (!owned || owned->Level >= highest) return;
  owned->Level = highest;
  const auto action = New<CSRLevelTowerMaxAction>();
  action->m_towerTemplateID = a_towerId;
  ConsoleGame::Send(action);
}
void TownCommands::SetMaxTowerLevel(int32_t a_towerId, bool a_disableDMOffers) {
  StoreCommands::EnableDMPopups(!a_disableDMOffers);
  if (a_towerId != -1) return MaxTowerLevel(a_towerId);
  for (const Ref<TowerDataTemplate>& tower : BuildingManager::Get().GetTowers()) {
    if (tower->m_lootLevel >= 0) MaxTowerLevel(tower->TemplateID);
  }
}

// --- Citizens and towers ---

void TownCommands::ResetCitizens() {
  PlayerData& player = ConsoleGame::Data();
  ConsoleGame::Send<CSRResetCitizensAction>();
  CSRResetCitizensAction::Execute(player);
}

void TownCommands::SetUnitLevel(int32_t a_templateID, int32_t a_level) {
  CitizenData* citizen = ConsoleGame::PlayerTown().Data->GetCitizenDataByID(a_templateID);
  if (!citizen) return;
  const auto highest = static_cast<int32_t>(Ref(citizen->Template())->LevelData.size());
  const auto action = New<CSRSetUnitLevelAction>();
  action->m_templateID = a_templateID;
  action->m_level = std::min(std::max(a_level, 1), highest);
  citizen->SetLevel(action->m_level, ConsoleGame::Game());
  ConsoleGame::Send(action);
}

void TownCommands::RemoveCitizen(int32_t a_citizenID) {
  TownInstance& town = ConsoleGame::CurrentTown();
  const auto action = New<CSRRemoveCitizenAction>();
  action->m_citizenID = a_citizenID;
  ConsoleGame::Send(action);
  town.CSR_RemoveCitizen(a_citizenID);
}

void TownCommands::RemoveDefenseTower(int32_t a_towerID) {
  TownInstance& town = ConsoleGame::CurrentTown();
  const auto action = New<CSRRemoveTowerAction>();
  action->m_towerID = a_towerID;
  ConsoleGame::Send(action);
  town.CSR_RemoveDefense(a_towerID);
}

void TownCommands::ListDefenseTowers() {
  std::string text;
  for (const Ref<DefenseTowerUnitData>& tower : ConsoleGame::CurrentTown().Data->AllDefenseTowers) {
    text += tower->ToString() + "\n";
  }
  CSR::Status(text);
}

// --- Quests ---

static std::string NameOf(const QuestTemplate& a_quest) {
  return Fill("{0} ({1})", a_quest.DisplayName ? a_quest.DisplayName->Text() : "", a_quest.DebugName);
}

void TownCommands::CompleteQuest(int32_t a_citizenID) {
  CitizenData* citizen = ConsoleGame::CurrentTown().Data->GetCitizenDataByID(a_citizenID);
  const Ref<QuestTemplate> quest = citizen ? QuestManager::Get().GetQuestTemplate(citizen->CurrentQuestID) : nullptr;
  if (quest && citizen->QuestCompleted()) return CSR::Status(NameOf(*quest) + " is already complete");
  if (quest && !QuestPrompt::HasRoomForReward(*quest)) {
    return CSR::Error(NameOf(*quest) + " is not completed, because the locksmith has no room for its safe");
  }
  const auto action = New<CSRCompleteQuestAction>();
  action->m_citizenID = a_citizenID;
  ConsoleGame::Send(action);
  if (!citizen) return CSR::Status("No such citizen");
  if (!quest) return CSR::Status("Citizen has no quest");
  citizen->SetQuestCompleted(true);
  // Safes are added here, because QuestPanel leaves them to the server's response to a fight.
  if (quest->RewardType == QuestTemplate::QuestRewardType::SAFE) SafeCommands::AddSafe(quest->Reward);
  CSR::Status(NameOf(*quest) + " now complete");
}

void TownCommands::ResetQuests(int32_t a_citizenID) {
  const TownData& town = *ConsoleGame::CurrentTown().Data;
  const auto action = New<CSRResetQuestAction>();
  action->m_citizenID = a_citizenID;
  ConsoleGame::Send(action);
  CitizenData* citizen = town.GetCitizenDataByID(a_citizenID);
  if (!citizen) return CSR::Status("No such citizen");
  citizen->ClearCurrentQuest();
  const std::vector<Ref<QuestTemplate>>& quests = QuestManager::QuestsOf(a_citizenID);
  if (quests.empty()) return CSR::Status("Citizen has no quests");
  std::vector<int32_t>& completed = ConsoleGame::Data().Challenges->m_completedQuests;
  for (const Ref<QuestTemplate>& quest : quests) {
    if (std::erase(completed, quest->TemplateID) > 0) CSR::Status(NameOf(*quest) + " reset");
  }
  citizen->FindNextQuest(ConsoleGame::Game());
}

// --- Crystals ---

template <class T>
static Ref<T> ReadCrystals(const ServerActionManager::Response* a_response) {
  if (!a_response) {
    CSR::Error("Server unable to process request for token store data (null response)");
    return nullptr;
  }
  if (a_response->StatusCode != 0) {
    CSR::Error(Fill("Server returned error code:{0} message:{1}", a_response->StatusCode, a_response->StatusMessage));
    return nullptr;
  }
  const auto result = a_response->Get<Ref<T>>();
  if (!result) CSR::Error("Unexpected response from server request for token store data");
  return result;
}

static void AddCrystals(const std::vector<Ref<CrystalAttributeData>>& a_crystals) {
  CrystalInventory& inventory = *ConsoleGame::Info().CrystalInventory;
  for (const Ref<CrystalAttributeData>& crystal : a_crystals) inventory.AddNewCrystal(crystal);
}

void TownCommands::AddCrystal(int32_t a_id, int32_t a_count) {
  const auto message = New<GenerateCrystalMessage>();
  message->GeneratorID = a_id;
  message->Count = a_count;
  const auto onDone = [](const ServerActionManager::Response* a_response) {
    if (const auto result = ReadCrystals<GeneratedCrystalResponse>(a_response)) AddCrystals(result->AttributeData);
  };
  ConsoleGame::SendRequest("CrystalAPI/GenerateCrystal", {{"a_generateMessage", Value(message)}}, onDone);
}

void TownCommands::AddFactionCrystals(int32_t a_id) {
  const auto onDone = [](const ServerActionManager::Response* a_response) {
    const auto result = ReadCrystals<PurchaseCrystalPackResponse>(a_response);
    if (!result) return;
    std::erase_if(result->GeneratedCrystalData, [](const Ref<CrystalAttributeData>& a_crystal) {
      return a_crystal->Faction != Enums::FACTION::GENERIC && a_crystal->Rarity < Enums::RARITY::RARE;
    });
    AddCrystals(result->GeneratedCrystalData);
  };
  ConsoleGame::SendRequest("CrystalAPI/GenerateFactionCrystals", {{"a_faction", Enums::FACTION(a_id)}}, onDone);
}

void TownCommands::SellAllCrystals() {
  PlayerInfoData& info = ConsoleGame::Info();
  const Ref<CrystalInventory> inventory = info.CrystalInventory;
  for (int32_t i = inventory->CrystalCount() - 1; i >= 0; --i) {
    inventory->SellCrystal(i, info);
  }
}

}  // namespace qorv
