// The tile of a unit or tower with what one can do with it: look at it, raise its level, ask the guild for its tokens.
// The screen on which the player chooses what to ask for lays it over its list.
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
  void LoadDefenseTowerData(TowerDataTemplate* a_template);  // one that the player does not have
  void UpdateBuildingInfo(BuildingAppearanceTemplate* a_appearance);
  void ClearData() override;
  UnitTemplate* GetCitizenTemplate() const;  // may be none

  bool Equipped() const { return m_equipped; }
  void SetEquipped(bool a_equipped) { m_equipped = a_equipped; }
  const Ref<TokenRequestPickerUI>& TokenRequestView() const { return m_tokenRequestView; }  // may be none
  void SetTokenRequestView(Ref<TokenRequestPickerUI> a_view) { m_tokenRequestView = std::move(a_view); }
  void SetRequestButtonActive(bool a_active);
  void SetAsViewed();  // and tells the server
  void OnInspectClicked();

  // --- Its buttons ---
  void OnInspectButton();
  void OnUpgradeButton() { OnInspectButton(); }
  void OnRequestButton();
  void OnCloseButton();
  void OnEquipButton() {}
  void OnCleanseClicked() {}

 private:
  void RefreshSelection() override;
  void ShowCost(int32_t a_cost);  // below 0: it has none
  void RefreshCleanseButton();

  // Set in the tree. Each may be missing.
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
