// Part of WorldRegionTownNameHUDUI: initialization, and the order of the screens that open at the start of the game.
#include <algorithm>
#include <utility>

#include "analytics/marketing/MarketingManager.h"
#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "net/TimeUtility.h"
#include "platform/pools/PrefillHelper.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/TutorialPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/catalog/CatalogManager.h"
#include "store/offers/InterstitialManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/StartProgress.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(WorldRegionTownNameHUDUI::PrefillData) {
  type.In<WorldRegionTownNameHUDUI>();
  QORV_FIELDS(m_tid, m_amount);
}

QORV_DESCRIBE(WorldRegionTownNameHUDUI) {
  QORV_FIELDS(m_canvasGroup, m_precacheUIPrefabs, m_prefillData, m_TownNameplate, m_worldNameplate, m_regionNameplate,
              m_rankAndEloRect, m_rankAndEloButton, m_townLevelButton, m_hudRankIcon, m_ConnectivityStatusIcon);
  QORV_METHODS(HomeButtonClicked, OpenRewards);
}

void WorldRegionTownNameHUDUI::OnStarted() {
  TownClientManager::del_TownLevelChanged.Add(this, &WorldRegionTownNameHUDUI::UpdateLevelNumber);
  DMOfferUI::OnOpened.Add(this, &WorldRegionTownNameHUDUI::OnDMOfferOpened);
  PlayerProfileDetailsUI::OnPvpRankUpdated.Add(this, &WorldRegionTownNameHUDUI::UpdateRankIcon);
  DefenseRewardsUI::OnPvpRankUpdated.Add(this, &WorldRegionTownNameHUDUI::UpdateRankIcon);
  DailyMissionsPanel::OnMissionRewardCollected.Add(this, &WorldRegionTownNameHUDUI::OnMissionRewardCollected);
  AchievementsPanel::OnMissionRewardCollected.Add(this, &WorldRegionTownNameHUDUI::OnMissionRewardCollected);
  TutorialPort::OnTutorialMarkedComplete.Add(this, &WorldRegionTownNameHUDUI::OnTutorialComplete);
  Account::OnChanging.Add(this, [this] {
    if (m_TownNameplate) m_TownNameplate->CancelLevelUp();
    ShowTownName(false, false);
    CancelAllShowers();
  });
  const QorvUISettings& screens = GameSettings::Screens();
  AssetCacher::Get().CacheAssetsAsync({screens.GuildChatTID(), screens.CoinShowerTID(), screens.TPShowerTID(),
                                       screens.XPShowerTID(), screens.DustShowerTID()});
}

void WorldRegionTownNameHUDUI::StartupHUD() {
  Start(WaitToDisplay());
}

bool Screens::IsPlayerBusy() {
  const CombatManager* combat = Current::Combat();
  const bool isFighting = combat && combat->CurrentStage != CombatManager::Stage::OutOfCombat;
  const bool isReloadDue = Current::Game() && Current::Game()->Logic && Current::Game()->Logic->IsReloadDue();
  const InputManager* input = InputManager::Instance();
  return isFighting || isReloadDue || (input && input->InMoveMode) || !LoadingScreen::IsHidden() ||
         ClientPort::Get().ReconnectingPlayer();
}

bool Screens::IsAnyOpen() {
  const InputManager* input = InputManager::Instance();
  return input && !input->IsInTownWorldOrRegionMapAndClear();
}

bool Screens::IsTownFree() {
  const TownClientManager* town = TownClientManager::Instance();
  const InputManager* input = InputManager::Instance();
  const TownNameAndLevel* plate = TopBar() ? TopBar()->TownNameplate().Get() : nullptr;
  const bool isHome = (!town || town->TownMode() == TownMode::Home) && !IsMapOpen();
  const bool isWebPageOpen = InterstitialManager::HasInstance() && InterstitialManager::Instance()->IsPlaying();
  return isHome && !IsPlayerBusy() && !TutorialManager::ActiveTutorial() && !(input && input->IsUIWithFocus()) &&
         !isWebPageOpen && !(plate && plate->TownLevelUpShowing());
}

Routine Screens::ShowWhenTownIsFreeCR(std::function<void()> a_show) {
  const int32_t account = Account::Number();
  co_await While([] { return !IsTownFree(); });
  if (!Account::HasChangedSince(account)) a_show();
}

// Newspaper, news and offers are left out until the next start or reload if the player is fighting or learning now.
static bool MayShowNews() {
  const CombatManager* combat = Current::Combat();
  const PlayerInstance* player = Current::Player();
  return !(combat && combat->CurrentStage != CombatManager::Stage::OutOfCombat) && !TutorialManager::ActiveTutorial() &&
         player && player->CompletedTutorialOnLogin();
}

Routine WorldRegionTownNameHUDUI::WaitToDisplay() {
  co_await While([] { return !QorvSimClient::Get().GameInitialized; });
  co_await While([] { return TownClientManager::Instance() && TownClientManager::Instance()->IsLoadingTown(); });
  InitIndicators(true);
  UpdateSAFEIndicators(false, false);
  m_HUDInitialized = true;
  UpdateRankAndEloPosition(true);
  if (ResourceHUD* bars = Screens::Bars()) bars->Init();
  if (const GameInstance* game = Current::Game(); game && game->PlayerTown) {
    auto& changed = game->PlayerTown->Data->XP->Changed;
    changed.Remove(this, &WorldRegionTownNameHUDUI::UpdateXPAndLevel);  // after a reload, it may be the same town
    changed.Add(this, &WorldRegionTownNameHUDUI::UpdateXPAndLevel);
  }

  co_await While([] { return !CatalogManager::HasInstance() || CatalogManager::Instance()->IsLoading(); });
  if (!MayShowNews()) co_return;
  co_await While([] { return !Screens::IsTownFree(); });
  if (!MayShowNews()) co_return;  // another account may have signed in
  const std::optional<QorvTime> lastSeen = Current::Player()->Data->Info->NewspaperLastSeen();
  const DateTime seenDay = lastSeen ? lastSeen->AsDateTime().Date() : DateTime();
  if (TimeUtility::Server().Date() > seenDay && Screens::TownHUD()) Screens::TownHUD()->OpenNewspaper(false);
}

void WorldRegionTownNameHUDUI::InitIndicators(bool a_showTransition) {
  const PlayerInstance* player = Current::Player();
  if (!player) return;
  if (TownHUDUI* town = Screens::TownHUD()) town->InitIndicators(a_showTransition);
  PreloadAssets();
  if (m_TownNameplate) m_TownNameplate->SetLevelNumber();
  const int32_t lastTutorial = TutorialPort::Get().FinalInitialTutorialID();
  if (player->Data->Challenges->HasCompletedTutorial(lastTutorial)) {
    if (StartProgress* start = Screens::Startup()) start->HideLoadingScreenAfterTownLoads();
    Runnable::Run(PostLoadingScreenHiddenChecksCR(), "PostLoadingScreenHiddenChecksCR");
  }
  player->Data->OnPvPRankUpdated.Remove(this, &WorldRegionTownNameHUDUI::UpdateElo);
  player->Data->OnPvPRankUpdated.Add(this, &WorldRegionTownNameHUDUI::UpdateElo);
  if (ProgressNotificationManager* notices = Screens::Notices()) notices->StartShowingNotifications();
}

Routine WorldRegionTownNameHUDUI::PostLoadingScreenHiddenChecksCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  if (!MayShowNews()) co_return;
  co_await While([] { return !Screens::IsTownFree(); });
  if (!MayShowNews() || !MarketingManager::HasInstance()) co_return;
  MarketingManager::Instance()->ShowDailyNews(false, nullptr);
  MarketingManager::Instance()->CheckForDMOffers();
}

void WorldRegionTownNameHUDUI::PreloadAssets() {
  Start(CacheUnitsCR());
  AssetCacher::Get().CacheAssetsAsync(m_precacheUIPrefabs);
  for (const PrefillData& prefill : m_prefillData) {
    if (prefill.TID() != 0 && prefill.Amount() > 0) {
      PrefillHelper::CacheAndPrefill(prefill.TID(), prefill.Amount(), true);
    }
  }
}

Routine WorldRegionTownNameHUDUI::CacheUnitsCR() {
  co_await While([] { return !UnitManager::Instance(); });
  std::vector<int32_t> icons;
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    if (unit->m_spriteTID != 0) icons.push_back(unit->m_spriteTID);
  }
  AssetCacher::Get().CacheAssetsAsync(std::move(icons));
}

}  // namespace qorv
