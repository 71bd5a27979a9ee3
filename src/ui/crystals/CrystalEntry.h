// Base class for the card of a crystal in CrystalInventoryUI: either in the grid or in a slot of a unit.
#pragma once

#include <functional>

#include "engine/view/Color32.h"
#include "ui/army/TokenView.h"

namespace qorv {

class CostTableAddress;
class LocalizationText;
class Visual;

class CrystalEntry : public TokenView {
  QORV_TYPE(CrystalEntry, TokenView)
 public:
  ~CrystalEntry() override;

  CrystalInstance* Data() const;  // may return null
  void Clear() override;
  virtual bool IsSellMode() const = 0;
  virtual void Refresh(CrystalInstance* a_crystal);
  void ShowRemoveCost(bool a_show);
  // Removes the crystal from its unit. a_callback receives true if it succeeded. Fails if the price has risen since
  // ShowRemoveCost displayed it, because a live event has ended.
  void RequestRemove(std::function<void(bool)> a_callback);

  // Includes price changes by live events.
  static CostTableAddress GetRemoveCostTableAddress(const CrystalInstance* a_crystal);

 protected:
  CrystalEntry();

  // Set by the .tree file.
  Ref<Picture> m_primaryIcon;
  Ref<Picture> m_levelBackground;
  Ref<Visual> m_levelText;
  Ref<Picture> m_crystalSlotImage;
  Ref<Picture> m_crystalImage;
  Ref<Picture> m_setImage;
  Color32 m_setTintCitizen{80, 80, 80, 255};
  bool m_showRarityBackground = true;
  Ref<Picture> m_rarityBackground;
  Ref<SceneObject> m_removeCostGO;
  Ref<Visual> m_removeCostText;
  Ref<Picture> m_removeCostIcon;
  Ref<SceneObject> m_newObject;
  Ref<LocalizationText> m_maxValueText;

  Ref<CrystalInstance> m_data;
  int32_t m_shownRemoveCost = 0;
};

}  // namespace qorv
