// The card of a unit or tower, owned or not: portrait in the colours of its rarity, level, tokens, price, exhaustion,
// and whether it is new. The arsenal's library is made of them, each of its seats has one, and so has the choice of a
// token to ask the guild for. Cards are used again: what one shows comes from its last load.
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

  // --- What it shows ---
  void LoadCitizenData(CitizenData* a_citData, bool a_preventInspection, bool a_showExhaustion, bool a_isNew);
  void LoadCitizenData(UnitTemplate* a_template, bool a_preventInspection, int32_t a_exhuastionIndex);  // not found yet
  void LoadDefenseTowerData(DefenseTowerUnitData* a_tower, bool a_isNew);  // none: a blank card
  void LoadDefenseTowerData(TowerDataTemplate* a_towerTemplate);           // not found yet
  void LoadBuildingAppearanceTemplate(BuildingAppearanceTemplate* a_bldg);
  void LockTowerSlot(int32_t a_unlockLevel);
  void ClearData();
  void RefreshSelf();

  // Its face alone, with the portrait if it is asked for.
  using TokenView::Init;
  void Init(UnitTemplate* a_unitTemplate, bool a_showRarity, bool a_setPortrait);
  void Init(TowerDataTemplate* a_towerTemplate, bool a_showRarity, bool a_setPortrait);

  const Ref<CitizenData>& GetCitizenData() const { return m_CitizenData; }
  const Ref<DefenseTowerUnitData>& GetTowerData() const { return m_TowerData; }
  const Ref<BuildingAppearanceTemplate>& GetAppearanceTemplate() const { return m_bldgAppearanceTemplate; }
  UnitTemplate* GetCitizenTemplate() const;  // of an owned unit or of one that is not; may be none
  int32_t GetUnitID() const;                 // -1: it holds nothing
  bool IsCitizen() const { return GetCitizenTemplate() != nullptr; }
  bool IsCitizenFound() const { return !m_LockedUnitTemplate; }
  bool IsTowerFound() const { return m_TowerData != nullptr; }
  bool IsShowingRadiation() const;
  int32_t CleanseCost() const;  // in TP
  Enums::RARITY Rarity() const { return m_rarity; }
  bool IsRadiated() const { return m_radiated; }
  bool IsGray() const { return m_amGray; }  // once it was; later loads do not change it
  bool IsUnlocked() const { return !m_locked; }
  bool Initialized() const { return m_initialized; }

  const Ref<SceneObject>& Container() const { return m_container; }
  const Ref<ArsenalTokenDragger>& UnitDragger() const { return m_unitDragger; }
  const Ref<Animator>& ArsenalAnimator() const { return m_arsenalAnimator; }

  // --- Set by who owns it ---
  void SetSelected(bool a_selected);
  bool CanSelect() const { return m_bCanSelect; }
  bool Equipped() const { return m_equipped; }  // it sits in a seat
  void SetEquipped(bool a_equipped) { m_equipped = a_equipped; }
  bool ShowName() const { return m_showName; }
  void SetShowName(bool a_show);
  bool RequestTokenState() const { return m_requestTokenState; }  // to ask the guild for: it is not to be dragged
  void SetRequestTokenState(bool a_state) { m_requestTokenState = a_state; }
  qorv::ArsenalUI* ArsenalUI() const { return m_arsenalUI; }
  void SetArsenalUI(qorv::ArsenalUI* a_arsenal) { m_arsenalUI = a_arsenal; }

  // --- What it does ---
  void OnClick() { del_elementClicked.Raise(this); }
  void OnCleanseClicked() { del_cleanseClicked.Raise(this); }
  UnitDetailsUI* OnInspectClicked();  // may be none
  void SetAsViewed();                 // and tells the server
  void HighlightCard(bool a_highlight);
  void ShowRequestView();
  void TriggerRadiationCleansedFX();
  void TriggerProgressBarTextPulse();
  // From a place of the world to where it belongs, on a layer above all others.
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
  void OnDestroyed() override;

 private:
  void HearOfTokens(bool a_listens);
  void UpdateCitizenData();
  void ShowOwned();
  void LoadNotFound(int32_t a_lootLevel);
  ArmyToken Token() const;
  void SetNameAndLevel(LocalizationText* a_name, int32_t a_level);
  void ShowCost(bool a_show);
  void ShowFaction(Enums::FACTION a_faction);
  void ShowBackside(bool a_isTower);

  // Set in the tree. Each may be missing.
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
