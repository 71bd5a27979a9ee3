// The details of an event in which crystals are recycled into the currency of its shop. Shows the player's crystals,
// which can be recycled one at a time or in bulk.
#pragma once

#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class CrystalBulkSellUI;
class CrystalInstance;
class CrystalInventory;
class CrystalInventoryPanel;
class Toggle;

class MeteorMeltdownEventDetailsPanel : public ActiveEventEntry {
  QORV_TYPE(MeteorMeltdownEventDetailsPanel, ActiveEventEntry)
 public:
  MeteorMeltdownEventDetailsPanel();
  ~MeteorMeltdownEventDetailsPanel() override;

  bool IsInSellMode = false;

  void RefreshView() override;
  void OnRecycleButtonToggled(bool a_isOn);

  // --- For the crystal screens ---
  void OnBulkSellPanelCreated(CrystalBulkSellUI* a_ui);
  int32_t GetMarketIcon(bool a_small) const;  // template id of a sprite
  std::string GetMarketCurrencyName() const;
  static int32_t GetCurrencyValue(Enums::RARITY a_rarity);
  static int32_t GetCurrencyValue(const CrystalInstance& a_crystal);
  bool RecycleArtifact(int32_t m_crystalIndex, CrystalInventory* a_inventory);
  void GenerateCurrencyShower(Vector3 m_position, int32_t a_value);
  void GenerateCurrencyShower(Vector3 m_position, Enums::RARITY a_rarity);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Enums::FACTION Faction() const;
  void ShowButtons(bool a_areShown);

  // Set by the .tree file.
  Ref<CrystalInventoryPanel> m_crystalInventoryPanel;
  Ref<Picture> m_lowerPanelImage;
  Ref<SceneObject> m_arsenalButtonGO;
  Ref<SceneObject> m_recycleButtonGO;
  Ref<Toggle> m_sellButtonToggle;
  Ref<Shadow> m_sellButtonTextOutline;
  Ref<SceneObject> m_sellButtonCheckmarkObject;
  Color m_toggleTextOutlineColorGreen;
  Color m_toggleTextOutlineColorBrown;
};

}  // namespace qorv
