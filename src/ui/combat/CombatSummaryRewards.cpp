// Part of CombatSummaryUI: the rewards of a battle. Displays safes or meteors, opens them when the player continues, or
// explains why there are none.
#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/events/EventRewards.h"
#include "ui/flow/WonCrates.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/MeteorModelData.h"
#include "ui/safes/MeteorRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeModelSettings.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

static const SafeTemplate* KindOf(const CrateReward* a_reward) {
  const CrateData* crate = a_reward ? a_reward->Crate() : nullptr;
  return crate ? crate->Template.Get() : nullptr;
}

bool CombatSummaryUI::IsCrateMeteor(const CrateReward* a_reward) {
  const SafeTemplate* safe = KindOf(a_reward);
  return safe && safe->IsMeteorSafe();
}

// Returns the last meteor or, if there is none, the last crate.
static Ref<CrateReward> ChooseCrate(const LootTableRewards& a_rewards) {
  Ref<CrateReward> chosen;
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    const Ref<CrateReward> crate = As<CrateReward>(reward);
    const bool staysChosen =
        CombatSummaryUI::IsCrateMeteor(chosen.Get()) && !CombatSummaryUI::IsCrateMeteor(crate.Get());
    if (crate && !staysChosen) chosen = crate;
  }
  return chosen;
}

void CombatSummaryUI::ShowNoRewards() {
  const bool isPanelShown = m_rewardsAnimator && m_rewardsAnimator->Owner().Active();
  if (!m_noRewardText || m_isQuest || m_hasRankUpdate || isPanelShown) return;
  // The server may reject a battle even if all stars were won.
  const bool isRefused = m_rankChange && m_rankChange->m_verificationResult > BattleRecord::VerifyResult::Passed;
  const char* reason = isRefused ? "NotCounted" : m_isVictory && m_isUndelivered ? "NotHeardYet" : nullptr;
  UIUtils::SetText(m_noRewardText, reason ? New<LocalizationText>("Combat", reason) : m_noRewardsText);
  m_showNoReward = true;
  UIUtils::SetActive(m_rewardsAnimator, true);
}

// Called if the player leaves before the server has rolled the rewards. Displays them on the current screen, except
// during a fight or a tutorial.
static void ShowLateRewards(LootTableRewards* a_rolled, CrateReward* a_crate) {
  LoadingScreen::DelayWhileLoading([rolled = Ref(a_rolled), crate = Ref(a_crate), bars = BarHold(Enums::RTYPE::NONE)] {
    const CombatManager* combat = Current::Combat();
    const bool isFighting = combat && combat->CurrentStage != CombatManager::Stage::OutOfCombat;
    const bool isLearning = TutorialManager::ActiveTutorial();
    if (isFighting || isLearning || SafeOpenUI::IsOpen()) return;
    EventRewards::Show(rolled, crate->Crate()->Template, Vector3(), nullptr);
  });
}

void CombatSummaryUI::SetupRewards(LootTableRewards* a_rewards) {
  if (!a_rewards || a_rewards->Rewards.empty()) {
    if (m_combatType != CombatMode::TUTORIAL) ShowNoRewards();
    return;
  }
  const Ref<CrateReward> chosen = ChooseCrate(*a_rewards);
  if (chosen) {
    m_isRadiated = IsCrateMeteor(chosen.Get());
    m_meteorPreload = Start(PreloadMeteorScreenCR());
  }
  ShowSafes(*a_rewards);
  if (m_combatType == CombatMode::PVP_ATTACKER) ShowGold(*a_rewards);
  const std::vector<Ref<LootTableReward>> rewards = a_rewards->Rewards;
  for (const Ref<LootTableReward>& reward : rewards) {
    const Ref<CrateReward> crate = As<CrateReward>(reward);
    if (!crate) continue;
    if (const SafeTemplate* kind = KindOf(crate.Get()); kind && kind->Rarity > m_rewardRarity) {
      m_rewardRarity = kind->Rarity;
      m_rewardType = kind->OpenSafePrefabType;
    }
    WonCrates* crates = Screens::Crates();
    if (!crates) continue;
    m_heldBars = BarHold(Enums::RTYPE::NONE);
    crates->GetCrateRewards(crate, [self = Ref(this)](LootTableRewards* a_rolled, CrateReward* a_crate) {
      if (!self) return ShowLateRewards(a_rolled, a_crate);
      self->CrateRewardsRetrieved(a_rolled, a_crate);
      if (!self->m_awaitsCrates) return;
      self->ShowCrates(a_crate);
      if (self->m_isRewardDue) self->Animation_ShowPvEReward();
    });
  }
  if (!m_rewardInfos.empty()) {
    ShowCrates(chosen.Get());
  } else if (m_locksmithWasFull && m_combatType == CombatMode::PVP_ATTACKER) {
    if (m_postCombatGoldReward > 0) {
      const auto gold = New<MadlibBlock>();
      gold->AddArg("NUM", m_postCombatGoldReward);
      UIUtils::SetText(m_noRewardText, New<LocalizationText>("Combat", "LocksmithFull_Gold"), gold);
    } else {
      UIUtils::SetText(m_noRewardText, m_safeSlotsFullText);
    }
    InstanceCanNotCollect();
    m_showNoReward = m_showCannotCollect = true;
  } else if (chosen && !m_isQuest && !m_hasRankUpdate) {
    m_awaitsCrates = true;  // the server has not rolled the rewards yet
    UIUtils::SetActive(m_rewardsAnimator, true);
  }
  ShowNoRewards();
}

// Displays one safe, with the number of all prizes.
void CombatSummaryUI::ShowSafes(const LootTableRewards& a_rewards) {
  bool isAnyLost = false;
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    const Ref<SafeReward> safe = As<SafeReward>(reward);
    if (!safe) continue;
    m_hasSafeReward = true;
    ++m_safeCount;
    isAnyLost = isAnyLost || safe->IsLost;
    if (const SafeTemplate* kind = SafeManager::Find(safe->TemplateID())) ShowSafe(*kind);
  }
  ShowNumberOfPrizes();
  if (isAnyLost) QorvPlatformMessageBox::QorvOK(m_safeSlotsFullText);
}

void CombatSummaryUI::ShowNumberOfPrizes() {
  const int32_t count = m_safeCount + static_cast<int32_t>(m_rewardInfos.size());
  if (count < 2) return;
  const auto number = New<MadlibBlock>();
  number->AddArg("NUM", count);
  UIUtils::SetText(m_safeNameText, New<LocalizationText>("Combat", "PrizesWon"), number);
}

void CombatSummaryUI::ShowGold(const LootTableRewards& a_rewards) {
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    const Ref<ResourceReward> resource = As<ResourceReward>(reward);
    if (resource && resource->ResourceType() == Enums::RTYPE::GOLD) m_postCombatGoldReward += resource->Amount;
  }
  if (m_postCombatGoldReward < 1) return;
  UIUtils::SetMadlibArgs(m_tokenGoldRewardValueText, "NUM", m_postCombatGoldReward, true);
  UIUtils::SetActive(m_rewardsAnimator, true);
}

void CombatSummaryUI::ShowCrates(const CrateReward* a_chosen) {
  if (m_rewardInfos.empty()) return;
  if (m_isRadiated) {
    Setup3DMeteorView();
  } else {
    m_hasSafeReward = true;
    if (const SafeTemplate* kind = KindOf(a_chosen)) ShowSafe(*kind);
    ShowNumberOfPrizes();
  }
}

void CombatSummaryUI::CrateRewardsRetrieved(LootTableRewards* a_rewards, CrateReward* a_reward) {
  if (!a_rewards || !a_reward) return;
  const ResourceReward* first = As<ResourceReward>(a_rewards->At(0));
  const bool isGold = m_showGoldAfterExit && first && first->ResourceType() == Enums::RTYPE::GOLD;
  if (isGold) m_postCombatGoldReward += first->Amount;
  if (!isGold || a_rewards->Count() > 1) {
    m_rewardInfos.push_back(New<LootRewardInfo>(a_rewards, const_cast<SafeTemplate*>(KindOf(a_reward))));
  }
  UIUtils::SetActive(m_rewardsAnimator, m_showGoldAfterExit && m_postCombatGoldReward > 0);
  UIUtils::SetMadlibArgs(m_tokenGoldRewardValueText, "NUM", m_postCombatGoldReward, true);
  // Must be set again, because each response resets it.
  if (m_showGoldAfterExit) Screens::Crates()->SetSafeViewForNoGold();
}

// --- Models ---

void CombatSummaryUI::ShowSafe(const SafeTemplate& a_kind) {
  UIUtils::SetText(m_safeNameText, a_kind.DisplayName.Get());
  SpriteDisplayData::UpdateImage(m_safeCardImage, GameSettings::Tokens().GetShopBackground(a_kind.Rarity));
  Setup3DSafeView(a_kind.OpenSafePrefabType);
}

void CombatSummaryUI::Setup3DSafeView(SafePrefabType a_type) {
  UIUtils::SetActive(m_rewardsAnimator, true);  // even without a model, because there is a picture
  const SafeModelSettings::SafeDisplayData* data =
      m_safeModelData ? m_safeModelData->GetSafeDisplayData(a_type) : nullptr;
  if (!data) return;
  if (m_scaleableSafeNode) m_scaleableSafeNode->SetLocalScale(Vector3::One * data->m_scale);
  const std::pair<int32_t, Ref<SceneObject>> parts[] = {
      {data->m_lockTID, m_lockNode}, {data->m_doorTID, m_doorNode}, {data->m_safeTID, m_safeNode}};
  for (const auto& [tid, node] : parts) {
    if (tid == 0 || !node) continue;
    const auto place = [tid = tid, node = node](int, EngineObject*, int, int) {
      if (node) AssetCacher::Get().InstantiateSceneObject(tid, node.Get());
    };
    AssetCacher::Get().CacheAssetsAsync({tid}, 1, nullptr, nullptr, place);
  }
}

void CombatSummaryUI::Setup3DMeteorView() {
  const Ref<MeteorRewardEntry> nodes[] = {m_meteorNodeA, m_meteorNodeB, m_meteorNodeC, m_meteorNodeD};
  const size_t count = m_rewardInfos.size();
  const size_t first = count == 1 ? 2 : 0;  // a single meteor is placed in the middle
  for (size_t i = 0; i < std::size(nodes) && count >= 1 && count <= std::size(nodes); ++i) {
    const bool isShown = i >= first && i < first + count;
    if (!nodes[i]) continue;
    UIUtils::SetActive(nodes[i]->Owner().Parent(), isShown);
    if (isShown && m_meteorData) nodes[i]->Init(*m_rewardInfos[i - first], *m_meteorData);
  }
  UIUtils::SetActive(m_rewardsAnimator, true);
}

Routine CombatSummaryUI::PreloadMeteorScreenCR() {
  co_await NextFrame();
  struct Loaded final : Object {
    bool isDone = false;
    Ref<OpenMeteorUI> screen;
  };
  const Ref<Loaded> loaded = New<Loaded>();
  const auto take = [loaded](EngineObject* a_object) {
    const auto* tree = As<SceneObject>(a_object);
    loaded->screen = tree ? tree->Get<OpenMeteorUI>() : nullptr;
    loaded->isDone = true;
  };
  Runnable::Run(AssetCacher::Get().CacheAssetAsync(GameSettings::Screens().OpenMeteorTID(), 1, take),
                "PrecacheOpenMeteorView");
  co_await While([&] { return !loaded->isDone; });
  if (loaded->screen) co_await Done(loaded->screen->PrecacheMeteorRewardViewAssets());
}

// --- Models for missing rewards ---

void CombatSummaryUI::InstanceSkunk() {
  if (!m_skunkAnchorPoint || m_skunkUnitTID == 0) return;
  m_skunkInstance =
      AssetCacher::Get().InstantiateComponent<UnitOffsetSettings>(m_skunkUnitTID, m_skunkAnchorPoint.Get());
  if (m_skunkInstance) UnitRenderBehavior::SetupShadowForUIRendering(*m_skunkInstance, {});
  Animator* animator = m_skunkInstance ? m_skunkInstance->ObjectAnimator() : nullptr;
  if (animator && !m_skunkTriggerName.empty()) animator->Trigger(m_skunkTriggerName);
}

void CombatSummaryUI::InstanceCanNotCollect() {
  if (!m_cannotCollectAnchorPoint) return;
  m_cannotCollectInstance =
      AssetCacher::Get().InstantiateSceneObject(m_cannotCollectTID, m_cannotCollectAnchorPoint.Get());
  UIUtils::SetActive(m_rewardsAnimator, true);
}

void CombatSummaryUI::Animation_ShowPvEReward() {
  m_isRewardDue = true;
  const bool hasGold = m_postCombatGoldReward > 0;
  if (m_showCannotCollect) {
    SetWhenReady(m_rewardsAnimator, "showCannotCollect");
  } else if (!m_rewardInfos.empty() || m_hasSafeReward) {
    SetWhenReady(m_rewardsAnimator, "hasGold", hasGold);
    SetWhenReady(m_rewardsAnimator, m_isRadiated ? "showMeteor" : "showSafe");
  } else if (hasGold) {
    SetWhenReady(m_rewardsAnimator, "showGold");
  } else if (m_showNoReward) {
    SetWhenReady(m_rewardsAnimator, m_skunkInstance ? "showSkunk" : "showNoReward");
  }
}

void CombatSummaryUI::Animation_ShowQuestSafe() {
  if (m_isVictory) SetWhenReady(m_rewardsAnimator, "showQuestSafe");
}

}  // namespace qorv
