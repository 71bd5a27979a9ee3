// The button of the town's HUD that opens the defence crates. It displays how many are ready, or the time until the
// next one.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "net/QVServiceClient.h"

namespace qorv {

class Animator;
class Label;
class Picture;
class VTSRequest;

class DefenseRewardsHUDButton final : public Component {
  QORV_TYPE(DefenseRewardsHUDButton, Component)
 public:
  DefenseRewardsHUDButton();
  ~DefenseRewardsHUDButton() override;

  void Init();
  void Refresh();
  void ForceRecheck();  // requests the player's PvPData from the server

  bool ShowingNotification() const { return m_showingNotification; }  // true if the badge for new attacks is shown
  void SetShowingNotification(bool a_showing) { m_showingNotification = a_showing; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine PollCR();
  void UpdateTimeRemaining();
  void UpdateDefenseRewardData();
  void OnGetPvPData(const QVServiceClient::ServiceResponse* a_response);

  // Set by the .tree file.
  Ref<Label> m_timeRemainingTxt;
  Ref<Picture> m_nextSafeIcon;
  Ref<Picture> m_safeIcon0;
  Ref<Picture> m_safeIcon1;
  Ref<Animator> m_animator;
  std::string m_numCratesReadyParam;

  bool initComplete = false;
  int32_t m_lastNumCrates = -1;
  Ref<VTSRequest> m_getPvPDataRequest;
  bool m_showingNotification = false;
};

}  // namespace qorv
