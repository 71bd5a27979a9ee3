// Results that show, hide or change parts of the HUDs, so that tutorials can introduce them one by one. Most of them
// return false if the part does not exist.
#pragma once

#include <string>

#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/Result.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

// --- Town buttons and badges ---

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

// Plays the reveal animation of the buttons whose flags are set.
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

// --- Top bar ---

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

// --- Resource bars ---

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
  bool m_showGoo = false;  // the gold bar
  bool m_showTP = false;
  bool m_showDust = false;
  bool m_showPlusGO = false;  // the buttons that open the shop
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

// Locks or unlocks resource bars. A locked bar does not show gains. Payments are still shown.
class LockResourceBarResult : public ServerShared::Result {
  QORV_TYPE(LockResourceBarResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Enums::RTYPE m_resource = Enums::RTYPE::GOLD;  // NONE: all bars
  bool m_lock = false;
};
// Plays an animation of icons that fly to the resource bar. The player's balance does not change.
class GenerateResourceShowerRes : public ServerShared::Result {
  QORV_TYPE(GenerateResourceShowerRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  int32_t m_amount = 0;
  Vector2 m_startOffset;  // relative to TutorialManager::TutorialTransform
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
// Reveals the bar that shows the energy for deploying units.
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

// --- Quests ---

// Enables or disables the quest prompts above citizens. Fails outside of the player's own town.
class ManageCitizenQuestPromptRes : public ServerShared::Result {
  QORV_TYPE(ManageCitizenQuestPromptRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_isInteractable = false;
  int32_t m_citID = 0;  // below 1: all citizens
};
// Hides the quest prompts in the town that is shown.
class TurnOffQuestsResult : public ServerShared::Result {
  QORV_TYPE(TurnOffQuestsResult, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
};

// --- Other screens ---

// Disables or enables the panel of the selected building. While it is disabled, holding a building neither selects nor
// moves it.
class TurnOffSelectedPanelRes : public ServerShared::Result {
  QORV_TYPE(TurnOffSelectedPanelRes, ServerShared::Result)
 public:
  explicit TurnOffSelectedPanelRes(bool a_turnOff = false) : m_turnOff(a_turnOff) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_turnOff;
};
// Opens a tab of the town editor.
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
// Has no effect: the icon no longer exists.
class PvPIsleSafeIconActiveRes : public ServerShared::Result {
  QORV_TYPE(PvPIsleSafeIconActiveRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  bool m_show = false;
};
// Reveals the close button of the town editor.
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
// Adds a safe to the rewards in the combat summary.
class SetCombatSummaryPanelSafeRes : public ServerShared::Result {
  QORV_TYPE(SetCombatSummaryPanelSafeRes, ServerShared::Result)
 public:
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 private:
  int32_t m_safeID = 0;
};
// Shows the player's current task and progress.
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
