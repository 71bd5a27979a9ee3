// Says how many crystals are marked and what they bring, and sells them all. Lists of crystals open it for dust, that
// of an event for the event's currency.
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

  // Called by name.
  void OnSellClicked();
  void OnSellWithoutCloseClicked();
  void OnCancelClicked();

  std::function<void()> OnSell;
  std::function<void()> OnCancel;

 private:
  // Set in the tree.
  Ref<Visual> m_numArtifactsLT;
  Ref<Picture> m_amtIcon;
  Ref<Visual> m_amtText;
  Ref<Picture> m_panelImage;
};

}  // namespace qorv
