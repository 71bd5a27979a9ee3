// The card of a unit or tower, owned or not: portrait, rarity, level, tokens, cost, exhaustion, and whether it is new.
// Used in the library and the slots of the arsenal, and when the player chooses a token to request from the guild.
// Cards are reused; each Load function replaces the previous content.
#pragma once

#include "foundation/events/Event.h"
#include "ui/army/TokenGlide.h"
#include "ui/army/TokenView.h"

namespace qorv {

class Animator;
class ArmyToken;
class ArsenalTokenDragger;
class ArsenalUI;
class BuildingAppearanceTemplate;
class LocalizationText;
class LocalizedText;
class UnitDetailsUI;
class Visual;

class ArsenalTokenEntry final : public TokenView {
  QORV_TYPE(ArsenalTokenEntry, TokenView)
 public:
  Event<ArsenalTokenEntry*> del_elementClicked;
  Event<ArsenalTokenEntry*> del_cleanseClicked;

  ArsenalTokenEntry();
  ~ArsenalTokenEntry() override;

  // --- Content ---
  void LoadCitizenData(CitizenData* a_citData, bool a_preventInspection, bool a_showExhaustion, bool a_isNew);
  void LoadCitizenData(UnitTemplate* a_template, bool a_preventInspection, int32_t a_exhuastionIndex);  // not owned
  void LoadDefenseTowerData(DefenseTowerUnitData* a_tower, bool a_isNew);  // null: a blank card
  void LoadDefenseTowerData(TowerDataTemplate* a_towerTemplate);           // not owned
  void LoadBuildingAppearanceTemplate(BuildingAppearanceTemplate* a_bldg);
  void LockTowerSlot(int32_t a_unlockLevel);
  void ClearData();
  void RefreshSelf();

  // Shows only the rarity and, if a_setPortrait is true, the portrait.
  using TokenView::Init;
  void Init(UnitTemplate* a_unitTemplate, bool a_showRarity, bool a_setPortrait);
  void Init(TowerDataTemplate* a_towerTemplate, bool a_showRarity, bool a_setPortrait);

  const Ref<CitizenData>& GetCitizenData() const { return m_CitizenData; }
  const Ref<DefenseTowerUnitData>& GetTowerData() const { return m_TowerData; }
  const Ref<BuildingAppearanceTemplate>& GetAppearanceTemplate() const { return m_bldgAppearanceTemplate; }
  UnitTemplate* GetCitizenTemplate() const;  // owned or not; may be null
  int32_t GetUnitID() const;                 // -1 if the card is empty
  bool IsCitizen() const { return GetCitizenTemplate() != nullptr; }
  bool IsCitizenFound() const { return !m_LockedUnitTemplate; }
  bool IsTowerFound() const { return m_TowerData != nullptr; }
  bool IsShowingRadiation() const;
  int32_t CleanseCost() const;  // TP
  Enums::RARITY Rarity() const { return m_rarity; }
  bool IsRadiated() const { return m_radiated; }
  bool IsGray() const { return m_amGray; }  // remains true after the first SetPortraitGreyScale()
  bool IsUnlocked() const { return !m_locked; }
  bool Initialized() const { return m_initialized; }

  const Ref<SceneObject>& Container() const { return m_container; }
  const Ref<ArsenalTokenDragger>& UnitDragger() const { return m_unitDragger; }
  const Ref<Animator>& ArsenalAnimator() const { return m_arsenalAnimator; }

  // --- State, set by the owner of the card ---
  void SetSelected(bool a_selected);
  bool CanSelect() const { return m_bCanSelect; }
  bool Equipped() const { return m_equipped; }  // placed in a slot
  void SetEquipped(bool a_equipped) { m_equipped = a_equipped; }
  bool ShowName() const { return m_showName; }
  void SetShowName(bool a_show);
  // True while choosing a token to request; such cards cannot be dragged.
  bool RequestTokenState() const { return m_requestTokenState; }
  void SetRequestTokenState(bool a_state) { m_requestTokenState = a_state; }
  qorv::ArsenalUI* ArsenalUI() const { return m_arsenalUI; }
  void SetArsenalUI(qorv::ArsenalUI* a_arsenal) { m_arsenalUI = a_arsenal; }

  // --- Actions and effects ---
  void OnClick() { del_elementClicked.Raise(this); }
  void OnCleanseClicked() { del_cleanseClicked.Raise(this); }
  UnitDetailsUI* OnInspectClicked();  // may return null
  void SetAsViewed();                 // also notifies the server
  void HighlightCard(bool a_highlight);
  void ShowRequestView();
  void TriggerRadiationCleansedFX();
  void TriggerProgressBarTextPulse();
  // Moves a_movingTransform from a_startPosition (world coordinates) smoothly back to its parent. During the move it
  // belongs to a_newParent, a layer above all cards.
  void SwapSmoothMove(SceneObject* a_movingTransform, float a_moveTime, SceneObject* a_newParent,
                      Vector3 a_startPosition);
  void FinishSwapMove() { m_swapGlide.Finish(); }

  void SetPortraitImage(int32_t a_spriteTID);
  void SetPortraitGreyScale();
  void SetRadiated(bool a_radiated);
  void EnableNewObject(bool a_enable);
  void TintRarityGraphics(int32_t a_rarity);
  void SetRarity(int32_t a_rarity);
  void SetLevelProgressBars(int32_t a_held, int32_t a_needed, Enums::RARITY a_rarity);
  void UpdateTokenAmount(int32_t a_count);

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void ListenToTokenChanges(bool a_listens);
  void UpdateCitizenData();
  void ShowOwned();
  void LoadNotFound(int32_t a_lootLevel);
  ArmyToken Token() const;
  void SetNameAndLevel(LocalizationText* a_name, int32_t a_level);
  void ShowCost(bool a_show);
  void ShowFaction(Enums::FACTION a_faction);
  void ShowBackside(bool a_isTower);

  // Set by the .tree file. Each may be null.
  Ref<Picture> m_normalPortrait;
  Ref<Picture> m_radiatedPortrait;
  Ref<Picture> m_lockedPortrait;
  std::vector<Ref<Visual>> m_RarityTintItems;
  Ref<SceneObject> m_commonBG;
  Ref<SceneObject> m_DeployGooIconGO;
  Ref<LocalizedText> m_DeployCostTF;
  int32_t m_newGOTID = 0;
  Ref<SceneObject> m_newGOParent;
  Ref<SceneObject> m_container;
  Ref<SceneObject> m_maxLevelIconObject;
  Ref<ArsenalTokenDragger> m_unitDragger;
  Ref<Picture> m_backsideImage;
  Ref<Animator> m_arsenalAnimator;
  Ref<SceneObject> m_highlight;
  Ref<Picture> m_factionImage;
  Ref<SceneObject> m_levelRootGO;
  Ref<LocalizedText> m_levelData;
  Ref<LocalizedText> m_LevelProgressTF;
  Ref<Picture> m_levelFillImage;
  Ref<SceneObject> m_constantFillPulse;
  Ref<SceneObject> m_levelUpAvailableTag;
  Ref<SceneObject> m_efficiencyGO;
  Ref<Picture> m_efficiencyFill;
  Ref<SceneObject> m_LockIcon;
  Ref<LocalizedText> m_notFoundText;
  Ref<LocalizedText> m_unlockRankText;
  Ref<SceneObject> m_radiatedCoverImage;
  Ref<SceneObject> m_radiationCleansedFX;
  Ref<SceneObject> m_towerCountGO;
  Ref<LocalizedText> m_towerCountText;
  Ref<LocalizedText> m_nameText;

  Ref<CitizenData> m_CitizenData;
  Ref<UnitTemplate> m_LockedUnitTemplate;
  Ref<BuildingAppearanceTemplate> m_bldgAppearanceTemplate;
  Ref<DefenseTowerUnitData> m_TowerData;
  Ref<TowerDataTemplate> m_towerDataTemplate;
  bool m_requestTokenState = false;
  qorv::ArsenalUI* m_arsenalUI = nullptr;
  bool m_initialized = false;
  Ref<SceneObject> m_newObject;
  bool m_amGray = false;
  bool m_locked = false;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  bool m_showExhaustion = true;
  bool m_showName = true;
  bool m_bCanSelect = true;
  bool m_equipped = false;
  bool m_isNew = false;
  bool m_radiated = false;
  bool m_isMaxed = false;
  TokenGlide m_swapGlide;
};

}  // namespace qorv
