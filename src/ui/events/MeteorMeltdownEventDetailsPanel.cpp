#include "ui/events/MeteorMeltdownEventDetailsPanel.h"

#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventMarketComponentInstance.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalBulkSellUI.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(MeteorMeltdownEventDetailsPanel) {
  QORV_FIELDS(m_crystalInventoryPanel, m_lowerPanelImage, m_arsenalButtonGO, m_recycleButtonGO, m_sellButtonToggle,
              m_sellButtonTextOutline, m_sellButtonCheckmarkObject, m_toggleTextOutlineColorGreen,
              m_toggleTextOutlineColorBrown);
  QORV_METHODS(OnRecycleButtonToggled);
}

MeteorMeltdownEventDetailsPanel::MeteorMeltdownEventDetailsPanel() = default;
MeteorMeltdownEventDetailsPanel::~MeteorMeltdownEventDetailsPanel() = default;

void MeteorMeltdownEventDetailsPanel::OnEnabled() {
  ActiveEventEntry::OnEnabled();
  if (m_crystalInventoryPanel) m_crystalInventoryPanel->InitForEvents(this);
  ShowButtons(true);
}
void MeteorMeltdownEventDetailsPanel::OnDisabled() {
  ShowButtons(false);
  ActiveEventEntry::OnDisabled();
}
void MeteorMeltdownEventDetailsPanel::ShowButtons(bool a_areShown) {
  UIUtils::SetActive(m_arsenalButtonGO, a_areShown);
  UIUtils::SetActive(m_recycleButtonGO, a_areShown);
}

// Also called when the event ends while the panel is open. Crystals can then no longer be recycled.
void MeteorMeltdownEventDetailsPanel::RefreshView() {
  ActiveEventEntry::RefreshView();
  SpriteDisplayData::UpdateImage(m_lowerPanelImage, ActiveEventsUI::GetPanelImage(Faction(), true));
  const bool isActive =
      m_eventInstance && m_eventInstance->GetEventState(TimeUtility::Server()) == QorvEventState::Active;
  if (!isActive) UIUtils::SetIsOn(m_sellButtonToggle, false);
  UIUtils::SetInteractive(m_sellButtonToggle, isActive);
}

void MeteorMeltdownEventDetailsPanel::OnRecycleButtonToggled(bool a_isOn) {
  IsInSellMode = a_isOn;
  m_crystalInventoryPanel->UnselectCrystal();
  m_crystalInventoryPanel->InitForSell(a_isOn);
  UIUtils::SetActive(m_sellButtonCheckmarkObject, a_isOn);
  if (!m_sellButtonTextOutline) return;
  m_sellButtonTextOutline->SetColor(a_isOn ? m_toggleTextOutlineColorBrown : m_toggleTextOutlineColorGreen);
}

// --- Market ---

Enums::FACTION MeteorMeltdownEventDetailsPanel::Faction() const {
  return ActiveEventsUI::GetFactionFromMarketComponent(MarketComponentInstance());
}
int32_t MeteorMeltdownEventDetailsPanel::GetMarketIcon(bool a_small) const {
  return ActiveEventsUI::GetCurrencyImage(Faction(), a_small);
}
std::string MeteorMeltdownEventDetailsPanel::GetMarketCurrencyName() const {
  const QorvEventMarketComponentInstance* part = MarketComponentInstance();
  const QorvEventMarketComponentTemplate* market = part ? part->Template() : nullptr;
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
  WorldRegionTownNameHUDUI* topBar = Screens::TopBar();
  if (!topBar) return;
  auto* screen = Owner().GetInParents<ActiveEventsUI>();
  topBar->GenerateEventResourceShower(m_position, GetMarketIcon(false), a_value, nullptr,
                                      screen ? screen->AddsToBalance(a_value) : nullptr);
}
void MeteorMeltdownEventDetailsPanel::GenerateCurrencyShower(Vector3 m_position, Enums::RARITY a_rarity) {
  GenerateCurrencyShower(m_position, GetCurrencyValue(a_rarity));
}

}  // namespace qorv
