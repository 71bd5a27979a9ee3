#include "ui/events/EventRewards.h"

#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/CollectedRewards.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

Ref<LootTableRewards> EventRewards::Merge(const std::vector<Ref<LootTableRewards>>* a_rewards) {
  if (!a_rewards || a_rewards->empty()) return nullptr;
  const auto all = New<LootTableRewards>();
  for (const Ref<LootTableRewards>& rewards : *a_rewards) all->MergeLootRewards(rewards.Get());
  return all;
}

static void OpenMeteor(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safe,
                       const Ref<SceneObject>& a_screen, std::function<void(bool)> a_onMeteor) {
  auto* meteor = OpenScreen<OpenMeteorUI>(&QorvUISettings::OpenMeteorTID);
  if (!meteor) return;
  UIUtils::SetActive(a_screen, false);
  if (a_onMeteor) a_onMeteor(true);
  meteor->Show(a_rewards, a_safe, [a_screen, a_onMeteor] {
    UIUtils::SetActive(a_screen, true);
    if (a_onMeteor) a_onMeteor(false);
    if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->UpdateSAFEIndicators(false, true);
  });
}

bool EventRewards::Show(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safe, Vector3 a_from,
                        const Ref<SceneObject>& a_screen, std::function<void(bool)> a_onMeteor) {
  const size_t count = a_rewards ? a_rewards->Rewards.size() : 0;
  const bool isMeteor = count > 0 && a_safe && a_safe->IsMeteorSafe();
  const auto* resource = count == 1 ? dynamic_cast<const ResourceReward*>(a_rewards->Rewards.front().Get()) : nullptr;
  if (count == 0) return false;
  if (isMeteor) {
    OpenMeteor(a_rewards, a_safe, a_screen, std::move(a_onMeteor));
    return false;
  }
  if (resource) {
    // With settings, the resource bar appears above the screen for 1.5 seconds. All icons must arrive by then.
    const auto settings = New<ResourceShowerSettings>();
    settings->m_maxNumItems = 10;
    settings->m_numFramesToWaitBetweenItems = 1;
    CollectedRewards::Fly(*resource, {a_from, settings.Get()});
    return true;
  }
  SafeOpenUI::OpenSafeOpen(a_rewards, a_safe, nullptr, CollectedRewards::KindOf(a_safe), -1);
  const GameInstance* game = Current::Game();
  if (game && game->PlayerTown) game->PlayerTown->RefreshTownNotifications();
  return true;
}

}  // namespace qorv
