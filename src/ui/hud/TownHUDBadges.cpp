// Part of TownHUDUI: the badges of the buttons, and notifications that appear some time after the town.
#include <algorithm>
#include <utility>

#include "client/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "foundation/logging/Guarded.h"
#include "net/Account.h"
#include "net/TimeUtility.h"
#include "platform/tasks/Runnable.h"
#include "services/mailbox/MailboxManager.h"
#include "services/scores/Leaderboard.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/TutorialPort.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/WorldEventClient.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/CatalogManager.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalAlertUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/defense/DefenseLogPanel.h"
#include "ui/defense/DefenseRewardsHUDButton.h"
#include "ui/events/EventLeaderboardPopupRewardUI.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/events/TieredSpenderEventTimer.h"
#include "ui/flow/GuildGifts.h"
#include "ui/hud/SocialNotificationView.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/DailyArtifactsPanel.h"
#include "ui/missions/DailyMissionsAlertableItem.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/offers/DMOfferNotif.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/shop/ShopAlertUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

void TownHUDUI::InitIndicators(bool /*a_showTransition*/) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  RefreshLocksmith();
  UpdatePvPButtons();
  RefreshBadges();
  ShowConditionalButtons();
  auto* artifacts = m_MeteorButton ? m_MeteorButton->Owner().GetInChildren<DailyArtifactsPanel>(true) : nullptr;
  if (artifacts && m_MeteorButton->Owner().Active()) artifacts->Init();
  if (Owner().Shown()) Start(CountDownOfferCR());
  if (TutorialManager::IsTrained()) UIUtils::SetActive(m_PlaceholderButtonsGO, false);
  if (MailboxManager::HasInstance()) {
    auto& retrieved = MailboxManager::Instance()->OnMailRetrieved;
    retrieved.Remove(this, &TownHUDUI::ShowSocialNotification);
    retrieved.Add(this, &TownHUDUI::ShowSocialNotification);
  }
  Runnable::Run(AnnounceEventsCR(), "CheckFornewEvents");
  if (ProgressNotificationManager* notices = Screens::Notices()) notices->StartShowingNotifications();
  if (m_shopAlertUI) m_shopAlertUI->CheckStatus();
  CheckForLeaderboardEventEnd();
}

Routine TownHUDUI::AnnounceEventsCR() {
  if (!LoadingScreen::IsHidden()) co_await NextFrame();
  co_await Seconds(1);
  if (ProgressNotificationManager* notices = Screens::Notices()) notices->QueueEventStartingNotification();
}

void TownHUDUI::RefreshNotifications() {
  if (m_offersBattle) UIUtils::SetActive(m_battleButtonAnchor, true);
  RefreshBadges();
}

// Errors are only logged: this is called while a loading screen is shown, which would otherwise stay open.
void TownHUDUI::RefreshBadges() {
  Guarded(this, "updating the badges", [this] {
    ShowMoveModeNotification();
    ShowArsenalNotification();
    ShowSocialNotification();
    ShowDefenseNotification();
    if (const PlayerData* player = PlayerData::Current()) RefreshMapNotification(player->Town->XP->Level());
  });
}

void TownHUDUI::CheckForAndShowLogNotification() {
  DailyMissionsPanel::HasActions();  // also notifies the views that display the result
  AchievementsPanel::HasActions();
  DisplayAchievementNotifications(m_secsToDelayNotification);
  if (GuildGifts* gifts = Screens::Gifts()) gifts->CheckTokenDonationStatus();
  if (m_shopAlertUI) m_shopAlertUI->CheckStatus();
  CheckForLeaderboardEventEnd();
}

// --- Single badges ---

void TownHUDUI::UpdatePvPButtons() {
  if (m_dailyMissionAlert) m_dailyMissionAlert->Refresh();
}
void TownHUDUI::ShowMoveModeNotification() {
  if (m_MoveModeNotification) SetMoveModeNotifactionActive(TownEditHUDUI::HasActions());
}
void TownHUDUI::SetMoveModeNotifactionActive(bool a_active) {
  UIUtils::SetActive(m_MoveModeNotification, a_active);
}
void TownHUDUI::ShowArsenalNotification() {
  if (m_arsenalAlertUI) m_arsenalAlertUI->CheckStatus();
}
void TownHUDUI::ForceArsenalNotifactionActive(bool a_active) {
  if (m_arsenalAlertUI) m_arsenalAlertUI->SetAlertActive(a_active);
}
void TownHUDUI::ShowSocialNotification() {
  if (m_socialNotification) m_socialNotification->CheckForNotifications();
}
void TownHUDUI::ShowDefenseNotification() {
  if (m_DefenseLogNotification) {
    const bool isNew = DefenseLogPanel::HasActions();
    m_DefenseLogNotification->SetActive(isNew);
    if (m_FreeSafesScript) m_FreeSafesScript->SetShowingNotification(isNew);
  }
  if (m_FreeSafesScript) m_FreeSafesScript->Refresh();
}
void TownHUDUI::CheckSurvivalSafes() {
  if (m_FreeSafesScript) m_FreeSafesScript->ForceRecheck();
}
void TownHUDUI::RefreshMapNotification(int32_t a_level) {
  const GameInstance* game = Current::Game();
  const PlayerData* player = PlayerData::Current();
  if (a_level <= 1 || !TutorialManager::IsTrained() || !game || !player) return;
  ShowMapNotifcation(std::ranges::any_of(player->MapData->RegionsData, [&](const Ref<RegionData>& region) {
    return region->CheckUnlocked(*game) && region->GetNewPOIsAvailable(-1);
  }));
}
void TownHUDUI::ShowMapNotifcation(bool a_active) {
  UIUtils::SetActive(m_MapNewNotification, a_active);
}
void TownHUDUI::ShowHomeNotification(bool a_active) {
  UIUtils::SetActive(m_HomeNewNotification, a_active);
}

// --- Completed missions ---

void TownHUDUI::DisplayAchievementNotificationsWithDelay() {
  DisplayAchievementNotifications(m_secsToDelayNotification);
}
void TownHUDUI::DisplayAchievementNotifications(float a_delayInSecs) {
  if (Owner().Shown() && !m_achievementsCR.Running()) m_achievementsCR = Start(ShowAchievementsCR(a_delayInSecs));
}

Routine TownHUDUI::ShowAchievementsCR(float a_delayInSecs) {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  if (a_delayInSecs > 0) co_await Seconds(a_delayInSecs);
  TutorialPort::OnTutorialMarkedComplete.Remove(this, &TownHUDUI::OnInitialTutorialComplete);
  if (!TutorialManager::IsTrained()) {
    TutorialPort::OnTutorialMarkedComplete.Add(this, &TownHUDUI::OnInitialTutorialComplete);
    co_return;
  }
  const InputManager* input = InputManager::Instance();
  const bool isBusy = DailyMissionsPanel::Instance() || AchievementsPanel::Instance() || (input && input->InMoveMode) ||
                      TutorialManager::ActiveTutorial();
  if (!isBusy) AnnounceCompletedMissions();
}

void TownHUDUI::AnnounceCompletedMissions() {
  AchievementsPanel::HasActions();
  std::vector<Ref<AchievementData>> missions;
  DailyMissionsPanel::GetCompletedMissions(missions);
  AchievementsPanel::GetCompletedMissions(missions);
  std::erase_if(missions, [this](const Ref<AchievementData>& a_data) {
    const MissionTemplate* mission = a_data->MissionInstance ? a_data->MissionInstance->Template() : nullptr;
    return !mission || NotificationSeen(mission->TemplateID());
  });
  ProgressNotificationManager* notices = Screens::Notices();
  if (!missions.empty() && notices) notices->QueueCompletedAchievements(missions);
}

void TownHUDUI::OnInitialTutorialComplete(int32_t a_tutorialID) {
  if (a_tutorialID != TutorialPort::Get().FinalInitialTutorialID()) return;
  DisplayAchievementNotifications(1);
  TutorialPort::OnTutorialMarkedComplete.Remove(this, &TownHUDUI::OnInitialTutorialComplete);
}

bool TownHUDUI::NotificationSeen(int32_t a_id) const {
  const PlayerData* player = PlayerData::Current();
  return player && std::ranges::count(player->Info->ViewedAchievements, a_id) > 0;
}
void TownHUDUI::OnMissionRewardCollected(MissionInstance* a_mission) {
  const PlayerData* player = PlayerData::Current();
  if (player && a_mission) player->Info->RemoveViewedAchievement(a_mission->TemplateID());
}

// --- Live events that have ended ---

// Starts ShowEventRewardCR again, because it stops when the HUD is disabled.
void TownHUDUI::OnEnabled() {
  CheckForLeaderboardEventEnd();
}
void TownHUDUI::CheckForLeaderboardEventEnd() {
  const PlayerData* player = PlayerData::Current();
  const QorvEventData* events = player ? player->QorvEventData.Get() : nullptr;
  if (!events || !Owner().Shown()) return;
  for (const Ref<QorvEventLeaderboardComponentInstance>& board :
       events->m_activeLeaderboardContainer.m_componentInstances) {
    const Ref<QorvEventInstance> event = board ? events->FindEventInstance(*board) : nullptr;
    if (event && event->IsEventInGracePeriod() && !event->HasSeenEventCompleted()) {
      Start(ShowEventRewardCR(event, board));
    }
  }
}

// Waits until the leaderboard contains the final scores. If this routine runs several times, only the first one
// displays the result.
Routine TownHUDUI::ShowEventRewardCR(Ref<QorvEventInstance> a_event,
                                     Ref<QorvEventLeaderboardComponentInstance> a_board) {
  const int32_t account = Account::Number();
  const DateTime end = a_event->GMTActiveEndTime->AsDateTime();
  co_await While([&end] {
    const WorldEventClient* client = WorldEventClient::Instance();
    return !client || !client->HasLeaderboards() || client->LeaderboardsTime() < end;
  });
  const Ref<Leaderboard> scores = As<Leaderboard>(a_board->GetLeaderboard());
  if (!scores) co_return;
  co_await While([&scores] { return scores->loading; });
  co_await While([] { return !Screens::IsTownFree(); });  // it could open behind another screen
  if (Account::HasChangedSince(account)) co_return;
  a_event = LiveEvents::Newest(a_event);
  if (a_event->HasSeenEventCompleted() || !a_event->IsEventInGracePeriod()) co_return;
  const int32_t screen = GameSettings::Screens().EventLeaderboardRewardPopupUITID();
  auto* result = UIManager::Get().OpenUI<EventLeaderboardPopupRewardUI>(screen);
  if (!result) co_return;
  result->Init(scores, a_board);
  a_event->SeenEventCompleted();
}

// --- Next offer to end ---

Routine TownHUDUI::CountDownOfferCR() {
  co_await While([] { return !CatalogManager::HasInstance() || CatalogManager::Instance()->IsLoading(); });
  SetDMOfferNotif();
}

void TownHUDUI::SetDMOfferNotif() {
  if (!m_dmOfferNotifcation) return;
  std::vector<DMOfferNotif::Candidate> candidates;
  DMOfferManager* offers = DMOfferManager::Instance();
  const Catalog* catalog = Catalog::Instance();
  if (offers && catalog) {
    for (const Ref<Item>& item : catalog->GetAllItems("Featured")) {
      const Ref<DMOfferGroup> group(offers->GetOfferGroupFromItem(*item));
      if (!group) continue;
      const bool isOffered = !group->ContainsPurchasedOffer() && offers->DMOfferEnabled(*group);
      candidates.push_back({item, group, isOffered});
    }
  }
  const DMOfferNotif::Choice next =
      DMOfferNotif::FindNextToEnd(candidates, TimeUtility::Server() + DMOfferManager::CSRDMTimeAdjustment());
  m_dmOfferNotifcation->Init(next.expiration, next.offer);
  const bool isCovered = m_shopButtonEventTimer && m_shopButtonEventTimer->IsTimerActive();
  UIUtils::SetActive(m_dmOfferNotifcation, next.offer && !isCovered);
}

}  // namespace qorv
