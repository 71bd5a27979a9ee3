// The panel of SafeOpenUI that shows the current reward: tokens of a unit or tower, a resource, or a booster. The
// player's balances already include the reward, so its animations start from a lower number.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class FadeGroup;
class Label;
class LocalizationText;
class LocalizedText;
class LogSubSystem;
class LootTableReward;
class Picture;
class ResourceBarPanel;
class ResourceReward;
class ResourceShowerSettings;
class SpecificSoundGroup;
class Sprite;
class UnitTokenReward;
struct LevelProgress;
struct RewardedUnit;

class SafeOpenRewardsPanel final : public Component {
  QORV_TYPE(SafeOpenRewardsPanel, Component)
 public:
  // Objects that are shown for one rarity only.
  struct RarityUIItems {
    QORV_STRUCT(RarityUIItems)
    Enums::RARITY m_rarity = Enums::RARITY::NONE;
    Ref<SceneObject> m_vfx;
    Ref<SceneObject> m_glow;
    Ref<SceneObject> m_dmGlow;
    Ref<LocalizedText> m_label;
    Ref<LocalizedText> m_labelDM;
    Ref<SceneObject> m_dmVFX;
    Ref<Picture> m_shell;
  };
  static LogSubSystem& SubSys;

  SafeOpenRewardsPanel();
  ~SafeOpenRewardsPanel() override;

  void StopCounting();  // called before the next reward or the summary is shown
  // Throws for crystals, which safes do not contain. a_coveredTokens: tokens of the same unit or tower that are
  // revealed later.
  void SetData(Ref<LootTableReward> a_reward, int32_t a_coveredTokens);
  // a_newAmount: the final number on the resource bar.
  void SetFakeResourceData(Ref<ResourceReward> a_reward, int32_t a_newAmount);
  void ResetToOriginalState();

  LootTableReward* data() const;  // may be null
  Enums::RARITY GetRarity() const;
  Enums::RTYPE GetResourceType() const;  // NONE if the reward is no resource
  ResourceBarPanel* CurrentResourceBar() const;

  // Call this once the panel is visible. a_runningGoldAmount: the player's gold before the gold for surplus tokens.
  void TriggerRewardValueAnimation(int32_t a_runningGoldAmount, ResourceShowerSettings* a_settings);
  void AnimateResourceGain(int32_t a_finalAmount, ResourceShowerSettings* a_settings);
  void AnimateAway();
  void Animator_SwapTokenBackIcon();

  void OnDestroyed() override { DestroyRarityFX(); }

 private:
  void RefreshView();
  void ResetHidden();
  void ResetPart2();
  void ClearData();

  void ShowTokens(UnitTokenReward& a_reward);
  void ShowBooster();
  void InitRarityDisplay(Enums::RARITY a_rarity);
  void DestroyRarityFX();
  const RarityUIItems* GetUIItemsForRarity(Enums::RARITY a_rarity) const;
  void EnableUIItemsForRarity(Enums::RARITY a_rarity, bool a_enable);
  void ShowRarity(Enums::RARITY a_rarity, bool a_isUnit);
  void SetNameAndLevel(const Ref<LocalizationText>& a_name, int32_t a_level);
  void SetLevelProgressBars(const LevelProgress& a_progress);
  LevelProgress Progress(const RewardedUnit& a_unit) const;  // including the current reward
  Routine AnimateTokenIncrease(Ref<UnitTokenReward> a_reward, float a_seconds, int32_t a_runningGold,
                               Ref<ResourceShowerSettings> a_settings);
  // Shows an intermediate number while the tokens count up.
  void ShowCount(const LevelProgress& a_progress, float a_tokens);

  void UpdateResource(const ResourceReward& a_reward, int32_t a_finalAmount);
  void DisplayUnitTokenResourceGain(int32_t a_runningGold, int32_t a_extraGold, ResourceShowerSettings* a_settings);
  Routine WaitForGoldResourceBar(int32_t a_runningGold, int32_t a_extraGold, Ref<ResourceShowerSettings> a_settings);
  void AnimateTokenResourceGain(int32_t a_runningGold, int32_t a_extraGold, ResourceShowerSettings* a_settings);
  void StartShower(Enums::RTYPE a_type, int32_t a_amount, int32_t a_finalAmount, ResourceShowerSettings* a_settings);

  // Set by the .tree file: tokens.
  Ref<SceneObject> m_UnitTokens;
  Ref<SceneObject> m_UnitTokenLevelPlate;
  Ref<SceneObject> m_UnitTokenLevelProgressDetails;
  Ref<Picture> m_levelPlateBG;
  Ref<Picture> m_TokenIcon;
  Ref<SceneObject> m_tokenParent;
  Ref<SceneObject> m_tokenImgCover;
  Ref<SceneObject> m_panelGO;
  Ref<SceneObject> m_unitViewAnchor;
  Ref<Picture> m_portraitImg;
  Ref<Picture> m_tokenBackIcon;
  // Resources.
  Ref<ResourceBarPanel> m_resourceBarGold;
  Ref<ResourceBarPanel> m_resourceBarTP;
  Ref<ResourceBarPanel> m_resourceBarDust;
  Ref<Label> m_labelResourceGold;
  Ref<Label> m_labelResourceTP;
  Ref<Label> m_labelResourceDust;
  Ref<SceneObject> m_resourceGO;
  Ref<Picture> m_resourceRewardImage;
  Ref<Label> m_rewardQuantity;
  Ref<Label> m_descriptionText;
  // Animations.
  Ref<Animator> m_maxConversionAnim;  // for the gold that replaces surplus tokens
  Ref<Animator> m_rewardDetailsAnim;
  Ref<FadeGroup> m_tokenCG;
  Ref<FadeGroup> m_goldCG;
  Ref<FadeGroup> m_rewardLabelAttach;
  // Boosters.
  Ref<Label> m_DMTitle;
  Ref<SceneObject> m_DMTitlePanel;
  Ref<Picture> m_DMImage;
  Ref<Picture> m_panelDMGO;
  Ref<Sprite> m_origDMPanelSprite;
  // Rarity.
  std::vector<RarityUIItems> m_rarityUIItems;
  Ref<SceneObject> m_rarityFXParent;
  Ref<Picture> m_coverImage;
  Ref<Picture> m_additionalCoverImage;
  Ref<Picture> m_commonBG;
  // Unit or tower.
  Ref<Picture> m_portrait;
  Ref<Label> m_displayNameField;
  Ref<Label> m_descriptionField;
  Ref<SceneObject> m_levelRootGO;
  Ref<Label> m_levelData;
  Ref<Label> m_levelProgressTF;  // with the placeholders CUR and MAX
  Ref<Animator> m_progressTextAnimator;
  Ref<Picture> m_levelFillImage;
  Ref<SceneObject> m_fillPulse;
  Ref<SceneObject> m_levelUpAvailableTag;
  Ref<SpecificSoundGroup> m_levelUpAvailableSound;

  Ref<LootTableReward> m_data;
  int32_t m_coveredTokens = 0;
  Ref<ResourceBarPanel> m_currentResourceBar;
  Ref<SceneObject> m_rarityFX;
  RoutineHandle m_tokenIncreaseAnim;
  RoutineHandle m_surplusAnim;
};

}  // namespace qorv
