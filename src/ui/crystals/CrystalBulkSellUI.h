// Displays the number and the total value of the marked crystals, with a button that sells them all: for dust, or for
// the currency of an event.
#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace qorv {

class Picture;
class Visual;
struct Color;

class CrystalBulkSellUI final : public Component {
  QORV_TYPE(CrystalBulkSellUI, Component)
 public:
  CrystalBulkSellUI();
  ~CrystalBulkSellUI() override;

  void Init(std::function<void()> a_onSell, std::function<void()> a_onCancel);
  void UpdateAmtText(int32_t a_sellValue, int32_t a_numArtifacts);
  void Close();

  void SetTextColor(Color a_color);
  void SetPanelCurrencyIcon(int32_t a_tid);
  void SetPanelImage(int32_t a_tid);

  // Called by name from .tree and .graph files.
  void OnSellClicked();
  void OnSellWithoutCloseClicked();
  void OnCancelClicked();

  std::function<void()> OnSell;
  std::function<void()> OnCancel;

 private:
  // Set by the .tree file.
  Ref<Visual> m_numArtifactsLT;
  Ref<Picture> m_amtIcon;
  Ref<Visual> m_amtText;
  Ref<Picture> m_panelImage;
};

}  // namespace qorv
