// The buttons around the town with their badges: shop, map, arsenal, missions, friends and others. Displayed in the
// player's town and, in part, on the map. WorldRegionTownNameHUDUI controls switching between places.
//
// Implemented in TownHUDUI.cpp (switching between places), TownHUDButtons.cpp and TownHUDBadges.cpp.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/math/Vectors.h"
#include "platform/instances/Singleton.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/ports/TownViewPort.h"
#include "ui/shop/QorvShopCategory.h"

namespace qorv {

class Animator;
class ArsenalAlertUI;
class Button;
class DailyMissionsAlertableItem;
class DefenseRewardsHUDButton;
class DMOfferNotif;
class FadeGroup;
class LocksmithPanel;
class MissionInstance;
class QorvEventInstance;
class QorvEventLeaderboardComponentInstance;
class QorvShopUI;
class ResourceShower;
class ResourceShowerSettings;
class ShopAlertUI;
class SocialNotificationView;
class TieredSpenderEventTimer;

class TownHUDUI final : public MonoSingleton<TownHUDUI> {
  QORV_TYPE(TownHUDUI, MonoSingleton<TownHUDUI>)
 public:
  enum class SocialTab : int32_t { Friends, Mailbox, Guild };
  static constexpr int32_t ARTIFACT_SLOT_TUTORIAL_ID = 104;  // unlocks the meteors

  TownHUDUI() = default;

  const Ref<LocksmithPanel>& GetLocksmithPanel() const { return m_locksmithPanel; }
  const Ref<Button>& LibraryButton() const { return m_LibraryButton; }
  const Ref<Button>& MoveModeButton() const { return m_moveModeButton; }
  const Ref<Button>& SocialButton() const { return m_socialButton; }
  const Ref<Button>& MeteorButton() const { return m_MeteorButton; }
  const Ref<DailyMissionsAlertableItem>& DailyMissionsItem() const { return m_dailyMissionAlert; }
  Animator* LibraryButtonAnimator();
  SceneObject* LibraryButtonAttractionPoint();  // the target of flying tokens
  bool HasActiveShowers() const;
  bool HiddenForCombat() const { return m_hiddenForCombat; }
  void SetHiddenForCombat(bool a_hidden) { m_hiddenForCombat = a_hidden; }
  bool PreventShopOpening = false;

  // --- Switching between places ---
  void MapButtonClicked();
  void EnterMap();
  Routine EnterMapCR(bool a_refreshRegionNameplates);
  // Opens the world map behind a loading screen. Calls a_showHUD once the map is open, before it becomes visible; not
  // if the player was reloaded in the meantime.
  static Routine OpenMapCR(bool a_refreshRegionNameplates, std::function<void()> a_showHUD);
  void EnteringMapHUD();
  void ExitMapToHUD();
  void HomeButtonClicked();
  void ReturnHomeFromFriendsTown(TownMode a_townMode);
  void ResetUIAfterResync();
  void RefreshUIOnReload(bool a_isNewTown);
  void HideForCombat(bool a_InCombat);
  void InPvECombat(bool a_OK);
  void HideForFollowCam(bool a_hide);
  void SetButtonVisibility(bool a_isVisible);
  void SetTownButtonsActive(bool a_showShop, bool a_showPvP, bool a_showLog, bool a_showMap, bool a_showBattle,
                            bool a_showOptions, bool a_showSocial, bool a_showLibrary, bool a_showChat,
                            bool a_showMissions, bool a_showMove, bool a_showNewspaper);
  void SetTownButtonsActive(bool a_show);
  void UpdateHUDMapButtons();
  void TurnOnHomeButton(bool a_turnOn);
  Routine BeginPvP();
  void OpenPvPBrochureOnLoadComplete();
  void ShowWorldMap();  // does nothing if it is already open

  // --- Buttons and their screens ---
  bool HasMeteors() const;
  bool ReadyForEvents() const;
  bool CanAccessMoveMode() const;
  void OnOpenShop();
  // a_accessPoint names the caller for analytics.
  void OpenShop(QorvShopCategory::CategoryType a_startCategory, const std::string& a_accessPoint);
  void MeteorButtonClicked();
  void OpenDailyMissionsPanel();
  void OpenDefenseRewards();
  void OpenDefenseScreen(bool a_openDefenseRewards);
  void OpenOptions();
  void OpenEvents();
  void OpenCitizenManagement();
  void OpenNewspaper(bool a_openedFromButton);
  void TellLater();  // for buttons that are still locked
  void OpenGuilds(bool a_playRevealAnim);
  void OpenSocial(bool a_playRevealAnim);
  void OpenSocial(SocialTab a_initialTab, bool a_playRevealAnim);
  bool OpenGuildChatView(bool a_playRevealAnim);  // false if there is no such screen
  void OpenGuildSearchView(bool a_playRevealAnim);
  void OnGuildInfoRetrievedForSocialAnimateIn();
  void OnGuildInfoRetrievedForSocial();
  void OnMoveModeButtonClicked();
  void RefreshLocksmith();
  void ShowLocksmith(bool a_show);
  void ForceOpenNextSafe();
  void ShowMeteorButton(bool a_show);
  void EnableMeteorRevealAnimator(bool a_enable);
  void RefreshEventButton();
  void OnEventsSynced();
  void UpdateEventButtonActiveState();
  void UpdateXPAndLevel(Experience* a_sender, const Experience::ChangedEventArgs& a_args);
  void SetBattleButtonGlowActive(bool a_active);
  void SetArsenalButtonGlowActive(bool a_active);
  void PulseBattleButton();
  void PulseLibraryButtonAnimator();
  void ShowBattleButtonAsPopup();
  void HideBattleButtonAsPopup();
  // Displays grey placeholders for buttons that the tutorials have not unlocked yet.
  void SetTownButtonPlaceholderActive(bool a_showShop, bool a_showPvP, bool a_showLog, bool a_showMapVault,
                                      bool a_showOptions, bool a_showSocial, bool a_showLibrary, bool a_showChat,
                                      bool a_showMissions, bool a_showMove);
  void PlayButtonRevealAnimation(bool a_showShop, bool a_showPvP, bool a_showLog, bool a_showMap, bool a_showVault,
                                 bool a_showOptions, bool a_showSocial, bool a_showLibrary, bool a_showChat,
                                 bool a_showMissions, bool a_showMove, bool a_showEvents, bool a_showNewspaper);
  void GenerateCitizenTokenShower(int32_t a_templateID, Vector3 a_startPosition, int32_t a_amount,
                                  ResourceShowerSettings* a_showerSettings = nullptr,
                                  std::function<void()> a_onComplete = nullptr);
  void GenerateTowerTokenShower(int32_t a_templateID, Vector3 a_startPosition, int32_t a_amount,
                                ResourceShowerSettings* a_showerSettings = nullptr,
                                std::function<void()> a_onComplete = nullptr);
  void GenerateGameObjectShower(Vector3 a_startPosition, SceneObject* a_target, SceneObject* a_gameObject,
                                int32_t a_amount, ResourceShowerSettings* a_showerSettings = nullptr,
                                std::function<void()> a_onComplete = nullptr,
                                std::function<void()> a_onParticleComplete = nullptr,
                                std::function<void()> a_onFinalParticleComplete = nullptr);

  // --- Badges ---
  void InitIndicators(bool a_showTransition);
  void RefreshNotifications();
  void CheckForAndShowLogNotification();
  void UpdatePvPButtons();
  void ShowMoveModeNotification();
  void SetMoveModeNotifactionActive(bool a_active);
  void ShowArsenalNotification();
  void ForceArsenalNotifactionActive(bool a_active);
  void ShowSocialNotification();
  void ShowDefenseNotification();
  void CheckSurvivalSafes();
  void RefreshMapNotification(int32_t a_level);
  void ShowMapNotifcation(bool a_active);
  void ShowHomeNotification(bool a_active);
  void DisplayAchievementNotificationsWithDelay();
  void DisplayAchievementNotifications(float a_delayInSecs);
  void OnInitialTutorialComplete(int32_t a_tutorialID);
  bool NotificationSeen(int32_t a_id) const;
  void OnMissionRewardCollected(MissionInstance* a_mission);
  void CheckForLeaderboardEventEnd();
  void SetDMOfferNotif();

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnStarted() override;
  void OnEnabled() override;

 private:
  void ShowButtonsAfterReload();
  void ShowConditionalButtons();  // meteors, events and town editor, if they are available
  void RefreshBadges();
  Routine OpenPvPBrochureAfterLoad();
  Routine EditAtHomeCR();
  Routine PlayButtonReveal(Ref<SceneObject> a_object);
  Routine KillButtonPlaceholders();
  template <class Template>
  void ShowerTokens(Template* a_template, Vector3 a_startPosition, int32_t a_amount);
  static Routine AnnounceEventsCR();
  Routine ShowAchievementsCR(float a_delayInSecs);
  void AnnounceCompletedMissions();
  Routine ShowEventRewardCR(Ref<QorvEventInstance> a_event, Ref<QorvEventLeaderboardComponentInstance> a_board);
  Routine CountDownOfferCR();

  // Set by the .tree file.
  Ref<LocksmithPanel> m_locksmithPanel;
  Ref<Button> m_ShopButton;
  Ref<Button> m_MapButton;   // from a region back to the world map
  Ref<Button> m_HomeButton;  // from the map to the town
  Ref<Button> m_FreeSafesButton;
  Ref<DefenseRewardsHUDButton> m_FreeSafesScript;
  Ref<Button> m_LibraryButton;
  Ref<Button> m_moveModeButton;
  Ref<Button> m_OptionsButton;
  Ref<Button> m_socialButton;
  Ref<Button> m_ChatButton;
  Ref<Button> m_NewspaperButton;
  Ref<Button> m_eventsButton;
  Ref<Button> m_MeteorButton;
  Ref<Animator> m_meteorRevealAnimator;
  Ref<Button> m_MissionSafesButton;
  Ref<DailyMissionsAlertableItem> m_dailyMissionAlert;
  Ref<SceneObject> m_battleButtonAnchor;
  Ref<Animator> m_battleButtonAnimator;
  Ref<FadeGroup> m_battleButtonCanvasGroup;
  Ref<SceneObject> m_battleBtnGlowObj;
  Ref<SceneObject> m_arsenalBtnGlowObj;
  Ref<SceneObject> m_PlaceholderButtonsGO;
  Ref<SceneObject> m_ShopButtonPlaceholder;
  Ref<SceneObject> m_MapButtonPlaceholder;
  Ref<SceneObject> m_FreeSafesButtonPlaceholder;
  Ref<SceneObject> m_LibraryButtonPlaceholder;
  Ref<SceneObject> m_moveModeButtonPlaceholder;
  Ref<SceneObject> m_AchievementButtonPlaceholder;
  Ref<SceneObject> m_socialButtonPlaceholder;
  Ref<SceneObject> m_MissionSafesButtonPlaceholder;
  Ref<ShopAlertUI> m_shopAlertUI;
  Ref<SceneObject> m_MapNewNotification;
  Ref<SceneObject> m_HomeNewNotification;
  Ref<SceneObject> m_DefenseLogNotification;
  Ref<SceneObject> m_MoveModeNotification;
  Ref<ArsenalAlertUI> m_arsenalAlertUI;
  Ref<SocialNotificationView> m_socialNotification;
  Ref<DMOfferNotif> m_dmOfferNotifcation;
  Ref<TieredSpenderEventTimer> m_shopButtonEventTimer;
  float m_secsToDelayNotification = 3;
  bool m_shopActive = false;

  Ref<Animator> m_LibraryButtonAnimator;
  Ref<SceneObject> m_LibraryButtonAttractionPoint;
  bool m_hiddenForCombat = false;
  bool m_offersBattle = true;  // false if a tutorial hides the battle button
  std::vector<Ref<ResourceShower>> m_showers;
  Ref<QorvShopUI> m_shopUI;
  Ref<SceneObject> m_loadingGuildGO;
  bool m_canShowPlaceholderButtons = true;
  RoutineHandle m_achievementsCR;
};

QORV_ENUM(TownHUDUI::SocialTab)

}  // namespace qorv
