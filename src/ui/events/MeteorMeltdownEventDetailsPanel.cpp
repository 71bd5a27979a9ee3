#include "ui/events/MeteorMeltdownEventDetailsPanel.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "ui/crystals/CrystalBulkSellUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/flow/FlowServices.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(MeteorMeltdownEventDetailsPanel) {}

const QorvEventMarketComponentInstance* MeteorMeltdownEventDetailsPanel::Market() const {
  const PlayerData* player = PlayerData::Current();
  if (!m_eventInstance || !player || !player->QorvEventData) return nullptr;
  const auto markets = player->QorvEventData->m_activeMarketContainer.FindAll(*m_eventInstance);
  return markets.empty() ? nullptr : markets[0].Get();
}
Enums::FACTION MeteorMeltdownEventDetailsPanel::Faction() const {
  return ActiveEventsUI::GetFactionFromMarketComponent(Market());
}
int32_t MeteorMeltdownEventDetailsPanel::GetMarketIcon(bool a_small) const {
  return ActiveEventsUI::GetCurrencyImage(Faction(), a_small);
}
std::string MeteorMeltdownEventDetailsPanel::GetMarketCurrencyName() const {
  const QorvEventMarketComponentTemplate* market = Market() ? Market()->Template() : nullptr;
  return market && market->CurrencyName ? market->CurrencyName->Text() : "";
}

void MeteorMeltdownEventDetailsPanel::OnBulkSellPanelCreated(CrystalBulkSellUI* a_ui) {
  a_ui->SetTextColor(ActiveEventsUI::GetOutlineColor(Faction(), true));
  a_ui->SetPanelImage(ActiveEventsUI::GetPanelImage(Faction(), false));
  a_ui->SetPanelCurrencyIcon(GetMarketIcon(true));
}

int32_t MeteorMeltdownEventDetailsPanel::GetCurrencyValue(Enums::RARITY a_rarity) {
  switch (a_rarity) {
    case Enums::RARITY::STARTER:
      return 1;
    case Enums::RARITY::COMMON:
      return 2;
    case Enums::RARITY::RARE:
      return 4;
    case Enums::RARITY::EPIC:
      return 6;
    case Enums::RARITY::LEGENDARY:
      return 10;
    default:
      return 0;
  }
}
int32_t MeteorMeltdownEventDetailsPanel::GetCurrencyValue(const CrystalInstance& a_crystal) {
  return GetCurrencyValue(a_crystal.AttributeData->Rarity);
}

bool MeteorMeltdownEventDetailsPanel::RecycleArtifact(int32_t m_crystalIndex, CrystalInventory* a_inventory) {
  return m_eventInstance && m_eventInstance->RecycleInventoryCrystal(m_crystalIndex, a_inventory);
}

void MeteorMeltdownEventDetailsPanel::GenerateCurrencyShower(Vector3 m_position, int32_t a_value) {
  WorldRegionTownNameHUDUI* topBar = FlowServices::TopBar();
  if (!topBar) return;
  const ActiveEventsUI* screen = Owner().GetInParents<ActiveEventsUI>();
  const Ref<ResourceBarPanel> bar = screen ? screen->EventResourceBar() : nullptr;
  topBar->GenerateEventResourceShower(m_position, GetMarketIcon(false), a_value, nullptr, [bar, a_value] {
    if (bar) bar->TriggerIconPulse(a_value);
  });
}
void MeteorMeltdownEventDetailsPanel::GenerateCurrencyShower(Vector3 m_position, Enums::RARITY a_rarity) {
  GenerateCurrencyShower(m_position, GetCurrencyValue(a_rarity));
}

}  // namespace qorv
