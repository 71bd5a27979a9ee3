// Part of TownEditHUDUI: the cards for buildings and towers that can be placed.
#include "assets/AssetCacher.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/input/InputManager.h"
#include "engine/view/Sprite.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/town/TownEditDraggableEntry.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

static void AddToName(const TownEditEntry& a_card, const std::string& a_text) {
  a_card.Owner().SetName(a_card.Owner().Name() + a_text);
}

// --- List of cards ---

TownEditEntry* TownEditHUDUI::MakeNewCard(SceneObject* a_parent) {
  auto* card = AssetCacher::Get().InstantiateComponent<TownEditEntry>(m_cardTID);
  if (!card) return nullptr;
  if (a_parent) {
    card->Owner().SetParent(a_parent, Keep::Local);
    m_CardList.emplace_back(card);
  }
  card->del_cardClicked.Add(this, &TownEditHUDUI::CardSelected);
  card->del_cloneCard = [this](TownEditEntry* a_card) { return CreateCardClone(a_card); };
  return card;
}
void TownEditHUDUI::ClearCardList() {
  for (const Ref<TownEditEntry>& card : std::exchange(m_CardList, {})) {
    if (!card) continue;
    card->del_cardClicked.Remove(this, &TownEditHUDUI::CardSelected);
    Destroy(&card->Owner());
  }
}

void TownEditHUDUI::CreateBuildingCardList() {
  ClearCardList();
  int32_t slot = 0;
  if (TownEditEntry* wall = MakeNewCard(m_buildingCardsAttachPoint.Get())) {
    wall->InitCard_Wall(slot, m_iconWall, "");
    wall->SetSlotIndex(slot++);
    wall->SetCardType(static_cast<int32_t>(CardTypes::WALL));
  }

  const std::vector<int32_t> available = TownDataManager::Get().GetAvailableFodder(Current::PlayerTown()->TownLevel());
  std::vector<Ref<BuildingTemplate>> buildings;
  for (const int32_t id : TownDataManager::Get().GetAllFodder()) {
    if (Ref<BuildingTemplate> found = BuildingManager::Get().FindBuilding(id)) buildings.push_back(found);
  }
  std::ranges::stable_sort(buildings, {}, [](const auto& a_building) { return a_building->PlacementCost(); });
  for (const Ref<BuildingTemplate>& building : buildings) {
    TownEditEntry* card = MakeNewCard(m_buildingCardsAttachPoint.Get());
    if (!card) continue;
    if (std::ranges::find(available, building->TemplateID) != available.end()) {
      card->InitCard_Building(slot, building.Get(), 0, -1);
    } else {
      card->InitCard_LockedFodder(slot, building.Get(), 0, -1);
    }
    card->SetSlotIndex(slot++);
    card->SetCardType(static_cast<int32_t>(CardTypes::BUILDING));
    const IntVector2 size = building->Dimension;
    AddToName(*card, "Fodder" + std::to_string(size.X) + "x" + std::to_string(size.Y));
  }
  for (int32_t i = 0; i < Current::PlayerTown()->GetSlotCount(); ++i) AddTowerCard(i);
  RefreshAllCards();
}

void TownEditHUDUI::AddTowerCard(int32_t a_slot) {
  TownEditEntry* card = MakeNewCard(m_towerCardsAttachPoint.Get());
  if (!card) return;
  const TownInstance& town = *Current::PlayerTown();
  const int32_t id = town.GetDefenseTowerBySlotIndex(a_slot);
  if (const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(id)) {
    const DefenseTowerUnitData* owned = town.Data->GetTowerDataByID(id);
    card->InitCard_Building(a_slot, tower.Get(), 0, owned ? owned->Level : 0);
  } else if (a_slot >= town.GetTowerSlotCount()) {
    card->InitCard_LockedTower(a_slot);
  } else if (m_reserveSlotForUnlockAnimation && a_slot == town.GetTowerSlotCount() - 1) {
    card->InitCard_AddTower(a_slot, true);
    m_cardToUnlock = card;
    SetReserveSlotForUnlockAnimation(false);
  } else {
    card->InitCard_AddTower(a_slot, false);
    m_lastOpenSlot = card;
  }
  card->SetCardType(static_cast<int32_t>(CardTypes::TOWER));
  AddToName(*card, std::to_string(a_slot));
}

void TownEditHUDUI::RefreshAllCards() {
  for (const Ref<TownEditEntry>& card : m_CardList) card->UpdatePurchasePossible();
  UpdateFillBars(true);
}
void TownEditHUDUI::RefreshCard(TownEditEntry* a_card) {
  if (a_card) a_card->UpdatePurchasePossible();
  UpdateFillBars(true);
}
void TownEditHUDUI::RefreshCardForBuildingData(BuildingData* a_data) {
  const BuildingTemplate* changed = a_data ? a_data->Template() : nullptr;
  if (!changed) return;
  for (const Ref<TownEditEntry>& card : m_CardList) {
    const BuildingTemplate* kind = card->CardTemplate();
    if (kind && (kind->TemplateID == changed->TemplateID || kind->HasCommonPlacementCost(*changed))) {
      card->UpdatePurchasePossible();
    }
  }
  UpdateFillBars(true);
}

// --- Taps and drags ---

void TownEditHUDUI::CardSelected(TownEditEntry* a_script, bool a_canRepeat) {
  if (!PlaceSelectedBuilding(&BuildingMoveUI::CancelBtnClicked)) return InputManager::Get().SetSelectedObject(nullptr);
  BuildingPanels* panels = Screens::Buildings();
  BuildingTemplate* kind = a_script->CardTemplate();
  if (a_canRepeat && panels) {
    switch (static_cast<CardTypes>(a_script->CardType())) {
      case CardTypes::TOWER:
        panels->CloseAndCreateTower(kind, a_script->AppearanceID(), std::nullopt);
        break;
      case CardTypes::WALL:
        panels->CloseAndCreateWall(kind, WallPlacementManager::Get().GetNextWallPos());
        break;
      default:
        panels->CloseAndCreateBuilding(kind, a_script->AppearanceID(), std::nullopt);
    }
  }
  RefreshAllCards();
}

TownEditDraggableEntry* TownEditHUDUI::CreateCardClone(TownEditEntry* a_card) {
  auto* clone =
      a_card ? MainUICanvas::Instance()->LoadAndInstantiateTID<TownEditDraggableEntry>(m_dragCardTID) : nullptr;
  if (clone) clone->Init(a_card, this);
  return clone;
}

// --- Tower slots ---

TownEditEntry* TownEditHUDUI::GetTowerInSlot(int32_t a_slot) const {
  const auto found = std::ranges::find_if(m_CardList, [&](const auto& a_card) {
    return a_card->CardType() == static_cast<int32_t>(CardTypes::TOWER) && a_card->SlotIndex() == a_slot;
  });
  return found == m_CardList.end() ? nullptr : found->Get();
}

void TownEditHUDUI::TowerSelected(int32_t /*a_oldTemplateID*/, int32_t a_newTemplateID) {
  const TownInstance& town = *Current::PlayerTown();
  const int32_t slot = town.GetTowerSlot(a_newTemplateID);
  if (const Ref<TownEditEntry> old = GetTowerInSlot(slot)) {
    std::erase_if(m_CardList, [&](const auto& a_card) { return a_card.Get() == old.Get(); });
    Destroy(&old->Owner());
  }
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_newTemplateID);
  TownEditEntry* card = tower ? MakeNewCard(m_towerCardsAttachPoint.Get()) : nullptr;
  if (card) {
    const DefenseTowerUnitData* owned = town.Data->GetTowerDataByID(a_newTemplateID);
    card->Owner().SetOrder(slot);
    card->InitCard_Building(slot, tower.Get(), 0, owned ? owned->Level : 0);
    card->SetCardType(static_cast<int32_t>(CardTypes::TOWER));
    AddToName(*card, std::to_string(slot));
    m_changesMade = true;
  }
  RefreshAllCards();  // a replaced tower may have freed points for the others
}
void TownEditHUDUI::OnTowerUpdated(DefenseTowerUnitData* a_towerData) {
  TownEditEntry* card =
      a_towerData ? GetTowerInSlot(Current::PlayerTown()->GetTowerSlot(a_towerData->TowerDataTemplateID)) : nullptr;
  if (card) card->UpdateTower(*a_towerData);
}

}  // namespace qorv
