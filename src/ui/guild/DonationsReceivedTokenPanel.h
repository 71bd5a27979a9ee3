// The large tile of a unit or tower: portrait, name, level, and progress towards the next level. Updates the progress
// when the number of tokens changes.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/army/TokenView.h"

namespace qorv {

class ArmyToken;
class Label;
class Visual;

class DonationsReceivedTokenPanel : public TokenView {
  QORV_TYPE(DonationsReceivedTokenPanel, TokenView)
 public:
  DonationsReceivedTokenPanel();
  ~DonationsReceivedTokenPanel() override;

  // The bool parameters have no effect, except for a_showExhaustion in TokenActionsUI.
  virtual void LoadCitizenData(CitizenData* a_citizen, bool a_preventInspection, bool a_showExhaustion, bool a_isNew);
  virtual void LoadDefenseTowerData(DefenseTowerUnitData* a_tower, bool a_isNew);
  virtual void UpdateCitizenData(CitizenData* a_citizen, bool a_unused);  // ignored for other units than the loaded one
  virtual void ClearData();
  void UpdateTokenAmount(int32_t a_tokenCount);
  // a_needed is -1 at the highest level.
  void SetLevelProgressBars(int32_t a_held, int32_t a_needed, Enums::RARITY a_rarity);
  void SetNameAndLevel(const std::string& a_name, int32_t a_level);  // levels below 1 are hidden
  void SetRarity(int32_t a_rarity);
  void ResetRarity() { TintRarityGraphics(0); }

  bool ShowName() const { return m_showName; }
  void SetShowName(bool a_show);
  bool Selected() const;
  void SetSelected(bool a_selected);

  void OnCreated() override;

 protected:
  bool IsFull() const { return m_isFull; }  // enough tokens for the next level
  virtual void RefreshSelection();
  void ShowLockedPortrait(int32_t a_sprite);
  void ListenToTokenChanges(bool a_listens);
  ArmyToken Token() const;

  Ref<CitizenData> m_CitizenData;
  Ref<UnitTemplate> m_LockedUnitTemplate;
  Ref<DefenseTowerUnitData> m_TowerData;
  Ref<TowerDataTemplate> m_towerDataTemplate;

  // Set by the .tree file. Each may be null.
  std::vector<Ref<Visual>> m_RarityTintItems;
  Ref<Label> m_displayNameField;
  Ref<SceneObject> m_selectedBackplane;
  Ref<SceneObject> m_levelRootGO;
  Ref<Label> m_levelData;
  Ref<Visual> m_levelProgressTF;
  Ref<Picture> m_levelFillImage;
  Ref<SceneObject> m_constantFillPulse;
  Color m_lockedPortraitTintColor{0.5f, 0.5f, 0.5f, 1};

 private:
  void TintRarityGraphics(int32_t a_rarity);
  void ShowOwned(const ArmyToken& a_token);
  void ShowPortrait(int32_t a_sprite, Color a_color);

  bool m_showName = true;
  bool m_isFull = false;
};

}  // namespace qorv
