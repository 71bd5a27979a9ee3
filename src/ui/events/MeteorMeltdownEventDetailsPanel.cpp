#include "ui/events/MeteorMeltdownEventDetailsPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "ui/crystals/CrystalBulkSellUI.h"

namespace qorv {

QORV_DESCRIBE(MeteorMeltdownEventDetailsPanel) {}

void MeteorMeltdownEventDetailsPanel::OnBulkSellPanelCreated(CrystalBulkSellUI* /*a_ui*/) {
  NotBuilt("MeteorMeltdownEventDetailsPanel::OnBulkSellPanelCreated");
}
int32_t MeteorMeltdownEventDetailsPanel::GetMarketIcon(bool /*a_small*/) const {
  NotBuilt("MeteorMeltdownEventDetailsPanel::GetMarketIcon");
}
std::string MeteorMeltdownEventDetailsPanel::GetMarketCurrencyName() const {
  NotBuilt("MeteorMeltdownEventDetailsPanel::GetMarketCurrencyName");
}
int32_t MeteorMeltdownEventDetailsPanel::GetCurrencyValue(Enums::RARITY /*a_rarity*/) {
  NotBuilt("MeteorMeltdownEventDetailsPanel::GetCurrencyValue");
}
int32_t MeteorMeltdownEventDetailsPanel::GetCurrencyValue(const CrystalInstance& /*a_crystal*/) {
  NotBuilt("MeteorMeltdownEventDetailsPanel::GetCurrencyValue");
}
bool MeteorMeltdownEventDetailsPanel::RecycleArtifact(int32_t /*m_crystalIndex*/, CrystalInventory* /*a_inventory*/) {
  NotBuilt("MeteorMeltdownEventDetailsPanel::RecycleArtifact");
}
void MeteorMeltdownEventDetailsPanel::GenerateCurrencyShower(Vector3 /*m_position*/, int32_t /*a_value*/) {
  NotBuilt("MeteorMeltdownEventDetailsPanel::GenerateCurrencyShower");
}
void MeteorMeltdownEventDetailsPanel::GenerateCurrencyShower(Vector3 /*m_position*/, Enums::RARITY /*a_rarity*/) {
  NotBuilt("MeteorMeltdownEventDetailsPanel::GenerateCurrencyShower");
}

}  // namespace qorv
