// Celebrates a new town level with fireworks above the citizens and animations of the towers. There is one instance in
// the game scene. TownClientManager reports the level to the server, and TownNameAndLevel updates the screens.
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
  static TownLevelUpBehavior* Instance() { return s_instance; }  // null outside the game scene

  Routine WaitForGameToInitialize();
  void XPUpdated(Experience& a_sender, const Experience::ChangedEventArgs& a_args);
  void HandleTownLevelUp();  // called when no popup is open
  void CelebrateTownLevelUp();

  void OnCreated() override { s_instance = this; }
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void SubscribeToXP();         // can be called again after the player was reloaded
  bool LightFireworks() const;  // returns false if the fireworks could not be loaded

  static inline TownLevelUpBehavior* s_instance = nullptr;

  // Set by the .tree file.
  std::vector<int32_t> m_fireworksTIDs;
};

}  // namespace qorv
