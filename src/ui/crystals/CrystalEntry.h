// The card of one crystal on the screen of all crystals: in the grid, or in a place of a unit.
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

  CrystalInstance* Data() const;  // may be none
  void Clear() override;
  virtual bool IsSellMode() const = 0;
  virtual void Refresh(CrystalInstance* a_crystal);
  void ShowRemoveCost(bool a_show);
  // Takes it off its unit.
  void RequestRemove(std::function<void(bool)> a_callback);

  // With the prices of live events.
  static CostTableAddress GetRemoveCostTableAddress(const CrystalInstance* a_crystal);

 protected:
  CrystalEntry();

  // Set in the tree.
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
  bool m_hasRemoveCost = false;
};

}  // namespace qorv
