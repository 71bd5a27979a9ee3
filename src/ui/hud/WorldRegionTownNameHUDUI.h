// The top bar of the town, of visited towns and of the maps: name and level of the place, the player's rank, and the
// connection status. It controls switching between these places (TownHUDUI does this for the buttons), and starts most
// of the showers for the player's gains.
//
// Implemented in WorldRegionTownNameHUDUI.cpp, TopBarStart.cpp, TopBarSwitches.cpp, TopBarNameplates.cpp and
// TopBarShowers.cpp.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "net/Connectivity.h"
#include "platform/instances/Singleton.h"
#include "simulation/combat/CombatLocation.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/ports/TownViewPort.h"

namespace qorv {

class Button;
class Canvas;
class DailyArtifactsPanel;
class FadeGroup;
class IAuthUser;
class ImageSwapper;
class MissionInstance;
class POITemplate;
class PvPData;
class QuestPanel;
class RankIconPanel;
class ResourceBarPanel;
class ResourceShower;
class ResourceShowerSettings;
class Routine;
class ScreenRect;
class Sprite;
class TownData;
class TownNameAndLevel;
enum class WORLDMAP_STATE : int32_t;

class WorldRegionTownNameHUDUI final : public MonoSingleton<WorldRegionTownNameHUDUI> {
  QORV_TYPE(WorldRegionTownNameHUDUI, MonoSingleton<WorldRegionTownNameHUDUI>)
 public:
  // Objects that are created at start-up, before they are needed.
  struct PrefillData {
    QORV_STRUCT(PrefillData)
    int32_t TID() const { return m_tid; }
    int32_t Amount() const { return m_amount; }

    int32_t m_tid = 0;
    int32_t m_amount = 0;
  };

  static Event<bool> OnShowTownButtons;  // true if the buttons are visible
  static Event<> del_SAFEChanged;        // raised when the resource bars change

  WorldRegionTownNameHUDUI() = default;

  // --- State ---
  bool HiddenForCombat() const { return m_hiddenForCombat; }
  void SetHiddenForCombat(bool a_hidden);
  bool HidesForVisit() const { return m_hidesForVisit; }  // true from a visit until EndVisit or a reload
  bool ForceEntireHUDHidden() const { return m_forceHudHidden; }
  void SetForceEntireHUDHidden(bool a_hidden);
  bool IsCovered() const { return m_isCovered; }  // true while a full-screen view covers the top bar
  void SetIsCovered(bool a_covered) { m_isCovered = a_covered; }
  bool Initialized() const { return m_HUDInitialized; }
  bool PreventShopOpening = false;
  bool AllowResourcesInCombat = false;

  // --- Start-up and switching between places ---
  void StartupHUD();
  void InitIndicators(bool a_showTransition);
  void EnterMap();
  void EnteringMapHUD();
  void HomeButtonClicked();
  void BackToTown();
  void VisitFriendTownClicked(IAuthUser* a_user, bool a_guildMate);
  static bool IsVisiting();  // true in the town of a friend or guild member
  void EndVisit();           // restores the parts of both HUDs that a visit hides
  void PvPButtonClicked();
  void PvPConfirmed();
  void AttackTutorialPOILoadingScreenShown(Ref<POITemplate> a_poiTemplate, Ref<TownData> a_supplyRunTown,
                                           Location a_loc);
  void OwnTownAttackButtonClicked();
  void HideForCombat(bool a_InCombat);
  void InPvECombat(bool a_OK);
  void SetButtonVisibility(bool a_isVisible);
  void UpdateHUDMapButtons();
  void HideForFollowCam(bool a_hide);
  void ResetUIAfterResync();
  void RefreshUIOnReload(bool a_isNewTown);
  void SetConnectivityStatus(Connectivity::ConnectionStrength a_status);
  void HideNotifications();
  void MakeLocksmithPanelLastSibling();

  // --- Name plates, rank and level ---
  void EvaluateNameplateState();
  void ShowTownName(bool a_show, bool a_updateRankAndElo);
  void ShowWorldMapNameplate(bool a_show);
  void ShowRegionMapNameplate(bool a_show, bool a_force = false);
  void UpdateRankAndEloPosition(bool a_forceShow);
  void ShowRankAndElo(bool a_show);
  void RefreshPvPELO();
  void UpdateElo(PvPData* a_oldData, PvPData* a_newData);
  void UpdateRankIcon();
  Ref<Sprite> GetTrophiesIcon() const;
  void DisplayTownName(const std::string& a_name);
  void RefreshPlayerTownNameDisplay();
  void SetupTownNameplateForFriend(int32_t a_pvpRank, int32_t a_level, int32_t a_elo);
  void ResetTownNameplateForPlayer();
  void EnableRankAndTownButtons(bool a_enable);
  void UpdateXPAndLevel(Experience& a_sender, const Experience::ChangedEventArgs& a_args);
  void UpdateLevelNumber(int32_t a_nLevel);
  void UpdateXPBar(const Experience& a_exp);
  void UpdateSAFEIndicators(bool a_maxStorageUpdate, bool a_lerpValues);
  bool NotificationSeen(int32_t a_id) const;
  void SetNotificationSeen(int32_t a_id);
  void OnMissionRewardCollected(MissionInstance* a_mission);
  void OpenDefenseLog();
  void OpenDefenseScreen(bool a_openDefenseRewards);
  void OpenLeaderboards();
  void OpenRewards();
  void OpenMeteorRewards();
  QuestPanel* ShowQuestPanel();
  void TutorialShowResources(bool a_show);
  // Raises the name plate above the screens that darken the town, or puts it back.
  void OverlayTownNameplate(bool a_show, bool a_fade, bool overrideTutorial,
                            std::function<void()> a_onOverlayComplete = nullptr, float m_delay = 0);
  void ShowNameplateAboveScreen();  // displays the plate above a screen that requests it
  void HideNameplateAboveScreen();
  void OverlayCanvas(Canvas* a_canvas, FadeGroup* a_canvasGroup, bool a_show, bool a_fade,
                     std::function<void()> a_onComplete = nullptr);
  void OnDMOfferOpened(bool a_opened, bool a_purchased);
  void CoverPlates(bool a_isCovered);  // hides the plates, which would show above the shop, an offer or a quest
  const Ref<TownNameAndLevel>& GetNameplate() const { return m_TownNameplate; }
  const Ref<TownNameAndLevel>& TownNameplate() const { return m_TownNameplate; }

  // --- Showers ---
  // If a_finalAmount is negative, the player's balance is used.
  void GenerateResourceShower(Vector3 a_startPosition, Enums::RTYPE a_resourceType, int32_t a_amount,
                              int32_t a_finalAmount = -1, ResourceShowerSettings* a_showerSettings = nullptr,
                              ResourceBarPanel* overrideResBar = nullptr, bool a_isTownXP = false,
                              Enums::RARITY a_tokenRarity = Enums::RARITY::NONE);
  // For everything of which the bars and the name plate display less than the player has.
  void GenerateResourceShowerForMissingResources(Vector3 a_startPosition,
                                                 ResourceShowerSettings* a_showerSettings = nullptr,
                                                 ResourceBarPanel* overrideResBar = nullptr);
  void GenerateEventResourceShower(Vector3 a_startPosition, int32_t a_tid, int32_t a_amount,
                                   ResourceShowerSettings* a_showerSettings,
                                   std::function<void()> a_onComplete = nullptr);
  void CacheAndPrefillResourceShowerObject(Enums::RTYPE a_resourceType, bool a_isTownXP, Enums::RARITY a_tokenRarity);
  void CancelAllShowers();
  void CancelAllShowersOfType(Enums::RTYPE a_resourceType, ResourceShower* a_exception);
  bool HasActiveResourceShowers() const;
  void UpdateResourceBarToBeCurrent(Enums::RTYPE a_resType, bool a_lerp);
  bool CanShowDustResourceBar() const;

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnStarted() override;

 private:
  static WORLDMAP_STATE MapState();
  static TownMode ShownTown();
  static bool IsNameplateOnlyAboveScreen();
  void OnTutorialComplete(int32_t a_id);

  Routine WaitToDisplay();
  static Routine PostLoadingScreenHiddenChecksCR();
  void PreloadAssets();
  Routine CacheUnitsCR();

  Routine EnterMapCR(bool a_refreshRegionNameplates);
  Routine BackToTownCR();
  Routine ReturnHomeFromFriendsTownCR(TownMode a_townMode);
  void ReturnHomeFromFriendsTown(TownMode a_townMode);
  Routine VisitFriendTownCR(IAuthUser* a_user, Ref<Object> a_keeper, bool a_guildMate);
  Routine AttackTutorialPOICR(Ref<POITemplate> a_poiTemplate, Ref<TownData> a_supplyRunTown, Location a_loc);

  DailyArtifactsPanel* ArtifactsPanel() const;  // on the name plate of the map; may be null
  static Routine RevealArtifactPanelCR(Ref<WorldRegionTownNameHUDUI> a_self);
  Routine SetLevelNumberCR();
  Routine OverlayLaterCR(bool a_show, bool a_fade, bool overrideTutorial, std::function<void()> a_onOverlayComplete,
                         float a_delay);
  static Routine FadeCanvas(Ref<Canvas> a_canvas, Ref<FadeGroup> a_group, float a_endValue, float a_duration,
                            std::function<void()> a_onComplete);
  ResourceShower* NewShower(int32_t a_tid, Vector3 a_startPosition);

  // Set by the .tree file.
  Ref<FadeGroup> m_canvasGroup;
  std::vector<int32_t> m_precacheUIPrefabs;
  std::vector<PrefillData> m_prefillData;
  Ref<TownNameAndLevel> m_TownNameplate;
  Ref<SceneObject> m_worldNameplate;
  Ref<SceneObject> m_regionNameplate;
  Ref<ScreenRect> m_rankAndEloRect;
  Ref<Button> m_rankAndEloButton;
  Ref<Button> m_townLevelButton;
  Ref<RankIconPanel> m_hudRankIcon;
  Ref<ImageSwapper> m_ConnectivityStatusIcon;  // 0: weak connection, 1: no connection

  bool m_forceHudHidden = false;
  bool m_hiddenForCombat = false;
  bool m_hidesForVisit = false;
  bool m_isCovered = false;
  bool m_HUDInitialized = false;
  std::set<std::string> currentOverlayAnimations;  // names of the running fades
  std::vector<Ref<ResourceShower>> m_showers;
  Ref<SceneObject> m_leaderboardGO;
};

}  // namespace qorv
