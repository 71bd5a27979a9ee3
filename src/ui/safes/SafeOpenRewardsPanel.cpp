#include "ui/safes/SafeOpenRewardsPanel.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/sound/SoundGroup.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/LevelProgress.h"
#include "ui/safes/RewardedUnit.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(SafeOpenRewardsPanel::RarityUIItems) {
  type.In<SafeOpenRewardsPanel>();
  QORV_FIELDS(m_rarity, m_vfx, m_glow, m_dmGlow, m_label, m_labelDM, m_dmVFX, m_shell);
}

QORV_DESCRIBE(SafeOpenRewardsPanel) {
  QORV_FIELDS(m_UnitTokens, m_UnitTokenLevelPlate, m_UnitTokenLevelProgressDetails, m_levelPlateBG, m_TokenIcon,
              m_tokenParent, m_tokenImgCover, m_panelGO, m_unitViewAnchor, m_portraitImg, m_tokenBackIcon,
              m_resourceBarGold, m_resourceBarTP, m_resourceBarDust, m_labelResourceGold, m_labelResourceTP,
              m_labelResourceDust, m_resourceGO, m_resourceRewardImage, m_rewardQuantity, m_descriptionText,
              m_maxConversionAnim, m_rewardDetailsAnim, m_tokenCG, m_goldCG, m_rewardLabelAttach, m_DMTitle,
              m_DMTitlePanel, m_DMImage, m_panelDMGO, m_origDMPanelSprite, m_rarityUIItems, m_rarityFXParent,
              m_coverImage, m_additionalCoverImage, m_commonBG, m_portrait, m_displayNameField, m_descriptionField,
              m_levelRootGO, m_levelData, m_levelProgressTF, m_progressTextAnimator, m_levelFillImage, m_fillPulse,
              m_levelUpAvailableTag, m_levelUpAvailableSound);
}

LogSubSystem& SafeOpenRewardsPanel::SubSys = LogSubSystem::Create("SafeOpenRewardsPanel", LogLevel::DebugHigh);

constexpr float c_countSeconds = 0.5f;

SafeOpenRewardsPanel::SafeOpenRewardsPanel() = default;
SafeOpenRewardsPanel::~SafeOpenRewardsPanel() = default;

// --- Current reward ---

LootTableReward* SafeOpenRewardsPanel::data() const {
  return m_data.Get();
}
ResourceBarPanel* SafeOpenRewardsPanel::CurrentResourceBar() const {
  return m_currentResourceBar.Get();
}

Enums::RARITY SafeOpenRewardsPanel::GetRarity() const {
  if (const auto* tokens = As<UnitTokenReward>(m_data.Get())) return tokens->m_rarity;
  const auto* booster = As<BoosterReward>(m_data.Get());
  const DMBoosterTemplate* kind = booster ? DMBoosterManager::Find(booster->BoosterID()) : nullptr;
  return kind ? kind->m_rarity : Enums::RARITY::COMMON;
}

Enums::RTYPE SafeOpenRewardsPanel::GetResourceType() const {
  const auto* resource = As<ResourceReward>(m_data.Get());
  return resource ? resource->ResourceType() : Enums::RTYPE::NONE;
}

void SafeOpenRewardsPanel::StopCounting() {
  m_tokenIncreaseAnim.Stop();
  m_surplusAnim.Stop();
}

void SafeOpenRewardsPanel::SetData(Ref<LootTableReward> a_reward, int32_t a_coveredTokens) {
  m_data = std::move(a_reward);
  m_coveredTokens = a_coveredTokens;
  StopCounting();
  RefreshView();
}

void SafeOpenRewardsPanel::SetFakeResourceData(Ref<ResourceReward> a_reward, int32_t a_newAmount) {
  m_data = a_reward;
  StopCounting();
  ResetHidden();
  UpdateResource(*a_reward, a_newAmount);
}

void SafeOpenRewardsPanel::RefreshView() {
  ResetHidden();
  UIUtils::SetActive(m_commonBG, true);
  using enum TokenSettings::TokenDisplayType;
  TokenSettings::TokenDisplayType back = Gold;
  if (const auto* resource = As<ResourceReward>(m_data.Get())) {
    const PlayerData* player = PlayerData::Current();
    UpdateResource(*resource, player ? player->Info->GetResourceBalance(resource->ResourceType()) : resource->Amount);
    if (resource->ResourceType() != Enums::RTYPE::GOLD) back = TP;
  } else if (auto* tokens = As<UnitTokenReward>(m_data.Get())) {
    ShowTokens(*tokens);
    back = As<CitizenTokenReward>(m_data.Get()) ? Unit : Tower;
  } else if (As<CrystalAttributeDataReward>(m_data.Get())) {
    throw NotSupported("Safes hold no crystals.");
  } else if (As<BoosterReward>(m_data.Get())) {
    ShowBooster();
  }
  SpriteDisplayData::UpdateImage(m_tokenBackIcon, GameSettings::Tokens().GetTokenBackIcon(back));
}

// --- Layout ---

static void Place(const Ref<SceneObject>& a_object, Vector2 a_at) {
  if (a_object) a_object->MakeRect().SetAt(a_at);
}
static void Turn(const Ref<SceneObject>& a_object, Vector3 a_angles) {
  if (a_object) a_object->SetLocalAngles(a_angles);
}

void SafeOpenRewardsPanel::ResetHidden() {
  m_currentResourceBar = nullptr;
  UIUtils::SetEnabled(m_TokenIcon, false);
  UIUtils::SetActive(m_displayNameField, false);
  UIUtils::SetActive(m_levelUpAvailableTag, false);
  Place(m_UnitTokens, {-28, 145});
  ResetPart2();
}

void SafeOpenRewardsPanel::ResetPart2() {
  for (const Ref<ResourceBarPanel>& bar : {m_resourceBarGold, m_resourceBarTP, m_resourceBarDust}) {
    UIUtils::SetActive(bar, false);
  }
  for (const RarityUIItems& items : m_rarityUIItems) EnableUIItemsForRarity(items.m_rarity, false);
  for (const Ref<Label>& label : {m_labelResourceGold, m_labelResourceTP, m_labelResourceDust}) {
    UIUtils::SetActive(label, false);
  }
  UIUtils::SetActive(m_resourceRewardImage, false);
  UIUtils::SetActive(m_rewardQuantity, true);
  if (m_descriptionText) m_descriptionText->SetText("");
  UIUtils::SetActive(m_descriptionText, true);
  UIUtils::SetActive(m_resourceGO, false);
  UIUtils::SetActive(m_unitViewAnchor, false);
  UIUtils::SetActive(m_DMTitle, false);
  UIUtils::SetActive(m_DMImage, false);
  UIUtils::SetActive(m_DMTitlePanel, false);
  UIUtils::SetActive(m_panelDMGO, false);
  UIUtils::SetActive(m_maxConversionAnim, false);
  UIUtils::ResetTrigger(m_maxConversionAnim, "Hide");
  UIUtils::SetEnabled(m_rewardDetailsAnim, false);
  // Undoes what animations may have changed.
  Turn(m_UnitTokenLevelProgressDetails, {});
  Place(m_UnitTokenLevelProgressDetails, {-91, -150});
  Turn(m_tokenParent, {-9, 0, 0});
  Place(m_tokenParent, {-164, -105});
  Turn(m_UnitTokenLevelPlate, {});
  Place(m_UnitTokenLevelPlate, {-128, -128});
  UIUtils::SetOpacity(m_tokenCG, 1);
  UIUtils::SetOpacity(m_goldCG, 1);
}

void SafeOpenRewardsPanel::ResetToOriginalState() {
  UIUtils::SetActive(m_UnitTokens, true);
  UIUtils::SetActive(m_tokenImgCover, true);
  UIUtils::SetActive(m_panelGO, true);
  UIUtils::SetActive(m_unitViewAnchor, true);
  UIUtils::SetActive(m_portraitImg, true);
  ClearData();
  if (m_rewardLabelAttach) {
    m_rewardLabelAttach->SetOpacity(1);
    m_rewardLabelAttach->Owner().SetLocalPosition({0, -250, 0});
    m_rewardLabelAttach->Owner().SetLocalScale(Vector3::One);
  }
  if (m_levelPlateBG) m_levelPlateBG->SetColor({1, 1, 1, 1});
  if (m_panelDMGO) m_panelDMGO->SetSprite(m_origDMPanelSprite);
  UIUtils::SetActive(m_UnitTokenLevelPlate, false);
  UIUtils::SetActive(m_UnitTokenLevelProgressDetails, false);
  UIUtils::SetActive(m_tokenParent, true);
  UIUtils::SetActive(m_TokenIcon, true);
  ResetPart2();
}

void SafeOpenRewardsPanel::ClearData() {
  DestroyRarityFX();
  for (const Ref<Picture>& cover : {m_coverImage, m_additionalCoverImage}) {
    if (cover) cover->SetColor({1, 1, 1, 1});
  }
  UIUtils::SetActive(m_additionalCoverImage, false);
  UIUtils::SetActive(m_levelUpAvailableTag, false);
}

// --- Rarity ---

const SafeOpenRewardsPanel::RarityUIItems* SafeOpenRewardsPanel::GetUIItemsForRarity(Enums::RARITY a_rarity) const {
  const auto found = std::ranges::find(m_rarityUIItems, a_rarity, &RarityUIItems::m_rarity);
  return found == m_rarityUIItems.end() ? nullptr : &*found;
}

void SafeOpenRewardsPanel::EnableUIItemsForRarity(Enums::RARITY a_rarity, bool a_enable) {
  const RarityUIItems* items = GetUIItemsForRarity(a_rarity);
  if (!items) return;
  for (const Ref<SceneObject>& object : {items->m_vfx, items->m_glow, items->m_dmGlow, items->m_dmVFX}) {
    UIUtils::SetActive(object, a_enable);
  }
  UIUtils::SetActive(items->m_label, a_enable);
  UIUtils::SetActive(items->m_labelDM, a_enable);
  UIUtils::SetActive(items->m_shell, a_enable);
}

void SafeOpenRewardsPanel::InitRarityDisplay(Enums::RARITY a_rarity) {
  const TokenSettings& looks = GameSettings::Tokens();
  const int32_t effect = looks.GetRarityVFXTID(a_rarity);
  if (m_rarityFXParent && !m_rarityFX && effect != 0) {
    m_rarityFX = AssetCacher::Get().InstantiateSceneObject(effect, m_rarityFXParent.Get());
  }
  const Color tint = looks.GetRarityColorTint(a_rarity);
  const bool isHigh = a_rarity > Enums::RARITY::COMMON;
  if (m_coverImage) m_coverImage->SetColor(tint);
  UIUtils::SetActive(m_additionalCoverImage, isHigh);
  if (isHigh && m_additionalCoverImage) m_additionalCoverImage->SetColor(tint);
}

void SafeOpenRewardsPanel::DestroyRarityFX() {
  if (m_rarityFX) Destroy(m_rarityFX.Get());
  m_rarityFX = nullptr;
}

void SafeOpenRewardsPanel::ShowRarity(Enums::RARITY a_rarity, bool a_isUnit) {
  const RarityUIItems* items = GetUIItemsForRarity(a_rarity);
  if (!items) return;
  const TokenSettings& looks = GameSettings::Tokens();
  UIUtils::SetText(items->m_label,
                   a_isUnit ? looks.GetTextForRarityUnit(a_rarity) : looks.GetTextForRarityTower(a_rarity));
  UIUtils::SetActive(items->m_label, true);
  UIUtils::SetActive(items->m_shell, true);
  SpriteDisplayData::UpdateImage(items->m_shell, a_isUnit ? looks.GoonShellSprite() : looks.TowerShellSprite());
}

// --- Tokens ---

void SafeOpenRewardsPanel::ShowTokens(UnitTokenReward& a_reward) {
  UIUtils::SetActive(m_UnitTokens, true);
  UIUtils::SetActive(m_UnitTokenLevelPlate, true);
  UIUtils::SetActive(m_UnitTokenLevelProgressDetails, true);
  UIUtils::SetActive(m_unitViewAnchor, true);
  ClearData();
  InitRarityDisplay(a_reward.m_rarity);

  const RewardedUnit unit(&a_reward);
  const int32_t level = unit.citizen ? unit.citizen->Level() : unit.tower ? unit.tower->Level : 0;
  if (unit.unitKind) {
    ShowPortrait(m_portrait, unit.unitKind->GetIcon());
    UIUtils::SetText(m_descriptionField, unit.unitKind->ShortBioText);
    SetNameAndLevel(unit.unitKind->DisplayName(), level);
  } else if (unit.towerKind) {
    ShowPortrait(m_portrait, unit.towerKind->GetInspectionIcon());
    UIUtils::SetText(m_descriptionField, unit.towerKind->Description);
    SetNameAndLevel(unit.towerKind->DisplayName, level);
  }
  UIUtils::SetActive(m_displayNameField, true);
  UIUtils::SetActive(m_UnitTokenLevelProgressDetails, static_cast<bool>(unit));
  if (unit) {
    LevelProgress before = Progress(unit);
    before.tokens = std::max(0, before.tokens - a_reward.Amount);
    SetLevelProgressBars(before);
  }
  LocSettings::Current().SetAsMultipleText(m_rewardQuantity, a_reward.TokensSeen());
  ShowRarity(a_reward.m_rarity, As<CitizenTokenReward>(&a_reward) != nullptr);
}

void SafeOpenRewardsPanel::SetNameAndLevel(const Ref<LocalizationText>& a_name, int32_t a_level) {
  if (m_levelData) {
    m_levelData->SetText(std::to_string(a_level));
    UIUtils::SetActive(m_levelRootGO ? m_levelRootGO : Ref(m_levelData->Owner().Parent()), a_level > 0);
  }
  UIUtils::SetText(m_displayNameField, a_name);
}

LevelProgress SafeOpenRewardsPanel::Progress(const RewardedUnit& a_unit) const {
  LevelProgress progress = a_unit.Progress();
  progress.tokens = std::max(0, progress.tokens - m_coveredTokens);  // they may already have been used
  return progress;
}

void SafeOpenRewardsPanel::SetLevelProgressBars(const LevelProgress& a_progress) {
  a_progress.Show({m_levelFillImage, m_levelRootGO, m_levelProgressTF, m_levelUpAvailableTag});
  const bool isFull = m_levelFillImage && !a_progress.IsMaxed() && a_progress.Share() >= 1;
  UIUtils::SetActive(m_fillPulse, isFull);
}

void SafeOpenRewardsPanel::TriggerRewardValueAnimation(int32_t a_runningGoldAmount,
                                                       ResourceShowerSettings* a_settings) {
  const Ref<UnitTokenReward> tokens = As<UnitTokenReward>(m_data);
  if (!tokens) return;
  if (tokens->Amount < 1) {
    DisplayUnitTokenResourceGain(a_runningGoldAmount, tokens->m_extraGooAmount, a_settings);
    return;
  }
  m_tokenIncreaseAnim = Start(AnimateTokenIncrease(tokens, c_countSeconds, a_runningGoldAmount, a_settings));
}

void SafeOpenRewardsPanel::ShowCount(const LevelProgress& a_progress, float a_tokens) {
  UIUtils::SetMadlibArgs(m_levelProgressTF, "CUR", static_cast<int32_t>(a_tokens), false);
  UIUtils::SetMadlibArgs(m_levelProgressTF, "MAX", a_progress.Limit(), true);
  UIUtils::SetTrigger(m_progressTextAnimator, "Pulse");
  const float share = a_progress.ShareOf(a_tokens);
  if (m_levelFillImage) {
    m_levelFillImage->SetFillAmount(share);
    m_levelFillImage->SetColor(a_progress.ColorOf(share));
  }
  UIUtils::SetActive(m_fillPulse, !a_progress.IsMaxed() && share >= 1);
}

Routine SafeOpenRewardsPanel::AnimateTokenIncrease(Ref<UnitTokenReward> a_reward, float a_seconds,
                                                   int32_t a_runningGold, Ref<ResourceShowerSettings> a_settings) {
  const LevelProgress progress = Progress(RewardedUnit(a_reward.Get()));
  const int32_t start = std::max(0, progress.tokens - a_reward->Amount);
  for (const double begun = Clock::Game(); Clock::Game() - begun < a_seconds;) {
    const float share = static_cast<float>(Clock::Game() - begun) / a_seconds;
    ShowCount(progress, static_cast<float>(start) + share * static_cast<float>(progress.tokens - start));
    co_await NextFrame();
    if (m_data != a_reward) co_return;
  }
  ShowCount(progress, static_cast<float>(progress.tokens));
  const bool canLevelUp = !progress.IsMaxed() && progress.toLevel > 0 && progress.tokens >= progress.toLevel;
  UIUtils::SetActive(m_levelUpAvailableTag, canLevelUp);
  if (canLevelUp && m_levelUpAvailableSound) m_levelUpAvailableSound->Play();
  if (a_reward->m_extraGooAmount > 0) {
    DisplayUnitTokenResourceGain(a_runningGold, a_reward->m_extraGooAmount, a_settings.Get());
  }
}

// --- Gold of surplus tokens ---

void SafeOpenRewardsPanel::DisplayUnitTokenResourceGain(int32_t a_runningGold, int32_t a_extraGold,
                                                        ResourceShowerSettings* a_settings) {
  m_currentResourceBar = m_resourceBarGold;
  if (m_currentResourceBar) {
    m_currentResourceBar->UpdateDisplay(a_runningGold, false);
    m_currentResourceBar->SetFinalUpdateValue(a_runningGold + a_extraGold);
  }
  if (m_rewardDetailsAnim) {
    m_rewardDetailsAnim->SetEnabled(true);
    m_rewardDetailsAnim->Restart();  // fades in the gold bar
    m_surplusAnim = Start(WaitForGoldResourceBar(a_runningGold, a_extraGold, a_settings));
    return;
  }
  UIUtils::SetActive(m_UnitTokenLevelPlate, false);
  UIUtils::SetActive(m_UnitTokenLevelProgressDetails, false);
  UIUtils::SetActive(m_displayNameField, false);
  AnimateTokenResourceGain(a_runningGold, a_extraGold, a_settings);
}

Routine SafeOpenRewardsPanel::WaitForGoldResourceBar(int32_t a_runningGold, int32_t a_extraGold,
                                                     Ref<ResourceShowerSettings> a_settings) {
  co_await While(
      [this] { return !m_resourceBarGold || !m_resourceBarGold->Running() || (m_goldCG && m_goldCG->Opacity() < 1); });
  AnimateTokenResourceGain(a_runningGold, a_extraGold, a_settings.Get());
}

void SafeOpenRewardsPanel::AnimateTokenResourceGain(int32_t a_runningGold, int32_t a_extraGold,
                                                    ResourceShowerSettings* a_settings) {
  StartShower(Enums::RTYPE::GOLD, a_extraGold, a_runningGold + a_extraGold, a_settings);
  UIUtils::SetActive(m_maxConversionAnim, true);
  LocSettings::Current().SetAsNumberText(m_rewardQuantity, a_extraGold, true);
}

void SafeOpenRewardsPanel::AnimateAway() {
  if (m_maxConversionAnim && m_maxConversionAnim->Running()) UIUtils::SetTrigger(m_maxConversionAnim, "Hide");
}

// --- Resources ---

void SafeOpenRewardsPanel::UpdateResource(const ResourceReward& a_reward, int32_t a_finalAmount) {
  UIUtils::SetActive(m_resourceGO, true);
  Ref<Label> label = m_labelResourceGold;
  m_currentResourceBar = m_resourceBarGold;
  using enum TokenSettings::TokenDisplayType;
  TokenSettings::TokenDisplayType icon = a_reward.ResourceType() == Enums::RTYPE::GOLD ? Gold : Dust;
  if (a_reward.ResourceType() == Enums::RTYPE::DUST) {
    label = m_labelResourceDust;
    m_currentResourceBar = m_resourceBarDust;
  } else if (a_reward.ResourceType() == Enums::RTYPE::TP) {
    label = m_labelResourceTP;
    m_currentResourceBar = m_resourceBarTP;
    icon = TP;
  }
  if (m_currentResourceBar) {
    m_currentResourceBar->UpdateDisplay(std::max(0, a_finalAmount - a_reward.Amount), false);
    m_currentResourceBar->SetFinalUpdateValue(a_finalAmount);
    UIUtils::SetActive(m_currentResourceBar, true);
  }
  UIUtils::SetActive(label, true);
  UIUtils::SetActive(m_resourceRewardImage, true);
  SpriteDisplayData::UpdateImage(m_resourceRewardImage, GameSettings::Tokens().GetTokenBackIcon(icon));
  LocSettings::Current().SetAsNumberText(m_rewardQuantity, a_reward.Amount, true);
}

void SafeOpenRewardsPanel::Animator_SwapTokenBackIcon() {
  const Enums::RTYPE type = GetResourceType();
  if (type == Enums::RTYPE::NONE) return;
  SpriteDisplayData::UpdateImage(m_resourceRewardImage, GameSettings::Tokens().GetLargeCurrencyIcon(type));
}

void SafeOpenRewardsPanel::AnimateResourceGain(int32_t a_finalAmount, ResourceShowerSettings* a_settings) {
  if (m_currentResourceBar && m_data) StartShower(GetResourceType(), m_data->Amount, a_finalAmount, a_settings);
}

void SafeOpenRewardsPanel::StartShower(Enums::RTYPE a_type, int32_t a_amount, int32_t a_finalAmount,
                                       ResourceShowerSettings* a_settings) {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->GenerateResourceShower(Owner().Position(), a_type, a_amount, a_finalAmount, a_settings,
                                m_currentResourceBar.Get());
  }
}

// --- Boosters ---

static int32_t PictureOf(const DMBoosterTemplate& a_booster) {
  using Type = DMBoosterTemplate::BoosterType;
  const GameDataContainer& game = GameSettings::Game();
  if (a_booster.m_prefabID == -1) {
    if (a_booster.m_type == Type::Unit) return game.GetUnitTokenIcon(TokenSize::Large, a_booster.m_rarity);
    if (a_booster.m_type == Type::Mystery) return game.GetGenericTokenIcon(TokenSize::Large, a_booster.m_rarity);
    if (a_booster.m_type == Type::Tower) return game.GetTowerTokenIcon(TokenSize::Large, a_booster.m_rarity);
    return 0;
  }
  if (a_booster.m_type == Type::Unit) {
    const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_booster.m_prefabID);
    return unit ? unit->GetIcon() : 0;
  }
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_booster.m_prefabID);
  return tower ? tower->GetInspectionIcon() : 0;
}

void SafeOpenRewardsPanel::ShowBooster() {
  UIUtils::SetActive(m_unitViewAnchor, true);
  UIUtils::SetActive(m_commonBG, false);
  UIUtils::SetActive(m_rewardQuantity, false);
  const DMBoosterTemplate* booster = DMBoosterManager::Find(As<BoosterReward>(m_data.Get())->BoosterID());
  if (!booster) return;
  UIUtils::SetText(m_DMTitle, booster->m_title);
  UIUtils::SetActive(m_DMTitle, true);
  const int32_t picture = PictureOf(*booster);
  UIUtils::SetActive(m_DMImage, picture != 0);
  SpriteDisplayData::UpdateImage(m_DMImage, picture);
}

}  // namespace qorv
