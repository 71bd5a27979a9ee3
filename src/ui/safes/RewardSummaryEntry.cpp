#include "ui/safes/RewardSummaryEntry.h"

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownInstance.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/LevelProgress.h"
#include "ui/safes/RewardSummaryCrystalInfoPanel.h"
#include "ui/safes/RewardSummaryUnitPanel.h"
#include "ui/safes/RewardedUnit.h"

namespace qorv {

QORV_DESCRIBE(RewardSummaryEntry) {
  QORV_FIELDS(m_resourceGO, m_resourceRewardImage, m_unitGO, m_unitView, m_crystalInfoPanel, m_rewardQuantity,
              m_overflowValue, m_overflowAmountGO);
  QORV_METHODS(ShowDetails, Animator_SwapTokenBackIcon);
}

RewardSummaryEntry::RewardSummaryEntry() = default;
RewardSummaryEntry::~RewardSummaryEntry() = default;

void RewardSummaryEntry::Init(Ref<LootTableReward> a_reward) {
  m_lootTableReward = std::move(a_reward);
  As<ResourceReward>(m_lootTableReward.Get()) ? ResetHidden() : UpdateLevelProgress();
  RefreshView();
}

void RewardSummaryEntry::SetFakeResourceData(Ref<ResourceReward> a_reward, int32_t /*a_amount*/) {
  m_lootTableReward = std::move(a_reward);
  ResetHidden();
}

void RewardSummaryEntry::ResetHidden() {
  if (m_unitView) {
    m_unitView->ShowName = false;
    m_unitView->ClearLevelUpTag();
  }
  UIUtils::SetActive(m_resourceRewardImage, false);
  UIUtils::SetActive(m_resourceGO, false);
  UIUtils::SetActive(m_unitGO, false);
  UIUtils::SetActive(m_crystalInfoPanel, false);
  UIUtils::SetActive(m_overflowAmountGO, false);
}

static void ShowNumber(const Ref<Label>& a_label, int32_t a_number) {
  UIUtils::SetMadlibArgs(a_label, LocSettings::GENERIC_NUMBER_MADLIB, a_number, true);
}

void RewardSummaryEntry::RefreshView() {
  ResetHidden();
  if (m_unitView) m_unitView->SetRarityBGActive(true);
  UIUtils::SetActive(m_rewardQuantity, true);
  if (As<ResourceReward>(m_lootTableReward.Get())) {
    UIUtils::SetActive(m_resourceGO, true);
    UIUtils::SetActive(m_resourceRewardImage, true);
    Animator_SwapTokenBackIcon();
    ShowNumber(m_rewardQuantity, m_lootTableReward->Amount);
  } else if (auto* tokens = As<UnitTokenReward>(m_lootTableReward.Get())) {
    ShowUnit(*tokens);
  } else if (const auto* crystal = As<CrystalAttributeDataReward>(m_lootTableReward.Get())) {
    UIUtils::SetActive(m_crystalInfoPanel, true);
    if (m_crystalInfoPanel) m_crystalInfoPanel->UpdateView(crystal->AttributeData(), false);
    UIUtils::SetActive(m_rewardQuantity, false);
  } else if (As<BoosterReward>(m_lootTableReward.Get())) {
    UIUtils::SetActive(m_unitGO, true);
    if (m_unitView) m_unitView->SetRarityBGActive(false);
    UIUtils::SetActive(m_rewardQuantity, false);
  }
}

void RewardSummaryEntry::ShowUnit(UnitTokenReward& a_reward) {
  UIUtils::SetActive(m_unitGO, true);
  if (m_unitView) {
    const RewardedUnit unit(&a_reward);
    unit.tower ? m_unitView->LoadDefenseTowerData(unit.tower, a_reward.IsNew)
               : m_unitView->LoadCitizenData(unit.citizen, a_reward.IsNew);
    if (a_reward.IsNew) m_unitView->SetAsNew();
    m_unitView->ShowName = true;
  }
  ShowNumber(m_rewardQuantity, a_reward.Amount);
  UIUtils::SetActive(m_rewardQuantity, a_reward.Amount > 0);  // 0 if all tokens became gold
  if (a_reward.m_extraGooAmount <= 0 || !m_overflowValue) return;
  UIUtils::SetActive(m_overflowAmountGO, true);
  ShowNumber(m_overflowValue, a_reward.m_extraGooAmount);
}

void RewardSummaryEntry::UpdateLevelProgress() {
  auto* tokens = As<UnitTokenReward>(m_lootTableReward.Get());
  if (!tokens || !m_unitView) return;
  if (const RewardedUnit unit(tokens); unit) m_unitView->SetLevelProgressBars(unit.Progress());
}

void RewardSummaryEntry::Clear() {
  if (m_unitView) m_unitView->Clear();
  if (m_crystalInfoPanel) m_crystalInfoPanel->Clear();
}

void RewardSummaryEntry::TriggerTokenAnimation() {
  auto* tokens = As<UnitTokenReward>(m_lootTableReward.Get());
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!tokens || !bar) return;
  bar->GenerateResourceShower(Owner().Position(), Enums::RTYPE::NONE, tokens->Amount, -1, nullptr, nullptr, false,
                              tokens->m_rarity);
}

void RewardSummaryEntry::OnExit() {
  const RewardedUnit unit(As<CitizenTokenReward>(m_lootTableReward.Get()));
  GameInstance* game = Current::Game();
  if (!unit.citizen || !game || !game->PlayerTown) return;
  unit.citizen->CheckForNewQuest(*game);
  game->PlayerTown->InsertNewActiveCitizen(*unit.citizen);
}

void RewardSummaryEntry::ShowDetails() {
  const RewardedUnit unit(As<UnitTokenReward>(m_lootTableReward.Get()));
  UIManager* screens = UIManager::Instance();
  if (!unit || !screens) return;
  auto* details = screens->OpenUI<UnitDetailsUI>(GameSettings::Screens().UnitDetailsNoCharUITID());
  if (!details) return;
  details->TurnOnClickBlocker(true);
  details->SkipUIRendererCleanup = true;
  unit.tower ? details->DisplayTower(unit.tower.Get()) : details->DisplayCitizen(unit.citizen.Get(), false);
}

void RewardSummaryEntry::Animator_SwapTokenBackIcon() {
  const auto* resource = As<ResourceReward>(m_lootTableReward.Get());
  if (!resource) return;
  SpriteDisplayData::UpdateImage(m_resourceRewardImage,
                                 GameSettings::Tokens().GetLargeCurrencyIcon(resource->ResourceType()));
}

}  // namespace qorv
