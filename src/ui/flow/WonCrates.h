// The crate or meteor that was won in a battle, and the screen that reveals it. Screens::Crates() finds it.
#pragma once

#include <functional>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class Component;
class CrateReward;
class LootRewardInfo;
class LootTableRewards;
class OpenMeteorUI;
class SafeTemplate;
enum class SafePrefabType : int32_t;

class WonCrates {
 public:
  explicit WonCrates(Component* a_flow) : m_flow(*a_flow) {}

  OpenMeteorUI* OpenMeteor() const;  // may be none
  bool SetSafeRewardForNoGold = false;

  using CrateHandler = std::function<void(LootTableRewards*, CrateReward*)>;  // each may be none
  void GetCrateRewards(Ref<CrateReward> a_crateReward, CrateHandler a_callback);
  void ShowCrateRewardScreenPrep(SafeTemplate* a_template);
  using RewardInfos = std::vector<Ref<LootRewardInfo>>;
  bool OpenCrate(const RewardInfos* a_rewards, SafePrefabType a_kind, std::function<void()> a_onClosed);  // a meteor?
  void KillSafeView();
  void SetSafeViewForNoGold() { SetSafeRewardForNoGold = true; }
  void HandleSafeOpenUIFade(bool a_fadeIn);
  void ForgetMeteor() { m_isMeteorReward = false; }

 private:
  Component& m_flow;
  Ref<OpenMeteorUI> m_openMeteorUI;
  bool m_isMeteorReward = false;
  std::function<void()> m_crateClosedCallback;
};

}  // namespace qorv
