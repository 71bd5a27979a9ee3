// The top bar of town, visited towns and map: whose place it is, its level, the player's rank, the connection. It leads
// the switches between them, of which TownHUDUI does the part of the buttons, and starts every shower of what the
// player gains. TopBarStart.cpp, TopBarSwitches.cpp, TopBarNameplates.cpp and TopBarShowers.cpp hold these parts.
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
  // Objects that are made at start-up, before anybody needs them.
  struct PrefillData {
    QORV_STRUCT(PrefillData)
    int32_t TID() const { return m_tid; }
    int32_t Amount() const { return m_amount; }

    int32_t m_tid = 0;
    int32_t m_amount = 0;
  };

  static Event<bool> OnShowTownButtons;  // shown?
  static Event<> del_SAFEChanged;        // what the resource bars show

  WorldRegionTownNameHUDUI() = default;

  // --- What other screens ask and say ---
  bool HiddenForCombat() const { return m_hiddenForCombat; }
  void SetHiddenForCombat(bool a_hidden);
  bool ForceEntireHUDHidden() const { return m_forceHudHidden; }
  void SetForceEntireHUDHidden(bool a_hidden);
  bool IsCovered() const { return m_isCovered; }  // by a screen that fills the display
  void SetIsCovered(bool a_covered) { m_isCovered = a_covered; }
  bool Initialized() const { return m_HUDInitialized; }
  bool PreventShopOpening = false;
  bool AllowResourcesInCombat = false;

  // --- Start-up and switches ---
  void StartupHUD();
  void InitIndicators(bool a_showTransition);
  void EnterMap();
  void EnteringMapHUD();
  void HomeButtonClicked();
  void BackToTown();
  void VisitFriendTownClicked(IAuthUser* a_user, bool a_guildMate);
  static bool IsVisiting();  // a friend, or a mate of his guild
  void EndVisit();           // gives back what a visit hides of both HUDs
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

  // --- Nameplates, rank, level ---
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
  // Above the screens that dim the town, or back.
  void OverlayTownNameplate(bool a_show, bool a_fade, bool overrideTutorial,
                            std::function<void()> a_onOverlayComplete = nullptr, float m_delay = 0);
  void LendNameplate();  // to a screen that wants it above itself
  void TakeNameplateBack();
  void OverlayCanvas(Canvas* a_canvas, FadeGroup* a_canvasGroup, bool a_show, bool a_fade,
                     std::function<void()> a_onComplete = nullptr);
  void OnDMOfferOpened(bool a_opened, bool a_purchased);
  void CoverPlates(bool a_isCovered);  // by the shop or an offer, which they would look out from
  const Ref<TownNameAndLevel>& GetNameplate() const { return m_TownNameplate; }
  const Ref<TownNameAndLevel>& TownNameplate() const { return m_TownNameplate; }

  // --- Showers ---
  // a_finalAmount below 0: the player's balance.
  void GenerateResourceShower(Vector3 a_startPosition, Enums::RTYPE a_resourceType, int32_t a_amount,
                              int32_t a_finalAmount = -1, ResourceShowerSettings* a_showerSettings = nullptr,
                              ResourceBarPanel* overrideResBar = nullptr, bool a_isTownXP = false,
                              Enums::RARITY a_tokenRarity = Enums::RARITY::NONE);
  // Of all that the bars and the nameplate show less of than the player has.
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
  static bool IsNameplateOnLoan();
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

  DailyArtifactsPanel* ArtifactsPanel() const;  // on the map's nameplate; may be none
  static Routine RevealArtifactPanelCR(Ref<WorldRegionTownNameHUDUI> a_self);
  Routine SetLevelNumberCR();
  Routine OverlayLaterCR(bool a_show, bool a_fade, bool overrideTutorial, std::function<void()> a_onOverlayComplete,
                         float a_delay);
  static Routine FadeCanvas(Ref<Canvas> a_canvas, Ref<FadeGroup> a_group, float a_endValue, float a_duration,
                            std::function<void()> a_onComplete);
  ResourceShower* NewShower(int32_t a_tid, Vector3 a_startPosition);

  // Set in the tree.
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
  Ref<ImageSwapper> m_ConnectivityStatusIcon;  // 0: weak, 1: none

  bool m_forceHudHidden = false;
  bool m_hiddenForCombat = false;
  bool m_isCovered = false;
  bool m_HUDInitialized = false;
  std::set<std::string> currentOverlayAnimations;  // names of the fades that run
  std::vector<Ref<ResourceShower>> m_showers;
  Ref<SceneObject> m_leaderboardGO;
};

}  // namespace qorv
