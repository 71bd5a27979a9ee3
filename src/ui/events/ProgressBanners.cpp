#include "ui/events/ProgressBanners.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "client/start/QorvSimClient.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/GuildSafeManager.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "storage/LocalData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/guild/DonationsReceivedNotificationUI.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/MissionsUI.h"

namespace qorv {

// --- ProgressNotificationAchievementUI ---

QORV_DESCRIBE(ProgressNotificationAchievementUI) {
  QORV_FIELDS(m_description, m_defaultIconSprite);
  QORV_METHODS(OnClicked);
}

void ProgressNotificationAchievementUI::Init(const AchievementData& a_data) {
  m_data = &a_data;
  const Ref<MissionGroupInstance>& group = a_data.MissionGroupInstance;
  const auto* authored = group ? As<MissionGroupTemplate>(group->Template()) : nullptr;
  const std::string title = authored && authored->DisplayName ? authored->DisplayName->ToString() : "";
  if (authored && authored->GetIcon() != 0) {
    ProgressNotificationUI::Init(title, authored->GetIcon());
  } else {
    ProgressNotificationUI::Init(title, m_defaultIconSprite);
  }
  if (group) {
    UIUtils::SetText(m_description, group->GetSubMissionDescription(a_data.SubMissionIndex),
                     group->GetSubMissionMadLibs(a_data.SubMissionIndex));
  } else if (const Ref<MissionInstance>& mission = a_data.MissionInstance) {
    UIUtils::SetText(m_description, mission->Description(), mission->GetDescriptionMadlibs());
  }
}

void ProgressNotificationAchievementUI::OnClicked() {
  UIManager* manager = UIManager::HasInstance() ? UIManager::Instance() : nullptr;
  auto* missions = manager ? manager->OpenUI<MissionsUI>(GameSettings::Screens().MissionsUITID()) : nullptr;
  if (missions) missions->Init(m_data && !m_data->IsAchievement);
  CloseUI();
}

// --- ProgressNotificationDonationUI ---

QORV_DESCRIBE(ProgressNotificationDonationUI) {
  QORV_FIELDS(m_progressText, m_progressBarImage, m_donatorText, m_donatorAmount, m_animateTime);
  QORV_METHODS(OnClicked);
}

void ProgressNotificationDonationUI::Init(const DonationData& a_data) {
  m_data = &a_data;
  m_donatorAmt = 0;
  m_cardIcon = 0;
  if (a_data.Request && a_data.Request->m_data) {
    const TokenRequestData& request = *a_data.Request->m_data;
    ShowCard(request.TemplateID());
    ShowFirstDonor(*a_data.Request);
    SetGoalText(static_cast<float>(request.AmountReceived() - m_donatorAmt), request.Amount(), true);
  }
  m_donatorAmt += a_data.CSRAmt;
  ProgressNotificationUI::Init("", m_cardIcon);
}

void ProgressNotificationDonationUI::ShowCard(int32_t a_templateID) {
  if (As<TowerTokenRequestData>(m_data->Request->m_data.Get())) {
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_templateID);
    if (!tower) return;
    m_cardIcon = tower->GetInspectionIcon();
    m_rarity = tower->m_rarity;
    return;
  }
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_templateID);
  if (!unit) return;
  m_cardIcon = unit->GetIcon();
  m_rarity = unit->Rarity;
}

void ProgressNotificationDonationUI::ShowFirstDonor(const TokenRequest& a_request) {
  UIUtils::SetActive(m_donatorText, false);
  std::string donor;
  for (const Ref<TokenDonation>& donation : a_request.m_data->DonationRecord()) {
    if (!donation || donation->m_donationTime.AsDateTime() <= m_data->LastAccess) continue;
    if (donor.empty()) donor = donation->m_playerID;
    if (donation->m_playerID == donor) m_donatorAmt += donation->m_amount;
  }
  if (donor.empty()) return;
  UIUtils::SetMadlibArgs(m_donatorAmount, LocSettings::GENERIC_NUMBER_MADLIB, Value(m_donatorAmt), true);
  QorvUserManager::Get().LoadUser(donor, [text = m_donatorText](IAuthUser& a_user) {
    UIUtils::SetMadlibArgs(text, LocSettings::GENERIC_MESSAGE_MADLIB, Value(EscapeTags(a_user.userName())), true);
    UIUtils::SetActive(text, true);
  });
}

void ProgressNotificationDonationUI::SetGoalText(float a_current, int32_t a_goal, bool a_updateString) {
  if (a_updateString) ShowAmount(m_progressText, static_cast<int32_t>(a_current), a_goal);
  Fill(m_progressBarImage, a_goal > 0 ? a_current / static_cast<float>(a_goal) : 0);
}

void ProgressNotificationDonationUI::OnClicked() {
  if (m_data && m_data->Request) DonationsReceivedNotificationUI::Open(m_data->Request, m_data->LastAccess);
  CloseUI();
}

void ProgressNotificationDonationUI::OnFinishIntro() {
  Start(CountCardsCR());
}

Routine ProgressNotificationDonationUI::CountCardsCR() {
  if (m_data && m_data->Request && m_data->Request->m_data) {
    const TokenRequestData& request = *m_data->Request->m_data;
    const int32_t goal = request.Amount();
    const auto received = static_cast<float>(request.AmountReceived());
    const auto before = static_cast<float>(request.AmountReceived() - m_donatorAmt);
    const Counted show = [this, goal](float a_value, bool a_isNew) { SetGoalText(a_value, goal, a_isNew); };
    co_await Run(CountCR(before, received, m_animateTime, show));
    SetGoalText(received, goal, true);
  }
  WorldRegionTownNameHUDUI* top = Screens::TopBar();
  if (top && m_icon) {
    top->GenerateResourceShower(m_icon->Owner().Position(), Enums::RTYPE::NONE, m_donatorAmt, -1, nullptr, nullptr,
                                false, m_rarity);
  }
  ProgressNotificationUI::OnFinishIntro();
}

// --- ProgressNotificationEventStartingUI ---

QORV_DESCRIBE(ProgressNotificationEventStartingUI) {
  QORV_METHODS(OnClicked);
}

void ProgressNotificationEventStartingUI::Init(const EventStartingData& a_data) {
  const TownHUDUI* town = Screens::TownHUD();
  const PlayerData* player = PlayerData::Current();
  const bool isReady = town && town->ReadyForEvents() && player && player->QorvEventData;
  m_qorvEvent = isReady ? player->QorvEventData->FindEventInstance(*a_data.Event) : nullptr;
  if (!m_qorvEvent) return CloseUI();
  const QorvSimClient& client = QorvSimClient::Get();
  if (client.LocalDataContainer) client.LocalDataContainer->SetNewEventNotificationSeen(*a_data.Event);
  const QorvEventTemplate* authored = m_qorvEvent->Template();
  const bool isOnlyAnnounced =
      authored && authored->m_timerDisplayMode == QorvEventTemplate::TimerDisplayMode::ComingSoon;
  if (isOnlyAnnounced || m_qorvEvent->HasEventEnded()) return CloseUI();
  const LocalizationText* title = authored ? authored->TitleText.Get() : nullptr;
  ProgressNotificationUI::Init(title ? title->ToString() : "", Ref<Sprite>());
}

void ProgressNotificationEventStartingUI::OnClicked() {
  InspectionScreens* inspection = Screens::Inspection();
  if (m_qorvEvent && inspection) inspection->OpenEvents(m_qorvEvent->m_templateId);
  CloseUI();
}

// --- ProgressNotificationGuildSafeUI ---

QORV_DESCRIBE(ProgressNotificationGuildSafeUI) {
  QORV_FIELDS(m_progressText, m_progressBarImage, m_tierText, m_completeText, m_animateTime, m_resourceShower,
              m_starImage);
}

namespace {

// Null if the player has no guild, or has won a guild safe that was not opened yet.
Ref<GuildSafe> RunningSafe() {
  const QorvGuildManager* guild = QorvGuildManager::Instance();
  const GuildSafePackage* package = guild ? guild->GuildSafeInfo() : nullptr;
  return package && !package->PlayerSafe ? package->GuildSafe : nullptr;
}

}  // namespace

ProgressNotificationGuildSafeUI::ProgressNotificationGuildSafeUI() = default;
ProgressNotificationGuildSafeUI::~ProgressNotificationGuildSafeUI() = default;

void ProgressNotificationGuildSafeUI::Init(const GuildSafeData& a_data) {
  m_queuedStars = a_data.QueuedStars;
  const QorvGuildManager* guild = QorvGuildManager::Instance();
  const GuildSafePackage* package = guild ? guild->GuildSafeInfo() : nullptr;
  int32_t icon = 0;
  if (package && package->PlayerSafe) {
    const PlayerGuildSafe& won = *package->PlayerSafe;
    if (won.HasExpired()) {
      CloseUI();
      return;
    }
    Fill(m_progressBarImage, 1);
    UIUtils::SetText(m_progressText, m_completeText);
    UIUtils::SetText(m_tierText, LocSettings::Current().GenericMessageText());
    UIUtils::SetMadlibArgs(m_tierText, LocSettings::GENERIC_MESSAGE_MADLIB, Value(won.Tier()), true);
    if (won.SafeTemplate()) icon = won.SafeTemplate()->GetSmallIcon();
  } else if (package && package->GuildSafe) {
    const GuildSafe& safe = *package->GuildSafe;
    const int32_t stars = safe.StarsEarned() - m_queuedStars;
    const int32_t tier = safe.GetTierForStars(stars);
    m_shouldAnimate = true;
    ShowStars(safe, static_cast<float>(stars), true);
    const int32_t next = GuildSafeManager::Get().GetTierGuildSafe(tier == safe.GetMaxTier() ? tier : tier + 1);
    if (const SafeTemplate* reward = next == -1 ? nullptr : SafeManager::Find(next)) icon = reward->GetSmallIcon();
  }
  Start(RunCR());
  ProgressNotificationUI::Init("", icon);
}

void ProgressNotificationGuildSafeUI::SetGoalText(float a_current, int32_t a_goal, bool a_updateString) {
  if (a_updateString) ShowAmount(m_progressText, static_cast<int32_t>(a_current), a_goal);
  Fill(m_progressBarImage, a_goal > 0 ? a_current / static_cast<float>(a_goal) : 1);
}

void ProgressNotificationGuildSafeUI::ShowStars(const GuildSafe& a_safe, float a_stars, bool a_updateString) {
  const auto whole = static_cast<int32_t>(a_stars);
  const int32_t tier = a_safe.GetTierForStars(whole);
  const bool isLast = tier == a_safe.GetMaxTier();
  if (a_updateString) ShowAmount(m_tierText, tier, a_safe.GetMaxTier());
  SetGoalText(a_stars, isLast ? a_safe.GetStarsForCurrentTier() : a_safe.GetStarsForNextDisplayTier(whole),
              a_updateString);
}

Routine ProgressNotificationGuildSafeUI::RunCR() {
  co_await Seconds(0.5f);
  m_showerComplete = !m_resourceShower;
  if (m_resourceShower) {
    const std::function<void()> onComplete = [this] { m_showerComplete = true; };
    m_resourceShower->Init(m_starImage ? &m_starImage->Owner() : nullptr, m_queuedStars, nullptr, Ref<Sprite>(),
                           onComplete, nullptr, nullptr);
  }
  co_await Seconds(1);
  Start(CountStarsCR());
  co_await While([this] { return !m_showerComplete || !m_progressComplete; });
  ProgressNotificationUI::OnFinishIntro();
}

Routine ProgressNotificationGuildSafeUI::CountStarsCR() {
  const Ref<GuildSafe> safe = m_shouldAnimate ? RunningSafe() : nullptr;
  if (safe) {
    const auto end = static_cast<float>(safe->StarsEarned());
    const float start = end - static_cast<float>(m_queuedStars);
    const Counted show = [this, safe](float a_value, bool a_isNew) { ShowStars(*safe, a_value, a_isNew); };
    co_await Run(CountCR(start, end, m_animateTime, show));
    ShowStars(*safe, end, true);
  }
  m_progressComplete = true;
}

}  // namespace qorv
