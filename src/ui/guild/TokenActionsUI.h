// The tile of a unit or tower with buttons for details, level-up and requesting tokens. TokenRequestPickerUI shows it
// above its list.
#pragma once

#include "ui/guild/DonationsReceivedTokenPanel.h"

namespace qorv {

class BuildingAppearanceTemplate;
class Button;
class TokenRequestPickerUI;

class TokenActionsUI final : public DonationsReceivedTokenPanel {
  QORV_TYPE(TokenActionsUI, DonationsReceivedTokenPanel)
 public:
  TokenActionsUI();
  ~TokenActionsUI() override;

  void LoadCitizenData(CitizenData* a_citizen, bool a_preventInspection, bool a_showExhaustion, bool a_isNew) override;
  void UpdateCitizenData(CitizenData* a_citizen, bool a_unused) override;
  void LoadDefenseTowerData(DefenseTowerUnitData* a_tower, bool a_isNew) override;
  void LoadDefenseTowerData(TowerDataTemplate* a_template);  // for towers that the player does not own
  void UpdateBuildingInfo(BuildingAppearanceTemplate* a_appearance);
  void ClearData() override;
  UnitTemplate* GetCitizenTemplate() const;  // may be null

  bool Equipped() const { return m_equipped; }
  void SetEquipped(bool a_equipped) { m_equipped = a_equipped; }
  const Ref<TokenRequestPickerUI>& TokenRequestView() const { return m_tokenRequestView; }  // may be null
  void SetTokenRequestView(Ref<TokenRequestPickerUI> a_view) { m_tokenRequestView = std::move(a_view); }
  void SetRequestButtonActive(bool a_active);
  void SetAsViewed();  // also informs the server
  void OnInspectClicked();

  // --- Buttons ---
  void OnInspectButton();
  void OnUpgradeButton() { OnInspectButton(); }
  void OnRequestButton();
  void OnCloseButton();
  void OnEquipButton() {}
  void OnCleanseClicked() {}

 private:
  void RefreshSelection() override;
  void ShowCost(int32_t a_cost);  // hidden if a_cost is negative
  void RefreshCleanseButton();

  // Set by the .tree file. Each may be null.
  Ref<Button> m_UseButton;
  Ref<SceneObject> m_UseButtonTooltipEmitter;
  Ref<Button> m_InspectButton;
  Ref<SceneObject> m_UpgradeButtonGO;
  Ref<Button> m_CleanseButton;
  Ref<Button> m_RequestTokensButtonGO;
  Ref<Visual> m_cleanseButtonCostText;
  Ref<SceneObject> m_DeployGooIconGO;
  Ref<Label> m_DeployCostTF;
  Ref<SceneObject> m_radiatedCoverImage;
  bool m_preventInspection = false;

  Ref<BuildingAppearanceTemplate> m_bldgAppearanceTemplate;
  bool m_equipped = false;
  Ref<TokenRequestPickerUI> m_tokenRequestView;
};

}  // namespace qorv
