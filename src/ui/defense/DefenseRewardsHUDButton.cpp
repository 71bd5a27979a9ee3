#include "ui/defense/DefenseRewardsHUDButton.h"

#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/defense/DefenseRewardsUI.h"

namespace qorv {

QORV_DESCRIBE(DefenseRewardsHUDButton) {
  QORV_FIELDS(m_timeRemainingTxt, m_nextSafeIcon, m_safeIcon0, m_safeIcon1, m_animator, m_numCratesReadyParam);
}

DefenseRewardsHUDButton::DefenseRewardsHUDButton() = default;
DefenseRewardsHUDButton::~DefenseRewardsHUDButton() = default;

void DefenseRewardsHUDButton::OnEnabled() {
  if (!initComplete) Init();
  Refresh();  // the animator has been reset, too
  Start(PollCR());
}
void DefenseRewardsHUDButton::OnDisabled() {
  if (m_getPvPDataRequest) m_getPvPDataRequest->Canceled = true;
  m_getPvPDataRequest = nullptr;
}

void DefenseRewardsHUDButton::Init() {
  initComplete = true;
  m_lastNumCrates = -1;
}
void DefenseRewardsHUDButton::Refresh() {
  if (initComplete) m_lastNumCrates = -1;
}
void DefenseRewardsHUDButton::ForceRecheck() {
  UpdateDefenseRewardData();
}

Routine DefenseRewardsHUDButton::PollCR() {
  while (true) {
    UpdateTimeRemaining();
    co_await RealSeconds(1);
  }
}

void DefenseRewardsHUDButton::UpdateTimeRemaining() {
  const QorvSimClient* client = QorvSimClient::Instance();
  const PlayerData* player = PlayerData::Current();
  if (!client || !client->GameInitialized || !player) return;
  const PvPData& pvp = *player->PvP;
  const int32_t count = pvp.NumCratesToOpen();
  SyncedTimer* timer = pvp.NextReportTimer();
  const TimeSpan remaining = timer ? timer->GetRemainingTime() : TimeSpan();
  UIUtils::SetActive(m_timeRemainingTxt,
                     timer && remaining.TotalDays() < DefenseRewardsUI::c_longestWait && count == 0);
  if (timer) LocSettings::Current().FormatWithTime(m_timeRemainingTxt, remaining);
  const SurvivalRewardManager& rewards = SurvivalRewardManager::Get();
  const auto band = rewards.GetSurvivalRewardBand(pvp.TotalStarAvg());
  const SafeTemplate* next = SafeManager::Find(rewards.GetRewardBandCrateID(band));
  if (next) SpriteDisplayData::UpdateImage(m_nextSafeIcon, next->GetSmallIcon());
  if (!pvp.HasMaxNumCrates() && timer && timer->IsComplete()) UpdateDefenseRewardData();
  if (count == m_lastNumCrates) return;
  m_lastNumCrates = count;
  const Ref<Picture> icons[] = {m_safeIcon0, m_safeIcon1};
  for (int32_t i = 0; i < 2; ++i) {
    const CrateData* crate = pvp.GetCrateAt(i);
    if (crate && crate->Template) SpriteDisplayData::UpdateImage(icons[i], crate->Template->GetSmallIcon());
  }
  UIUtils::SetInteger(m_animator, m_numCratesReadyParam, count);
}

void DefenseRewardsHUDButton::UpdateDefenseRewardData() {
  if (m_getPvPDataRequest && !m_getPvPDataRequest->IsDone()) return;
  m_getPvPDataRequest = ServerActionManager::SendVTSRequest(
      "PlayerDataStore/GetPvPData", {{"ID", QorvUserManager::LocalPlayerHandleID()}},
      [self = Ref(this)](const QVServiceClient::ServiceResponse* a_response) {
        if (self) self->OnGetPvPData(a_response);
      });
}

void DefenseRewardsHUDButton::OnGetPvPData(const QVServiceClient::ServiceResponse* a_response) {
  const bool isDone = a_response && a_response->StatusCode == 0;
  const Ref<PvPData> standing = isDone ? a_response->Get<Ref<PvPData>>() : nullptr;
  PlayerData* player = PlayerData::Current();
  if (standing && player) player->SetNewPvPRankData(standing);
  m_getPvPDataRequest = nullptr;
  Refresh();
}

}  // namespace qorv
