#include "ui/events/ProgressNotificationManager.h"

#include <algorithm>
#include <utility>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "services/login/LoginManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/game/Current.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "storage/LocalData.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/events/EventProgressBanners.h"
#include "ui/events/ProgressBanners.h"
#include "ui/flow/CommonLooks.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(NotificationData) {}

QORV_DESCRIBE(AchievementData) {
  QORV_FIELDS(MissionGroupInstance, MissionInstance, IsAchievement, SubMissionIndex);
}

QORV_DESCRIBE(GuildSafeData) {
  QORV_FIELDS(QueuedStars);
}

QORV_DESCRIBE(ProgressNotificationManager::EventData) {
  type.In<ProgressNotificationManager>();
  QORV_FIELDS(EventID, TicketIncrease, TicketSource, IsLeaderboard);
}

QORV_DESCRIBE(DonationData) {
  QORV_FIELDS(LastAccess, CSRAmt);
}

QORV_DESCRIBE(EventStartingData) {
  QORV_FIELDS(Event);
}

QORV_DESCRIBE(ProgressNotificationManager) {
  QORV_FIELDS(m_achievementNotifTID, m_guildSafeNotifTID, m_eventNotifTID, m_donationNotifTID, m_eventStartingNotifTID,
              m_eventLeaderboardNotifTID, m_waitTimeBetweenNotifs, m_timeToIdleNotification);
}

AchievementData::AchievementData(Ref<qorv::MissionGroupInstance> a_missionGroup, bool a_isAchievement,
                                 Ref<qorv::MissionInstance> a_mission, int32_t a_subMissionIndex)
    : MissionGroupInstance(std::move(a_missionGroup)),
      MissionInstance(std::move(a_mission)),
      IsAchievement(a_isAchievement),
      SubMissionIndex(a_subMissionIndex) {}

AchievementData::~AchievementData() {}

int32_t AchievementData::GetSeenTemplateId() const {
  if (MissionInstance) return MissionInstance->Template() ? MissionInstance->Template()->TemplateID() : -1;
  if (MissionGroupInstance && MissionGroupInstance->Template()) return MissionGroupInstance->Template()->TemplateID();
  return -1;
}

GuildSafeData::GuildSafeData(int32_t a_queuedStars) : QueuedStars(a_queuedStars) {}

ProgressNotificationManager::EventData::EventData(int32_t a_eventID, int32_t a_ticketIncrease,
                                                  Enums::ActivitySource a_ticketSource, bool a_isLeaderboard)
    : EventID(a_eventID),
      TicketIncrease(a_ticketIncrease),
      TicketSource(a_ticketSource),
      IsLeaderboard(a_isLeaderboard) {}

DonationData::DonationData(Ref<TokenRequest> a_request, DateTime a_lastAccess, int32_t a_csrAmt)
    : Request(std::move(a_request)), LastAccess(a_lastAccess), CSRAmt(a_csrAmt) {}

DonationData::~DonationData() {}

EventStartingData::EventStartingData(Ref<QorvEventInstanceIdentifier> a_event) : Event(std::move(a_event)) {}

EventStartingData::~EventStartingData() {}

ProgressNotificationManager::ProgressNotificationManager() = default;
ProgressNotificationManager::~ProgressNotificationManager() = default;

namespace {

// Lower values are shown first.
int Urgency(const Ref<NotificationData>& a_data) {
  if (As<EventStartingData>(a_data.Get())) return 0;
  if (As<GuildSafeData>(a_data.Get())) return 1;
  if (As<DonationData>(a_data.Get())) return 2;
  if (As<ProgressNotificationManager::EventData>(a_data.Get())) return 3;
  return 4;
}

bool IsReadyForEvents() {
  const TownHUDUI* town = Screens::TownHUD();
  return town && town->ReadyForEvents();
}

}  // namespace

void ProgressNotificationManager::OnCreated() {
  MonoSingleton::OnCreated();
  using Self = ProgressNotificationManager;
  ProgressNotificationUI::OnNotificationShown.Add(this, &Self::OnBannerShown);
  SafeOpenUI::OnOpened.Add(this, &Self::OnScreenOpened);
  GuildChatView::OnOpened.Add(this, &Self::OnScreenOpened);
  GuildSafe::OnStarsAdded.Add(this, &Self::AddGuildStars);
  WorldRegionTownNameHUDUI::OnShowTownButtons.Add(this, &Self::OnShowTownButtons);
  RewardProgressBarInstance::OnAddEventProgress.Add(this, &Self::AddEventProgress);
  QorvShopUI::OnStoreClose.Add(this, &Self::QueueEventNotification);
  ArsenalUI::OnClosed.Add(this, &Self::OnArsenalClosed);
  Account::OnChanging.Add(this, &Self::ForgetNotifications);
}

// --- Queueing ---

void ProgressNotificationManager::Queue(Ref<NotificationData> a_data) {
  m_notificationsToBeShown.push_back(std::move(a_data));
}

void ProgressNotificationManager::QueueCompletedAchievements(
    const std::vector<Ref<AchievementData>>& a_completedMissions) {
  // Callers may pass new objects for missions that are already queued.
  for (const Ref<AchievementData>& mission : a_completedMissions) {
    const int32_t id = mission->GetSeenTemplateId();
    const bool isQueued = std::ranges::any_of(m_notificationsToBeShown, [&](const Ref<NotificationData>& a_data) {
      const auto* other = As<AchievementData>(a_data.Get());
      return other && (other == mission.Get() || (id >= 0 && other->GetSeenTemplateId() == id));
    });
    if (!isQueued) Queue(mission);
  }
  StartShowingNotifications();
}

void ProgressNotificationManager::QueueGuildSafeNotification() {
  if (m_totalQueuedGuildStars <= 0) return;
  Queue(New<GuildSafeData>(std::exchange(m_totalQueuedGuildStars, 0)));
  StartShowingNotifications();
}

void ProgressNotificationManager::AddGuildStars(int32_t a_amount) {
  m_totalQueuedGuildStars += a_amount;
}

void ProgressNotificationManager::QueueDonationNotification(Ref<TokenRequest> a_request, DateTime a_lastAccess,
                                                            bool a_csr) {
  Queue(New<DonationData>(std::move(a_request), a_lastAccess, a_csr ? 3 : 0));
  StartShowingNotifications();
}

void ProgressNotificationManager::AddEventProgress(int32_t a_eventID, int32_t a_progress,
                                                   Enums::ActivitySource a_ticketSource) {
  if (a_progress <= 0) return;
  const auto known =
      std::ranges::find(m_queuedEventData, a_eventID, [](const Ref<EventData>& a_data) { return a_data->EventID; });
  if (known != m_queuedEventData.end()) {
    (*known)->TicketIncrease += a_progress;
    return;
  }
  const PlayerData* player = PlayerData::Current();
  const QorvEventData* events = player ? player->QorvEventData.Get() : nullptr;
  const QorvEventInstance* event = events ? events->FindActiveEventWithID(a_eventID) : nullptr;
  m_queuedEventData.push_back(
      New<EventData>(a_eventID, a_progress, a_ticketSource, event && event->IsLeaderboardEvent()));
}

void ProgressNotificationManager::QueueEventNotification() {
  if (m_queuedEventData.empty() || !IsReadyForEvents()) return;
  for (Ref<EventData>& data : std::exchange(m_queuedEventData, {})) {
    // A banner counts up to the progress at the time when it is shown, so a queued banner includes both gains.
    const auto isSame = [&](const Ref<NotificationData>& a_waiting) {
      const auto* progress = As<EventData>(a_waiting.Get());
      return progress && progress->EventID == data->EventID;
    };
    const auto waiting = std::ranges::find_if(m_notificationsToBeShown, isSame);
    if (waiting == m_notificationsToBeShown.end()) {
      Queue(std::move(data));
    } else {
      As<EventData>(waiting->Get())->TicketIncrease += data->TicketIncrease;
    }
  }
  StartShowingNotifications();
}

// Events about crystals are announced after the player has received the first one.
static bool IsTooEarly(const QorvEventInstanceIdentifier& a_event) {
  const CrystalInventory* crystals = CrystalServices::Inventory();
  const QorvEventTemplate* event = QorvEventManager::FindEvent(a_event.TemplateId);
  if (!event || !crystals || crystals->HasRevievedCrystal) return false;
  return event->CanRecycle(QorvEventTemplate::EventRecycleFlags::Crystal) ||
         !event->GetComponentsByType(QorvEventComponentData::ComponentType::PriceChange).empty();
}

void ProgressNotificationManager::QueueEventStartingNotification() {
  const QorvSimClient& client = QorvSimClient::Get();
  if (!IsReadyForEvents() || !client.LocalDataContainer) return;
  LocalData::Identifiers unseen;
  client.LocalDataContainer->GetNewEventIdentifiers(unseen);
  for (const Ref<QorvEventInstanceIdentifier>& event : unseen) {
    const bool isQueued = std::ranges::any_of(m_notificationsToBeShown, [&](const Ref<NotificationData>& a_data) {
      const auto* starting = As<EventStartingData>(a_data.Get());
      return starting && starting->Event->Matches(*event);
    });
    if (!isQueued && !IsTooEarly(*event)) Queue(New<EventStartingData>(event));
  }
  StartShowingNotifications();
}

void ProgressNotificationManager::ClearQueuedEventsNotifs(int32_t a_eventID) {
  std::erase_if(m_queuedEventData, [&](const Ref<EventData>& a_data) { return a_data->EventID == a_eventID; });
  std::erase_if(m_notificationsToBeShown, [&](const Ref<NotificationData>& a_data) {
    const auto* progress = As<EventData>(a_data.Get());
    return progress && progress->EventID == a_eventID;
  });
}

void ProgressNotificationManager::OnBannerShown(bool a_shown) {
  if (!a_shown) m_currentShownNotif = nullptr;
}

void ProgressNotificationManager::OnScreenOpened(bool a_opened) {
  if (!a_opened) QueueEventNotification();
}

void ProgressNotificationManager::OnArsenalClosed(ArsenalUI* /*a_arsenal*/) {
  QueueEventNotification();
}

void ProgressNotificationManager::OnShowTownButtons(bool a_shown) {
  m_showingTownButtons = a_shown;
  if (a_shown) {
    StartShowingNotifications();
  } else {
    HideNotifications();
  }
}

// --- Showing banners ---

void ProgressNotificationManager::StartShowingNotifications() {
  std::ranges::stable_sort(m_notificationsToBeShown, {}, Urgency);
  if (m_displayingNotifications || m_notificationsToBeShown.empty()) return;
  m_displayingNotifications = true;
  m_displayCR.Stop();
  m_displayCR = Start(ShowCR());
}

void ProgressNotificationManager::HideNotifications() {
  if (m_currentShownNotif) Destroy(&m_currentShownNotif->Owner());
  m_currentShownNotif = nullptr;
  m_displayCR.Stop();
  m_displayCR = {};
  m_displayingNotifications = false;
}

void ProgressNotificationManager::ForgetNotifications() {
  HideNotifications();
  m_notificationsToBeShown.clear();
  m_queuedEventData.clear();
  m_totalQueuedGuildStars = 0;
}

Routine ProgressNotificationManager::ShowCR() {
  while (m_displayingNotifications) {
    co_await While([this] { return static_cast<bool>(m_currentShownNotif); });
    while (!CanShowNotifications()) co_await Seconds(1);
    co_await Seconds(m_waitTimeBetweenNotifs);
    ShowNext();
  }
  m_displayCR = {};
}

// True if the mission's reward was collected while other banners were shown.
static bool IsOutdated(const Ref<NotificationData>& a_data) {
  const auto* achievement = As<AchievementData>(a_data.Get());
  if (!achievement) return false;
  const MissionInstance* mission =
      achievement->MissionInstance ? achievement->MissionInstance.Get() : achievement->MissionGroupInstance.Get();
  return mission && mission->Template() && mission->CollectedReward();
}

void ProgressNotificationManager::ShowNext() {
  std::erase_if(m_notificationsToBeShown, &IsOutdated);
  if (m_notificationsToBeShown.empty()) {
    m_displayingNotifications = false;
    return;
  }
  const Ref<NotificationData> next = m_notificationsToBeShown.front();
  m_notificationsToBeShown.erase(m_notificationsToBeShown.begin());
  WorldRegionTownNameHUDUI* top = Screens::TopBar();
  if (const auto* mission = As<AchievementData>(next.Get()); mission && top) {
    top->SetNotificationSeen(mission->GetSeenTemplateId());
  }
  // The banner counts up to the current progress, so it includes gains that are not queued yet.
  if (auto* progress = As<EventData>(next.Get())) {
    std::erase_if(m_queuedEventData, [progress](const Ref<EventData>& a_gain) {
      if (a_gain->EventID != progress->EventID) return false;
      progress->TicketIncrease += a_gain->TicketIncrease;
      return true;
    });
  }
  m_currentShownNotif = NewBannerFor(*next);
  if (m_currentShownNotif && m_currentShownNotif->Animator()) {
    m_currentShownNotif->Animator()->Advance(0);  // applies the first pose of the animation in this frame
  }
}

template <class Banner, class Data>
ProgressNotificationUI* ProgressNotificationManager::NewBanner(int32_t a_tid, const Data& a_data) {
  const CommonLooks* looks = Screens::Looks();
  Banner* banner = looks && a_tid != 0 ? AssetCacher::Get().InstantiateComponent<Banner>(a_tid) : nullptr;
  if (!banner) return nullptr;
  banner->Owner().SetParent(looks->NotificationParent(), Keep::Local);
  banner->Init(a_data);
  return banner;
}

ProgressNotificationUI* ProgressNotificationManager::NewBannerFor(NotificationData& a_data) {
  if (auto* event = As<EventStartingData>(&a_data)) {
    return NewBanner<ProgressNotificationEventStartingUI>(m_eventStartingNotifTID, *event);
  }
  if (auto* mission = As<AchievementData>(&a_data)) {
    return NewBanner<ProgressNotificationAchievementUI>(m_achievementNotifTID, *mission);
  }
  if (auto* stars = As<GuildSafeData>(&a_data)) {
    return NewBanner<ProgressNotificationGuildSafeUI>(m_guildSafeNotifTID, *stars);
  }
  if (auto* donation = As<DonationData>(&a_data)) {
    return NewBanner<ProgressNotificationDonationUI>(m_donationNotifTID, *donation);
  }
  if (auto* progress = As<EventData>(&a_data)) {
    if (!progress->IsLeaderboard) return NewBanner<ProgressNotificationEventUI>(m_eventNotifTID, *progress);
    return NewBanner<ProgressNotificationLeaderboardEventUI>(m_eventLeaderboardNotifTID, *progress);
  }
  return nullptr;
}

bool ProgressNotificationManager::IsCovered() const {
  const SceneObject* parent = Screens::Looks() ? Screens::Looks()->NotificationParent() : nullptr;
  const ScreenRect* rect = parent ? parent->Rect() : nullptr;
  if (!rect || !parent->Parent()) return false;
  const SceneObject& all = *parent->Parent();
  bool isAnyAbove = false;
  for (int32_t i = all.ChildCount(); i-- > 0 && all.Child(i) != parent;) isAnyAbove |= all.Child(i)->Active();
  if (!isAnyAbove) return false;
  const auto corners = rect->Corners();
  const Vector2 low = corners[0].XY(), high = corners[2].XY();
  std::vector<Visual*> hits;
  Pointers::HitAll({(low.x + high.x) / 2, low.y + (high.y - low.y) * 0.85f}, hits);
  for (int32_t i = all.ChildCount(); i-- > 0 && all.Child(i) != parent;) {
    if (!hits.empty() && hits.front()->Owner().IsInside(all.Child(i))) return true;
  }
  return false;
}

bool ProgressNotificationManager::CanShowNotifications() const {
  const CombatManager* combat = Current::Combat();
  const InputManager* input = InputManager::Instance();
  const LoginManager* login = LoginManager::Instance();
  const FightScreens* fight = Screens::Fight();
  return m_showingTownButtons && !FullScreenUI::FullScreenUIShowing() && LoadingScreen::IsHidden() &&
         TutorialManager::IsTrained() && !TutorialManager::ActiveTutorial() && !(combat && combat->InCombat()) &&
         !(input && input->InMoveMode) && login && !login->IsClientOutOfDate() && !(fight && fight->IsScouting()) &&
         !(UIManager::HasInstance() && UIManager::Instance()->IsOpen(GameSettings::Screens().MissionsUITID()));
}

CheckedPointer<ProgressNotificationManager> Screens::Notices() {
  return ProgressNotificationManager::HasInstance() ? ProgressNotificationManager::Instance() : nullptr;
}

}  // namespace qorv
