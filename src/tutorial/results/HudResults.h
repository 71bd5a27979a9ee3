// Effects that switch parts of the HUDs: a tutorial brings them one by one, as the player learns what they are for.
// Each tells whether what it switches was there.
#pragma once

#include <string>

#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/Result.h"
#include "ui/town/TownEditHUDUI.h"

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

// Those that are set come in.
class PlayButtonRevealResult : public ServerShared::Result {
  QORV_TYPE(PlayButtonRevealResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_showShop = false;
  bool m_showPvP = false;
  bool m_showLog = false;
  bool m_showMap = false;
  bool m_showVault = false;
  bool m_showSocial = false;
  bool m_showOptions = false;
  bool m_showLibrary = false;
  bool m_showChat = false;
  bool m_showMissions = false;
  bool m_showMove = false;
  bool m_showEvents = false;
  bool m_showNewspaper = false;
};

// --- The top bar ---

class TurnOnTownNameplateRes : public ServerShared::Result {
  QORV_TYPE(TurnOnTownNameplateRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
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

// It goes on showing what it shows.
class LockResourceBarResult : public ServerShared::Result {
  QORV_TYPE(LockResourceBarResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Enums::RTYPE m_resource = Enums::RTYPE::GOLD;  // NONE: all bars
  bool m_lock = false;
};
// Icons fly to the bar. What the player has stays the same.
class GenerateResourceShowerRes : public ServerShared::Result {
  QORV_TYPE(GenerateResourceShowerRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  int32_t m_amount = 0;
  Vector2 m_startOffset;  // from the middle of the tutorial's screens
};

// --- Fights ---

class HideArmyListElementLevelRes : public ServerShared::Result {
  QORV_TYPE(HideArmyListElementLevelRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
class RevealArmyListRes : public ServerShared::Result {
  QORV_TYPE(RevealArmyListRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
// The energy for units.
class RevealGooBarRes : public ServerShared::Result {
  QORV_TYPE(RevealGooBarRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
class TurnOffAttackerHUDArsenalGlowRes : public ServerShared::Result {
  QORV_TYPE(TurnOffAttackerHUDArsenalGlowRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// --- Quests of citizens ---

// Whether their marks can be tapped. At home only.
class ManageCitizenQuestPromptRes : public ServerShared::Result {
  QORV_TYPE(ManageCitizenQuestPromptRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_isInteractable = false;
  int32_t m_citID = 0;  // below 1: all of them
};
// In the town that is shown.
class TurnOffQuestsResult : public ServerShared::Result {
  QORV_TYPE(TurnOffQuestsResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// --- Other screens ---

// While it is off, holding a building neither selects nor moves it.
class TurnOffSelectedPanelRes : public ServerShared::Result {
  QORV_TYPE(TurnOffSelectedPanelRes, ServerShared::Result)
 public:
  explicit TurnOffSelectedPanelRes(bool a_turnOff = false) : m_turnOff(a_turnOff) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_turnOff;
};
// Of the town's editor.
class OpenMoveModeTab : public ServerShared::Result {
  QORV_TYPE(OpenMoveModeTab, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  TownEditHUDUI::ActiveTab m_tabType = TownEditHUDUI::ActiveTab::TOWERS;
};
class DestroyTutorialMissionPanelRes : public ServerShared::Result {
  QORV_TYPE(DestroyTutorialMissionPanelRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};
// The isle has no such icon any more. Old content still names it.
class PvPIsleSafeIconActiveRes : public ServerShared::Result {
  QORV_TYPE(PvPIsleSafeIconActiveRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_show = false;
};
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
