// The details of an event in which crystals are recycled into the currency of its market. It holds the player's grid of
// crystals.
#pragma once

#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class CrystalBulkSellUI;
class CrystalInstance;
class CrystalInventory;
class QorvEventMarketComponentInstance;

class MeteorMeltdownEventDetailsPanel : public ActiveEventEntry {
  QORV_TYPE(MeteorMeltdownEventDetailsPanel, ActiveEventEntry)
 public:
  bool IsInSellMode = false;

  void OnBulkSellPanelCreated(CrystalBulkSellUI* a_ui);
  int32_t GetMarketIcon(bool a_small) const;  // template id of a sprite
  std::string GetMarketCurrencyName() const;
  static int32_t GetCurrencyValue(Enums::RARITY a_rarity);
  static int32_t GetCurrencyValue(const CrystalInstance& a_crystal);
  bool RecycleArtifact(int32_t m_crystalIndex, CrystalInventory* a_inventory);
  void GenerateCurrencyShower(Vector3 m_position, int32_t a_value);
  void GenerateCurrencyShower(Vector3 m_position, Enums::RARITY a_rarity);

 private:
  const QorvEventMarketComponentInstance* Market() const;  // of the event; may be none
  Enums::FACTION Faction() const;
};

}  // namespace qorv
