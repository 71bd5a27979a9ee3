// Part of QorvUICentralizer: the crate or meteor won in a battle, and the screen that opens it. Access it with
// Screens::Crates().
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

  OpenMeteorUI* OpenMeteor() const;  // may be null
  bool SetSafeRewardForNoGold = false;

  using CrateHandler = std::function<void(LootTableRewards*, CrateReward*)>;  // both may be null
  void GetCrateRewards(Ref<CrateReward> a_crateReward, CrateHandler a_callback);
  void ShowCrateRewardScreenPrep(SafeTemplate* a_template);
  using RewardInfos = std::vector<Ref<LootRewardInfo>>;
  // Returns true for a meteor.
  bool OpenCrate(const RewardInfos* a_rewards, SafePrefabType a_kind, std::function<void()> a_onClosed);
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
