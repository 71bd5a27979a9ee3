// Part of CrystalInventoryPanel: selling and recycling several crystals at once.
#include <ranges>
#include <utility>

#include "assets/AssetCacher.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/Screens.h"
#include "ui/crystals/CrystalBulkSellUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

void CrystalInventoryPanel::InitForSell(bool a_sellMode) {
  // Emptied first, since CrystalSelectedForSell below computes its total from this list.
  m_sellList.clear();
  CloseBulkPanel();
  if (!a_sellMode) {
    OnCancelSell();
  } else if (m_eventParent) {
    // In an event, the bulk panel is open from the start and shows a total of 0. Otherwise it
    // opens with the first marked crystal.
    CrystalSelectedForSell(nullptr);
  }
  ScrollToTop();
}

void CrystalInventoryPanel::CrystalSelectedForSell(CrystalInventoryEntry* a_entry) {
  const CrystalInventory* inventory = CrystalServices::Inventory();
  // The node is looked up by crystal, because cells are pooled and the mark has to outlast them.
  const Ref<Node> node = a_entry ? FindNode(a_entry->Data()) : nullptr;
  // Recycled crystals remain visible until their animation ends.
  if (node && inventory && inventory->GetIndexOfCrystal(node->Data()) >= 0) {
    node->SetForSell(!node->SelectedForSell());
    if (node->SelectedForSell()) {
      m_sellList.push_back(node);
    } else {
      std::erase(m_sellList, node);
    }
  }
  // Without an event, unmarking the last crystal closes the panel again.
  if (m_sellList.empty() && !m_eventParent) {
    CloseBulkPanel();
    return;
  }
  if (!m_bulkSellUI || m_bulkSellUI->Owner().WillBeDestroyed()) OpenBulkPanel();
  if (!m_bulkSellUI) return;
  // Computed anew from the whole list on each call. With crystals worth 40 and 60 marked, the
  // panel gets 100 and 2; after the first is unmarked, it gets 60 and 1.
  int32_t total = 0;
  for (const Ref<Node>& node : m_sellList) {
    total += m_eventParent ? m_eventParent->GetCurrencyValue(*node->Data()) : node->Data()->GetCurrencySellValue();
  }
  m_bulkSellUI->UpdateAmtText(total, static_cast<int32_t>(m_sellList.size()));
}

void CrystalInventoryPanel::CloseBulkPanel() {
  if (m_bulkSellUI) m_bulkSellUI->Close();
  // Forgotten at once, so that the next mark opens a new panel and does not update the closed one.
  m_bulkSellUI = nullptr;
}
void CrystalInventoryPanel::OpenBulkPanel() {
  m_bulkSellUI = AssetCacher::Get().InstantiateComponent<CrystalBulkSellUI>(m_bulkSellUITID, m_bulkSellParent.Get());
  if (!m_bulkSellUI) return;
  // m_eventParent is tested when the button is pressed, not when the panel is created.
  m_bulkSellUI->Init([this] { m_eventParent ? OnRecycleCrystals() : OnSellCrystals(); }, [this] { OnCancelSell(); });
  if (m_eventParent) m_eventParent->OnBulkSellPanelCreated(m_bulkSellUI.Get());
}

// Sells the crystals in reverse order of marking. Each index is determined just before the sale, because the server
// removes the crystals one after another, too.
void CrystalInventoryPanel::OnSellCrystals() {
  PlayerData* player = PlayerData::Current();
  CrystalInventory* inventory = CrystalServices::Inventory();
  if (!player || !inventory) return;
  int32_t total = 0;
  while (!m_sellList.empty()) {
    const Ref<Node> node = std::move(m_sellList.back());
    // Removed before the attempt, so a refused sale cannot keep this loop running forever.
    m_sellList.pop_back();
    const int32_t value = node->Data()->GetCurrencySellValue();
    if (inventory->SellCrystal(inventory->GetIndexOfCrystal(node->Data()), *player->Info)) {
      // Only successful sales count, so the effect below shows what the player really earned. The
      // node of a refused crystal stays in the grid.
      total += value;
      DropNode(node->Data());
    }
  }
  WorldRegionTownNameHUDUI* topBar = Screens::TopBar();
  if (total > 0 && topBar && m_bulkSellParent) {
    topBar->GenerateResourceShower(m_bulkSellParent->Position(), Enums::RTYPE::DUST, total);
  }
  FinishSale();
}

void CrystalInventoryPanel::OnRecycleCrystals() {
  CrystalInventory* inventory = CrystalServices::Inventory();
  if (!inventory || !m_eventParent) return;
  int32_t total = 0;
  bool isAnimated = false;
  // The player can mark other crystals during the animation.
  const std::vector<Ref<Node>> marked = std::exchange(m_sellList, {});
  for (const Ref<Node>& node : std::views::reverse(marked)) {
    // The value is read while the crystal is still in the inventory, before RecycleArtifact is
    // called.
    const int32_t value = m_eventParent->GetCurrencyValue(*node->Data());
    if (!m_eventParent->RecycleArtifact(inventory->GetIndexOfCrystal(node->Data()), inventory)) {
      node->SetForSell(false);  // the next tap marks it again
      continue;
    }
    total += value;
    // A crystal without a visible cell is recycled all the same and counts toward the total; it
    // just has no animation to wait for.
    if (!node->Entry || !node->Entry->Owner().Shown()) continue;
    // All animations end at the same time, so one callback is enough.
    std::function<void()> onEnd;
    // The exchange returns false only for the first animated cell, so with three of them, the
    // first gets the callback and the other two get an empty function.
    if (!std::exchange(isAnimated, true)) onEnd = [this] { CompleteRecycle(); };
    // The cells do not start currency effects of their own, because a single one for the total
    // follows below.
    node->Entry->PlayRecycleAnim(false, std::move(onEnd));
  }
  if (total > 0 && m_bulkSellParent) m_eventParent->GenerateCurrencyShower(m_bulkSellParent->Position(), total);
  // With no animation, no callback will come, so the grid is refreshed right away. This includes
  // the case that every crystal was refused.
  if (!isAnimated) CompleteRecycle();
}

void CrystalInventoryPanel::CompleteRecycle() {
  Refresh();  // removes the recycled crystals
}

// Also unmarks crystals whose sale was refused, so that the next tap marks them again.
void CrystalInventoryPanel::FinishSale() {
  UnselectAllForSell();
  const CrystalInventory* inventory = CrystalServices::Inventory();
  if (m_parent) {
    m_parent->RefreshCount();
    // Once the last crystal is sold, there is nothing left to mark, so the screen leaves sell mode
    // by itself.
    if (inventory && inventory->CrystalCount() == 0) m_parent->LeaveSellMode();
  }
  m_sellList.clear();
  Refresh();
}

void CrystalInventoryPanel::OnCancelSell() {
  m_sellList.clear();
  UnselectAllForSell();
}
void CrystalInventoryPanel::UnselectAllForSell() {
  // Reaches nodes without a cell too, whose mark would otherwise return when they scroll into
  // view. It leaves m_sellList alone, so the callers clear that list themselves.
  for (const auto& [crystal, node] : m_entries) node->SetForSell(false);
}

}  // namespace qorv
