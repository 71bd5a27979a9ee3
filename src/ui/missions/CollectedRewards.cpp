#include "ui/missions/CollectedRewards.h"

#include <algorithm>
#include <vector>

#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/Screens.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

static std::vector<Ref<MissionInstance>> s_requested;

bool CollectedRewards::IsUncollected(MissionInstance& a_mission) {
  return a_mission.IsComplete() && !a_mission.CollectedReward();
}
bool CollectedRewards::HasUncollected(const std::vector<Ref<MissionGroupInstance>>& a_groups) {
  return std::ranges::any_of(a_groups, [](const Ref<MissionGroupInstance>& a_group) {
    return IsUncollected(*a_group) ||
           std::ranges::any_of(a_group->SubMissions(), [](const Ref<MissionInstance>& a_mission) {
             return a_mission && IsUncollected(*a_mission);
           });
  });
}

Ref<SafeTemplate> CollectedRewards::CrateOf(const MissionInstance& a_mission) {
  const MissionTemplate* mission = a_mission.Template();
  const bool isCrate = mission && mission->RewardType() == MissionRewardType::Crate;
  return isCrate ? SafeManager::Find(mission->Reward()) : nullptr;
}
SafePrefabType CollectedRewards::KindOf(const Ref<SafeTemplate>& a_crate) {
  return a_crate ? a_crate->OpenSafePrefabType : SafePrefabType::WOODEN;
}

void CollectedRewards::Fly(const ResourceReward& a_reward, const Source& a_source) {
  WorldRegionTownNameHUDUI* top = Screens::TopBar();
  const ResourceHUD* bars = ResourceHUD::HasInstance() ? ResourceHUD::Instance() : nullptr;
  if (!top || !bars || !bars->GetResourceBar(a_reward.ResourceType())) return;
  top->GenerateResourceShower(a_source.place, a_reward.ResourceType(), a_reward.Amount, -1, a_source.shower);
}

bool CollectedRewards::Show(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_crate,
                            const Source& a_source, int32_t a_forcedPvPBand, std::function<void()> a_onClosed) {
  const size_t count = a_rewards ? a_rewards->Rewards.size() : 0;
  const auto* resource = count == 1 ? dynamic_cast<const ResourceReward*>(a_rewards->Rewards.front().Get()) : nullptr;
  if (count > 1 || (count == 1 && a_crate && !resource)) {
    SafeOpenUI::OpenSafeOpen(a_rewards, a_crate, std::move(a_onClosed), KindOf(a_crate), a_forcedPvPBand);
    const GameInstance* game = Current::Game();
    if (game && game->PlayerTown) game->PlayerTown->RefreshTownNotifications();
    return true;
  }
  if (resource) Fly(*resource, a_source);
  return false;
}

bool CollectedRewards::IsRequested(const MissionInstance& a_mission) {
  return std::ranges::any_of(s_requested, [&](const Ref<MissionInstance>& a_other) { return a_other == &a_mission; });
}

void CollectedRewards::Request(const Ref<MissionInstance>& a_mission,
                               std::function<void(const Ref<LootTableRewards>&)> a_onAnswer) {
  s_requested.push_back(a_mission);
  a_mission->RequestCollectReward([a_mission, a_onAnswer](LootTableRewards* a_rewards) {
    std::erase(s_requested, a_mission);
    a_onAnswer(a_rewards);
  });
}

}  // namespace qorv
