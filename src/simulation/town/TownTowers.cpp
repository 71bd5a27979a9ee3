// The defence towers of a town: slots, levels and tokens.
#include <fmt/format.h>

#include <algorithm>

#include "engine/storage/Preferences.h"
#include "foundation/math/CutToInt32.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/town/LevelPayment.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

// --- Slots ---

int32_t TownInstance::GetSlotCount() const {
  return TownDataManager::Get().MaxTowerSlots();
}

int32_t TownInstance::GetTowerSlotCount() const {
  return Data->DefenseSlotCount;
}

int32_t TownInstance::GetTowerSlot(int32_t a_towerDataTemplateID) const {
  const std::vector<int32_t>& slots = *Data->m_towerSlots;
  const auto found = std::ranges::find(slots, a_towerDataTemplateID);
  return found == slots.end() ? -1 : static_cast<int32_t>(found - slots.begin());
}

int32_t TownInstance::GetDefenseTowerBySlotIndex(int32_t a_slotIndex) const {
  const std::vector<int32_t>& slots = *Data->m_towerSlots;
  return a_slotIndex < 0 || static_cast<size_t>(a_slotIndex) >= slots.size() ? -1
                                                                             : slots[static_cast<size_t>(a_slotIndex)];
}

void TownInstance::ExpandTowerSlots(int32_t a_additionalSlots) {
  Data->DefenseSlotCount += a_additionalSlots;
  std::vector<int32_t>& slots = *Data->m_towerSlots;
  slots.resize(slots.size() + static_cast<size_t>(std::max(0, a_additionalSlots)));
}

bool TownInstance::HasEmptyTowerSlots() const {
  return std::ranges::any_of(*Data->m_towerSlots, [](int32_t a_id) { return a_id < 1; });
}

bool TownInstance::SetTowerInSlot(int32_t a_slot, int32_t a_towerDataTemplateID) {
  std::vector<int32_t>& slots = *Data->m_towerSlots;
  if (a_slot < 0 || static_cast<size_t>(a_slot) >= slots.size()) {
    throw IndexOutOfRange(
        fmt::format("Defemse tower cannot be deployed to slot {} - index out of range (a_slot)", a_slot));
  }
  int32_t& slot = slots[static_cast<size_t>(a_slot)];
  const int32_t present = GetTowerSlot(a_towerDataTemplateID);
  if (present == a_slot) return false;
  if (a_towerDataTemplateID < 1) {
    if (slot < 1) return false;
  } else if (!BuildingManager::Get().FindTowerData(a_towerDataTemplateID)) {
    throw std::invalid_argument(
        fmt::format("Unknown defense tower - can't find TowerDataTemplate with ID {}", a_towerDataTemplateID));
  }
  if (present != -1) {
    std::swap(slot, slots[static_cast<size_t>(present)]);
    return true;
  }
  if (slot > 0) {
    std::vector<Ref<BuildingTileOccupant>> copies = Data->Grid->FindTowerCopies(slot);
    for (size_t i = 0; i < copies.size(); ++i) {
      // RemoveAllLinkedBuildings removes the linked copies, too.
      if (const auto* tower = As<BuildingDataDefenseTower>(copies[i]->BuildingData())) {
        const std::vector<int32_t> linked = tower->LinkedBuildingIDs();
        copies.erase(std::remove_if(copies.begin() + static_cast<ptrdiff_t>(i) + 1, copies.end(),
                                    [&](const Ref<BuildingTileOccupant>& a_copy) {
                                      return std::ranges::find(linked, a_copy->BuildingData()->m_buildingId) !=
                                             linked.end();
                                    }),
                     copies.end());
      }
      RemoveAllLinkedBuildings(copies[i].Get(), true, false, true);
    }
    if (!copies.empty()) RoadBuilder(*this, Game->CurrentTown.Get() == this).Build();
  }
  slot = a_towerDataTemplateID < 1 ? -1 : a_towerDataTemplateID;
  return true;
}

// --- Levels ---

static const LevelInfoTemplate* FindLevels(int32_t a_towerID) {
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_towerID);
  return tower ? LevelInfoManager::Get().FindTowerLevelInfo(tower->m_rarity) : nullptr;
}

bool TownInstance::IsTowerOwned(int32_t a_id) const {
  return Data->GetTowerDataByID(a_id) != nullptr;
}

int32_t TownInstance::GetTowerLevel(int32_t a_id) const {
  const DefenseTowerUnitData* tower = Data->GetTowerDataByID(a_id);
  return tower ? tower->Level : 0;
}

static int32_t NextLevel(int32_t a_level) {
  return CutToInt32(int64_t{a_level} + 1);
}

int32_t TownInstance::GetTowerUpgradeCurrencyCost(int32_t a_id) const {
  const LevelInfoTemplate* levels = FindLevels(a_id);
  return levels ? levels->CurrencyCostForLevel(NextLevel(GetTowerLevel(a_id))) : 0;
}

int32_t TownInstance::GetTowerUpgradeTokensCost(int32_t a_id) const {
  return GetTowerUpgradeTokensCostForLevel(a_id, GetTowerLevel(a_id));
}

int32_t TownInstance::GetTowerUpgradeTokensCostForLevel(int32_t a_towerTemplateId, int32_t a_currentTowerLevel) const {
  const LevelInfoTemplate* levels = FindLevels(a_towerTemplateId);
  return levels ? levels->RewardTokenCountForLevel(NextLevel(a_currentTowerLevel)) : 0;
}

int32_t TownInstance::GetExperienceGrantedOnUpgrade(int32_t a_id) const {
  const LevelInfoTemplate* levels = FindLevels(a_id);
  return levels ? levels->TownExperienceForLevel(NextLevel(GetTowerLevel(a_id))) : 0;
}

// --- Tokens ---

void TownInstance::ReportAwaitedUnit(int32_t a_templateID, Enums::RARITY a_rarity) {
  static const std::string c_key = "TutorialEpic";
  if (a_rarity != Enums::RARITY::EPIC && a_rarity != Enums::RARITY::LEGENDARY) return;
  if (!Preferences::Has(c_key) || Preferences::Get(c_key, 0) != a_templateID) return;
  AnalyticsPort::Get().PostMarketingEvent("UnitAcquired", {a_templateID});
  AnalyticsPort::Get().CheckForDMOffers();
  Preferences::Delete(c_key);
  Preferences::Save();
}

bool TownInstance::ModifyDefenseTowerRewardTokens(int32_t a_towerDataTemplateID, int32_t a_amount,
                                                  PurchaseInfo* a_purchaseInfo) {
  if (a_towerDataTemplateID == 0) return false;
  if (DefenseTowerUnitData* tower = Data->GetTowerDataByID(a_towerDataTemplateID)) {
    tower->ModifyTokenAmount(a_amount, a_purchaseInfo, true);
    const int32_t needed = tower->GetRewardTokensToLevelUp(*this);
    if (a_amount > 0 && tower->UpgradeTokens >= needed && int64_t{tower->UpgradeTokens} - a_amount < needed) {
      AnalyticsPort::Get().TokenUpgradeReady(a_towerDataTemplateID, Game->Player ? Game->Player->GoldBalance() : 0,
                                             NextLevel(tower->Level));
    }
    ScreensPort::Get().ShowArmyNotification();
    const Ref<TowerDataTemplate> description = BuildingManager::Get().FindTowerData(a_towerDataTemplateID);
    if (description) ReportAwaitedUnit(a_towerDataTemplateID, description->m_rarity);
    return false;
  }
  if (a_amount <= 0) return false;
  Data->XP->AddTownXpPoints(GetExperienceGrantedOnUpgrade(a_towerDataTemplateID), 1);
  const auto tower = New<DefenseTowerUnitData>(a_towerDataTemplateID);
  tower->SetIsNew(true);
  tower->SetTokenAmount(a_amount, a_purchaseInfo, true);
  Data->AllDefenseTowers.push_back(tower);
  if (const Ref<TowerDataTemplate> description = BuildingManager::Get().FindTowerData(a_towerDataTemplateID)) {
    OnGainedNewTower.Raise(*description);
  }
  return true;
}

bool TownInstance::ModifyDefenseTowerRewardTokens(int32_t a_towerDataTemplateID, int32_t a_amount,
                                                  const ServerShared::EventParticipant& a_participant) {
  const auto* purchase = a_participant.GetDataByType<LootTablePurchaseData>();
  return ModifyDefenseTowerRewardTokens(a_towerDataTemplateID, a_amount, purchase ? purchase->PurchaseInfo() : nullptr);
}

bool TownInstance::LevelUpTower(int32_t a_towerDataTemplateID, const LevelPayment& a_payment) {
  DefenseTowerUnitData* tower = Data->GetTowerDataByID(a_towerDataTemplateID);
  const Ref<TowerDataTemplate> description = BuildingManager::Get().FindTowerData(a_towerDataTemplateID);
  if (!tower || !description) return false;
  // These values belong to the old level, so read them before it changes.
  const int32_t tokens = tower->GetRewardTokensToLevelUp(*this);
  const int32_t cost = tower->GetCurrencyCostToLevelUp(*this);
  const int32_t experience = tower->GetExperienceEarnedOnLevelUp(*this);
  if (tokens < 0 || cost < 0 || tower->UpgradeTokens < tokens) return false;

  PlayerData& player = *Game->Player->Data;
  LevelBookings bookings(a_towerDataTemplateID, "Level Tower:" + description->DebugName);
  ModifyDefenseTowerRewardTokens(a_towerDataTemplateID, -tokens, bookings.tokens.Get());
  Data->XP->AddTownXpPoints(experience, 1);
  const int32_t oldLevel = tower->Level++;
  AnalyticsPort::Get().TokenUpgraded(a_towerDataTemplateID, Game->Player->GoldBalance(), tower->Level);
  AnalyticsPort::Get().PostMarketingEvent("TokenUpgrade", {a_towerDataTemplateID, tower->Level});
  TellMissions({New<MissionDefenseTowerLevelUpgradeData>(a_towerDataTemplateID, oldLevel, tower->Level)},
               ToldTo::Missions);
  a_payment.Charge(*player.Info, cost, *bookings.price);
  return true;
}

int32_t TownInstance::GetRandomDefenseTower() const {
  return BuildingManager::Get().GetRandomTowerID(*Game->Random);
}

void TownInstance::CSR_RemoveDefense(int32_t a_towerID) {
  if (IsTowerDeployed(a_towerID)) return;
  std::erase_if(Data->AllDefenseTowers,
                [&](const Ref<DefenseTowerUnitData>& a_tower) { return a_tower->TowerDataTemplateID == a_towerID; });
}

}  // namespace qorv
