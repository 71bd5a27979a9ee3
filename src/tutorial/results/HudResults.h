// Effects that switch parts of the HUDs: a tutorial brings them one by one, as the player learns what they are for.
// Each tells whether what it switches was there.
#pragma once

#include <string>

#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

// --- The town's buttons and badges ---

class RefreshMapNotificationRes : public ServerShared::Result {
  QORV_TYPE(RefreshMapNotificationRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
class RefreshMoveModeNotificationRes : public ServerShared::Result {
  QORV_TYPE(RefreshMoveModeNotificationRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
class ShowLibraryNotifRes : public ServerShared::Result {
  QORV_TYPE(ShowLibraryNotifRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_show = false;
};
class ShowSlotIndicatorRes : public ServerShared::Result {
  QORV_TYPE(ShowSlotIndicatorRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
class ShowSocialNotificationResult : public ServerShared::Result {
  QORV_TYPE(ShowSocialNotificationResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// --- The top bar ---

class SetELOPanelActiveRes : public ServerShared::Result {
  QORV_TYPE(SetELOPanelActiveRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_active = false;
};
class SetRankPanelActiveRes : public ServerShared::Result {
  QORV_TYPE(SetRankPanelActiveRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_active = false;
};
class ShowTownNameResult : public ServerShared::Result {
  QORV_TYPE(ShowTownNameResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// --- Gold, TP and dust ---

class SetResourceBtnsActiveRes : public ServerShared::Result {
  QORV_TYPE(SetResourceBtnsActiveRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_active = false;
};
class ShowResourceBarsResult : public ServerShared::Result {
  QORV_TYPE(ShowResourceBarsResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_showGoo = false;  // the gold
  bool m_showTP = false;
  bool m_showDust = false;
  bool m_showPlusGO = false;  // the buttons that lead to the shop
};
class ShowResourceIndicatorsResult : public ServerShared::Result {
  QORV_TYPE(ShowResourceIndicatorsResult, ServerShared::Result)
 public:
  explicit ShowResourceIndicatorsResult(bool a_show = false) : m_show(a_show) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_show;
};
class ShowResourceOverlaysRes : public ServerShared::Result {
  QORV_TYPE(ShowResourceOverlaysRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_show = false;
};

// --- Other screens ---

// The button that closes the town's editor comes in.
class AnimateRevealMoveModeCloseBtnResult : public ServerShared::Result {
  QORV_TYPE(AnimateRevealMoveModeCloseBtnResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
class RefreshCrystalInventoryRes : public ServerShared::Result {
  QORV_TYPE(RefreshCrystalInventoryRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
// The summary of the fight shows that safe as its reward.
class SetCombatSummaryPanelSafeRes : public ServerShared::Result {
  QORV_TYPE(SetCombatSummaryPanelSafeRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_safeID = 0;
};
// What the player is to do now, and how far he has come.
class SetTutorialMissionPanelRes : public ServerShared::Result {
  QORV_TYPE(SetTutorialMissionPanelRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Ref<LocalizationText> m_missionText = New<LocalizationText>();
  int32_t m_progress = 0;
  bool m_show = false;
};
class ResetAnimatorTriggerRes : public ServerShared::Result {
  QORV_TYPE(ResetAnimatorTriggerRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  std::string m_objectName;
  std::string m_triggerName;
};

}  // namespace qorv
