// A crystal in the reward summary of SafeOpenUI.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/view/Color32.h"
#include "ui/army/TokenView.h"

namespace qorv {

class CrystalAttributeData;
class CrystalInventoryEntry;
class LogSubSystem;
class Visual;

class RewardSummaryCrystalInfoPanel final : public TokenView {
  QORV_TYPE(RewardSummaryCrystalInfoPanel, TokenView)
 public:
  static LogSubSystem& SubSys;

  RewardSummaryCrystalInfoPanel();
  ~RewardSummaryCrystalInfoPanel() override;

  Ref<CrystalInventoryEntry> Entry;

  void UpdateView(Ref<CrystalAttributeData> a_attributes, bool a_animateUpdate);
  void UpdateView(Ref<CrystalInstance> a_crystal, int32_t a_emptySlotNum = 0);  // a_crystal may be null
  void SetEmpty();
  void TintRarityGraphics(Enums::RARITY a_rarity);
  void ClickedHideUpgradInfoButton();
  bool IsEquippable() const { return m_isEquippable; }

  void OnStarted() override;

 private:
  // Set by the .tree file.
  Ref<Picture> m_crystalImage;
  Ref<Picture> m_setImage;
  Ref<Picture> m_primaryEffectIcon;
  std::vector<Ref<Visual>> m_RarityTintItems;
  Color32 m_bgTintCitizen{255, 255, 255};
  Color32 m_setTintCitizen{80, 80, 80};
  bool m_isEquippable = true;

  Ref<CrystalInstance> m_crystalInstance;
  bool m_viewInitComplete = false;
};

}  // namespace qorv
