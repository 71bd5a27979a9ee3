// Celebrates a new level of the player's town in the town itself: fireworks over the citizens, and the towers join in.
// One is in the game scene. The server, the rewards and the screens hear of the level elsewhere (TownClientManager,
// TownNameAndLevel).
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "simulation/economy/progression/Experience.h"

namespace qorv {

class LogSubSystem;
class Routine;

class TownLevelUpBehavior final : public Component {
  QORV_TYPE(TownLevelUpBehavior, Component)
 public:
  static LogSubSystem& SubSys;
  static TownLevelUpBehavior* Instance() { return s_instance; }  // none outside of the game

  Routine WaitForGameToInitialize();
  void XPUpdated(Experience& a_sender, const Experience::ChangedEventArgs& a_args);
  void HandleTownLevelUp();  // once no popup is open any more
  void CelebrateTownLevelUp();

  void OnCreated() override { s_instance = this; }
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void FollowPlayer();          // also once he was loaded anew
  bool LightFireworks() const;  // false: there are none to be had

  static inline TownLevelUpBehavior* s_instance = nullptr;

  // Set in the content.
  std::vector<int32_t> m_fireworksTIDs;
};

}  // namespace qorv
