#include "ui/safes/RevealedReward.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/screen/Picture.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/safes/RewardedUnit.h"
#include "ui/safes/SafeOpenDMBadge.h"
#include "ui/safes/SafeOpenRewardsPanel.h"

namespace qorv {

RevealedReward::RevealedReward() = default;
RevealedReward::~RevealedReward() = default;

static int32_t BalanceOf(Enums::RTYPE a_type) {
  const PlayerData* player = PlayerData::Current();
  return player && player->Info ? player->Info->GetResourceBalance(a_type) : 0;
}

static const DMBoosterTemplate* BoosterOf(LootTableReward* a_reward) {
  const auto* reward = As<BoosterReward>(a_reward);
  return reward ? DMBoosterManager::Find(reward->BoosterID()) : nullptr;
}

// Returns how much of a resource the reward contains. Surplus tokens count as gold.
static int32_t AmountIn(LootTableReward* a_reward, Enums::RTYPE a_type) {
  if (const auto* resource = As<ResourceReward>(a_reward)) {
    return resource->ResourceType() == a_type ? resource->Amount : 0;
  }
  const auto* tokens = As<UnitTokenReward>(a_reward);
  return tokens && a_type == Enums::RTYPE::GOLD ? std::max(0, tokens->m_extraGooAmount) : 0;
}

void RevealedReward::Show(LootTableReward& a_reward, const std::vector<Ref<LootTableReward>>& a_covered,
                          SafeOpenRewardsPanel& a_panel) {
  m_panel = &a_panel;
  auto* resource = As<ResourceReward>(&a_reward);
  const auto* tokens = As<UnitTokenReward>(&a_reward);
  const Enums::RTYPE type = resource ? resource->ResourceType() : Enums::RTYPE::GOLD;
  m_balance = BalanceOf(type) - (tokens ? AmountIn(&a_reward, type) : 0);
  int32_t coveredTokens = 0;  // of the same unit or tower
  for (const Ref<LootTableReward>& later : a_covered) {
    m_balance -= AmountIn(later.Get(), type);
    if (tokens && later && tokens->CanCombineWith(*later)) coveredTokens += later->Amount;
  }
  m_balance = std::max(0, m_balance);  // the player may have spent the rewards before the safe opened
  resource ? a_panel.SetFakeResourceData(resource, m_balance) : a_panel.SetData(&a_reward, coveredTokens);
  m_isBooster = BoosterOf(&a_reward) != nullptr;
  m_isNewUnit = tokens && tokens->IsNew;
}

// --- Model ---

static bool ShowBooster(const DMBoosterTemplate& a_booster, UIRenderTextureCamera& a_view) {
  if (a_booster.m_prefabID == -1) {
    a_view.ShowArtifact(true, true, a_booster.m_rarity, a_booster.m_type);
    return true;
  }
  if (a_booster.m_prefabIsUnit) {
    const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_booster.m_prefabID);
    return a_view.SetupUnitView(unit.Get(), true, true, false);
  }
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_booster.m_prefabID);
  return a_view.SetupUnitView(tower.Get(), true, false);
}

static bool ShowUnit(UnitTokenReward* a_reward, UIRenderTextureCamera& a_view) {
  const RewardedUnit unit(a_reward);
  return unit.unitKind ? a_view.SetupUnitView(unit.unitKind.Get(), true, true, false)
                       : a_view.SetupUnitView(unit.towerKind.Get(), true, false);
}

void RevealedReward::ShowModel(const Ref<TexturePicture>& a_picture) const {
  if (!m_isBooster && !m_isNewUnit) return;
  UIRenderTextureCamera* view = UIRenderTextureCamera::HasInstance() ? UIRenderTextureCamera::Instance() : nullptr;
  LootTableReward* reward = m_panel->data();
  const bool isShown =
      view && (m_isBooster ? ShowBooster(*BoosterOf(reward), *view) : ShowUnit(As<UnitTokenReward>(reward), *view));
  UIUtils::SetActive(a_picture, isShown);
}

// --- Amount ---

void RevealedReward::Count(ResourceShowerSettings* a_showers) {
  if (!m_panel) return;  // no reward was shown
  m_panel->TriggerRewardValueAnimation(m_balance, a_showers);
  if (m_panel->GetResourceType() != Enums::RTYPE::NONE) m_panel->AnimateResourceGain(m_balance, a_showers);
}

// --- Booster badges ---

void RevealedReward::AddBadge(size_t a_index, const std::vector<int32_t>& a_badges, SceneObject* a_place) {
  const DMBoosterTemplate* booster = m_panel ? BoosterOf(m_panel->data()) : nullptr;
  if (!booster || a_index >= std::min(booster->m_bulletPts.size(), a_badges.size())) return;
  LocalizationText* text = booster->m_bulletPts[a_index].Get();
  auto* badge = text ? AssetCacher::Get().InstantiateComponent<SafeOpenDMBadge>(a_badges[a_index], a_place) : nullptr;
  if (!badge) return;
  badge->SetBadgeText(text);
  m_badges.emplace_back(badge);
}

void RevealedReward::RemoveBadges() {
  for (const Ref<SafeOpenDMBadge>& badge : m_badges) {
    if (badge) Destroy(&badge->Owner());
  }
  m_badges.clear();
}

}  // namespace qorv
