#include "ui/flow/WonCrates.h"

#include <utility>

#include "client/start/LoadTimer.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/scene/Component.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/Current.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/FightScreens.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

OpenMeteorUI* WonCrates::OpenMeteor() const {
  return m_openMeteorUI.Get();
}

void WonCrates::GetCrateRewards(Ref<CrateReward> a_crateReward, CrateHandler a_callback) {
  const auto answer = [a_callback](LootTableRewards* a_rewards, CrateReward* a_reward) {
    if (a_callback) a_callback(a_rewards, a_reward);
  };
  const Ref<CrateData> crate = a_crateReward ? a_crateReward->Crate() : nullptr;
  if (!crate) {
    answer(nullptr, nullptr);
    return;
  }
  ShowCrateRewardScreenPrep(crate->Template.Get());
  constexpr auto c_nowhere = CrateData::StorageLocation::None;
  if (const Ref<LootTableRewards> rolled = a_crateReward->RolledRewards) {
    crate->ProcessLootRewards(*rolled, c_nowhere);
    answer(rolled.Get(), a_crateReward.Get());
  } else {
    crate->GetRewards(c_nowhere, -1,
                      [answer, a_crateReward](LootTableRewards* a_rewards) { answer(a_rewards, a_crateReward.Get()); });
  }
}

// m_isMeteorReward is reset only by ForgetMeteor, when the results of the next battle are shown.
void WonCrates::ShowCrateRewardScreenPrep(SafeTemplate* a_template) {
  m_isMeteorReward = m_isMeteorReward || (a_template && a_template->IsMeteorSafe());
  SafeOpenUI::CloseSafeOpen();
  if (!m_isMeteorReward) {
    SetSafeRewardForNoGold = false;
    return;
  }
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (m_openMeteorUI || !canvas) return;
  LoadTimer::BeginTimingLoadEvent(LoadEvent::OpenMeteor);
  m_openMeteorUI = canvas->LoadAndInstantiateTID<OpenMeteorUI>(GameSettings::Screens().OpenMeteorTID());
  if (!m_openMeteorUI) return;
  m_openMeteorUI->SetSkipClose(true);
  UIUtils::SetActive(m_openMeteorUI, false);  // OpenCrate shows it
}

bool WonCrates::OpenCrate(const RewardInfos* a_rewards, SafePrefabType a_kind, std::function<void()> a_onClosed) {
  if (!a_rewards || (m_isMeteorReward && !m_openMeteorUI)) {
    if (a_onClosed) a_onClosed();  // no screen opens that would call it
    return m_isMeteorReward;
  }
  // The callback is not passed to the screens: it is called when their closing fade begins.
  m_crateClosedCallback = std::move(a_onClosed);
  if (m_isMeteorReward) {
    UIUtils::SetActive(m_openMeteorUI, true);
    m_openMeteorUI->del_fadeBeginCallback = [this, flow = Ref(&m_flow)](bool a_fadeIn) {
      if (flow) HandleSafeOpenUIFade(a_fadeIn);
    };
    m_openMeteorUI->Show(*a_rewards, nullptr);
  } else {
    const CombatManager* combat = Current::Combat();
    const bool isPvE = combat && combat->LastCombatLocation().IsPointOfInterest();
    SafeOpenUI::OpenSafeOpen(*a_rewards, nullptr, false, a_kind, isPvE, -1, SetSafeRewardForNoGold, true);
  }
  return m_isMeteorReward;
}

void WonCrates::KillSafeView() {
  SafeOpenUI::CloseSafeOpen();
  if (m_openMeteorUI) {
    m_openMeteorUI->del_fadeBeginCallback = nullptr;  // would open the map
    Destroy(&m_openMeteorUI->Owner());
  }
  m_openMeteorUI = nullptr;
}

void WonCrates::HandleSafeOpenUIFade(bool a_fadeIn) {
  if (a_fadeIn) return;
  using enum Location::LOCATIONTYPE;
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  const Location::LOCATIONTYPE type = Screens::Fight()->CombatLocation().Type;
  if (map && (type == SUPPLYRUN || type == EVENT)) map->ReturnToRegionMap();
  if (const std::function<void()> callback = std::exchange(m_crateClosedCallback, nullptr)) callback();
}

}  // namespace qorv
