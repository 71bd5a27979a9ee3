// The citizens who walk on the town's roads: selection, spawning and quest icons.
#include <algorithm>

#include "foundation/collections/StableSort.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/WorkSpaceData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/ports/UnitViewPort.h"
#include "simulation/town/LevelPayment.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

static constexpr int32_t c_defaultActiveCitizens = 10;

static bool ShowsQuestPrompt(const CitizenInstance& a_citizen) {
  const CitizenView* view = a_citizen.CitizenRenderBehavior();
  return view && view->IsShowingQuestPrompt();
}

// --- Selection ---

CitizenInstance* TownInstance::GetActiveCitizenByID(int32_t a_templateID) const {
  const auto found = std::ranges::find(m_activeCitizens, a_templateID, [](const auto& a) { return a->TemplateID(); });
  return found == m_activeCitizens.end() ? nullptr : found->Get();
}

bool TownInstance::IsCitizenInArmy(int32_t a_citizenID) const {
  const TownArmyList* army = Game->Player ? Game->Player->Army() : nullptr;
  return army && army->IsAlreadyInArmy(a_citizenID);
}

bool TownInstance::PlayerHasCitizen(int32_t a_templateID) const {
  return Data->GetCitizenDataByID(a_templateID) != nullptr;
}

int TownInstance::SortActiveCitizens(const CitizenData* a, const CitizenData* b) const {
  if (a == b) return 0;
  if (!a || !b) return a ? -1 : 1;
  const bool inArmyA = IsCitizenInArmy(a->TemplateID()), inArmyB = IsCitizenInArmy(b->TemplateID());
  if (inArmyA || inArmyB) return int{inArmyB} - int{inArmyA};
  if (a->HasQuest() != b->HasQuest()) return a->HasQuest() ? -1 : 1;
  if (a->Level() == b->Level()) return 0;
  return (a->Level() < b->Level()) == a->HasQuest() ? -1 : 1;
}

int TownInstance::SortCitizensWithQuests(const CitizenData* a, const CitizenData* b) const {
  if (a == b) return 0;
  if (!a || !b) return a ? -1 : 1;
  const bool inArmyA = IsCitizenInArmy(a->TemplateID()), inArmyB = IsCitizenInArmy(b->TemplateID());
  if (inArmyA != inArmyB) return inArmyA ? -1 : 1;
  const auto rarity = [](const CitizenData* a_citizen) { return static_cast<int>(a_citizen->Template()->Rarity); };
  return rarity(a) != rarity(b) ? rarity(a) - rarity(b) : a->TemplateID() - b->TemplateID();
}

int32_t TownInstance::MaxActiveCitizens() const {
  return Data->MaxActiveCitizens < 1 ? c_defaultActiveCitizens : Data->MaxActiveCitizens;
}

// --- Spawning and removing ---

const std::vector<RoadTileOccupant*>& TownInstance::GetLatestSpawnTileList() {
  m_spawnRoadTilesWork.clear();
  m_spawnEmptyTilesWork.clear();
  for (const Ref<RoadTileOccupant>& tile : Data->Grid->GetRoads()) {
    (tile->IsEmptyPlot() ? m_spawnEmptyTilesWork : m_spawnRoadTilesWork).push_back(tile.Get());
  }
  return m_spawnRoadTilesWork.empty() ? m_spawnEmptyTilesWork : m_spawnRoadTilesWork;
}

void TownInstance::SpawnCitizen(CitizenInstance& a_citizen, const std::vector<RoadTileOccupant*>& a_tiles) {
  if (a_tiles.empty()) return a_citizen.AddToWorld();
  const int32_t index = Game->Random->NextInt(0, static_cast<int32_t>(a_tiles.size()));
  a_citizen.AddToWorld(GridData::RandomWorldPointOnTile(a_tiles[static_cast<size_t>(index)]->GridPos, *Game->Random));
}

static Ref<CitizenInstance> TakeCitizen(CitizenData& a_data, GameInstance& a_game) {
  Ref<CitizenInstance> citizen = UnitInstancePool::PopCitizen();
  citizen->SetData(&a_data, a_game, -1, false);
  return citizen;
}

void TownInstance::RefreshActiveCitizens(bool a_skipAlreadyActive) {
  std::vector<Ref<CitizenData>> chosen = Data->AllCitizens;
  std::erase_if(chosen, [](const Ref<CitizenData>& a_citizen) { return !a_citizen || !a_citizen->Template(); });
  StableSort(chosen, [this](const auto& a, const auto& b) { return SortActiveCitizens(a.Get(), b.Get()); });
  chosen.resize(std::min(chosen.size(), static_cast<size_t>(MaxActiveCitizens())));

  for (size_t i = m_activeCitizens.size(); i-- > 0;) {
    const Ref<CitizenInstance> citizen = m_activeCitizens[i];
    const bool stays = std::ranges::find(chosen, citizen->Data) != chosen.end();
    if (!stays && citizen->AddedToWorld) citizen->RemoveFromWorld();
  }
  for (const Ref<CitizenData>& data : chosen) {
    if (!GetActiveCitizenByID(data->TemplateID())) m_activeCitizens.push_back(TakeCitizen(*data, *Game));
  }

  const std::vector<RoadTileOccupant*> tiles = GetLatestSpawnTileList();
  const std::vector<Ref<CitizenInstance>> active = m_activeCitizens;
  std::vector<int32_t> used;
  for (const Ref<CitizenInstance>& citizen : active) {
    if (a_skipAlreadyActive && citizen->AddedToWorld) continue;
    std::optional<FixedVector3> position;
    if (!tiles.empty()) {
      int32_t index;
      do {
        index = Game->Random->NextInt(0, static_cast<int32_t>(tiles.size()));
      } while (std::ranges::find(used, index) != used.end());
      if (tiles.size() >= active.size()) used.push_back(index);  // otherwise several citizens can share a tile
      position = GridData::RandomWorldPointOnTile(tiles[static_cast<size_t>(index)]->GridPos, *Game->Random);
    }
    if (!citizen->AddedToWorld) {
      citizen->AddToWorld(position);
      continue;
    }
    if (position) citizen->SetPosition(*position);
    citizen->ShowUnit();
    citizen->OnCitizenRestart();
  }
  RefreshQuestIcons(false);
}

void TownInstance::InsertNewActiveCitizen(CitizenData& a_citizen) {
  if (a_citizen.Template() && !GetActiveCitizenByID(a_citizen.TemplateID())) {
    const Ref<CitizenInstance> added = m_activeCitizens.emplace_back(TakeCitizen(a_citizen, *Game));
    if (!added->AddedToWorld && TownViewPort::IsHomeTown()) SpawnCitizen(*added, GetLatestSpawnTileList());
    if (m_activeCitizens.size() > static_cast<size_t>(MaxActiveCitizens())) RemoveExcessCitizen(*added);
  }
  RefreshQuestIcons(true);
}

void TownInstance::RemoveExcessCitizen(const CitizenInstance& a_added) {
  StableSort(m_activeCitizens,
             [this](const auto& a, const auto& b) { return SortActiveCitizens(a->Data.Get(), b->Data.Get()); });
  const auto isAdded = [&](const Ref<CitizenInstance>& a_citizen) { return a_citizen.Get() == &a_added; };
  const auto place = std::ranges::find_if(m_activeCitizens, isAdded) - m_activeCitizens.begin();
  const CitizenInstance& last = *m_activeCitizens.back();
  auto leaves = static_cast<int32_t>(m_activeCitizens.size()) - 1;
  if (place >= MaxActiveCitizens() || !last.CitizenRenderBehavior() || ShowsQuestPrompt(last)) {
    const auto mayLeave = [&](const Ref<CitizenInstance>& a) { return !isAdded(a) && !ShowsQuestPrompt(*a); };
    if (std::ranges::any_of(m_activeCitizens, mayLeave)) {
      do {
        leaves = Game->Random->NextInt(0, static_cast<int32_t>(m_activeCitizens.size()));
      } while (!mayLeave(m_activeCitizens[static_cast<size_t>(leaves)]));
    } else if (place == leaves) {
      --leaves;  // all others show a quest
    }
  }
  const Ref<CitizenInstance> citizen = m_activeCitizens[static_cast<size_t>(leaves)];
  m_activeCitizens.erase(m_activeCitizens.begin() + leaves);
  citizen->RemoveFromWorld();
}

void TownInstance::RemoveActiveCitizens() {
  while (!m_activeCitizens.empty()) {
    const Ref<CitizenInstance> citizen = m_activeCitizens.front();
    citizen->RemoveFromWorld();
    std::erase(m_activeCitizens, citizen);
  }
}

// --- Quests ---

void TownInstance::ActivateCitizenQuests() {
  for (const Ref<CitizenData>& citizen : Data->AllCitizens) citizen->FindNextQuest(*Game);
}

void TownInstance::OnCitizenGrantedQuest(CitizenData& a_citizen) {
  const auto isOurs = [&](const Ref<CitizenData>& a) { return a.Get() == &a_citizen; };
  if (std::ranges::any_of(Data->AllCitizens, isOurs)) InsertNewActiveCitizen(a_citizen);
}

void TownInstance::RefreshQuestIcons(bool a_fullRefresh) {
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(TownLevel());
  const auto shown = static_cast<size_t>(level ? std::max(0, level->m_maxQuestsDisplayed) : 0);
  std::vector<int32_t>& ids = Game->WorkSpace->m_citizensCurrentlyShowingQuests;
  ids.clear();
  if (!a_fullRefresh) {
    for (const Ref<CitizenInstance>& citizen : m_activeCitizens) {
      if (ShowsQuestPrompt(*citizen)) ids.push_back(citizen->TemplateID());
    }
    if (ids.size() >= shown) return;
  }
  std::vector<CitizenData*>& open = Game->WorkSpace->m_citizensWithQuestWork;
  open.clear();
  for (const Ref<CitizenInstance>& citizen : m_activeCitizens) {
    if (citizen->Data->HasQuest()) open.push_back(citizen->Data.Get());
  }
  if (open.empty()) return;
  StableSort(open, [this](const CitizenData* a, const CitizenData* b) { return SortCitizensWithQuests(a, b); });
  for (const CitizenData* citizen : open) {
    if (ids.size() >= shown) break;
    if (std::ranges::find(ids, citizen->TemplateID()) == ids.end()) ids.push_back(citizen->TemplateID());
  }
  for (const Ref<CitizenInstance>& citizen : m_activeCitizens) {
    const bool shows = std::ranges::find(ids, citizen->TemplateID()) != ids.end();
    shows ? citizen->ShowNewQuestPrompt() : citizen->HideQuestPrompt();
  }
}

// --- Tokens ---

bool TownInstance::ModifyCitizenRewardTokens(int32_t a_templateID, int32_t a_amount, PurchaseInfo* a_info,
                                             bool a_addCitizenToWorld) {
  if (a_templateID == 0) return false;
  if (CitizenData* citizen = Data->GetCitizenDataByID(a_templateID)) {
    citizen->ModifyTokenAmount(a_amount, a_info, true);
    if (!citizen->Template()) return false;  // the server may send units that this client does not have
    const int32_t needed = citizen->GetRewardTokensToLevelUp();
    if (a_amount > 0 && citizen->RewardTokens() >= needed && int64_t{citizen->RewardTokens()} - a_amount < needed) {
      AnalyticsPort::Get().TokenUpgradeReady(a_templateID, Game->Player ? Game->Player->GoldBalance() : 0,
                                             citizen->Level() + 1);
    }
    ScreensPort::Get().ShowArmyNotification();
    ReportAwaitedUnit(a_templateID, citizen->Template()->Rarity);
    return false;
  }
  if (a_amount <= 0) return false;
  // CheckForNewQuest shows citizens in the town if they are in AllCitizens. Call it before adding this one: citizens
  // from a safe are revealed there first.
  const auto citizen = New<CitizenData>(a_templateID, 1);
  citizen->CheckForNewQuest(*Game);
  Data->AllCitizens.push_back(citizen);
  citizen->SetTokenAmount(a_amount, a_info, true);
  if (a_addCitizenToWorld) InsertNewActiveCitizen(*citizen);
  UnitTemplate* unit = citizen->Template();
  const LevelInfoTemplate* levels = unit ? LevelInfoManager::Get().FindCitizenLevelInfo(unit->Rarity) : nullptr;
  int32_t experience = 0;
  for (int32_t level = 1; levels && level <= citizen->Level(); ++level) {
    experience += std::max(0, levels->TownExperienceForLevel(level));
  }
  Data->XP->AddTownXpPoints(experience, 1);
  TownArmyList* army = Game->Player ? Game->Player->Army() : nullptr;
  for (int32_t seat = 0; unit && army && seat < army->NumSeats(); ++seat) {
    if (army->GetOccupant(seat) >= 1) continue;
    army->ReplaceOccupant(seat, a_templateID);
    break;
  }
  if (unit) OnGainedNewCitizen.Raise(*unit);
  return true;
}

bool TownInstance::ModifyCitizenRewardTokens(int32_t a_templateID, int32_t a_amount,
                                             const ServerShared::EventParticipant& a_participant,
                                             bool a_addCitizenToWorld) {
  const auto* purchase = a_participant.GetDataByType<LootTablePurchaseData>();
  return ModifyCitizenRewardTokens(a_templateID, a_amount, purchase ? purchase->PurchaseInfo() : nullptr,
                                   a_addCitizenToWorld);
}

bool TownInstance::LevelUpCitizen(int32_t a_templateID, const LevelPayment& a_payment) {
  CitizenData* citizen = Data->GetCitizenDataByID(a_templateID);
  if (!citizen || !citizen->Template() || citizen->Level() >= CitizenData::CITIZEN_MAX_LEVEL) return false;
  // These values belong to the old level, so read them before it changes.
  const int32_t tokens = citizen->GetRewardTokensToLevelUp();
  const int32_t cost = citizen->GetCurrencyCostToLevelUp();
  const int32_t experience = citizen->GetExperienceEarnedOnLevelUp();
  if (tokens < 0 || cost < 0 || citizen->RewardTokens() < tokens) return false;

  LevelBookings bookings(a_templateID, "Level Citizen:" + citizen->Template()->DebugName);
  ModifyCitizenRewardTokens(a_templateID, -tokens, bookings.tokens.Get(), true);
  Data->XP->AddTownXpPoints(experience, 0);
  citizen->LevelUp(*Game);
  a_payment.Charge(*Game->Player->Data->Info, cost, *bookings.price);
  return true;
}

int32_t TownInstance::GetRandomCitizenByRarity(Enums::RARITY a_rarity) const {
  std::vector<int32_t> ids;
  if (const auto& manifest = UnitManager::Get().Manifest) {
    for (const Ref<UnitTemplate>& unit : manifest->UnitTemplates) {
      if (unit->IsCitizen && unit->Rarity == a_rarity) ids.push_back(unit->UnitTemplateID);
    }
  }
  if (ids.empty()) return 0;
  return ids[static_cast<size_t>(Game->Random->NextInt(0, static_cast<int32_t>(ids.size())))];
}

void TownInstance::CSR_RemoveCitizen(int32_t a_citizenID) {
  const Ref<CitizenData> removed = Data->GetCitizenDataByID(a_citizenID);
  if (!removed) return;
  if (this == Game->PlayerTown && Game->Player) {
    for (const Ref<CrystalInstance>& crystal : removed->CrystalSlotData->CrystalSlots()) {
      if (crystal) Game->Player->Data->Info->CrystalInventory->AddExistingCrystal(crystal);
    }
  }
  std::erase_if(Data->AllCitizens, [&](const auto& a_citizen) { return a_citizen->TemplateID() == a_citizenID; });
  TownArmyList* army = Game->Player ? Game->Player->Army() : nullptr;
  const int32_t seat = army ? army->FindOccupant(a_citizenID) : -1;
  if (seat != -1) army->EmptySeat(seat);
  if (const Ref<CitizenInstance> citizen = GetActiveCitizenByID(a_citizenID)) citizen->RemoveFromWorld();
}

}  // namespace qorv
